#pragma once

#include <functional>
#include <thread>

#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

/// Work that is held back by the access rights of files, also when the tests run as root.
namespace OwnerRights {

/// Calls `work` on a thread that owns root's files, but may do no more than their modes say.
inline void use(const std::function<void()> &work)
{
    std::thread([&] {
        __user_cap_header_struct header = {_LINUX_CAPABILITY_VERSION_3, 0};
        __user_cap_data_struct none[2] = {};
        syscall(SYS_capset, &header, none);
        work();
    }).join();
}

}  // namespace OwnerRights
