#include "Playback.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr int64_t kSoundAhead = 300000;  // decoded before it is needed
constexpr int64_t kSoundShort = 100000;  // less than this comes before pictures
constexpr int64_t kAheadBytes = 40 << 20;
constexpr int kMostAhead = 6;  // pictures

constexpr auto kBetweenAttempts = 200ms;  // to read what could not be read

// A drag backwards, in microseconds of the hand's time.
constexpr double kForesight = 800000;  // enough to decode a long group of pictures
constexpr double kPace = 50000;        // from one stand-in to the next

constexpr int64_t kFinestTrail = 85000;  // two pictures of a film, which a search may leave out

int mostAhead(const FrameSource::Facts &facts)
{
    const int64_t bytes = std::max(int64_t(facts.width) * facts.height * 3 / 2, int64_t(1));
    return int(std::clamp<int64_t>(kAheadBytes / bytes, 3, kMostAhead));
}

}  // namespace

void Playback::decode()
{
    Lock lock(m_mutex);
    while (!m_closing) {
        if (followAim(lock))
            continue;
        switch (nextWork()) {
        case Work::Picture:
            decodePicture(lock);
            break;
        case Work::Sound:
            decodeSound(lock);
            break;
        case Work::End:
            findEnd(lock);
            break;
        case Work::Again:
            readAgain(lock);
            break;
        case Work::Nothing:
            // Nobody tells when a hand comes to rest, or when sound has been played.
            m_decodeWake.wait_for(lock, m_workAim != m_aim         ? 10ms
                                        : m_running && usesSound() ? 50ms
                                                                   : 1h);
        }
    }
}

/// True when the work has changed.
bool Playback::followAim(Lock &lock)
{
    if (m_workAim == m_aim || finishesFirst())
        return false;
    const std::optional<int64_t> gap = gapOnTheWay();
    if (!gap || *gap == m_target)
        takeAim(lock, m_aim, m_target);
    else if (m_workAim != kNoAim || m_workTarget != *gap)
        takeAim(lock, kNoAim, *gap);
    else
        return false;
    return true;
}

/// Where a drag backwards will next find no stand-in. Decoding begins at a key frame and runs
/// against such a drag, so it has to begin well before the drag gets there.
std::optional<int64_t> Playback::gapOnTheWay() const
{
    const double speed = m_drag ? -m_drag->speed() : 0;
    if (speed <= 0)
        return std::nullopt;
    const auto way = [this, speed](double time) {
        return int64_t(std::min(speed * time, double(m_target)));
    };
    return m_source->trail().gapBefore(m_target, m_target - way(kForesight),
                                       std::max(way(kPace), kFinestTrail));
}

bool Playback::finishesFirst() const
{
    // While dragging, targets come faster than pictures can be found. Each search may go on until
    // it has a first picture, or nothing would be seen before the end.
    return m_drag && m_searching && m_source->settingOut() &&
           std::chrono::steady_clock::now() - m_searchStart < 500ms;
}

bool Playback::reusePictures(int64_t time)
{
    const auto after =
        std::upper_bound(m_pictures.begin(), m_pictures.end(), time,
                         [](int64_t time, const Picture &picture) { return time < picture.time; });
    const bool known = after != m_pictures.begin() &&
                       (after != m_pictures.end() || (m_picturesEnded && !m_brokenOff));
    if (!known && !m_standingIn)
        return false;
    m_next = size_t(std::max<ptrdiff_t>(after - m_pictures.begin(), 1)) - 1;
    return true;
}

void Playback::takeAim(Lock &lock, uint64_t aim, int64_t target)
{
    if (m_workAim != aim)
        m_attempts = 0;
    m_workAim = aim;
    m_workTarget = target;
    const bool useless = m_anew || m_hurried;  // what has been decoded
    m_standingIn = m_drag && m_source->refills() && !useless && !m_pictures.empty();
    const bool anew = useless || (m_source->refills() && !m_standingIn);
    m_anew = m_hurried = m_needsRoom = m_soundWaits = m_foundAnother = false;
    m_end.reset();
    const bool withSound = usesSound();
    const int64_t position = m_sound.positionOf(target);
    const bool soundHeld = !withSound || m_sound.holds(position);
    const bool soundReachable =
        !withSound || m_standingIn || position >= m_sound.start() || (m_searching && !m_soundTaken);

    const bool decoded = !anew && soundReachable && reusePictures(target);
    const bool brokenOff = std::exchange(m_brokenOff, m_brokenOff && decoded);
    m_searching = !decoded;
    std::deque<Picture> dropped;  // freed without the lock, which takes a while
    if (m_searching) {
        dropped.swap(m_pictures);
        m_next = 0;
        m_picturesEnded = false;
        m_searchStart = std::chrono::steady_clock::now();
    }

    lock.unlock();
    dropped.clear();
    bool moved = false;
    if (!decoded) {
        m_source->wantSound(withSound);
        moved = m_source->aim(target, anew || brokenOff || !soundReachable);
    }
    const bool soundElsewhere = moved || !soundHeld;
    if (soundElsewhere)
        m_source->aimSound(target);
    const int64_t duration = m_source->duration();
    lock.lock();
    if (duration != facts().duration)
        m_duration = duration;

    if (moved)
        m_soundTaken = false;
    if (soundElsewhere) {
        m_sound.clear(position);
        m_soundEnded = false;
    }
    if (decoded) {
        m_picturesAim = m_workAim;
        m_showWake.notify_one();
    }
}

