#include "PendingFile.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <random>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace {

constexpr int kMostLinks = 40;  // the system follows no more, either
constexpr int kMostNamesTried = 100;

std::filesystem::path behindLinks(std::filesystem::path path)
{
    for (int i = 0; i < kMostLinks; ++i) {
        std::error_code isNoLink;
        const std::filesystem::path target = std::filesystem::read_symlink(path, isNoLink);
        if (isNoLink)
            break;
        path = path.parent_path() / target;
    }
    return path;
}

}  // namespace

PendingFile::~PendingFile()
{
    if (m_file >= 0)
        close(m_file);
    if (!m_temporaryName.empty())
        unlinkat(m_folder, m_temporaryName.c_str(), 0);
    if (m_folder >= 0)
        close(m_folder);
}

bool PendingFile::open(const std::string &path)
{
    const std::filesystem::path target = behindLinks(path);
    m_name = target.filename();
    m_folder = ::open(target.has_parent_path() ? target.parent_path().c_str() : ".",
                      O_PATH | O_DIRECTORY | O_CLOEXEC);
    if (m_folder < 0 || m_name.empty())
        return false;
    struct stat older;
    if (fstatat(m_folder, m_name.c_str(), &older, 0) != 0)
        return errno == ENOENT && createTemporary();
    if (!S_ISREG(older.st_mode) || faccessat(m_folder, m_name.c_str(), W_OK, AT_EACCESS) != 0 ||
        !createTemporary())
        return false;
    // Before anything is written, since the older file may be private. Only some users may give
    // files away, and only some file systems know of rights: neither is a reason to fail.
    if (fchown(m_file, older.st_uid, older.st_gid) != 0)
        std::ignore = fchown(m_file, uid_t(-1), older.st_gid);
    fchmod(m_file, older.st_mode & (S_IRWXU | S_IRWXG | S_IRWXO));
    return true;
}

bool PendingFile::createTemporary()
{
    std::random_device random;
    for (int i = 0; i < kMostNamesTried; ++i) {
        const std::string name = ".orvane-" + std::to_string(random()) + ".part";
        m_file = openat(m_folder, name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (m_file >= 0)
            m_temporaryName = name;
        if (m_file >= 0 || errno != EEXIST)
            break;
    }
    return m_file >= 0;
}

bool PendingFile::writeAt(int64_t offset, const uint8_t *bytes, int64_t length)
{
    for (int64_t done = 0; done < length;) {
        const ssize_t count = pwrite(m_file, bytes + done, size_t(length - done), offset + done);
        if (count > 0)
            done += count;
        else if (count == 0 || errno != EINTR)
            return false;
    }
    return true;
}

bool PendingFile::commit()
{
    // After a power failure the name must hold one of the two files, not an empty one.
    const bool replaces = faccessat(m_folder, m_name.c_str(), F_OK, AT_EACCESS) == 0;
    if (replaces && fsync(m_file) != 0)
        return false;
    if (close(std::exchange(m_file, -1)) != 0 ||
        renameat(m_folder, m_temporaryName.c_str(), m_folder, m_name.c_str()) != 0)
        return false;
    m_temporaryName.clear();
    return true;
}
