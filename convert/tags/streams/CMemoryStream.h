#pragma once

#include "IByteStream.h"

/// A block of the caller's memory. Only `SetSize` changes the length, up to the size of the block.
class CMemoryStream final : public IByteStream
{
public:
    CMemoryStream(void *memory, int32_t size);

    int32_t Read(void *buffer, int32_t count) override;
    int32_t Write(const void *buffer, int32_t count) override;
    int64_t GetSize() override;
    int64_t SetSize(int64_t size) override;
    int64_t Tell() override;
    int64_t Seek(int64_t position) override;

private:
    /// Passes over as much of `count` as there is, and returns that.
    int32_t advance(int32_t count);

    char *m_memory;
    int32_t m_capacity;
    int32_t m_length;
    int32_t m_position = 0;
};
