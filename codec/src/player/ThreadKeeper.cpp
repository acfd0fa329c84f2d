#include "ThreadKeeper.h"

#include "Guarded.h"

#include <atomic>
#include <list>
#include <mutex>
#include <thread>

namespace {

struct KeptThread
{
    std::thread thread;
    std::function<void()> stop;
    std::atomic<bool> done{false};
};

class KeptThreads
{
public:
    ~KeptThreads()
    {
        std::list<KeptThread> left;
        {
            const std::lock_guard lock(m_mutex);
            left.swap(m_threads);
        }
        for (KeptThread &kept : left)
            kept.stop();
        for (KeptThread &kept : left)
            kept.thread.join();
    }

    void start(std::function<void()> work, std::function<void()> stop)
    {
        const std::lock_guard lock(m_mutex);
        m_threads.remove_if([](KeptThread &kept) {
            if (!kept.done)
                return false;
            kept.thread.join();
            return true;
        });
        KeptThread &kept = m_threads.emplace_back();
        kept.stop = std::move(stop);
        kept.thread = std::thread([&kept, work = std::move(work)]() mutable {
            guarded(0, [&work] {
                work();
                return 0;
            });
            work = nullptr;  // what it holds is freed here, not where the thread is joined
            kept.done = true;
        });
    }

private:
    std::mutex m_mutex;
    std::list<KeptThread> m_threads;
};

}  // namespace

void ThreadKeeper::start(std::function<void()> work, std::function<void()> stop)
{
    static KeptThreads threads;
    threads.start(std::move(work), std::move(stop));
}
