#include "MediaTaskThread.h"

#include <algorithm>

bool MediaTaskThread::stopTask()
{
    const bool wasRunning = isRunning();
    m_isStopAsked = true;
    join();
    return wasRunning;
}

/// A thread that has sent `emitFinish` may still be running, and would swallow the start.
bool MediaTaskThread::makeRoom()
{
    if (currentThread() == this)
        return false;
    stopTask();
    return true;
}

void MediaTaskThread::startTask()
{
    m_isStopAsked = false;
    m_isProgressing = true;
    start();
}

void MediaTaskThread::reportProgress(int percent)
{
    percent = std::min(percent, 100);
    if (percent > m_reported)
        emit emitProgress(m_reported = percent);
}

void MediaTaskThread::run()
{
    const auto running = runLock();
    m_reported = 0;
    try {
        work();
    } catch (const std::exception &error) {
        qWarning("The task has failed: %s", error.what());
    }
    m_isProgressing = false;
    emit emitProgress(100);
    emit emitFinish();
}
