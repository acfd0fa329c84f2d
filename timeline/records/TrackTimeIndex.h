#pragma once

#include "QTreeNode.h"

#include <vector>

class QMediaBlockChunk;
class QTrackItemChunk;

/// Finds the blocks of one track by time, in microseconds. Belongs to its track, which reports
/// every change of its children; the next query does the work. Few changes are fitted in one by
/// one, so edits and queries may alternate; after many the index is built anew. GUI thread only.
class TrackTimeIndex
{
public:
    struct Entry
    {
        qint64 start;
        qint64 end;
        qint64 latestEnd;  // the greatest end up to this entry
        quint64 order;     // rises with the order of the children
        QMediaBlockChunk *block;
    };

    explicit TrackTimeIndex(const QTrackItemChunk &track);

    void childChanged(QTreeNode *child, QTreeNode::ChildChange change);

    /// All blocks by start, then in the order of the children. Valid until the next change.
    const std::vector<Entry> &entries();

    /// Blocks that touch the span, its ends included, in the order of the children. Who thinks in
    /// pixels widens the span by a few of them and tests the candidates exactly.
    std::vector<QMediaBlockChunk *> blocksTouching(qint64 from, qint64 to);
    /// Whether a block covers a part of the span; blocks that only touch it do not.
    bool isOccupied(qint64 from, qint64 to, const QMediaBlockChunk *except = nullptr);

    // By start; among equal starts the first child. Null when there is none.
    QMediaBlockChunk *first();
    QMediaBlockChunk *last();
    QMediaBlockChunk *startingAfter(qint64 time);
    QMediaBlockChunk *startingBefore(qint64 time);

    /// The block with exactly these times: among several the one with `identity`, else the first
    /// child. Null when none has them.
    QMediaBlockChunk *findBlock(qint64 start, qint64 duration, quint64 identity);
    /// The same for the start alone.
    QMediaBlockChunk *findBlockAt(qint64 start, quint64 identity);

    /// Where the last block ends; 0 for an empty track.
    qint64 largestEnd();

private:
    struct Change
    {
        QTreeNode *child;  // deleted by now if it was removed
        QTreeNode::ChildChange change;
        qint64 start;  // where the child most likely has its entry
    };
    using Iterator = std::vector<Entry>::iterator;

    void update();
    void rebuild();
    void apply(const Change &change);
    Iterator findEntry(const Change &change);
    void insert(QMediaBlockChunk *block, quint64 order);
    void sumUpEnds(Iterator changed);
    /// The first entry that starts at `time` or later.
    Iterator firstFrom(qint64 time);

    const QTrackItemChunk &m_track;  // owns the index
    std::vector<Entry> m_entries;
    std::vector<Change> m_changes;  // since the last query, never more than a few
    quint64 m_nextOrder = 0;
    bool m_stale = true;  // the entries are to be built anew
};
