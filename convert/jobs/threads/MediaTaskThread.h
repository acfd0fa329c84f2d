#pragma once

#include "JoinableThread.h"

#include <atomic>

/// One task at a time on a thread of its own, with its progress in percent. It is started and
/// stopped by the thread that owns the object; the destructor of a subclass calls `stopTask`.
class MediaTaskThread : public JoinableThread
{
    Q_OBJECT

public:
    using JoinableThread::JoinableThread;

    bool getIsProgressing() const { return m_isProgressing; }

signals:
    /// Rises to 100, which comes before every `emitFinish`.
    void emitProgress(int nProgress);

    /// However the task has ended; its result can be read.
    void emitFinish();

protected:
    /// Stops the thread and waits for it; false when it was not running.
    bool stopTask();

    /// Ends the former task, so that the values of the next one can be written. False on the task's
    /// own thread, which cannot wait for itself.
    [[nodiscard]] bool makeRoom();
    void startTask();

    // For the task.
    virtual void work() = 0;
    bool isStopAsked() const { return m_isStopAsked; }
    void reportProgress(int percent);

    void run() final;

private:
    std::atomic<bool> m_isProgressing{false};
    std::atomic<bool> m_isStopAsked{false};
    int m_reported = 0;  // the task's
};
