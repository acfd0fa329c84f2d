#include "FailingDisk.h"

#include <QFile>

#include <cerrno>

#include <dlfcn.h>
#include <sys/stat.h>
#include <unistd.h>

std::atomic<int> FailingDisk::s_left{0};
std::atomic<quint64> FailingDisk::s_file{0};
std::atomic<qint64> FailingDisk::s_from{0};
std::atomic<qint64> FailingDisk::s_to{0};

FailingDisk::FailingDisk(const QString &file, int failures, double from, double to)
{
    struct stat status = {};
    if (stat(QFile::encodeName(file), &status) != 0)
        qCritical() << "nothing to fail in" << file;
    s_file = status.st_ino;
    s_from = qint64(double(status.st_size) * from);
    s_to = qint64(double(status.st_size) * to);
    s_left = failures;
}

FailingDisk::~FailingDisk()
{
    s_left = 0;
}

bool FailingDisk::fails(int file)
{
    struct stat status;
    if (s_left <= 0 || fstat(file, &status) != 0 || status.st_ino != s_file)
        return false;
    const qint64 position = lseek(file, 0, SEEK_CUR);
    return position >= s_from && position < s_to && s_left-- > 0;
}

/// The linker prefers this to the system's.
extern "C" ssize_t read(int file, void *buffer, size_t length)
{
    static const auto real = reinterpret_cast<decltype(&read)>(dlsym(RTLD_NEXT, "read"));
    if (!FailingDisk::fails(file))
        return real(file, buffer, length);
    errno = EIO;
    return -1;
}
