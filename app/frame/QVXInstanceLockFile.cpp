#include "QVXInstanceLockFile.h"

#include <QDebug>

#include <cerrno>
#include <cstring>

#include <fcntl.h>

namespace {

/// The whole file, also what may be appended to it.
int setLock(int file, short type, bool block)
{
    struct flock area = {};
    area.l_type = type;
    area.l_whence = SEEK_SET;
    return fcntl(file, block ? F_SETLKW : F_SETLK, &area);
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
    return QFile::open(mode);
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
