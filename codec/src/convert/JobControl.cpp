#include "JobControl.h"

#include "Guarded.h"
#include "Library.h"
#include "PlainLocale.h"

bool JobControl::open(const std::function<bool()> &prepare, std::function<bool()> work,
                      std::function<void()> cleanUp)
{
    {
        const std::lock_guard lock(m_mutex);
        if (m_isOpen || m_isBusy || m_stopAsked)
            return false;
        m_isBusy = true;
    }
    const bool isOpen = guarded(false, [&] {
        Library::instance();
        const PlainLocale locale;
        if (!prepare() || m_stopAsked)
            return false;
        m_thread = std::thread([this, work = std::move(work), cleanUp] {
            const PlainLocale locale;
            const bool succeeded = guarded(false, work);
            cleanUp();
            end(succeeded);
        });
        return true;
    });
    if (!isOpen)
        cleanUp();
    const std::lock_guard lock(m_mutex);
    m_isOpen = isOpen;
    if (!isOpen)
        m_isBusy = false;
    return isOpen;
}

void JobControl::close()
{
    stop();
    if (m_thread.joinable())
        m_thread.join();
}

/// Work that a stop has cut short has not failed.
void JobControl::end(bool succeeded)
{
    if (succeeded)
        reportComplete();
    const std::lock_guard lock(m_mutex);
    if (!succeeded && !m_stopAsked)
        m_outcome = Outcome::Failed;
    m_isBusy = false;
}

void JobControl::reportComplete()
{
    m_done = m_total.load();
    const std::lock_guard lock(m_mutex);
    m_outcome = Outcome::Complete;
    m_isPaused = false;
}

void JobControl::reportEmpty()
{
    const std::lock_guard lock(m_mutex);
    if (!m_stopAsked)
        m_outcome = Outcome::Empty;
    m_isPaused = false;
}

/// m_mutex is held.
bool JobControl::isAlive() const
{
    return m_isOpen && !m_stopAsked && m_outcome == Outcome::None;
}

bool JobControl::start()
{
    const std::lock_guard lock(m_mutex);
    if (!isAlive())
        return false;
    m_isStarted = true;
    m_isPaused = false;
    m_changed.notify_all();
    return true;
}

bool JobControl::pause()
{
    const std::lock_guard lock(m_mutex);
    if (!isAlive() || !m_isStarted)
        return false;
    m_isPaused = true;
    return true;
}

void JobControl::stop()
{
    const std::lock_guard lock(m_mutex);
    m_stopAsked = true;
    m_changed.notify_all();
}

bool JobControl::takeUp()
{
    const std::lock_guard lock(m_mutex);
    if (!m_isOpen || m_stopAsked || m_outcome == Outcome::Failed)
        return false;
    if (m_outcome == Outcome::Complete)
        m_done = 0;
    m_outcome = Outcome::None;
    return true;
}

bool JobControl::isStarted() const
{
    const std::lock_guard lock(m_mutex);
    return m_isStarted;
}

bool JobControl::isRunning() const
{
    const std::lock_guard lock(m_mutex);
    return isAlive() && m_isStarted && !m_isPaused;
}

bool JobControl::isPaused() const
{
    const std::lock_guard lock(m_mutex);
    return isAlive() && m_isPaused;
}

bool JobControl::isStopped() const
{
    const std::lock_guard lock(m_mutex);
    return m_stopAsked && !m_isBusy && m_outcome == Outcome::None;
}

bool JobControl::isFinished() const
{
    const std::lock_guard lock(m_mutex);
    return m_outcome != Outcome::None;
}

bool JobControl::hasFailed() const
{
    const std::lock_guard lock(m_mutex);
    return m_outcome == Outcome::Failed || m_outcome == Outcome::Empty;
}

bool JobControl::proceed()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_stopAsked || (m_isStarted && !m_isPaused); });
    return !m_stopAsked;
}

void JobControl::tellNews()
{
    const std::lock_guard lock(m_mutex);
    m_hasNews = true;
    m_changed.notify_all();
}

void JobControl::awaitNews()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_stopAsked || m_hasNews; });
    m_hasNews = false;
}
