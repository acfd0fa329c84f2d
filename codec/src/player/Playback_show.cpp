#include "Guarded.h"
#include "OrvFrame.h"
#include "PixelFormats.h"
#include "Playback.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr int64_t kStill = 100000;          // a picture that stands longer is no moving picture
constexpr int64_t kDurationError = 100000;  // smaller differences are rounding
constexpr int64_t kSoundToStart = 100000;   // decoded before the clock runs
constexpr int64_t kPastBytes = 16 << 20;    // pictures kept for small steps back
constexpr int kMostPast = 12;

// In a drag.
constexpr auto kExactPatience = 40ms;  // an exact picture that comes sooner needs no stand-in
constexpr auto kStandInTime = 15ms;    // the least that one is shown for
constexpr auto kStandstill = 50ms;     // after this, one beyond the tolerance is better than none

int mostPast(const Picture &picture)
{
    const int64_t bytes = int64_t(picture.frame->width) * picture.frame->height * 3 / 2;
    return int(std::clamp<int64_t>(kPastBytes / bytes, 1, kMostPast));
}

}  // namespace

void Playback::show()
{
    guarded(0, [this] {
        showPictures();
        return 0;
    });
    const std::lock_guard lock(m_mutex);
    m_showing = false;
    m_changed.notify_all();
}

void Playback::showPictures()
{
    Lock lock(m_mutex);
    m_showThread = std::this_thread::get_id();
    m_showing = true;
    while (!m_closing) {
        const bool fresh = takePicture(lock);
        runClock();
        checkSound();
        if (m_shown && (fresh || m_snapshotAsked || m_receivers->asked())) {
            present(lock, fresh);
            continue;
        }
        checkEnd();
        searchLeftOut();
        takeLateStep();
        if (!m_closing)  // may have come while a stand-in was looked for
            m_showWake.wait_until(lock, nextEvent());
    }
}

bool Playback::takePicture(Lock &lock)
{
    if (m_picturesAim != m_aim && takeStandIn(lock))
        return true;
    if (m_picturesAim != m_aim)
        return false;
    if (m_shownAim == m_aim)
        return takeDuePicture();

    // The picture aimed for shows at once, whatever the clock says.
    m_shownAim = m_aim;
    m_changed.notify_all();
    if (m_next >= m_pictures.size())
        return false;
    showNext();
    if (!m_foundAnother && std::exchange(m_takesTimeOfPicture, false))
        m_target = m_shown.time;
    return true;
}

void Playback::showNext()
{
    m_shown = m_pictures[m_next++];
    m_shownAt = std::chrono::steady_clock::now();
    for (int past = mostPast(m_shown); int(m_next) > past + 1; --m_next)
        m_pictures.pop_front();
    m_decodeWake.notify_one();
}

bool Playback::takeDuePicture()
{
    const bool unpaced = m_playing && m_speed == 0;
    const int64_t now = currentTime();
    const auto due = [this, now](size_t index) {
        return index < m_pictures.size() && m_pictures[index].time <= now;
    };
    if (unpaced && m_next < m_pictures.size()) {
        showNext();
        m_target = std::max(m_target, m_shown.time);
        return true;
    }
    if (due(m_next)) {
        while (due(m_next + 1))
            ++m_next;  // too late
        showNext();
        return true;
    }

    // Overlays come and go on a picture that stands, too.
    const Instant instant = std::chrono::steady_clock::now();
    const bool repeated = m_running && m_shown && now - m_shown.time > kStill &&
                          instant - m_shownAt >= std::chrono::microseconds(facts().repeat);
    if (repeated)
        m_shownAt = instant;
    return repeated;
}

bool Playback::takeStandIn(Lock &lock)
{
    const Instant now = std::chrono::steady_clock::now();
    if (!m_drag || now - m_waitingSince < kExactPatience || now - m_shownAt < kStandInTime)
        return false;
    // Only what is nearer than the picture on the screen, so that it never runs the wrong way.
    const int64_t target = m_target;
    int64_t distance = m_shown ? m_shown.distanceTo(target) : INT64_MAX;
    if (now - m_shownAt < kStandstill && m_drag->tolerance() < distance)
        distance = m_drag->tolerance() + 1;
    lock.unlock();
    Picture picture = m_source->trail().nearest(target, distance);
    lock.lock();
    if (!picture)
        return false;
    m_shown = std::move(picture);
    m_shownAt = now;
    m_overlayTime = m_target;
    return true;
}

