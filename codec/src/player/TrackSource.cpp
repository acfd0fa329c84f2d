#include "TrackSource.h"

#include "MediaInput.h"

#include <algorithm>

namespace {

constexpr int64_t kSecond = 1000000;
constexpr int64_t kUnknown = 24 * 3600 * kSecond;  // until the tracks are filled

}  // namespace

TrackSource::TrackSource(std::shared_ptr<TrackQueue> video, std::shared_ptr<TrackQueue> sound,
                         int64_t repeat)
    : m_video(std::move(video))
    , m_sound(std::move(sound))
    , m_duration(kUnknown)
{
    m_facts.duration = kUnknown;
    m_facts.repeat = std::max<int64_t>(repeat, 1000);
    if (m_video) {
        m_facts.width = std::clamp<int>(m_video->width, 1, MediaInput::kLongestSide);
        m_facts.height = std::clamp<int>(m_video->height, 1, MediaInput::kLongestSide);
        m_maker.setSize(m_facts.width, m_facts.height);
    }
    if (m_sound)
        m_facts.soundRate = std::clamp<int>(m_sound->sampleRate, 4000, 384000);
}

bool TrackSource::aim(int64_t time, bool)
{
    m_target = time;
    m_found = false;
    m_last = m_following = {};
    const std::lock_guard lock(m_callMutex);
    // One callback refills all tracks that belong together.
    if (!m_aborted)
        m_refills = (m_video && m_video->refill(time)) || (m_sound && m_sound->refill(time));
    const int64_t end =
        std::max(m_video ? m_video->lastTime() : 0, m_sound ? m_sound->lastTime() : 0);
    if (end > 0)
        m_duration = end;
    return true;
}

void TrackSource::aimSound(int64_t time)
{
    m_soundTarget = av_rescale(time, m_facts.soundRate, kSecond);
}

bool TrackSource::takePicture(Picture &picture)
{
    Picture taken;
    while (m_video && m_video->take(taken)) {
        taken.frame = m_maker.make(*taken.frame);
        if (taken) {
            picture = std::move(taken);
            return true;
        }
    }
    return false;
}

ReadStep TrackSource::nextPicture(Picture &picture)
{
    while (!m_found) {
        Picture next;
        const bool more = takePicture(next);
        if (more && (next.time <= m_target || !m_last)) {
            m_last = std::move(next);
            continue;
        }
        m_found = true;
        m_following = std::move(next);
        picture = m_last;
        return picture ? ReadStep::Ready : ReadStep::End;
    }
    if (m_following)
        picture = std::move(m_following);
    else if (!takePicture(picture))
        return ReadStep::End;
    return ReadStep::Ready;
}

ReadStep TrackSource::nextSound(SoundRun &run)
{
    SoundRun taken;
    if (!m_sound || !m_sound->take(taken))
        return ReadStep::End;
    run.channels = m_facts.soundChannels;
    run.position = std::max(taken.position, m_soundTarget);
    run.samples.clear();
    for (int64_t i = run.position - taken.position; i < taken.length(); ++i) {
        const float *sample = taken.samples.data() + i * taken.channels;
        run.samples.push_back(sample[0]);
        run.samples.push_back(sample[taken.channels > 1 ? 1 : 0]);
    }
    return run.samples.empty() ? ReadStep::Working : ReadStep::Ready;
}

int64_t TrackSource::findEnd(bool ofSound, int64_t lastPicture, const std::function<bool()> &)
{
    return ofSound ? std::max(lastPicture, m_sound->lastTime()) : lastPicture;
}

void TrackSource::abort()
{
    const std::lock_guard lock(m_callMutex);
    m_aborted = true;
}
