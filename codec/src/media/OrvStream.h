#pragma once

#include "orv_stream.h"

#include <atomic>
#include <utility>

/// Bytes by offset. Readers inside the library use readAt with a position of their own, so that any
/// number of them can share a stream; the position here serves only the functions of the interface.
struct OrvStream
{
    virtual ~OrvStream() = default;

    /// Bytes in the stream, 0 when unknown.
    virtual int64_t size() const = 0;

    /// The descriptor of the file that holds the bytes; -1 for memory.
    virtual int file() const { return -1; }

    /// Reads deciphered bytes; fewer than asked for at the end, 0 on failure. Any thread.
    int64_t readAt(int64_t offset, void *buffer, int64_t length);
    int64_t writeAt(int64_t offset, const void *buffer, int64_t length);

    std::atomic<uint32_t> key{0};
    std::atomic<int64_t> position{0};
    std::atomic<int> references{1};

protected:
    virtual int64_t readRaw(int64_t offset, uint8_t *buffer, int64_t length) = 0;
    virtual int64_t writeRaw(int64_t offset, const uint8_t *buffer, int64_t length) = 0;
};

/// One reference on a stream.
class StreamReference
{
public:
    StreamReference() = default;
    explicit StreamReference(OrvStream *stream)
        : m_stream(OrvStreamRetain(stream))
    {
    }
    StreamReference(const StreamReference &other)
        : StreamReference(other.m_stream)
    {
    }
    StreamReference(StreamReference &&other) noexcept
        : m_stream(other.m_stream)
    {
        other.m_stream = nullptr;
    }
    StreamReference &operator=(StreamReference other) noexcept
    {
        std::swap(m_stream, other.m_stream);
        return *this;
    }
    ~StreamReference() { OrvStreamRelease(m_stream); }

    OrvStream *get() const { return m_stream; }
    OrvStream *operator->() const { return m_stream; }
    explicit operator bool() const { return m_stream != nullptr; }

private:
    OrvStream *m_stream = nullptr;
};
