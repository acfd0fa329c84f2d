#include "EditedTimeline.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "RegisterTest.h"
#include "UndoBracket.h"

#include <QTest>

#include <functional>

using Change = std::function<void(EditedTimeline &)>;
Q_DECLARE_METATYPE(Change)

/// Undo and redo of what users do to tracks.
class TrackCommandTest : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void tracksChange_data();
    void tracksChange();
    void spareTrackFollowsItsBlocks();
    void placeholdersStay();

private:
    std::unique_ptr<EditedTimeline> m_line;
};

void TrackCommandTest::init()
{
    m_line = std::make_unique<EditedTimeline>();
    m_line->addTrack();
    m_line->addTrack();
    m_line->addLine(1, 0, 3, "A");
    m_line->addLine(2, 0, 3, "B");
    m_line->addLine(2, 5, 3, "C");
    m_line->stack.clear();
}

void TrackCommandTest::tracksChange_data()
{
    QTest::addColumn<Change>("change");

    QTest::newRow("add") << Change([](EditedTimeline &line) { line.addTrack(); });
    QTest::newRow("insert") << Change(
        [](EditedTimeline &line) { line.timeline.insertTrackItemChunk(TrackItemAny, 2); });
    QTest::newRow("remove with lines") << Change([](EditedTimeline &line) {
        line.timeline.removeTrackItemChunk(line.timeline.sourceToSortIndex(2));
    });
    QTest::newRow("move") << Change([](EditedTimeline &line) {
        line.timeline.trackMoveTo(line.timeline.sourceToSortIndex(1),
                                  line.timeline.sourceToSortIndex(3));
    });
    QTest::newRow("hide") << Change([](EditedTimeline &line) {
        const UndoBracket events(line.undo, "hide", false);
        line.timeline.setTrackVisible(line.timeline.indexForRow(line.timeline.sourceToSortIndex(2)),
                                      false);
    });
    QTest::newRow("unlock") << Change([](EditedTimeline &line) {
        const UndoBracket events(line.undo, "unlock", false);
        line.timeline.setTrackLocked(line.timeline.indexForRow(line.timeline.sourceToSortIndex(2)),
                                     false);
    });
    QTest::newRow("rename") << Change([](EditedTimeline &line) {
        const UndoBracket events(line.undo, "rename", false);
        line.timeline.setTrackName(line.timeline.indexForRow(line.timeline.sourceToSortIndex(2)),
                                   QString::fromUtf8("Übersetzung"));
    });
}

void TrackCommandTest::tracksChange()
{
    QFETCH(Change, change);

    // Something that a removed track must bring back.
    QTrackItemChunk *track = m_line->track(2);
    track->setTrackName("mine");
    m_line->tracks->setTrackLocked(track, true);

    const QStringList before = m_line->state();
    change(*m_line);
    const QStringList after = m_line->state();
    QVERIFY(after != before);
    QCOMPARE(m_line->stack.count(), 1);
    for (int i = 0; i < 2; ++i) {
        m_line->stack.undo();
        QCOMPARE(m_line->state(), before);
        m_line->stack.redo();
        // A track made again has the name of a new one.
        QCOMPARE(m_line->state(), after);
    }
    for (int row = 0; row < m_line->timeline.trackItemCount(); ++row)
        QCOMPARE(m_line->timeline.trackItemChunkAt(m_line->timeline.sourceToSortIndex(row)),
                 m_line->track(row));
}

void TrackCommandTest::spareTrackFollowsItsBlocks()
{
    const QStringList without = m_line->state();
    m_line->timeline.setEmptyTrackHide(false);
    QCOMPARE(m_line->stack.count(), 1);
    m_line->stack.undo();
    QCOMPARE(m_line->state(), without);
    m_line->stack.redo();
    m_line->stack.clear();
    QTrackItemChunk *spare = m_line->timeline.getEmptyTrack();
    QVERIFY(spare);
    const QStringList before = m_line->state();
    const int row = m_line->tracks->indexOf(spare);
    {
        const UndoBracket bracket(m_line->undo, "drop");
        m_line->addLine(row, 1, 2, "dropped");
        QVERIFY(m_line->timeline.refreshEmptyTrack());
    }
    QCOMPARE(m_line->stack.count(), 1);
    QVERIFY(m_line->timeline.getEmptyTrack() != spare);
    m_line->stack.undo();
    QCOMPARE(m_line->state(), before);
    QCOMPARE(m_line->tracks->indexOf(m_line->timeline.getEmptyTrack()), row);
    m_line->stack.redo();
    QCOMPARE(m_line->tracks->indexOf(m_line->timeline.getEmptyTrack()), row + 1);
}

void TrackCommandTest::placeholdersStay()
{
    const QStringList before = m_line->state();
    m_line->timeline.removeTrackItemChunk(m_line->timeline.sourceToSortIndex(0));
    m_line->timeline.removeTrackItemChunk(99);
    m_line->timeline.trackMoveTo(1, 1);
    m_line->timeline.trackMoveTo(0, 1);
    m_line->timeline.trackMoveTo(1, 0);
    m_line->timeline.setRowTrackVisible(0, false);
    m_line->timeline.setRowTrackLocked(0, true);
    QVERIFY(!m_line->timeline.insertTrackItemChunk(TrackItemAny, 99));
    QCOMPARE(m_line->state(), before);
    QCOMPARE(m_line->stack.count(), 0);
    QCOMPARE(m_line->timeline.sourceToSortIndex(-1), -1);
    QCOMPARE(m_line->timeline.sortToSourceIndex(m_line->timeline.trackItemCount()), -1);

    m_line->timeline.setEmptyTrackHide(false);
    m_line->timeline.trackMoveTo(1, 2);
    m_line->timeline.trackMoveTo(2, 1);
    QCOMPARE(m_line->timeline.trackItemChunkAt(1), m_line->timeline.getEmptyTrack());
    QCOMPARE(m_line->stack.count(), 1);
}

static const RegisterTest<TrackCommandTest> s_registered;

#include "TrackCommandTest.moc"
