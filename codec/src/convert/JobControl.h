#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

/// The thread of a job or a merger, and what its callers and its work tell each other.
class JobControl
{
public:
    JobControl() = default;
    ~JobControl() { close(); }
    JobControl(const JobControl &) = delete;
    JobControl &operator=(const JobControl &) = delete;

    // ---- The owner ----

    /// Runs `prepare` here and, when it succeeds, `work` on a thread of its own, whose first
    /// `proceed` waits for the start. `cleanUp` follows a failed `prepare`, and `work` in any case.
    /// `work` answers whether it succeeded. False when that has been done before.
    bool open(const std::function<bool()> &prepare, std::function<bool()> work,
              std::function<void()> cleanUp);

    /// Stops, and waits for the thread.
    void close();

    // ---- Any thread ----

    bool start();
    bool pause();
    void stop();

    bool isStarted() const;
    bool isRunning() const;
    bool isPaused() const;
    bool isStopped() const;
    bool isFinished() const;
    bool hasFailed() const;

    /// There is more to do, so it is no longer finished. False when nothing more will be done.
    bool takeUp();

    /// Ends the running or the next `awaitNews`.
    void tellNews();

    void setTotal(int64_t total) { m_total = total; }
    void setDone(int64_t done) { m_done = done; }
    uint64_t total() const { return uint64_t(m_total.load()); }
    uint64_t done() const { return uint64_t(std::min<int64_t>(m_done, m_total)); }

    /// For inputs, whose reading a stop ends.
    const std::atomic<bool> *stopFlag() const { return &m_stopAsked; }

    // ---- The work ----

    /// Waits until the job is started and not paused. False after a stop.
    [[nodiscard]] bool proceed();

    /// Waits for news or a stop.
    void awaitNews();

    /// The output is complete, while the work goes on waiting for more.
    void reportComplete();

    /// There is nothing to write: a failure, unless the work is taken up again.
    void reportEmpty();

private:
    enum class Outcome { None, Complete, Empty, Failed };

    void end(bool succeeded);
    bool isAlive() const;

    std::thread m_thread;
    std::atomic<int64_t> m_total{0};
    std::atomic<int64_t> m_done{0};

    mutable std::mutex m_mutex;  // for what follows
    std::condition_variable m_changed;
    std::atomic<bool> m_stopAsked{false};  // inputs read it without the lock
    Outcome m_outcome = Outcome::None;
    bool m_isBusy = false;  // being opened, or its thread is at work
    bool m_isOpen = false;
    bool m_isStarted = false;
    bool m_isPaused = false;
    bool m_hasNews = false;
};
