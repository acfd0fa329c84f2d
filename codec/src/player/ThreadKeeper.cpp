#include "ThreadKeeper.h"

#include "Guarded.h"

#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <thread>

namespace {

struct KeptThread
{
    std::thread thread;
    std::function<void()> stop;
    std::chrono::seconds patience;
    bool done = false;
};

class KeptThreads
{
public:
    bool start(std::function<void()> work, std::function<void()> stop,
               std::chrono::seconds patience)
    {
        // Without a thread it is freed at the end of this call, after the lock.
        const auto shared = std::make_shared<std::function<void()>>(std::move(work));
        const std::lock_guard lock(m_mutex);
        m_threads.remove_if([](KeptThread &kept) {
            if (kept.done)
                kept.thread.join();
            return kept.done;
        });
        KeptThread &kept = m_threads.emplace_back();
        kept.stop = std::move(stop);
        kept.patience = patience;
        auto run = [this, &kept, shared] {
            guarded(0, [&shared] {
                (*shared)();
                return 0;
            });
            *shared = nullptr;  // what it holds is freed here, not where the thread is joined
            const std::lock_guard lock(m_mutex);
            kept.done = true;
            m_changed.notify_all();
        };
        const bool started = guarded(false, [&] {
            kept.thread = std::thread(std::move(run));
            return true;
        });
        if (!started)
            m_threads.pop_back();
        return started;
    }

    void end()
    {
        std::unique_lock lock(m_mutex);
        m_last.swap(m_threads);
        lock.unlock();
        for (const KeptThread &kept : m_last)
            kept.stop();
        const auto stopped = std::chrono::steady_clock::now();
        lock.lock();
        for (KeptThread &kept : m_last) {
            if (m_changed.wait_until(lock, stopped + kept.patience, [&kept] { return kept.done; }))
                kept.thread.join();
        }
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::list<KeptThread> m_threads;
    std::list<KeptThread> m_last;  // at the end of the program
};

}  // namespace

bool ThreadKeeper::start(std::function<void()> work, std::function<void()> stop,
                         std::chrono::seconds patience)
{
    // Never freed, for the threads that outlast the patience.
    static KeptThreads *const threads = new KeptThreads;
    struct End
    {
        ~End() { threads->end(); }
    };
    static const End end;
    return threads->start(std::move(work), std::move(stop), patience);
}
