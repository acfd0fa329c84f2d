#include "QTheadTimer.h"

#include <algorithm>
#include <chrono>

QTheadTimer::QTheadTimer(QObject *parent)
    : QThread(parent)
{
}

QTheadTimer::~QTheadTimer()
{
    QTheadTimer::stopTimer();
}

bool QTheadTimer::startTimer(int intervalMs)
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_intervalMs = std::max(intervalMs, 1);
        m_stopped = false;
    }
    start();
    return true;
}

bool QTheadTimer::stopTimer()
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_stopped = true;
    }
    m_stopRequest.notify_all();
    return wait();
}

bool QTheadTimer::isActive()
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    return !m_stopped;
}

void QTheadTimer::run()
{
    std::unique_lock<std::mutex> lock(m_mutex);
    while (!m_stopRequest.wait_for(lock, std::chrono::milliseconds(m_intervalMs),
                                   [this] { return m_stopped; })) {
        lock.unlock();
        emit emitTimerUpdata();
        lock.lock();
    }
}
