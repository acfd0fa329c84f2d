#include "EditedTimeline.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "RegisterTest.h"
#include "Seeds.h"

#include <QTest>

#include <random>

/// Random edits, undone and redone in full. After each step the timeline must be what it was when
/// the undo stack stood there before.
class UndoWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void walk_data();
    void walk();

private:
    int random(int below) { return int(m_random() % unsigned(below)); }
    int randomRow() { return 1 + random(m_line->tracks->getTrackCount() - 1); }
    std::vector<QMediaBlockChunk *> randomLines();
    void edit();

    std::mt19937 m_random;
    std::unique_ptr<EditedTimeline> m_line;
    int m_nextText = 0;
};

std::vector<QMediaBlockChunk *> UndoWalkTest::randomLines()
{
    std::vector<QMediaBlockChunk *> lines = m_line->blocks();
    std::shuffle(lines.begin(), lines.end(), m_random);
    lines.resize(size_t(random(int(lines.size()) + 1)));
    return lines;
}

// Times are whole seconds within a short span: lines touch, cover each other and often have the
// same times, where a command could take one for the other.
void UndoWalkTest::edit()
{
    const std::vector<QMediaBlockChunk *> lines = m_line->blocks();
    QMediaBlockChunk *any = lines.empty() ? nullptr : lines[size_t(random(int(lines.size())))];
    const int kind = random(12);
    if (!any || kind < 3) {
        m_line->addLine(randomRow(), random(8), 2 + random(2), QString::number(++m_nextText));
    } else if (kind < 6) {
        m_line->select(randomLines());
        m_line->drag(random(7));
    } else if (kind == 6) {
        m_line->select({any});
        const int row = m_line->tracks->indexOf(static_cast<QTrackItemChunk *>(any->getParent()));
        m_line->drag(random(3), randomRow() - row);
    } else if (kind == 7) {
        m_line->trimEnd(any, 1 + random(4));
    } else if (kind == 8 && any->getBlockDuration() > EditedTimeline::kSecond) {
        m_line->select({any});
        m_line->split(double(any->getBlockStartTime()) / EditedTimeline::kSecond + 1);
    } else if (kind == 9) {
        m_line->select(randomLines());
        m_line->deleteSelected();
    } else if (kind == 10) {
        m_line->select({any});
        m_line->rippleDeleteSelected();
    } else if (random(2) && m_line->tracks->getTrackCount() > 3) {
        m_line->timeline.removeTrackItemChunk(m_line->timeline.sourceToSortIndex(randomRow()));
    } else if (random(2)) {
        m_line->timeline.insertTrackItemChunk(TrackItemAny, randomRow());
    } else {
        m_line->timeline.trackMoveTo(m_line->timeline.sourceToSortIndex(randomRow()),
                                     m_line->timeline.sourceToSortIndex(randomRow()));
    }
}

void UndoWalkTest::walk_data()
{
    addSeeds(30);
}

void UndoWalkTest::walk()
{
    QFETCH(unsigned int, seed);
    m_random.seed(seed);
    m_line = std::make_unique<EditedTimeline>();
    m_line->addTrack();
    m_line->stack.clear();

    // By the place of the stack.
    std::vector<QStringList> states{m_line->state()};
    for (int i = 0; i < 60; ++i) {
        const int place = m_line->stack.index();
        edit();
        if (m_line->stack.index() != place) {
            QCOMPARE(m_line->stack.index(), place + 1);
            states.resize(size_t(place) + 1);
            states.push_back(m_line->state());
        }
        QCOMPARE(m_line->state(), states[size_t(m_line->stack.index())]);

        // Now and then back a few steps, to go on from there.
        for (int back = random(8) ? 0 : random(5); back > 0 && m_line->stack.canUndo(); --back)
            m_line->stack.undo();
    }
    for (int round = 0; round < 2; ++round) {
        while (m_line->stack.canUndo()) {
            m_line->stack.undo();
            QCOMPARE(m_line->state(), states[size_t(m_line->stack.index())]);
        }
        while (m_line->stack.canRedo()) {
            m_line->stack.redo();
            QCOMPARE(m_line->state(), states[size_t(m_line->stack.index())]);
        }
    }
    QCOMPARE(m_line->stack.index(), int(states.size()) - 1);
}

static const RegisterTest<UndoWalkTest> s_registered("asan");

#include "UndoWalkTest.moc"
