#include "PlayerCore.h"

#include "ThreadKeeper.h"

#include <algorithm>

namespace {

enum CreationFlag : uint32_t { ShowsVideo = 1, PlaysSound = 2 };

}  // namespace

PlayerCore::PlayerCore(uint32_t flags)
    : scene(std::make_shared<OverlayScene>())
    , receivers(std::make_shared<FrameReceivers>())
    , m_flags(flags)
{
}

void PlayerCore::removeHandle()
{
    if (--m_handles > 0)
        return;
    abort();
    closeInput();
}

std::shared_ptr<Playback> PlayerCore::newPlayback(std::unique_ptr<FrameSource> source) const
{
    return std::make_shared<Playback>(std::move(source), receivers, scene);
}

/// Closes what is open, ends a running open call, and lets another one begin unless that is null.
void PlayerCore::replaceMedium(const std::shared_ptr<MediaInput> &opening)
{
    // What may be held last here is freed without the lock.
    Medium closed;
    std::shared_ptr<Playback> playback;
    std::shared_ptr<MediaInput> ended;
    {
        const std::lock_guard lock(m_mutex);
        std::swap(closed, m_medium);
        playback = m_lastPlayback.lock();
        scene->setPictureSize(0, 0, 1);
        ended = m_opening.lock();
        if (ended)
            ended->abort();
        m_opening = opening;
        if (opening && m_aborted)
            opening->abort();
    }
    if (closed.puller)
        closed.puller->abort();
    if (!playback)
        return;
    playback->close();
    closed = {};
    // Whoever holds it last frees decoders, which wait for the pictures they have begun. When there
    // is no thread for that, it happens here.
    ThreadKeeper::start([last = std::move(playback)] {}, [] {});
}

/// False when the medium was closed or another one opened before this call was done, and when there
/// are no threads to play it.
bool PlayerCore::finishOpen(const std::shared_ptr<MediaInput> &opening, Medium medium)
{
    {
        const std::lock_guard lock(m_mutex);
        const std::shared_ptr<MediaInput> latest = m_opening.lock();
        if (!latest || latest != opening || latest->aborted())
            return false;
        m_opening.reset();
        m_medium = medium;
        m_lastPlayback = medium.playback;
        if (!medium.playback)
            return true;
        const FrameSource::Facts &facts = medium.playback->facts();
        scene->setPictureSize(facts.width, facts.height, facts.pixelAspect);
        medium.playback->setSpeed(m_speed);
        medium.playback->setVolume(m_volume);
    }
    if (medium.playback->start())
        return true;
    closeInput();
    return false;
}

bool PlayerCore::open(const MediaAddress &address, uint32_t width, uint32_t height, bool pull)
{
    const auto input = std::make_shared<MediaInput>();
    replaceMedium(input);
    if (!address.open(*input))
        return false;
    if (pull) {
        std::shared_ptr<SoundPuller> puller = SoundPuller::create(input);
        return puller && finishOpen(input, {nullptr, std::move(puller), address});
    }
    std::unique_ptr<FrameSource> source = FileSource::create(
        input, {(m_flags & ShowsVideo) != 0, (m_flags & PlaysSound) != 0, width, height});
    return source && finishOpen(input, {newPlayback(std::move(source)), nullptr, address});
}

bool PlayerCore::play(std::unique_ptr<FrameSource> source)
{
    const auto nothing = std::make_shared<MediaInput>();
    replaceMedium(nothing);
    return finishOpen(nothing, {newPlayback(std::move(source)), nullptr, {}});
}

void PlayerCore::abort()
{
    std::shared_ptr<MediaInput> opening;  // freed without the lock
    const std::lock_guard lock(m_mutex);
    m_aborted = true;
    opening = m_opening.lock();
    if (opening)
        opening->abort();
}

MediaAddress PlayerCore::address() const
{
    const std::lock_guard lock(m_mutex);
    return m_medium.address;
}

std::shared_ptr<Playback> PlayerCore::playback() const
{
    const std::lock_guard lock(m_mutex);
    return m_medium.playback;
}

std::shared_ptr<SoundPuller> PlayerCore::puller() const
{
    const std::lock_guard lock(m_mutex);
    return m_medium.puller;
}

void PlayerCore::setSpeed(int percent)
{
    constexpr int kSlowest = 50;
    constexpr int kFastest = 200;
    const std::lock_guard lock(m_mutex);
    m_speed = percent <= 0 ? 0 : std::clamp(percent, kSlowest, kFastest);
    if (m_medium.playback)
        m_medium.playback->setSpeed(m_speed);
}

void PlayerCore::setVolume(uint32_t percent)
{
    constexpr uint32_t kLoudest = 1000;
    const std::lock_guard lock(m_mutex);
    m_volume = float(std::min(percent, kLoudest)) / 100;
    if (m_medium.playback)
        m_medium.playback->setVolume(m_volume);
}
