#pragma once

#include "IByteStream.h"

#include <array>

/// Makes many small reads of another stream cheap, and cannot write. Nobody else may use that
/// stream meanwhile.
class CBufferedStream final : public IByteStream
{
public:
    explicit CBufferedStream(IByteStream *stream)
        : m_stream(stream)
    {
    }

    int32_t Read(void *buffer, int32_t count) override;
    int32_t Write(const void *, int32_t) override { return -1; }
    int64_t GetSize() override;
    int64_t SetSize(int64_t size) override;
    int64_t Tell() override;
    int64_t Seek(int64_t position) override;

private:
    static constexpr int32_t kBufferSize = 4096;

    int32_t handOut(char *target, int32_t count);

    IByteStream *m_stream;
    std::array<char, kBufferSize> m_buffer;  // its filled part ends at the position of the stream
    int32_t m_filled = 0;
    int32_t m_unread = 0;  // at the end of the filled part
};
