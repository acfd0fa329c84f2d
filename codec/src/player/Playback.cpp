#include "Playback.h"

#include "ThreadKeeper.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr std::chrono::milliseconds kLongestWait(500);
constexpr std::chrono::seconds kDevicePatience(2);  // a sound server that hangs never answers
constexpr int64_t kNear = 100000;  // a picture that is less behind is good enough for a late pause

}  // namespace

Playback::Playback(std::unique_ptr<FrameSource> source, std::shared_ptr<FrameReceivers> receivers,
                   std::shared_ptr<OverlayScene> scene)
    : m_source(std::move(source))
    , m_receivers(std::move(receivers))
    , m_scene(std::move(scene))
    , m_sound(std::max(facts().soundRate, 1), facts().soundChannels)
    , m_output(m_sound, m_clock)
    , m_duration(facts().duration)
{
}

bool Playback::start()
{
    const std::weak_ptr<Playback> weak = weak_from_this();
    const auto stop = [weak] {
        if (const auto self = weak.lock())
            self->close();
    };
    return ThreadKeeper::start([self = shared_from_this()] { self->show(); }, stop) &&
           ThreadKeeper::start([self = shared_from_this()] { self->decode(); }, stop) &&
           (!facts().hasSound() ||
            ThreadKeeper::start([self = shared_from_this()] { self->keepDevice(); }, stop,
                                kDevicePatience));
}

void Playback::close()
{
    Lock lock(m_mutex);
    m_closing = true;
    m_decodeWake.notify_all();
    m_showWake.notify_all();
    m_deviceWake.notify_all();
    m_changed.notify_all();
    lock.unlock();
    m_source->abort();
    m_output.stop();
    lock.lock();
    m_changed.wait(lock,
                   [this] { return !m_showing || m_showThread == std::this_thread::get_id(); });
}

void Playback::keepDevice()
{
    Lock lock(m_mutex);
    while (!m_closing) {
        if (!m_playing || !usesSound() || m_device != Device::Closed) {
            m_deviceWake.wait(lock);
            continue;
        }
        lock.unlock();
        const bool opened = m_output.open();
        lock.lock();
        m_device = opened ? Device::Open : Device::Failed;
        m_showWake.notify_one();
    }
    lock.unlock();
    m_output.close();
}

int64_t Playback::currentTime() const
{
    return m_running ? m_clock.now() : m_target;
}

void Playback::stopClock()
{
    if (!m_running)
        return;
    m_output.stop();
    m_running = false;
}

void Playback::aimAt(int64_t time)
{
    stopClock();
    m_target = std::clamp<int64_t>(time, 0, m_duration);
    m_atEnd = false;
    m_lateSteps = 0;
    m_takesTimeOfPicture = false;
    aimAnew();
}

/// At the same time. What waits for its picture still does.
void Playback::aimAnew()
{
    if (m_shownAim == m_aim)
        m_waitingSince = std::chrono::steady_clock::now();
    ++m_aim;
    m_decodeWake.notify_one();
    if (m_drag) {
        m_drag->moveTo(m_target);
        m_showWake.notify_one();
    }
}

/// Reading has failed before it came to the picture aimed for.
bool Playback::missesTarget() const
{
    return m_brokenOff &&
           (m_pictures.empty() || m_pictures.back().time + m_pictures.back().duration <= m_target);
}

/// Reading has failed, all that came before is shown, and the disk or the network may be back soon.
/// A picture that stands for another one is never left at that.
bool Playback::awaitsMore() const
{
    return m_brokenOff && m_next >= m_pictures.size() &&
           (m_attempts < kMostAttempts || (!m_playing && facts().hasVideo() && missesTarget()));
}

/// The user wants to go on from where reading has failed.
void Playback::hopeAnew()
{
    m_attempts = 0;
    m_decodeWake.notify_one();
}

void Playback::play()
{
    const std::lock_guard lock(m_mutex);
    if (m_playing)
        return;
    m_playing = true;
    m_lateSteps = 0;
    if (m_device == Device::Failed || m_output.lost())
        m_device = Device::Closed;  // there may be one by now
    m_deviceWake.notify_one();
    hopeAnew();
    m_showWake.notify_one();
}

void Playback::pauseLocked()
{
    if (!m_playing)
        return;
    m_target = currentTime();
    m_playing = false;
    stopClock();
    m_decodeWake.notify_one();
    m_showWake.notify_one();
}

void Playback::pause()
{
    const std::lock_guard lock(m_mutex);
    pauseLocked();
}

void Playback::stop()
{
    const std::lock_guard lock(m_mutex);
    pauseLocked();
    aimAt(0);
}

void Playback::seek(int64_t time)
{
    const std::lock_guard lock(m_mutex);
    aimAt(time);
}

void Playback::beginDrag(int64_t tolerance)
{
    const std::lock_guard lock(m_mutex);
    m_drag.emplace(tolerance);
}

void Playback::endDrag()
{
    const std::lock_guard lock(m_mutex);
    m_drag.reset();
    if (m_standingIn)
        aimAt(currentTime());
    m_decodeWake.notify_one();
}

