#include "QVXInstanceLockFile.h"

#include <QDebug>

#include <cerrno>
#include <cstring>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

/// The whole file, also what may be appended to it.
struct flock lockOf(short type)
{
    struct flock area = {};
    area.l_type = type;
    area.l_whence = SEEK_SET;
    return area;
}

int setLock(int file, short type, bool block)
{
    struct flock area = lockOf(type);
    return fcntl(file, block ? F_SETLKW : F_SETLK, &area);
}

bool isOwnFile(int file)
{
    struct stat info = {};
    return fstat(file, &info) == 0 && S_ISREG(info.st_mode) && info.st_uid == geteuid();
}

}  // namespace

QVXInstanceLockFile::QVXInstanceLockFile(const QString &name)
    : QFile(name)
{
}

QVXInstanceLockFile::~QVXInstanceLockFile()
{
    if (isOpen())
        unlock();
}

bool QVXInstanceLockFile::open(QIODevice::OpenMode mode)
{
    if (mode & QIODevice::Truncate) {
        qWarning("QVXInstanceLockFile::open(): Truncate mode not allowed.");
        return false;
    }
    int flags = O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
    if (mode & QIODevice::WriteOnly)
        flags |= O_CREAT | (mode & QIODevice::ReadOnly ? O_RDWR : O_WRONLY);
    const int file = ::open(QFile::encodeName(fileName()).constData(), flags, 0600);
    if (file == -1)
        return false;
    if (!isOwnFile(file) || !QFile::open(file, mode, QFile::AutoCloseHandle)) {
        ::close(file);
        return false;
    }
    fchmod(file, 0600);
    return true;
}

bool QVXInstanceLockFile::lock(LockMode mode, bool block)
{
    if (!isOpen()) {
        qWarning("QVXInstanceLockFile::lock(): file is not opened");
        return false;
    }
    if (mode == NoLock)
        return unlock();
    if (mode == m_mode)
        return true;
    if (isLocked())
        unlock();

    if (setLock(handle(), mode == ReadLock ? F_RDLCK : F_WRLCK, block) == -1) {
        if (errno != EINTR && errno != EAGAIN)
            qWarning("QVXInstanceLockFile::lock(): fcntl: %s", std::strerror(errno));
        return false;
    }
    m_mode = mode;
    return true;
}

bool QVXInstanceLockFile::isHeldByInstance() const
{
    struct flock area = lockOf(F_WRLCK);
    return fcntl(handle(), F_GETLK, &area) == 0 && area.l_type != F_RDLCK;
}

bool QVXInstanceLockFile::unlock()
{
    if (!isOpen()) {
        qWarning("QVXInstanceLockFile::unlock(): file is not opened");
        return false;
    }
    if (!isLocked())
        return true;
    if (setLock(handle(), F_UNLCK, true) == -1) {
        qWarning("QVXInstanceLockFile::unlock(): fcntl: %s", std::strerror(errno));
        return false;
    }
    m_mode = NoLock;
    return true;
}
