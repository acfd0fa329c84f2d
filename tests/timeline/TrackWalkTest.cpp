#include "QTrackManager.h"
#include "RegisterTest.h"
#include "TreeRange.h"

#include <QTest>

#include <algorithm>
#include <random>

namespace {

using Records = std::vector<IBaseChunk *>;

qint64 startOf(const IBaseChunk *record)
{
    return static_cast<const QMediaBlockChunk *>(record)->getBlockStartTime();
}

/// The order of blocks as it is defined: each goes before the first one that it precedes.
template <class Precedes>
Records insertedOneByOne(const QTrackItemChunk &track, Precedes precedes)
{
    Records list;
    for (IBaseChunk *block : *track.getChildrenList())
        list.insert(std::upper_bound(list.begin(), list.end(), block, precedes), block);
    return list;
}

Records sortedByStart(const QTrackItemChunk &track, bool ascending)
{
    return insertedOneByOne(track, [ascending](const IBaseChunk *a, const IBaseChunk *b) {
        if (startOf(a) != startOf(b))
            return ascending ? startOf(a) < startOf(b) : startOf(a) > startOf(b);
        return ascending ? a->GetCheck() > b->GetCheck() : a->GetCheck() < b->GetCheck();
    });
}

Records sortedByCheck(const QTrackItemChunk &track, bool ascending)
{
    return insertedOneByOne(track, [ascending](const IBaseChunk *a, const IBaseChunk *b) {
        if (a->GetCheck() != b->GetCheck())
            return a->GetCheck() < b->GetCheck();
        return ascending ? startOf(a) < startOf(b) : startOf(a) > startOf(b);
    });
}

/// The first child among those that `fits` accepts and none of which is `better`.
template <class Fits, class Better>
QMediaBlockChunk *best(const QTrackItemChunk &track, Fits fits, Better better)
{
    QMediaBlockChunk *found = nullptr;
    for (QMediaBlockChunk *block : blocksOf(track)) {
        if (fits(startOf(block)) && (!found || better(startOf(block), startOf(found))))
            found = block;
    }
    return found;
}

}  // namespace

/// Random edits of a timeline. Now and then its counters and every query by time are compared with
/// what a plain walk over all blocks finds.
class TrackWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void walk();

private:
    int below(int limit) { return int(m_random() % unsigned(limit)); }
    QTrackItemChunk *anyTrack();
    void change();
    void compare(const QTrackItemChunk &track);
    void compareQueries(const QTrackItemChunk &track, qint64 from, qint64 to);

    std::mt19937 m_random{7};
    QTrackManager m_manager;
};

QTrackItemChunk *TrackWalkTest::anyTrack()
{
    const auto row = unsigned(below(m_manager.getTrackCount()));
    return static_cast<QTrackItemChunk *>(m_manager.trackChunks()->getChildren(row));
}

void TrackWalkTest::change()
{
    QTrackItemChunk *track = anyTrack();
    const int count = track->getChildrenCount();
    auto *block = count == 0
                      ? nullptr
                      : static_cast<QMediaBlockChunk *>(track->getChildren(unsigned(below(count))));
    // Few different times, so that many blocks start or end together.
    const qint64 time = below(30);
    const int kind = below(100);
    if (kind < 30 || !block) {
        m_manager.creatAddBlockChunk(track, 1 + below(6), time - 2, MediaText, 0, 0);
    } else if (kind < 45) {
        m_manager.removeBlockChunk(track, block, true);
        delete block;
    } else if (kind < 60) {
        block->setBlockStartTime(time);
    } else if (kind < 70) {
        block->setBlockDuration(1 + below(6));
    } else if (kind < 85) {
        block->SetCheck(below(2) * 2);
    } else if (kind < 95) {
        const int state = block->GetCheck();
        m_manager.removeBlockChunk(track, block, false);
        m_manager.addTrackBlockChunk(anyTrack(), block);
        block->SetCheck(state);
    } else if (kind < 97) {
        m_manager.swapTrackItem(track, anyTrack());
    } else if (kind < 98) {
        m_manager.deleteSelectBlockChunk();
    } else {
        track->setCheckAllItem(below(2));
    }
}

