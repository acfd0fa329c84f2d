#include "ClipWriter.h"

#include "PictureLane.h"
#include "SoundLane.h"

ClipWriter::ClipWriter(Clip &clip, OutputWriter &writer, const Place &place, JobControl &control)
    : m_clip(clip)
    , m_place(place)
    , m_control(control)
{
    if (writer.pictures()) {
        m_streams.push_back({std::make_unique<PictureLane>(clip, writer, place.offset),
                             clip.settings.pictureSpeed, place.isSegment});
    }
    if (writer.sound()) {
        m_streams.push_back({std::make_unique<SoundLane>(clip, writer, place.offset),
                             clip.settings.soundEffects.speed,
                             place.isSegment || writer.hasBackground()});
    }
}

std::optional<int64_t> ClipWriter::write()
{
    while (Stream *stream = behind()) {
        if (!m_control.proceed() || !fillUp(stream->lane->time()))
            return std::nullopt;
        tellProgress(*stream);
        step(*stream);
    }
    int64_t end = m_place.offset;
    bool hasContent = false;
    for (const Stream &stream : m_streams) {
        end = std::max(end, stream.lane->time());
        hasContent = hasContent || stream.lane->hasContent();
    }
    if (!m_clip.pictures && !m_clip.sound) {
        // The output takes none of its streams; it still has its time.
        end +=
            av_rescale(m_clip.range.lengthIn(m_clip.duration), 100, m_clip.settings.pictureSpeed);
        hasContent = end > m_place.offset;
    }
    return hasContent && fillUp(end) ? std::optional(end) : std::nullopt;
}

/// Of those that have not ended; null without one.
ClipWriter::Stream *ClipWriter::behind()
{
    Stream *found = nullptr;
    for (Stream &stream : m_streams) {
        if (!stream.hasEnded && (!found || stream.lane->time() < found->lane->time()))
            found = &stream;
    }
    return found;
}

void ClipWriter::step(Stream &stream)
{
    const auto moves = [](Stream &one) {
        const ReadStep step = one.hasEnded ? ReadStep::Full : one.lane->step();
        one.hasEnded = one.hasEnded || step == ReadStep::End;
        return step != ReadStep::Full;
    };
    // Whoever pushes frames may wait for those of the other track to be taken.
    if (!moves(stream) && std::none_of(m_streams.begin(), m_streams.end(), moves))
        m_control.awaitNews();
}

/// False after a failure or a stop.
bool ClipWriter::fillUp(int64_t until)
{
    for (Stream &stream : m_streams) {
        while (stream.hasEnded && stream.isFilledUp && stream.lane->fill(until) != ReadStep::End) {
            if (!m_control.proceed())
                return false;
        }
    }
    return !hasFailed();
}

bool ClipWriter::hasFailed() const
{
    return m_clip.hasFailed() ||
           std::any_of(m_streams.begin(), m_streams.end(),
                       [](const Stream &stream) { return stream.lane->hasFailed(); });
}

void ClipWriter::tellProgress(const Stream &stream)
{
    const int64_t done = av_rescale(stream.lane->time() - m_place.offset, stream.speed, 100);
    m_done = std::max(m_done, std::min(done, m_clip.range.lengthIn(m_clip.duration)));
    m_control.setDone(m_place.doneBefore + m_done);
}
