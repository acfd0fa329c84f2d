#include "MediaTaskThread.h"

#include <algorithm>

bool MediaTaskThread::stopTask()
{
    const bool wasRunning = isRunning();
    m_isStopAsked = true;
    if (currentThread() != this) {
        wait();
        // Reading what the task wrote last shows the thread sanitizer the wait, too.
        m_isProgressing.exchange(false);
    }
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
    m_reported = 0;
    work();
    m_isProgressing = false;
    emit emitProgress(100);
    emit emitFinish();
}
