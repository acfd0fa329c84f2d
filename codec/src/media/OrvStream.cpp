#include "OrvStream.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <exception>
#include <fcntl.h>
#include <new>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

namespace {

/// Eight bytes of the key stream, from the key and the number of the block alone, so that any place
/// of a stream can be read first.
uint64_t keyBlock(uint32_t key, uint64_t block)
{
    uint64_t value = (uint64_t(key) << 32 | key) + (block + 1) * 0x9E3779B97F4A7C15u;
    value = (value ^ value >> 30) * 0xBF58476D1CE4E5B9u;
    value = (value ^ value >> 27) * 0x94D049BB133111EBu;
    return value ^ value >> 31;
}

void applyKey(uint32_t key, int64_t offset, uint8_t *bytes, int64_t length)
{
    uint64_t block = 0;
    for (int64_t i = 0; i < length; ++i) {
        const uint64_t place = uint64_t(offset + i);
        if (i == 0 || place % 8 == 0)
            block = keyBlock(key, place / 8);
        bytes[i] ^= uint8_t(block >> place % 8 * 8);
    }
}

class FileStream final : public OrvStream
{
public:
    explicit FileStream(int file)
        : m_file(file)
    {
    }
    ~FileStream() override { close(m_file); }

    int file() const override { return m_file; }

    int64_t size() const override
    {
        struct stat info;
        return fstat(m_file, &info) == 0 ? info.st_size : 0;
    }

protected:
    int64_t readRaw(int64_t offset, uint8_t *buffer, int64_t length) override
    {
        return transfer(length, [=](int64_t done) {
            return pread(m_file, buffer + done, size_t(length - done), offset + done);
        });
    }

    int64_t writeRaw(int64_t offset, const uint8_t *buffer, int64_t length) override
    {
        return transfer(length, [=](int64_t done) {
            return pwrite(m_file, buffer + done, size_t(length - done), offset + done);
        });
    }

private:
    /// Repeats a system call that may move fewer bytes than asked for.
    template <class Call>
    static int64_t transfer(int64_t length, Call call)
    {
        int64_t done = 0;
        while (done < length) {
            const ssize_t count = call(done);
            if (count > 0)
                done += count;
            else if (count == 0 || errno != EINTR)
                break;
        }
        return done;
    }

    const int m_file;
};

class MemoryStream final : public OrvStream
{
public:
    MemoryStream(const uint8_t *data, int64_t length, bool copy)
        : m_data(data)
        , m_length(length)
    {
        if (copy) {
            m_copy.assign(data, data + length);
            m_data = m_copy.data();
        }
    }

    int64_t size() const override { return m_length; }

protected:
    int64_t readRaw(int64_t offset, uint8_t *buffer, int64_t length) override
    {
        length = std::min(length, m_length - offset);
        if (length <= 0)
            return 0;
        std::memcpy(buffer, m_data + offset, size_t(length));
        return length;
    }

    int64_t writeRaw(int64_t, const uint8_t *, int64_t) override { return 0; }

private:
    std::vector<uint8_t> m_copy;
    const uint8_t *m_data;
    const int64_t m_length;
};

class SubStream final : public OrvStream
{
public:
    SubStream(OrvStream *parent, int64_t offset, int64_t length)
        : m_parent(parent)
        , m_offset(offset)
        , m_length(length)
    {
    }

    int64_t size() const override
    {
        return std::clamp<int64_t>(m_parent->size() - m_offset, 0, m_length);
    }

    int file() const override { return m_parent->file(); }

protected:
    int64_t readRaw(int64_t offset, uint8_t *buffer, int64_t length) override
    {
        length = std::min(length, m_length - offset);
        return length > 0 ? m_parent->readAt(m_offset + offset, buffer, length) : 0;
    }

