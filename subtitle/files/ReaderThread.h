#pragma once

#include <QThread>

#include <atomic>

/// State and stop of a thread that reads a file. Ask for the results after `emitExited`; the object
/// may be destroyed right then, or at any other time: the destructor of a derived class stops it.
class ReaderThread : public QThread
{
    Q_OBJECT

public:
    enum State {
        StateIdle = 0,
        StateRunning = 1,
        StateStopped = 2,
        StateDone = 3,
        StateFailed = 5
    };

    int OperatState() const { return m_state; }

public slots:
    /// Ends the pass within moments, also in the middle of a large file, and waits for that.
    void OnStopImportFile();

signals:
    /// The last thing that a pass does.
    void emitExited();

protected:
    using QThread::QThread;

    /// No pass may be running.
    void startPass();
    bool isStopped() const { return m_stop; }

    /// The pass, in the thread; false when it fails.
    virtual bool read() = 0;
    /// In the thread of whoever stops it: breaks off calls that do not look at `isStopped`.
    virtual void interrupt() {}

private:
    void run() override;

    std::atomic_int m_state{StateIdle};
    std::atomic_bool m_stop{false};
};
