#pragma once

#include <cstdint>

/// Bytes that can be read, written and resized. Every operation answers -1 when it fails.
class IByteStream
{
public:
    /// The count of bytes read; less than asked for at the end.
    virtual int32_t Read(void *buffer, int32_t count) = 0;
    virtual int32_t Write(const void *buffer, int32_t count) = 0;
    virtual int64_t GetSize() = 0;
    /// The resulting size. When it is the one asked for, and no less than before, there is room to
    /// write everywhere inside it.
    virtual int64_t SetSize(int64_t size) = 0;
    virtual int64_t Tell() = 0;
    /// The resulting position, to be compared with the one asked for.
    virtual int64_t Seek(int64_t position) = 0;

    virtual ~IByteStream() = default;
};
