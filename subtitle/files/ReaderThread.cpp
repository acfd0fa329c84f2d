#include "ReaderThread.h"

#include <exception>

void ReaderThread::OnStopImportFile()
{
    m_stop = true;
    interrupt();
    wait();
}

void ReaderThread::startPass()
{
    m_stop = false;
    // Not in `run`: a caller who looks at once would see the last result.
    m_state = StateRunning;
    start();
}

void ReaderThread::run()
{
    bool isRead = false;
    try {
        isRead = read();
    } catch (const std::exception &error) {  // out of memory
        qWarning("A file could not be read: %s", error.what());
    }
    m_state = m_stop ? StateStopped : isRead ? StateDone : StateFailed;
    emit emitExited();
}
