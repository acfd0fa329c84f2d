#pragma once

#include "IByteStream.h"

#include <limits>

/// Another stream from an offset on, as if it began there.
class CWindowStream final : public IByteStream
{
public:
    /// With a `length`, the window ends there for all who ask its size.
    CWindowStream(IByteStream *stream, int64_t base,
                  int64_t length = std::numeric_limits<int64_t>::max());

    int32_t Read(void *buffer, int32_t count) override;
    int32_t Write(const void *buffer, int32_t count) override;
    int64_t GetSize() override;
    int64_t SetSize(int64_t size) override;
    int64_t Tell() override;
    int64_t Seek(int64_t position) override;

private:
    bool canReach(int64_t offset) const;
    int64_t inWindow(int64_t offset) const { return offset < m_base ? -1 : offset - m_base; }

    IByteStream *m_stream;
    int64_t m_base;
    int64_t m_length;
};
