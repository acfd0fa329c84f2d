#pragma once

#include <QThread>

#include <condition_variable>
#include <mutex>

/// Ticks from a thread of its own. Those that a busy receiver misses wait in its queue and then
/// come all at once, so answering one has to cost next to nothing. It starts stopped.
class QTheadTimer : public QThread
{
    Q_OBJECT

public:
    explicit QTheadTimer(QObject *parent = nullptr);
    ~QTheadTimer() override;

    /// Below 1 counts as 1. While it runs, only the interval changes.
    virtual bool startTimer(int intervalMs);
    /// Returns when the thread has ended, which does not take the rest of the interval.
    virtual bool stopTimer();
    virtual bool isActive();

signals:
    void emitTimerUpdata();

protected:
    void run() override;

private:
    std::mutex m_mutex;
    std::condition_variable m_stopRequest;
    // Under the mutex
    int m_intervalMs = 20;
    bool m_stopped = true;
};