    int64_t writeRaw(int64_t offset, const uint8_t *buffer, int64_t length) override
    {
        length = std::min(length, m_length - offset);
        return length > 0 ? m_parent->writeAt(m_offset + offset, buffer, length) : 0;
    }

private:
    const StreamReference m_parent;
    const int64_t m_offset;
    const int64_t m_length;  // so that m_offset + m_length does not overflow
};

}  // namespace

int64_t OrvStream::readAt(int64_t offset, void *buffer, int64_t length)
{
    if (!buffer || offset < 0 || length <= 0 || offset > INT64_MAX - length)
        return 0;
    const auto bytes = static_cast<uint8_t *>(buffer);
    const int64_t count = readRaw(offset, bytes, length);
    if (const uint32_t current = key)
        applyKey(current, offset, bytes, count);
    return count;
}

int64_t OrvStream::writeAt(int64_t offset, const void *buffer, int64_t length)
{
    if (!buffer || offset < 0 || length <= 0 || offset > INT64_MAX - length)
        return 0;
    const auto bytes = static_cast<const uint8_t *>(buffer);
    const uint32_t current = key;
    if (!current)
        return writeRaw(offset, bytes, length);

    int64_t done = 0;
    uint8_t part[16384];
    while (done < length) {
        const int64_t size = std::min<int64_t>(length - done, sizeof part);
        std::memcpy(part, bytes + done, size_t(size));
        applyKey(current, offset + done, part, size);
        const int64_t count = writeRaw(offset + done, part, size);
        done += count;
        if (count < size)
            break;
    }
    return done;
}

OrvStream *OrvStreamOpenFile(const char *path, int mode)
{
    if (!path)
        return nullptr;
    const int file = open(path, (mode ? O_RDWR | O_CREAT | O_TRUNC : O_RDONLY) | O_CLOEXEC, 0666);
    if (file < 0)
        return nullptr;
    struct stat info;
    if (fstat(file, &info) != 0 || S_ISDIR(info.st_mode)) {
        close(file);
        return nullptr;
    }
    const auto stream = new (std::nothrow) FileStream(file);
    if (!stream)
        close(file);
    return stream;
}

OrvStream *OrvStreamCreateFromMemory(const void *data, int64_t length, int copy)
{
    if (!data || length < 1)
        return nullptr;
    try {
        return new MemoryStream(static_cast<const uint8_t *>(data), length, copy != 0);
    } catch (const std::exception &) {  // more than the memory holds
        return nullptr;
    }
}

OrvStream *OrvStreamCreateSubStream(OrvStream *stream, int64_t offset, int64_t length)
{
    if (!stream || offset < 0 || length < 0)
        return nullptr;
    const int64_t longest = INT64_MAX - offset;
    return new (std::nothrow)
        SubStream(stream, offset, length ? std::min(length, longest) : longest);
}

OrvStream *OrvStreamRetain(OrvStream *stream)
{
    if (stream)
        stream->references.fetch_add(1, std::memory_order_relaxed);
    return stream;
}

void OrvStreamRelease(OrvStream *stream)
{
    if (stream && stream->references.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete stream;
}

void OrvStreamSetKey(OrvStream *stream, uint32_t key)
{
    if (stream)
        stream->key = key;
}

int64_t OrvStreamRead(OrvStream *stream, void *buffer, int64_t length)
{
    if (!stream)
        return 0;
    const int64_t count = stream->readAt(stream->position, buffer, length);
    stream->position += count;
    return count;
}

int64_t OrvStreamWrite(OrvStream *stream, const void *buffer, int64_t length)
{
    if (!stream)
        return 0;
    const int64_t count = stream->writeAt(stream->position, buffer, length);
    stream->position += count;
    return count;
}

int OrvStreamSeek(OrvStream *stream, int64_t offset)
{
    if (!stream || offset < 0)
        return 0;
    stream->position = offset;
    return 1;
}

int64_t OrvStreamGetSize(OrvStream *stream)
{
    return stream ? stream->size() : 0;
}