void Playback::runClock()
{
    if (m_running || !m_playing || m_atEnd || m_speed == 0 || m_shownAim != m_aim)
        return;
    const double speed = m_speed / 100.0;
    if (usesSound() && !m_sound.holds(m_sound.positionOf(m_target + kSoundToStart)))
        return;
    m_running = true;
    m_decodeWake.notify_one();  // sound is used up from now on
    if (usesSound())
        m_output.start(m_target, speed);
    else
        m_clock.run(m_target, speed);
}

void Playback::checkSound()
{
    if (m_running && usesSound() && (m_device == Device::Failed || m_output.overdue()))
        m_output.leaveBehind();
}

/// A pause may fall into what was left out to make up for lost time.
void Playback::searchLeftOut()
{
    if (m_shownAim == m_aim && isLate() && !comesToTarget())
        aimAnew();
}

void Playback::checkEnd()
{
    if (!m_playing || m_atEnd || m_shownAim != m_aim || !allDecoded() ||
        m_next < m_pictures.size() || endInDoubt())
        return;
    // Without pictures and without sound there is nothing to measure by.
    int64_t end = m_shown ? m_shown.time + m_shown.duration : usesSound() ? 0 : m_duration;
    if (missesTarget())
        end = m_target;  // the picture is still that of another place
    if (usesSound())
        end = std::max(end, m_sound.timeOf(m_sound.end()));
    end = std::max(end, m_end.value_or(0));
    if (m_speed != 0 && (!m_running || m_clock.now() < end))
        return;
    stopClock();
    if (m_brokenOff) {
        // The rest is there, and can be reached when the disk or the network is back.
        m_target = std::min(end, m_duration);
        m_atEnd = !awaitsMore();
        m_decodeWake.notify_one();
        return;
    }
    // Containers promise more than they hold when they were cut off.
    if (std::abs(m_duration - end) > kDurationError)
        m_duration = end;
    m_target = m_duration;
    m_atEnd = true;
}

int64_t Playback::overlayTime()
{
    if (m_shownAim != m_aim)
        return m_overlayTime;  // the picture still belongs to the time before
    m_overlayTime = m_target;
    if (m_playing) {
        const int64_t now = currentTime();
        m_overlayTime = std::max(m_target, now - m_shown.time > kStill ? now : m_shown.time);
    }
    return m_overlayTime;
}

Playback::Instant Playback::nextEvent() const
{
    const Instant now = std::chrono::steady_clock::now();
    if (m_drag && m_shownAim != m_aim)
        return now + 5ms;  // to look for a stand-in
    if (!m_running)
        return now + 1h;
    Instant next = now + 40ms;  // to look after stills, the device and the end
    if (m_next < m_pictures.size() && m_picturesAim == m_aim)
        next = std::min(next, m_clock.whenAt(m_pictures[m_next].time));
    return std::max(next, now + 200us);
}

void Playback::present(Lock &lock, bool toEveryone)
{
    const Picture picture = m_shown;
    const int64_t time = overlayTime();
    const bool snapshot = m_snapshotAsked;
    lock.unlock();
    compose(picture, time);
    OrvFrame frame(*m_composed, picture.time, picture.duration);
    m_receivers->deliver(frame, toEveryone);
    lock.lock();
    if (!snapshot)
        return;
    m_snapshot = m_composed;
    m_snapshotAsked = false;
    m_changed.notify_all();
}

void Playback::compose(const Picture &picture, int64_t time)
{
    const uint64_t revision = m_scene->revision();
    if (m_composed && m_composedFrom == picture.frame && m_composedTime == time &&
        m_composedRevision == revision)
        return;
    m_composedFrom = picture.frame;
    m_composedTime = time;
    m_composedRevision = revision;
    m_composed = picture.frame;

    const AVFrame &clean = *picture.frame;
    FramePointer copy = m_pool.frame(AVPixelFormat(clean.format), clean.width, clean.height);
    if (!copy)
        return;
    av_image_copy(copy->data, copy->linesize, const_cast<const uint8_t **>(clean.data),
                  clean.linesize, AVPixelFormat(clean.format), clean.width, clean.height);
    PictureView view{deliveredPixelFormat(clean), clean.width, clean.height, {}, {},
                     facts().pixelAspect};
    std::copy_n(copy->data, 4, view.planes);
    std::copy_n(copy->linesize, 4, view.lineSizes);
    if (m_scene->draw(view, time))
        m_composed = std::move(copy);
}
