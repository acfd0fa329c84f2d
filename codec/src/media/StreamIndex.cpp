#include "StreamIndex.h"

extern "C" {
#include <libavutil/avstring.h>
}

namespace {

/// A time before all others, in the ticks of any stream.
constexpr int64_t kBeforeAll = -(int64_t(1) << 50);

}  // namespace

const AVIndexEntry *StreamIndex::first() const
{
    return m_stream < 0 ? nullptr : avformat_index_get_entry(m_format.streams[m_stream], 0);
}

bool StreamIndex::beginsBy(int64_t timestamp) const
{
    return first() && first()->timestamp <= timestamp;
}

bool StreamIndex::leadsTo(const StreamIndex &other) const
{
    if (!first() || !other.first())
        return first() != nullptr;
    const AVRational ticks = m_format.streams[m_stream]->time_base;
    const AVRational otherTicks = m_format.streams[other.m_stream]->time_base;
    // An MP4 file is entered at the same time in each stream, others at one place for all.
    return av_compare_ts(first()->timestamp, ticks, other.first()->timestamp, otherTicks) <= 0 &&
           (first()->pos <= other.first()->pos || av_match_name("mp4", m_format.iformat->name));
}

bool StreamIndex::goTo(int64_t timestamp, int64_t latest) const
{
    return avformat_seek_file(&m_format, m_stream, INT64_MIN, timestamp, latest, 0) >= 0;
}

/// After several cuts the places are not in order, and only a time before all others leads to the
/// first. Without any, FFmpeg would search the whole file.
bool StreamIndex::goToFirst() const
{
    return first() && goTo(kBeforeAll, kBeforeAll);
}

bool StreamIndex::goToFirstKey() const
{
    return goToFirst() || (first() && goTo(kBeforeAll, INT64_MAX));
}