void Playback::setSpeed(int percent)
{
    const std::lock_guard lock(m_mutex);
    if (percent == m_speed)
        return;
    if (m_running && usesSound() && percent != 0) {
        m_speed = percent;
        m_output.changeSpeed(percent / 100.0);
        return;
    }
    m_target = currentTime();
    stopClock();
    const bool soundComesOrGoes = percent == 0 || m_speed == 0;
    m_speed = percent;
    if (soundComesOrGoes) {
        m_anew = true;
        aimAt(m_target);
        m_deviceWake.notify_one();
    }
    m_showWake.notify_one();
}

void Playback::setVolume(float volume)
{
    m_output.setVolume(volume);
}

bool Playback::playing() const
{
    const std::lock_guard lock(m_mutex);
    return m_playing;
}

bool Playback::atEnd() const
{
    const std::lock_guard lock(m_mutex);
    return m_atEnd;
}

int64_t Playback::time() const
{
    const std::lock_guard lock(m_mutex);
    return std::min(currentTime(), m_duration);
}

int64_t Playback::duration() const
{
    const std::lock_guard lock(m_mutex);
    return m_duration;
}

void Playback::refresh()
{
    const std::lock_guard lock(m_mutex);
    m_showWake.notify_one();
}

/// Whether the next picture is due at the target, or may be: it is still to be decoded.
bool Playback::comesToTarget() const
{
    return m_next < m_pictures.size() ? m_pictures[m_next].time <= m_target : !m_picturesEnded;
}

/// After a pause: the picture of its time is still to come, or was left out.
bool Playback::isLate() const
{
    const int64_t leftOut =
        m_next < m_pictures.size() ? m_pictures[m_next].leftOut : m_leftOutAtEnd;
    const bool wasLeftOut = leftOut <= m_target && m_target - m_shown.time > kNear;
    return m_hurried && !m_playing && (comesToTarget() || wasLeftOut);
}

/// Whether it is known where a step from the picture aimed for leads.
bool Playback::canStep(int direction) const
{
    const bool hasEnded = m_picturesEnded && !awaitsMore();
    return m_shownAim == m_aim && !isLate() &&
           (direction < 0 || hasEnded || m_next < m_pictures.size());
}

/// False at either end.
bool Playback::aimAtNeighbour(int direction)
{
    if (!m_shown || (direction > 0 ? m_next >= m_pictures.size() : m_shown.time <= 0))
        return false;
    aimAt(direction > 0 ? m_pictures[m_next].time : m_shown.time - 1);
    m_takesTimeOfPicture = direction < 0;
    return true;
}

void Playback::takeLateStep()
{
    if (m_lateSteps == 0 || !canStep(m_lateSteps))
        return;
    const int rest = m_lateSteps + (m_lateSteps > 0 ? -1 : 1);
    m_lateSteps = aimAtNeighbour(m_lateSteps) ? rest : 0;
    m_changed.notify_all();
}

bool Playback::step(int direction)
{
    const Instant deadline = std::chrono::steady_clock::now() + kLongestWait;
    Lock lock(m_mutex);
    if (!facts().hasVideo() || m_showThread == std::this_thread::get_id())
        return false;
    pauseLocked();
    hopeAnew();
    direction = direction > 0 ? 1 : -1;
    const auto ready = [this, direction] {
        return m_closing || (m_lateSteps == 0 && canStep(direction));
    };
    if (!m_changed.wait_until(lock, deadline, ready)) {
        // The caller cannot wait longer, but a slow decoder must not cost the user a step.
        m_lateSteps += direction;
        return true;
    }
    const int64_t from = m_shown.time;
    if (m_closing || !aimAtNeighbour(direction))
        return false;
    if (direction > 0)
        return true;
    if (!m_changed.wait_until(lock, deadline, ready))
        return true;  // it comes later
    return m_shown.time < from;
}

std::shared_ptr<const AVFrame> Playback::snapshot(bool withOverlays)
{
    const Instant deadline = std::chrono::steady_clock::now() + kLongestWait;
    Lock lock(m_mutex);
    const bool onShowThread = m_showThread == std::this_thread::get_id();
    if (!onShowThread)
        m_changed.wait_until(lock, deadline,
                             [this] { return m_closing || (m_shownAim == m_aim && !isLate()); });
    if (!withOverlays || onShowThread || !m_shown)
        return withOverlays && onShowThread ? m_composed : m_shown.frame;
    m_snapshotAsked = true;
    m_snapshot.reset();
    m_showWake.notify_one();
    m_changed.wait_until(lock, deadline, [this] { return m_closing || m_snapshot; });
    return std::move(m_snapshot);
}

std::vector<float> Playback::heardSound(int64_t length) const
{
    Lock lock(m_mutex);
    if (!m_running || !usesSound())
        return {};
    const int64_t position = m_sound.positionOf(currentTime());
    lock.unlock();
    const int channels = m_sound.channels();
    const int frames = int(m_sound.positionOf(length));
    std::vector<float> samples(size_t(frames * channels));
    const int count = m_sound.read(position, samples.data(), frames);
    std::vector<float> mixed(size_t(std::max(count, 0)));
    for (size_t i = 0; i < mixed.size(); ++i) {
        const float *first = samples.data() + i * size_t(channels);
        mixed[i] = std::accumulate(first, first + channels, 0.0f) / float(channels);
    }
    return mixed;
}
