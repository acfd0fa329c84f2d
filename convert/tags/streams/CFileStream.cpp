#include "CFileStream.h"

#include "TagTextEncoding.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr int kOpenFlags[] = {O_RDONLY, O_RDWR, O_RDWR | O_CREAT | O_TRUNC};  // by mode
constexpr int64_t kStatBlockSize = 512;
constexpr int64_t kReadAheadDistance = 8 << 20;
constexpr int64_t kReadAheadStep = 128 << 10;  // Linux may cut a larger request short

/// Repeats `step`, which is told how many bytes are done, until all are or it gets no further.
template <class Step>
int32_t transfer(int32_t count, int64_t &position, Step step)
{
    if (count < 0)
        return -1;
    int32_t done = 0;
    while (done < count) {
        const ssize_t result = step(done);
        if (result < 0 && errno == EINTR)
            continue;
        if (result <= 0)
            return done > 0 ? done : static_cast<int32_t>(result);
        done += static_cast<int32_t>(result);
        position += result;
    }
    return done;
}

bool reserve(int descriptor, const struct stat &status, int64_t size)
{
    const bool hasHoles = status.st_blocks * kStatBlockSize < status.st_size;
    const int64_t begin = hasHoles ? 0 : status.st_size;
    int error = 0;
    do
        error = begin < size ? posix_fallocate(descriptor, begin, size - begin) : 0;
    while (error == EINTR);
    return error == 0;
}

}  // namespace

CFileStream::CFileStream(const wchar_t *path, int32_t mode, int32_t &error)
{
    const std::optional<ByteString> name = ConvertText(path, TagTextEncoding::Utf8);
    if (name && mode >= kReadOnly && mode <= kCreate)
        m_descriptor = open(name->c_str(), kOpenFlags[mode] | O_CLOEXEC, 0666);
    error = m_descriptor < 0 ? -1 : 0;
}

CFileStream::~CFileStream()
{
    if (m_descriptor >= 0)
        close(m_descriptor);
}

/// The system reads ahead only forwards. Without this, making room at the start of a file that is
/// not in the cache waits for the disk at every block, and takes six times as long as a copy.
void CFileStream::readAheadBackwards(int32_t count)
{
    const bool goesBackwards = m_position == m_lastReadAt - count;
    m_lastReadAt = m_position;
    if (!goesBackwards) {
        m_announcedFrom = m_position;
        return;
    }
    while (m_announcedFrom > std::max<int64_t>(m_position - kReadAheadDistance, 0)) {
        m_announcedFrom = (m_announcedFrom - 1) / kReadAheadStep * kReadAheadStep;
        posix_fadvise(m_descriptor, m_announcedFrom, kReadAheadStep, POSIX_FADV_WILLNEED);
    }
}

int32_t CFileStream::Read(void *buffer, int32_t count)
{
    if (m_descriptor < 0)
        return -1;
    readAheadBackwards(count);
    return transfer(count, m_position, [&](int32_t done) {
        return pread(m_descriptor, static_cast<char *>(buffer) + done, count - done, m_position);
    });
}

int32_t CFileStream::Write(const void *buffer, int32_t count)
{
    if (m_descriptor < 0)
        return -1;
    return transfer(count, m_position, [&](int32_t done) {
        return pwrite(m_descriptor, static_cast<const char *>(buffer) + done, count - done,
                      m_position);
    });
}

int64_t CFileStream::GetSize()
{
    return lseek(m_descriptor, 0, SEEK_END);
}

int64_t CFileStream::SetSize(int64_t size)
{
    struct stat status = {};
    if (fstat(m_descriptor, &status) != 0)
        return -1;
    // A reservation that fails may have made the file longer.
    const bool hasRoom = size < status.st_size || reserve(m_descriptor, status, size);
    if (ftruncate(m_descriptor, hasRoom ? size : status.st_size) != 0 || !hasRoom)
        return -1;
    return Seek(size);
}

int64_t CFileStream::Tell()
{
    return m_descriptor < 0 ? -1 : m_position;
}

int64_t CFileStream::Seek(int64_t position)
{
    if (m_descriptor < 0 || position < 0)
        return -1;
    m_position = position;
    return m_position;
}
