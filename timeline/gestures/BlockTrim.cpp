#include "BlockTrim.h"

#include "BlockTimes.h"
#include "QTLHeadTailEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"

#include <algorithm>
#include <limits>

namespace {

constexpr qint64 kAnyEarly = std::numeric_limits<qint64>::min();
constexpr qint64 kAnyLate = std::numeric_limits<qint64>::max();

/// Where the blocks to the left end that the start could reach. One that ends with the block, or
/// later, lies beneath all of it and stops nothing.
qint64 endOfPrevious(const QTrackItemChunk &track, const QMediaBlockChunk &block)
{
    const qint64 start = block.getBlockStartTime();
    const qint64 blockEnd = endOf(block);
    const std::vector<TrackTimeIndex::Entry> &entries = track.timeIndex().entries();
    auto entry = std::partition_point(entries.begin(), entries.end(),
                                      [start](const auto &e) { return e.start <= start; });
    qint64 end = kAnyEarly;
    while (entry != entries.begin() && (--entry)->latestEnd > end) {
        if (entry->block != &block && entry->end < blockEnd)
            end = std::max(end, entry->end);
    }
    return end;
}

}  // namespace

BlockTrim::BlockTrim(QMediaBlockChunk *block, const QTrackView &view, bool packedLater)
    : m_block(block)
    , m_hasMedia(!block->stretchEnable())
    , m_rightAppend(view.getRightAppendEnable())
    , m_startsBeforeZero(false)
    , m_earliestStart(kAnyEarly)
    , m_latestEnd(kAnyLate)
    , m_fixedLength(view.fixedTimeLenght())
    // Effects that follow the length of their block do not limit it.
    , m_minimum(block->getMinimumDurationNoEffect(
          !view.headTailFilter()->getIsChangeRatioFollowParent(block)))
    , m_maximum(block->getMaximumDuration())
{
    const auto *track = static_cast<const QTrackItemChunk *>(block->getParent());
    if (!track)
        return;
    m_startsBeforeZero = track->getIsMainTrack() && !track->isFixedMainTrack();
    if (packedLater && track->getIsMainTrack())
        return;
    m_earliestStart = endOfPrevious(*track, *block);
    if (const QMediaBlockChunk *next = track->getNextLocationNode(block))
        m_latestEnd = next->getBlockStartTime();
}

VXTLMediaTimeInfo BlockTrim::timesForStart(const VXTLMediaTimeInfo &from, qint64 change) const
{
    const qint64 end = from.start + from.duration;
    qint64 duration = from.duration - change;
    if (m_hasMedia)
        duration = std::min(duration, from.duration + from.trimLeft);
    if (end - duration < m_earliestStart)
        duration = end - m_earliestStart;
    // Something of the media stays before what is appended to it.
    const qint64 appended = m_rightAppend && duration < from.rightAppend ? from.rightAppend : 0;
    duration = withinLimits(duration, minimumFor(from.duration, m_minimum + appended));
    if (!m_startsBeforeZero)
        duration = std::min(duration, end);
    return m_block->timesBetween(from, end - duration, end);
}

VXTLMediaTimeInfo BlockTrim::timesForEnd(const VXTLMediaTimeInfo &from, qint64 change) const
{
    qint64 duration = from.duration + change;
    if (m_hasMedia && !m_rightAppend)
        duration = std::min(duration, from.duration + from.trimRight);
    if (from.start + duration > m_latestEnd)
        duration = m_latestEnd - from.start;
    duration = withinLimits(duration, minimumFor(from.duration, m_minimum));
    if (m_fixedLength > 0) {
        // A line that begins behind the end of the video can only get shorter.
        const qint64 room = m_fixedLength - from.start;
        duration = std::min(duration, room > 0 ? room : from.duration);
    }
    return m_block->timesBetween(from, from.start, from.start + duration);
}

void BlockTrim::moveStart(const VXTLMediaTimeInfo &from, qint64 change) const
{
    m_block->setTimes(timesForStart(from, change));
}

void BlockTrim::moveEnd(const VXTLMediaTimeInfo &from, qint64 change) const
{
    m_block->setTimes(timesForEnd(from, change));
}

qint64 BlockTrim::withinLimits(qint64 duration, qint64 minimum) const
{
    duration = std::max(duration, minimum);
    return m_maximum > 0 ? std::min(duration, m_maximum) : duration;
}
