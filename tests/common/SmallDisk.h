#pragma once

#include <QString>

#include <functional>
#include <thread>

#include <sched.h>
#include <sys/mount.h>

/// An empty file system of 64 KB that only one thread, and those which it starts, can see.
namespace SmallDisk {

/// Calls `work` with a folder on it. False where that is not allowed.
inline bool use(const std::function<void(const QString &)> &work)
{
    bool isMounted = false;
    std::thread([&] {
        isMounted = unshare(CLONE_NEWNS) == 0 &&
                    mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
                    mount("none", "/media", "tmpfs", 0, "size=64k,mode=755") == 0;
        if (isMounted)
            work("/media");
    }).join();
    return isMounted;
}

/// For the thread that `work` runs on.
inline bool makeReadOnly()
{
    return mount("none", "/media", nullptr, MS_REMOUNT | MS_RDONLY, nullptr) == 0;
}

}  // namespace SmallDisk
