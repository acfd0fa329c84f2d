#include "EditedTimeline.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "RegisterTest.h"

#include <QSignalSpy>
#include <QTest>

/// Undo and redo of what users do to subtitle lines.
class BlockCommandTest : public QObject
{
    Q_OBJECT

private slots:
    void init() { m_line.reset(new EditedTimeline); }
    void cleanup() { m_line.reset(); }

    void neighboursDraggedByTheirLength();
    void dragsAreStepsOfTheirOwn();
    void dragToAnotherTrack();
    void equalTimesKeepTheirTexts();
    void deletedLinesComeBack();
    void splitIsOneStep();
    void selectionFindsItsLine();
    void missingLineEndsTheMove();

private:
    /// Undoes and redoes one step and compares with what was before and after it.
    void replay(const QStringList &before)
    {
        const QStringList after = m_line->state();
        for (int i = 0; i < 2; ++i) {
            m_line->stack.undo();
            QCOMPARE(m_line->state(), before);
            m_line->stack.redo();
            QCOMPARE(m_line->state(), after);
        }
    }

    std::unique_ptr<EditedTimeline> m_line;
};

void BlockCommandTest::neighboursDraggedByTheirLength()
{
    QMediaBlockChunk *a = m_line->addLine(1, 0, 3, "A");
    QMediaBlockChunk *b = m_line->addLine(1, 3, 3, "B");
    const QStringList before = m_line->state();
    m_line->select({a, b});
    m_line->drag(3);
    QCOMPARE(m_line->line("A")->getBlockStartTime(), 3 * EditedTimeline::kSecond);
    replay(before);
}

void BlockCommandTest::dragsAreStepsOfTheirOwn()
{
    m_line->select({m_line->addLine(1, 0, 3, "A")});
    const int steps = m_line->stack.count();
    m_line->drag(5, 0, 10);
    QCOMPARE(m_line->stack.count(), steps + 1);
    const QStringList between = m_line->state();
    m_line->drag(5, 0, 10);
    QCOMPARE(m_line->stack.count(), steps + 2);
    replay(between);
}

void BlockCommandTest::dragToAnotherTrack()
{
    m_line->addTrack();
    m_line->addTrack();
    m_line->addLine(2, 20, 3, "there before");
    QMediaBlockChunk *a = m_line->addLine(1, 0, 3, "A");
    QMediaBlockChunk *b = m_line->addLine(2, 3, 3, "B");
    const QStringList before = m_line->state();
    m_line->select({a, b});
    m_line->drag(4, 1);
    QCOMPARE(m_line->line("B")->getParent(), m_line->track(3));
    replay(before);
    QCOMPARE(m_line->tracks->getBlockChunkSelectCount(), 2);
}

void BlockCommandTest::equalTimesKeepTheirTexts()
{
    m_line->addLine(1, 1, 2, "A");
    QMediaBlockChunk *b = m_line->addLine(1, 1, 2, "B");
    m_line->addLine(1, 1, 2, "C");

    QStringList before = m_line->state();
    m_line->trimEnd(b, 5);
    replay(before);
    m_line->stack.undo();

    before = m_line->state();
    m_line->select({m_line->line("B")});
    m_line->deleteSelected();
    replay(before);
}

void BlockCommandTest::deletedLinesComeBack()
{
    QMediaBlockChunk *a = m_line->addLine(1, 0, 3, "A");
    QMediaBlockChunk *b = m_line->addLine(1, 4, 2, "B");
    m_line->addLine(1, 7, 2, "C");
    const QStringList before = m_line->state();
    m_line->select({a, b});
    m_line->deleteSelected();
    replay(before);
    m_line->stack.undo();
    QCOMPARE(m_line->selected().size(), size_t(2));

    m_line->select({m_line->line("B")});
    m_line->rippleDeleteSelected();
    QCOMPARE(m_line->line("C")->getBlockStartTime(), 5 * EditedTimeline::kSecond);
    replay(before);
}

void BlockCommandTest::splitIsOneStep()
{
    QMediaBlockChunk *a = m_line->addLine(1, 2, 6, "A");
    m_line->addLine(1, 8, 6, "B");
    const QStringList before = m_line->state();
    const int steps = m_line->stack.count();
    m_line->select({a});
    m_line->split(5);
    QCOMPARE(m_line->stack.count(), steps + 1);
    QCOMPARE(m_line->line("A")->getBlockDuration(), 3 * EditedTimeline::kSecond);
    QCOMPARE(int(m_line->selected().size()), 1);
    QCOMPARE(m_line->selected().front()->getBlockStartTime(), 5 * EditedTimeline::kSecond);
    replay(before);
    m_line->stack.undo();
    QCOMPARE(m_line->selected(), {m_line->line("A")});
}

// Lines that come back are the last ones of their track, so their places tell nothing.
void BlockCommandTest::selectionFindsItsLine()
{
    QMediaBlockChunk *y = m_line->addLine(1, 0, 2, "Y");
    QMediaBlockChunk *x = m_line->addLine(1, 4, 4, "X");
    m_line->select({x});
    m_line->split(6);
    m_line->select({y});
    m_line->deleteSelected();
    m_line->stack.undo();
    m_line->select({});
    m_line->stack.undo();
    QCOMPARE(m_line->selected(), {m_line->line("X")});
}

void BlockCommandTest::missingLineEndsTheMove()
{
    QMediaBlockChunk *a = m_line->addLine(1, 0, 2, "A");
    QMediaBlockChunk *b = m_line->addLine(1, 2, 2, "B");
    QMediaBlockChunk *c = m_line->addLine(1, 4, 2, "C");
    m_line->select({a, b, c});
    m_line->drag(10);
    // Changed without a record.
    b->setBlockDuration(1);
    m_line->stack.undo();
    QCOMPARE(m_line->line("A")->getBlockStartTime(), 0);
    QCOMPARE(m_line->line("C")->getBlockStartTime(), 14 * EditedTimeline::kSecond);
}

static const RegisterTest<BlockCommandTest> s_registered;

#include "BlockCommandTest.moc"
