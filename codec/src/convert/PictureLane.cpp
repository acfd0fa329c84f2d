#include "PictureLane.h"

#include <utility>

namespace {

// Many containers count in milliseconds. A shorter picture, as a trim may leave, gives its time to
// the next one.
constexpr int64_t kShortestPicture = 1000;

}  // namespace

PictureLane::PictureLane(Clip &clip, OutputWriter &writer, int64_t offset)
    : m_clip(clip)
    , m_writer(writer)
    , m_encoder(*writer.pictures())
    , m_offset(offset)
    , m_until(offset)
    , m_isSourceDone(!clip.pictures)
{
    if (!clip.pictures)
        return;
    clip.pictures->aim(clip.range.start);
    m_hasFailed = !m_shaper.open(clip.pictures->facts(), clip.settings.crop,
                                 clip.settings.pictureEffects, m_encoder.size()) ||
                  (clip.subtitle && !clip.subtitle->begin(m_encoder.size()));
}

int64_t PictureLane::outputTime(int64_t time) const
{
    const TimeRange &range = m_clip.range;
    return m_offset + av_rescale(std::clamp(time, range.start, range.end) - range.start, 100,
                                 m_clip.settings.pictureSpeed);
}

int64_t PictureLane::time() const
{
    const bool isWriting = m_shown && ticksDue(m_until) > 0;
    return isWriting ? m_encoder.timeOf(m_encoder.position()) : m_until;
}

/// For how many ticks the next picture has to be written on the way to the time; 0 when it is
/// there.
int64_t PictureLane::ticksDue(int64_t until) const
{
    const int64_t ticks = m_encoder.tickAt(until) - m_encoder.position();
    if (m_encoder.isConstant())
        return ticks > 0 ? 1 : 0;
    return ticks >= m_encoder.tickAt(kShortestPicture) ? ticks : 0;
}

ReadStep PictureLane::step()
{
    if (m_hasFailed)
        return ReadStep::End;
    if (const int64_t ticks = m_shown ? ticksDue(m_until) : 0)
        return write(ticks);
    if (m_isSourceDone) {
        // A range that is shorter than a tick still gives one picture.
        const int64_t shortest = std::max<int64_t>(m_encoder.tickAt(kShortestPicture), 1);
        return m_shown && m_encoder.position() == 0 ? write(shortest) : ReadStep::End;
    }
    if (m_following) {
        m_shown = std::exchange(m_following, {});
        m_shaped.reset();
    }
    Picture next;
    const ReadStep step = m_clip.pictures->next(next);
    if (step == ReadStep::Working || step == ReadStep::Full)
        return step;
    if (step == ReadStep::Ready && next.time < m_clip.range.end)
        take(std::move(next));
    else
        takeEnd(step == ReadStep::Ready);
    return ReadStep::Working;
}

void PictureLane::take(Picture next)
{
    const int64_t time = outputTime(next.time);
    m_hasContent = m_hasContent || next.time >= m_clip.range.start;
    if (m_shown) {
        m_until = std::max(m_until, time);
        m_following = std::move(next);
    } else {
        m_encoder.skipTo(m_encoder.tickAt(time));
        m_shown = std::move(next);
    }
}

/// `goesOn`: the input has further pictures after the range.
void PictureLane::takeEnd(bool goesOn)
{
    m_isSourceDone = true;
    if (!m_shown)
        return;
    const int64_t end = goesOn ? m_clip.range.end : m_shown.time + m_shown.duration;
    m_hasContent = m_hasContent || end > m_clip.range.start;
    m_until = std::max(m_until, outputTime(end));
}

ReadStep PictureLane::fill(int64_t until)
{
    const int64_t ticks = m_hasFailed ? 0 : ticksDue(until);
    return ticks > 0 ? write(ticks) : ReadStep::End;
}

ReadStep PictureLane::write(int64_t ticks)
{
    if (!m_shaped) {
        m_shaped = m_shown ? m_shaper.shape(*m_shown.frame)
                           : PictureShaper::plain(m_pool, m_encoder.size(), 0xFF000000);
    }
    const OverlayLayer *subtitle = nullptr;
    if (m_clip.pictures && m_clip.subtitle) {
        // Half a tick early or late must not decide whether a line shows with its first picture.
        const int64_t elapsed = m_encoder.timeOf(m_encoder.position()) - m_offset;
        const int64_t time =
            m_clip.range.start + av_rescale(elapsed, m_clip.settings.pictureSpeed, 100);
        const bool isOwnTick = m_encoder.position() == m_encoder.tickAt(outputTime(m_shown.time));
        subtitle = &m_clip.subtitle->layerAt(
            m_clip.inputTime(isOwnTick ? std::max(m_shown.time, m_clip.range.start) : time));
    }
    // Handed over when it is not needed again, so that drawing needs no copy.
    const bool isLastUse = m_following && m_encoder.position() + ticks >= m_encoder.tickAt(m_until);
    FramePointer picture(isLastUse || !m_shaped ? m_shaped.release()
                                                : av_frame_clone(m_shaped.get()));
    m_hasFailed = !m_writer.writePicture(std::move(picture), subtitle, ticks);
    return m_hasFailed ? ReadStep::End : ReadStep::Ready;
}
