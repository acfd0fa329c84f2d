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

bool PlayerCore::beginOpen(const std::shared_ptr<MediaInput> &input)
{
    closeInput();
    const std::lock_guard lock(m_mutex);
    if (m_aborted)
        return false;
    if (m_opening)
        m_opening->abort();
    m_opening = input;
    return true;
}

bool PlayerCore::open(const MediaAddress &address, uint32_t width, uint32_t height, bool pull)
{
    const auto input = std::make_shared<MediaInput>();
    if (!beginOpen(input))
        return false;
    const bool filled = address.open(*input);
    std::unique_ptr<FileSource> source;
    std::unique_ptr<SoundPuller> puller;
    if (filled && pull)
        puller = SoundPuller::create(input);
    else if (filled)
        source = FileSource::create(
            input, {(m_flags & ShowsVideo) != 0, (m_flags & PlaysSound) != 0, width, height});
    {
        const std::lock_guard lock(m_mutex);
        if (m_opening != input)
            return false;  // another open call or a close call came after this one
        m_opening.reset();
        if (m_aborted || (!source && !puller))
            return false;
        m_address = address;
        m_puller = std::move(puller);
        if (m_puller)
            return true;
    }
    return play(std::move(source));
}

bool PlayerCore::play(std::unique_ptr<FrameSource> source)
{
    const auto playback = std::make_shared<Playback>(std::move(source), receivers, scene);
    const FrameSource::Facts &facts = playback->facts();
    scene->setPictureSize(facts.width, facts.height, facts.pixelAspect);
    playback->start();
    const std::lock_guard lock(m_mutex);
    playback->setSpeed(m_speed);
    playback->setVolume(m_volume);
    m_playback = playback;
    return true;
}

void PlayerCore::abort()
{
    const std::lock_guard lock(m_mutex);
    m_aborted = true;
    if (m_opening)
        m_opening->abort();
}

void PlayerCore::closeInput()
{
    std::shared_ptr<Playback> playback;
    std::shared_ptr<SoundPuller> puller;
    {
        const std::lock_guard lock(m_mutex);
        playback.swap(m_playback);
        puller.swap(m_puller);
        m_address = {};
        if (m_opening)
            m_opening->abort();
        m_opening.reset();
    }
    if (puller)
        puller->abort();
    if (!playback)
        return;
    playback->close();
    scene->setPictureSize(0, 0, 1);
    // Whoever holds it last frees decoders, which wait for the pictures they have begun.
    ThreadKeeper::start([last = std::move(playback)] {}, [] {});
}

MediaAddress PlayerCore::address() const
{
    const std::lock_guard lock(m_mutex);
    return m_address;
}

std::shared_ptr<Playback> PlayerCore::playback() const
{
    const std::lock_guard lock(m_mutex);
    return m_playback;
}

std::shared_ptr<SoundPuller> PlayerCore::puller() const
{
    const std::lock_guard lock(m_mutex);
    return m_puller;
}

void PlayerCore::setSpeed(int percent)
{
    constexpr int kSlowest = 50;
    constexpr int kFastest = 200;
    const std::lock_guard lock(m_mutex);
    m_speed = percent <= 0 ? 0 : std::clamp(percent, kSlowest, kFastest);
    if (m_playback)
        m_playback->setSpeed(m_speed);
}

void PlayerCore::setVolume(uint32_t percent)
{
    constexpr uint32_t kLoudest = 1000;
    const std::lock_guard lock(m_mutex);
    m_volume = float(std::min(percent, kLoudest)) / 100;
    if (m_playback)
        m_playback->setVolume(m_volume);
}
