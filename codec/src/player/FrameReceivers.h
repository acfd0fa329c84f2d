#pragma once

#include "orv_types.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

/// The frame callbacks of the handles on one player. Any thread.
class FrameReceivers
{
public:
    /// Null removes the callback, after it has returned if it is running; on the thread that runs
    /// it there is nothing to wait for.
    void set(const OrvPlayer *handle, OrvFrameCallback callback, void *context);

    /// The handle wants the current picture once more.
    void ask(const OrvPlayer *handle);
    bool asked() const;

    /// Calls those that asked, or everyone, one after the other and with no lock held.
    void deliver(OrvFrame &frame, bool everyone);

private:
    struct Receiver
    {
        const OrvPlayer *handle;
        OrvFrameCallback callback;
        void *context;
        bool asked;
    };

    std::vector<Receiver>::iterator find(const OrvPlayer *handle);

    mutable std::mutex m_mutex;
    std::condition_variable m_returned;
    std::vector<Receiver> m_receivers;
    // Handles whose callback runs, by the thread that runs it. That of a medium may go on while the
    // next one plays already, if it has opened that itself.
    std::map<std::thread::id, const OrvPlayer *> m_running;
};