Playback::Work Playback::nextWork() const
{
    if (m_searching)
        return m_needsRoom ? Work::Sound : Work::Picture;
    if (m_workAim != m_aim)
        return Work::Nothing;
    if (awaitsMore() && !m_running)
        return Work::Again;
    const bool moreSound = usesSound() && !m_soundEnded && !m_soundWaits;
    int64_t next = m_sound.positionOf(currentTime());
    if (m_running)
        next = std::max(next, m_output.position());  // some devices hold more than is kept ready
    const int64_t ahead = m_sound.end() - next;
    if (moreSound && (m_needsRoom || ahead < m_sound.positionOf(kSoundShort)))
        return Work::Sound;
    if (!m_picturesEnded && int(m_pictures.size() - m_next) < mostAhead(facts()))
        return Work::Picture;
    if (moreSound && ahead < m_sound.positionOf(kSoundAhead))
        return Work::Sound;
    return m_playing && allDecoded() && endInDoubt() ? Work::End : Work::Nothing;
}

int Playback::hurry() const
{
    if (m_searching || !m_running || m_pictures.empty())
        return 0;
    const Picture &last = m_pictures.back();
    const int64_t late = m_clock.now() - last.time;
    // A few long pictures are soon made up for.
    const int64_t tooLate = std::max<int64_t>(1000000, 10 * last.duration);
    return late > tooLate ? 2 : late > 2 * last.duration ? 1 : 0;
}

void Playback::decodePicture(Lock &lock)
{
    const int level = hurry();
    const int64_t now = currentTime();
    m_hurried = m_hurried || level > 0;
    m_source->trail().setFocus(now, m_drag ? m_drag->speed() : 0);
    lock.unlock();
    Picture picture;
    m_source->setHurry(level, now);
    const ReadStep step = m_source->nextPicture(picture);
    lock.lock();

    m_soundWaits = false;
    if (step == ReadStep::Working)
        return;
    if (step == ReadStep::Full) {
        m_needsRoom = true;
        return;
    }
    if (step == ReadStep::Ready) {
        if (m_searching)
            m_foundAnother =
                m_source->isBrokenOff() && picture.time + picture.duration <= m_workTarget;
        else
            m_attempts = 0;
        m_pictures.push_back(std::move(picture));
    } else {
        m_picturesEnded = true;
        m_leftOutAtEnd = picture.leftOut;
        m_brokenOff = m_source->isBrokenOff();
    }
    if (m_searching) {
        m_searching = false;
        m_picturesAim = m_workAim;
    }
    m_changed.notify_all();
    m_showWake.notify_one();
}

void Playback::decodeSound(Lock &lock)
{
    lock.unlock();
    SoundRun run;
    const ReadStep step = m_source->nextSound(run);
    lock.lock();
    m_needsRoom = false;
    m_soundTaken = true;
    if (step == ReadStep::Ready) {
        if (m_playing)
            m_attempts = 0;
        m_sound.append(std::move(run));
        m_sound.trim(m_sound.positionOf(currentTime()));
    } else if (step == ReadStep::End) {
        m_soundEnded = true;
        m_brokenOff = m_source->isBrokenOff();
        m_sound.setEnded();
    } else if (step == ReadStep::Full) {
        // Silence, until the pictures that lie before the next sound have been taken.
        m_soundWaits = true;
        m_sound.setEnded();
    }
    if (m_playing && !m_running)
        m_showWake.notify_one();
}

void Playback::findEnd(Lock &lock)
{
    int64_t end = m_duration;
    if (!m_pictures.empty()) {
        const int64_t last = m_pictures.back().time;
        const bool ofSound = leavesSoundOut();
        lock.unlock();
        end = m_source->findEnd(ofSound, last, [this] {
            const std::lock_guard changing(m_mutex);
            return m_workAim != m_aim;
        });
        lock.lock();
    }
    m_end = std::min(end, m_duration);
    m_brokenOff = m_source->isBrokenOff();
    m_showWake.notify_one();
}

/// The disk or the network may be back.
void Playback::readAgain(Lock &lock)
{
    const int attempts = m_attempts;
    const auto isOver = [this, attempts] {
        return m_closing || m_workAim != m_aim || m_attempts != attempts || !awaitsMore();
    };
    const auto pause = kBetweenAttempts * (1 << std::clamp(attempts - kMostAttempts, 0, 10));
    if (attempts > 0 && m_decodeWake.wait_for(lock, pause, isOver))
        return;
    ++m_attempts;
    m_atEnd = false;
    m_anew = true;
    m_shownAim = m_picturesAim = kNoAim;  // what is found shows at once
    takeAim(lock, m_aim, currentTime());
}