void TrackWalkTest::compare(const QTrackItemChunk &track)
{
    const Records &blocks = *track.getChildrenList();
    const auto selected = std::count_if(blocks.begin(), blocks.end(),
                                        [](const IBaseChunk *b) { return b->GetCheck() == 2; });
    QCOMPARE(track.getCheckCount(), int(selected));
    QCOMPARE(track.getFileCount(), int(blocks.size()));

    Records list;
    for (const bool ascending : {true, false}) {
        track.getLocationSortList(list, ascending);
        QCOMPARE(list, sortedByStart(track, ascending));
        track.getMainLocationSortList(list, ascending);
        QCOMPARE(list, sortedByCheck(track, ascending));
    }
    const auto any = [](qint64) {
        return true;
    };
    QCOMPARE(track.getFirstLocationNode(), best(track, any, std::less<>()));
    QCOMPARE(track.getLastLocationNode(), best(track, any, std::greater<>()));
    for (QMediaBlockChunk *block : blocksOf(track)) {
        const qint64 start = startOf(block);
        const auto isLater = [start](qint64 other) {
            return other > start;
        };
        const auto isEarlier = [start](qint64 other) {
            return other < start;
        };
        QCOMPARE(track.getNextLocationNode(block), best(track, isLater, std::less<>()));
        QCOMPARE(track.getPreviousLocationNode(block), best(track, isEarlier, std::greater<>()));
        QCOMPARE(track.blockWithIdentity(block->identity()), block);
    }
    const qint64 from = below(35) - 2;
    compareQueries(track, from, from + below(8));
}

void TrackWalkTest::compareQueries(const QTrackItemChunk &track, qint64 from, qint64 to)
{
    std::vector<QMediaBlockChunk *> touching;
    std::vector<QMediaBlockChunk *> sameTimes;
    bool occupied = false;
    qint64 largestEnd = 0;
    for (QMediaBlockChunk *block : blocksOf(track)) {
        const qint64 start = startOf(block);
        const qint64 end = start + block->getBlockDuration();
        largestEnd = std::max(largestEnd, end);
        if (start <= to && end >= from)
            touching.push_back(block);
        if (start < to && end > from)
            occupied = true;
        if (start == from && end == to)
            sameTimes.push_back(block);
    }
    TrackTimeIndex &index = track.timeIndex();
    QCOMPARE(index.blocksTouching(from, to), touching);
    QCOMPARE(index.isOccupied(from, to), occupied);
    QCOMPARE(index.largestEnd(), largestEnd);
    QCOMPARE(index.findBlock(from, to - from, 0), sameTimes.empty() ? nullptr : sameTimes.front());
    for (QMediaBlockChunk *block : sameTimes) {
        QCOMPARE(index.findBlock(from, to - from, block->identity()), block);
        QCOMPARE(index.findBlockAt(from, block->identity()), block);
    }
}

void TrackWalkTest::walk()
{
    for (int row = 0; row < 3; ++row)
        m_manager.insertTrack(m_manager.creatTrackItem(), row);
    for (int step = 0; step < 10000; ++step) {
        change();
        if (below(3) > 0)
            continue;  // let changes gather
        compare(*anyTrack());
        if (QTest::currentTestFailed())
            return;
        int selected = 0;
        for (const QTrackItemChunk *track : tracksOf(*m_manager.trackChunks())) {
            for (const QMediaBlockChunk *block : blocksOf(*track))
                selected += block->GetCheck() == 2;
        }
        QCOMPARE(m_manager.getBlockChunkSelectCount(), selected);
    }
    QVERIFY(m_manager.getBlockChunkCount() > 20);
}

static const RegisterTest<TrackWalkTest> s_registered("asan");

#include "TrackWalkTest.moc"
