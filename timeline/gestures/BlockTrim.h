#pragma once

#include <QtGlobal>

#include <algorithm>

class QMediaBlockChunk;
class QTrackView;
struct VXTLMediaTimeInfo;

/// Moves one end of a block. Neighbours, media, time 0, the fixed length and the block's own limits
/// stop it. They are looked up once: moving starts changes no ends, and the other way round, so a
/// gesture can trim any number of neighbours together.
class BlockTrim
{
public:
    /// `packedLater`: if this is the main track, its blocks are laid end to end afterwards, so its
    /// neighbours do not stop a block.
    BlockTrim(QMediaBlockChunk *block, const QTrackView &view, bool packedLater);

    // The times of the block when an end lies `change` from where it is in `from`, or as near as it
    // gets, in microseconds.
    VXTLMediaTimeInfo timesForStart(const VXTLMediaTimeInfo &from, qint64 change) const;
    VXTLMediaTimeInfo timesForEnd(const VXTLMediaTimeInfo &from, qint64 change) const;

    // Give the block these times, without telling anyone.
    void moveStart(const VXTLMediaTimeInfo &from, qint64 change) const;
    void moveEnd(const VXTLMediaTimeInfo &from, qint64 change) const;

    /// The least length that an edit may give a block of that duration. A split or a higher speed
    /// can leave it shorter than its minimum: it then gets no shorter, but no longer either.
    static qint64 minimumFor(qint64 duration, qint64 minimum)
    {
        return std::min(duration, minimum);
    }

private:
    qint64 withinLimits(qint64 duration, qint64 minimum) const;

    QMediaBlockChunk *m_block;
    bool m_hasMedia;
    bool m_rightAppend;       // the end may lie behind that of the media
    bool m_startsBeforeZero;  // until the track is packed again
    qint64 m_earliestStart;   // the neighbours
    qint64 m_latestEnd;
    qint64 m_fixedLength;
    qint64 m_minimum;
    qint64 m_maximum;  // 0 for none
};
