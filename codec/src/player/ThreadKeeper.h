#pragma once

#include <chrono>
#include <functional>

/// Threads that nobody waits for, since their last piece of work (reading from a slow disk, closing
/// a device) may take longer than a user interface can stand still. The end of the program asks
/// those that are left to stop and waits for them.
class ThreadKeeper
{
public:
    /// `stop` may be called from another thread, also after the work has ended. A thread that may
    /// never end gets a `patience`, after which the program ends without it. False when there is no
    /// thread to be had; `work` and `stop` are freed then.
    static bool start(std::function<void()> work, std::function<void()> stop,
                      std::chrono::seconds patience = std::chrono::hours(1));
};
