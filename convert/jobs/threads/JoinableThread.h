#pragma once

#include <QThread>

#include <mutex>

/// A thread whose end the thread sanitizer can see, too: it does not look into `QThread::wait`, and
/// would take all that follows for a race.
class JoinableThread : public QThread
{
public:
    using QThread::QThread;

protected:
    /// To be kept from the first line of `run` to its last.
    [[nodiscard]] std::unique_lock<std::mutex> runLock() { return std::unique_lock(m_runMutex); }

    /// Waits for the end of the thread. False on that thread, which cannot wait for itself.
    bool join()
    {
        if (currentThread() == this)
            return false;
        wait();
        runLock().unlock();
        return true;
    }

private:
    std::mutex m_runMutex;
};
