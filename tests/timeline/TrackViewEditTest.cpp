#include "EditedTimeline.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "UndoBracket.h"

#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

#include <algorithm>
#include <random>

namespace {

constexpr qint64 kSecond = EditedTimeline::kSecond;

QString times(const QMediaBlockChunk *block)
{
    const VXTLMediaTimeInfo info = block->getCurrtTimeInfo();
    const QString text = QString("%1+%2 trims %3 %4")
                             .arg(double(info.start) / kSecond)
                             .arg(double(info.duration) / kSecond)
                             .arg(double(info.trimLeft) / kSecond)
                             .arg(double(info.trimRight) / kSecond);
    return info.rightAppend == 0
               ? text
               : text + QString(" appended %1").arg(double(info.rightAppend) / kSecond);
}

}  // namespace

/// The edits that the track view offers besides the gestures, each undone and redone.
class TrackViewEditTest : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void splitDividesMedia_data();
    void splitDividesMedia();
    void splitNeedsRoom_data();
    void splitNeedsRoom();
    void splitOverAnotherEndsTheTimeline();
    void pasteKeepsRowsApart_data();
    void pasteKeepsRowsApart();
    void pasteFollowsPoint();
    void pasteStaysInsideFixedLength();
    void editOfNothingKeepsRedo_data();
    void editOfNothingKeepsRedo();
    void insertionFindsRoom_data();
    void insertionFindsRoom();
    void insertionThatDoesNotFit();
    void trimStopsAtLimits_data();
    void trimStopsAtLimits();
    void trimOfLinesOutOfPlace();
    void trimAtMediaEnd();
    void trimSelectionToTime();
    void durationMovesFollowers();
    void speedStopsAtNeighbour();
    void playHeadJumpsBetweenLines();
    void editsAtPlayHead();
    void selectionRespectsTracks();
    void longFilmAtHighestZoom_data();
    void longFilmAtHighestZoom();
    void randomEdits_data();
    void randomEdits();

private:
    void editAtRandom(std::mt19937 &random);
    QTrackView *view() const { return m_line->timeline.trackViewView(); }
    QStringList rowsOf(const QString &text) const;
    /// Makes the edit and checks that it is one step that can be undone and redone exactly.
    template <class Edit>
    void checkOneStep(Edit edit);

    std::unique_ptr<EditedTimeline> m_line;
};

void TrackViewEditTest::init()
{
    m_line = std::make_unique<EditedTimeline>();
}

template <class Edit>
void TrackViewEditTest::checkOneStep(Edit edit)
{
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    edit();
    QVERIFY(m_line->state() != before);
    m_line->checkOneStep(before, place);
}

QStringList TrackViewEditTest::rowsOf(const QString &text) const
{
    QStringList rows;
    for (int row = 0; row < m_line->tracks->getTrackCount(); ++row) {
        for (IBaseChunk *block : *m_line->track(row)->getChildrenList()) {
            if (QString::fromStdString(block->GetTitle()) == text)
                rows << QString::number(row);
        }
    }
    return rows;
}

void TrackViewEditTest::splitDividesMedia_data()
{
    QTest::addColumn<int>("trimRight");
    QTest::addColumn<int>("appended");
    QTest::addColumn<int>("at");
    QTest::addColumn<QStringList>("parts");
    // The block lasts 10 seconds, the first second of the media is trimmed.
    QTest::newRow("trimmed") << 2 << 0 << 4 << QStringList{"0+4 trims 1 8", "4+6 trims 5 2"};
    QTest::newRow("longer than its media")
        << 0 << 3 << 4 << QStringList{"0+4 trims 1 3", "4+6 trims 5 0 appended 3"};
    QTest::newRow("behind its media")
        << 0 << 3 << 8 << QStringList{"0+8 trims 1 0 appended 1", "8+2 trims 8 0 appended 2"};
}

void TrackViewEditTest::splitDividesMedia()
{
    QFETCH(int, trimRight);
    QFETCH(int, appended);
    QFETCH(int, at);
    QFETCH(QStringList, parts);
    view()->setRightAppendEnable(true);
    QMediaBlockChunk *video = m_line->tracks->creatAddBlockChunk(
        m_line->track(1), 10 * kSecond, 0, MediaVideo, 1 * kSecond, trimRight * kSecond);
    video->setBlockRightAppendLeng(appended * kSecond);
    m_line->select({video});
    const UndoBracket bracket(m_line->undo, "split");
    view()->cutApartSelectChunkForTime(at * kSecond);

    const std::vector<QMediaBlockChunk *> halves = m_line->blocks();
    QCOMPARE(int(halves.size()), 2);
    QCOMPARE((QStringList{times(halves[0]), times(halves[1])}), parts);
    QCOMPARE(m_line->selected(), std::vector<QMediaBlockChunk *>{halves[1]});
}

void TrackViewEditTest::splitNeedsRoom_data()
{
    QTest::addColumn<qint64>("time");
    QTest::addColumn<bool>("splits");
    // A line lasts at least a millisecond.
    QTest::newRow("at the start") << 2 * kSecond << false;
    QTest::newRow("left part too short") << 2 * kSecond + 999 << false;
    QTest::newRow("shortest left part") << 2 * kSecond + 1000 << true;
    QTest::newRow("shortest right part") << 5 * kSecond - 1000 << true;
    QTest::newRow("right part too short") << 5 * kSecond - 999 << false;
    QTest::newRow("at the end") << 5 * kSecond << false;
}

void TrackViewEditTest::splitNeedsRoom()
{
    QFETCH(qint64, time);
    QFETCH(bool, splits);
    m_line->addLine(1, 0, 10, "not selected");
    m_line->select({m_line->addLine(1, 2, 3, "selected")});
    const auto split = [&] {
        const UndoBracket bracket(m_line->undo, "split");
        view()->cutApartSelectChunkForTime(time);
    };
    if (splits)
        checkOneStep(split);
    else
        split();
    QCOMPARE(int(m_line->blocks().size()), splits ? 3 : 2);
}

/// The timeline ends with the line that starts last, and now that is a part of the longer one.
void TrackViewEditTest::splitOverAnotherEndsTheTimeline()
{
    QMediaBlockChunk *longer = m_line->addLine(1, 0, 100, "longer");
    m_line->addLine(1, 2, 1, "shorter");
    const auto extent = [this] {
        return QList{m_line->tracks->getPlayDuration(), qint64(view()->horizontalSection())};
    };
    const auto computeAnew = [this] {
        m_line->tracks->updateMaxTime(-1);
        view()->resizeMaxWidth();
    };
    computeAnew();
    QCOMPARE(extent().first(), 3 * kSecond);
    m_line->select({longer});
    m_line->split(50);
    const QList<qint64> found = extent();
    computeAnew();
    QCOMPARE(found, extent());
    QCOMPARE(found.first(), 100 * kSecond);
}

void TrackViewEditTest::pasteKeepsRowsApart_data()
{
    QTest::addColumn<QList<int>>("copied");
    QTest::addColumn<QList<int>>("occupied");
    QTest::addColumn<QStringList>("pasted");
    // Row 0 is the placeholder of the layout, which never takes a line. There are five tracks.
    QTest::newRow("free") << QList<int>{2, 4} << QList<int>{} << QStringList{"1", "3"};
    QTest::newRow("moved down") << QList<int>{2, 4} << QList<int>{3} << QStringList{"2", "4"};
    QTest::newRow("partly past the last track")
        << QList<int>{2, 4} << QList<int>{1, 2, 3} << QStringList{"4", "6"};
    QTest::newRow("no row fits") << QList<int>{2, 2, 3} << QList<int>{1, 2, 3, 4, 5}
                                 << QStringList{"6", "6", "7"};
    QTest::newRow("no row fits, lowest row apart")
        << QList<int>{2, 4, 4} << QList<int>{1, 2, 3, 4, 5} << QStringList{"6", "7", "7"};
}

void TrackViewEditTest::pasteKeepsRowsApart()
{
    QFETCH(QList<int>, copied);
    QFETCH(QList<int>, occupied);
    QFETCH(QStringList, pasted);
    while (m_line->tracks->getTrackCount() < 6)
        m_line->addTrack();
    std::vector<QMediaBlockChunk *> selected;
    for (int i = 0; i < copied.size(); ++i)
        selected.push_back(m_line->addLine(copied[i], 2 * i, 1, "copy"));
    m_line->select(selected);
    view()->copyBlockChunk();
    for (QMediaBlockChunk *block : selected)
        block->SetTitle("original");
    for (const int row : occupied)
        m_line->addLine(row, 20, 10, "in the way");

    checkOneStep([&] {
        const UndoBracket bracket(m_line->undo, "paste");
        view()->pasteBlockChunkForTime(20 * kSecond, 0);
    });
    QCOMPARE(rowsOf("copy"), pasted);
}

void TrackViewEditTest::pasteFollowsPoint()
{
    m_line->timeline.resize(600, 400);
    m_line->timeline.show();
    m_line->timeline.TimelineInfo()->setSecondPixelLen(10);
    m_line->select({m_line->addLine(1, 0, 1, "copy")});
    m_line->addLine(1, 100, 1, "far");
    view()->copyBlockChunk();
    view()->viewHScrollBar()->setValue(300);
    const int row = m_line->timeline.sourceToSortIndex(1);
    const QRect place = view()->visualRect(view()->model()->index(row, 0));
    checkOneStep([&] { view()->pasteBlockChunkForPoint(QPoint(35, place.center().y())); });
    QCOMPARE(m_line->selected().front()->getBlockStartTime(), 67 * kSecond / 2);
}

void TrackViewEditTest::pasteStaysInsideFixedLength()
{
    QMediaBlockChunk *line = m_line->addLine(1, 2, 3, "copy");
    line->setMinimumDuration(kSecond);
    m_line->select({line});
    view()->copyBlockChunk();
    m_line->select({line});
    view()->deleteAllSelectBlock();
    m_line->timeline.TimelineInfo()->setFixedTimeLength(10 * kSecond);

    view()->pasteBlockChunkForTime(8 * kSecond, 0);
    QCOMPARE(times(m_line->selected().front()), QString("8+2 trims 0 0"));
    // Not even its shortest form would fit there. The copy itself has no minimum of its own.
    m_line->tracks->getClipboardList().first()->setMinimumDuration(kSecond);
    view()->pasteBlockChunkForTime(19 * kSecond / 2, 0);
    QCOMPARE(times(m_line->selected().front()), QString("0+3 trims 0 0"));
}

void TrackViewEditTest::editOfNothingKeepsRedo_data()
{
    QTest::addColumn<QString>("edit");
    for (const char *edit :
         {"paste", "split", "trim", "duration", "delete", "ripple delete", "empty tracks"})
        QTest::newRow(edit) << edit;
}

void TrackViewEditTest::editOfNothingKeepsRedo()
{
    QFETCH(QString, edit);
    m_line->addTrack();
    m_line->addLine(2, 0, 4, "under the play head");
    QMediaBlockChunk *selected = m_line->addLine(1, 5, 2, "selected");
    m_line->addLine(1, 10, 2, "undone");
    m_line->stack.undo();
    m_line->select({selected});
    m_line->timeline.playControl()->setCurrentTime(2 * kSecond, false);
    if (edit.endsWith("delete")) {
        m_line->track(1)->setIsMainTrack(true);
        m_line->track(1)->setMainTrackAttribute(1);  // its lines stay
    }
    if (edit == "paste")
        view()->pasteBlockChunk();
    else if (edit == "split")
        view()->cutApartSelectChunk();
    else if (edit == "trim")
        view()->trimBlockChunkToPlayhead(true);
    else if (edit == "duration")
        view()->changeBkChunkDuration(selected, 2 * kSecond);
    else if (edit == "delete")
        view()->deleteAllSelectBlock();
    else if (edit == "ripple delete")
        view()->rippleDeleteAllSelectBlock();
    else
        m_line->timeline.delectEmptyTrack();
    m_line->stack.redo();
    QVERIFY(m_line->line("undone"));
}

void TrackViewEditTest::insertionFindsRoom_data()
{
    QTest::addColumn<QList<int>>("occupied");
    QTest::addColumn<int>("from");
    QTest::addColumn<bool>("aboveOthers");
    QTest::addColumn<QStringList>("row");
    QTest::newRow("first track") << QList<int>{} << 0 << true << QStringList{"1", "1"};
    QTest::newRow("above the last line") << QList<int>{1, 3} << 0 << true << QStringList{"4", "4"};
    QTest::newRow("in between") << QList<int>{1, 3} << 0 << false << QStringList{"2", "2"};
    QTest::newRow("from a row on") << QList<int>{1} << 3 << false << QStringList{"3", "3"};
    QTest::newRow("new track") << QList<int>{1, 2, 3, 4} << 0 << true << QStringList{"5", "5"};
}

void TrackViewEditTest::insertionFindsRoom()
{
    QFETCH(QList<int>, occupied);
    QFETCH(int, from);
    QFETCH(bool, aboveOthers);
    QFETCH(QStringList, row);
    while (m_line->tracks->getTrackCount() < 5)
        m_line->addTrack();
    for (const int other : occupied)
        m_line->addLine(other, 3, 2, "other");

    QList<QMediaBlockChunk *> lines;
    for (int i = 0; i < 2; ++i) {
        lines << m_line->timeline.creatMediaBlock(2 * kSecond, MediaText);
        lines.last()->SetTitle("new");
    }
    checkOneStep([&] {
        const UndoBracket bracket(m_line->undo, "insert");
        QVERIFY(view()->addBlockChunkForTime(4 * kSecond, &lines, aboveOthers, from));
        QCOMPARE(times(lines[0]), QString("4+2 trims 0 0"));
        QCOMPARE(times(lines[1]), QString("6+2 trims 0 0"));
    });
    QCOMPARE(rowsOf("new"), row);
}

void TrackViewEditTest::insertionThatDoesNotFit()
{
    m_line->timeline.TimelineInfo()->setFixedTimeLength(5 * kSecond);
    QList<QMediaBlockChunk *> lines;
    for (int i = 0; i < 3; ++i)
        lines << m_line->timeline.creatMediaBlock(3 * kSecond, MediaText);
    const QSignalSpy selection(m_line->tracks, &QTrackManager::emitBlockSelectChange);
    QVERIFY(!view()->addBlockChunkForTime(0, &lines, false, 0));
    // The second one gave way, the third one found no place and still belongs to the caller.
    QCOMPARE(times(lines[1]), QString("3+2 trims 0 0"));
    QCOMPARE(int(m_line->blocks().size()), 2);
    QCOMPARE(selection.count(), 1);
    QVERIFY(!lines[2]->getParent());
    delete lines[2];
}

void TrackViewEditTest::trimStopsAtLimits_data()
{
    QTest::addColumn<double>("to");
    QTest::addColumn<bool>("left");
    QTest::addColumn<double>("edge");
    // The line lies at 4 to 6, between two others that end at 2 and start at 9, and lasts from 1 to
    // 4 seconds.
    QTest::newRow("end later") << 7.0 << false << 7.0;
    QTest::newRow("end unchanged") << 6.0 << false << 6.0;
    QTest::newRow("end before the start") << 3.0 << false << 5.0;
    QTest::newRow("end past the maximum") << 8.5 << false << 8.0;
    QTest::newRow("start earlier") << 3.5 << true << 3.5;
    QTest::newRow("start unchanged") << 4.0 << true << 4.0;
    QTest::newRow("start inside the previous line") << 1.0 << true << 2.0;
    QTest::newRow("start behind the end") << 7.0 << true << 5.0;
}

void TrackViewEditTest::trimStopsAtLimits()
{
    QFETCH(double, to);
    QFETCH(bool, left);
    QFETCH(double, edge);
    m_line->addLine(1, 0, 2, "before");
    QMediaBlockChunk *line = m_line->addLine(1, 4, 2, "line");
    m_line->addLine(1, 9, 2, "after");
    line->setMinimumDuration(kSecond);
    line->setMaximumDuration(4 * kSecond);
    const double old = left ? 4 : 6;
    const auto trim = [&] {
        QCOMPARE(view()->trimBkChunk(line, qint64(to * kSecond), left), qint64(edge * kSecond));
    };
    if (edge != old) {
        checkOneStep(trim);
    } else {
        const int place = m_line->stack.index();
        trim();
        QCOMPARE(m_line->stack.index(), place);
    }
    const qint64 other =
        left ? line->getBlockStartTime() + line->getBlockDuration() : line->getBlockStartTime();
    QCOMPARE(other, (left ? 6 : 4) * kSecond);
}

// Files may hold lines below longer ones, and behind the end of the video.
void TrackViewEditTest::trimOfLinesOutOfPlace()
{
    m_line->addLine(1, 0, 20, "long");
    QMediaBlockChunk *below = m_line->addLine(1, 4, 2, "below");
    QCOMPARE(view()->trimBkChunk(below, 3 * kSecond, true), 3 * kSecond);
    QCOMPARE(times(below), QString("3+3 trims 0 0"));

    QMediaBlockChunk *late = m_line->addLine(1, 32, 2, "late");
    m_line->timeline.TimelineInfo()->setFixedTimeLength(30 * kSecond);
    QCOMPARE(view()->trimBkChunk(late, 35 * kSecond, false), 34 * kSecond);
    QCOMPARE(view()->trimBkChunk(late, 33 * kSecond, false), 33 * kSecond);
    QCOMPARE(times(late), QString("32+1 trims 0 0"));
}

void TrackViewEditTest::trimAtMediaEnd()
{
    QMediaBlockChunk *video = m_line->tracks->creatAddBlockChunk(
        m_line->track(1), 4 * kSecond, 10 * kSecond, MediaVideo, 2 * kSecond, 3 * kSecond);
    QCOMPARE(view()->trimBkChunk(video, 30 * kSecond, false), 17 * kSecond);
    QCOMPARE(times(video), QString("10+7 trims 2 0"));
    QCOMPARE(view()->trimBkChunk(video, 0, true), 8 * kSecond);
    QCOMPARE(times(video), QString("8+9 trims 0 0"));
    view()->changeBkChunkDuration(video, 20 * kSecond);
    QCOMPARE(times(video), QString("8+9 trims 0 0"));
    // The last second of the media plays on when blocks may outlast it.
    view()->setRightAppendEnable(true);
    QCOMPARE(view()->trimBkChunk(video, 20 * kSecond, false), 20 * kSecond);
    QCOMPARE(times(video), QString("8+12 trims 0 0 appended 3"));
    view()->changeBkChunkDuration(video, 11 * kSecond);
    QCOMPARE(times(video), QString("8+11 trims 0 0 appended 2"));
    QCOMPARE(view()->trimBkChunk(video, 12 * kSecond, false), 12 * kSecond);
    QCOMPARE(times(video), QString("8+4 trims 0 5"));
    m_line->timeline.TimelineInfo()->setFixedTimeLength(14 * kSecond);
    QCOMPARE(view()->trimBkChunk(video, 20 * kSecond, false), 14 * kSecond);
    QCOMPARE(view()->trimBkChunk(nullptr, 0, false), -1);
}

void TrackViewEditTest::trimSelectionToTime()
{
    m_line->addTrack();
    QMediaBlockChunk *one = m_line->addLine(1, 2, 6, "one");
    QMediaBlockChunk *two = m_line->addLine(2, 4, 6, "two");
    QMediaBlockChunk *elsewhere = m_line->addLine(2, 20, 6, "elsewhere");
    m_line->select({one, two, elsewhere});
    checkOneStep([&] {
        const UndoBracket bracket(m_line->undo, "trim");
        view()->trimBlockChunkToTime(true, 5 * kSecond);
    });
    QCOMPARE(times(one), QString("5+3 trims 0 0"));
    QCOMPARE(times(two), QString("5+5 trims 0 0"));
    checkOneStep([&] {
        const UndoBracket bracket(m_line->undo, "trim");
        view()->trimBlockChunkToTime(false, 7 * kSecond);
    });
    QCOMPARE(times(one), QString("5+2 trims 0 0"));
    QCOMPARE(times(two), QString("5+2 trims 0 0"));
    QCOMPARE(times(elsewhere), QString("20+6 trims 0 0"));
}

void TrackViewEditTest::durationMovesFollowers()
{
    QMediaBlockChunk *line = m_line->addLine(1, 2, 2, "line");
    QMediaBlockChunk *next = m_line->addLine(1, 4, 2, "next");
    QMediaBlockChunk *last = m_line->addLine(1, 7, 2, "last");
    QMediaBlockChunk *before = m_line->addLine(1, 0, 2, "before");
    checkOneStep([&] { view()->changeBkChunkDuration(line, 5 * kSecond); });
    QCOMPARE(times(next), QString("7+2 trims 0 0"));
    QCOMPARE(times(last), QString("10+2 trims 0 0"));
    QCOMPARE(times(before), QString("0+2 trims 0 0"));
    checkOneStep([&] { view()->changeBkChunkDuration(line, 0); });
    QCOMPARE(line->getBlockDuration(), line->getMinimumDuration());
    // One that lies on the line has less room before it.
    QMediaBlockChunk *above = m_line->addLine(1, 1, 4, "above");
    checkOneStep([&] { view()->changeBkChunkDuration(before, kSecond / 2); });
    QCOMPARE(times(above), QString("0+4 trims 0 0"));
}

void TrackViewEditTest::speedStopsAtNeighbour()
{
    QMediaBlockChunk *video =
        m_line->tracks->creatAddBlockChunk(m_line->track(1), 4 * kSecond, 0, MediaVideo, 0, 0);
    m_line->tracks->creatAddBlockChunk(m_line->track(1), kSecond, 5 * kSecond, MediaVideo, 0, 0);
    unsigned int speed = 2000;
    QVERIFY(view()->changeBkChunkSpeed(video, speed));
    QCOMPARE(video->getBlockDuration(), 2 * kSecond);
    // Half the speed would need 8 seconds.
    speed = 500;
    QVERIFY(view()->changeBkChunkSpeed(video, speed));
    QCOMPARE(speed, 800u);
    QCOMPARE(video->getBlockDuration(), 5 * kSecond);
    speed = 1000;
    QVERIFY(view()->changeBkChunkSpeed(video, speed));
    QCOMPARE(video->getBlockDuration(), 4 * kSecond);
    QVERIFY(!view()->changeBkChunkSpeed(video, speed));
}

void TrackViewEditTest::playHeadJumpsBetweenLines()
{
    QTLPlayControl *playHead = m_line->timeline.playControl();
    QVERIFY(!view()->canSeekToMedia(true));
    m_line->addTrack();
    m_line->addTrack();
    m_line->addLine(1, 2, 2, "a");
    m_line->addLine(2, 6, 2, "b");
    m_line->addLine(3, 4, 1, "hidden");
    m_line->track(3)->setTrackVisible(false);
    const QSignalSpy edits(playHead, &QTLPlayControl::emitPlayTimeEdit);
    // The last stop is the end of the last line.
    for (const int second : {2, 6, 8, 8}) {
        QVERIFY(view()->canSeekToMedia(true));
        view()->seekToMedia(true);
        QCOMPARE(playHead->playTime(), second * kSecond);
    }
    for (const int second : {6, 2, 0}) {
        QVERIFY(view()->canSeekToMedia(false));
        view()->seekToMedia(false);
        QCOMPARE(playHead->playTime(), second * kSecond);
    }
    QVERIFY(!view()->canSeekToMedia(false));
    QCOMPARE(edits.count(), 7);
}

void TrackViewEditTest::editsAtPlayHead()
{
    QTLPlayControl *playHead = m_line->timeline.playControl();
    m_line->select({m_line->addLine(1, 2, 4, "line")});
    QSignalSpy canSplit(view(), &QTrackView::emitIsCanSplit);
    playHead->setCurrentTime(3 * kSecond, false);
    QCOMPARE(canSplit.takeLast().first().toBool(), true);
    checkOneStep([this] { view()->cutApartSelectChunk(); });
    // The right part is selected now, and the play head stands on its edge.
    QCOMPARE(canSplit.takeLast().first().toBool(), false);

    view()->copyBlockChunk();
    playHead->setCurrentTime(10 * kSecond, false);
    checkOneStep([this] { view()->pasteBlockChunk(); });
    QCOMPARE(m_line->blocks().back()->getBlockStartTime(), 10 * kSecond);
    QList<QMediaBlockChunk *> lines{m_line->timeline.creatMediaBlock(kSecond, MediaText)};
    checkOneStep([&] { QVERIFY(view()->addBlockChunkToPlayTime(lines, true, 0)); });
    QCOMPARE(rowsOf("").size(), 1);

    // While a gesture records, its command would take in whatever else is recorded.
    const QStringList state = m_line->state();
    m_line->undo->setCurrtCommand(
        const_cast<QUndoCommand *>(m_line->stack.command(m_line->stack.index() - 1)));
    view()->pasteBlockChunk();
    view()->pasteBlockChunkForPoint(QPoint(0, 0));
    QVERIFY(!view()->addBlockChunkToPlayTime(lines, true, 0));
    QCOMPARE(m_line->state(), state);
    m_line->undo->setCurrtCommand(nullptr);
}

void TrackViewEditTest::selectionRespectsTracks()
{
    while (m_line->tracks->getTrackCount() < 4)
        m_line->addTrack();
    QMediaBlockChunk *free = m_line->addLine(1, 0, 1, "free");
    QMediaBlockChunk *hidden = m_line->addLine(2, 0, 1, "hidden");
    QMediaBlockChunk *locked = m_line->addLine(3, 0, 1, "locked");
    m_line->track(2)->setTrackVisible(false);
    m_line->track(3)->setTrackLocked(true);
    const auto sortedRow = [&](int row) {
        return m_line->timeline.sourceToSortIndex(row);
    };

    const QSignalSpy selection(m_line->tracks, &QTrackManager::emitBlockSelectChange);
    view()->selectAllBlock();
    QCOMPARE(m_line->selected(), (std::vector<QMediaBlockChunk *>{free}));
    QCOMPARE(selection.count(), 1);
    view()->setTrackOperateMode(QTrackView::EditAllTracks);
    view()->selectAllBlock();
    QCOMPARE(m_line->selected(), (std::vector<QMediaBlockChunk *>{free, hidden}));
    view()->setTrackOperateMode(QTrackView::EditVisibleTracks);
    view()->deSelectAllBlock();
    QCOMPARE(m_line->selected(), (std::vector<QMediaBlockChunk *>{hidden}));
    // One block takes the place of another, which their number does not tell.
    const int announced = selection.count();
    view()->setlectTrackAllBlockChunk(sortedRow(1));
    QCOMPARE(m_line->selected(), (std::vector<QMediaBlockChunk *>{free}));
    QCOMPARE(selection.count(), announced + 1);
    view()->setlectTrackAllBlockChunk(sortedRow(3));
    QVERIFY(m_line->selected().empty());
    QCOMPARE(locked->GetCheck(), 0);
}

// Times are whole seconds within a short span, so that lines touch and often have equal times.
void TrackViewEditTest::editAtRandom(std::mt19937 &random)
{
    const auto below = [&random](size_t limit) {
        return int(random() % limit);
    };
    const std::vector<QMediaBlockChunk *> lines = m_line->blocks();
    QMediaBlockChunk *any = lines.empty() ? nullptr : lines[size_t(below(lines.size()))];
    const qint64 time = below(12) * kSecond;
    const int kind = any ? below(10) : 0;
    const UndoBracket bracket(m_line->undo, "random edit");
    if (kind < 2) {
        QList<QMediaBlockChunk *> line{m_line->timeline.creatMediaBlock(2 * kSecond, MediaText)};
        line[0]->SetTitle(std::to_string(random() % 1000));
        view()->addBlockChunkForTime(time, &line, below(2), below(3));
        return;
    }
    std::vector<QMediaBlockChunk *> selected = lines;
    std::shuffle(selected.begin(), selected.end(), random);
    selected.resize(1 + size_t(below(lines.size())));
    m_line->select(selected);
    view()->copyBlockChunk();
    if (kind < 5)
        view()->pasteBlockChunkForTime(time, below(3));
    else if (kind == 5)
        view()->cutApartSelectChunkForTime(time + kSecond / 2);
    else if (kind == 6)
        view()->trimBlockChunkToTime(below(2), time + kSecond / 2);
    else if (kind == 7)
        view()->trimBkChunk(any, time, below(2));
    else if (kind == 8)
        view()->changeBkChunkDuration(any, (1 + below(4)) * kSecond);
    else
        view()->deleteAllSelectBlock();
}

void TrackViewEditTest::longFilmAtHighestZoom_data()
{
    QTest::addColumn<bool>("fixed");
    QTest::newRow("fixed length") << true;
    QTest::newRow("length follows the lines") << false;
}

/// Twenty hours are more pixels than an int holds.
void TrackViewEditTest::longFilmAtHighestZoom()
{
    QFETCH(bool, fixed);
    constexpr int kHour = 3600;
    QVXTimeLineWgt &timeline = m_line->timeline;
    m_line->addTrack();
    m_line->addLine(1, 14 * kHour, 5 * kHour, "long");
    m_line->addLine(2, 19 * kHour, 3, "late");
    timeline.resize(800, 300);
    timeline.show();
    QTimeTickView *ruler = timeline.timeTickView();
    ruler->setDefaultTickPixel(200);
    if (fixed)
        timeline.setTimelineFixedMode(20 * kHour * kSecond);
    QScrollBar *bar = view()->viewHScrollBar();
    for (const int playHour : {0, 19}) {
        timeline.playControl()->setCurrentTime(playHour * kHour * kSecond, true);
        for (const double scale : {ruler->getMaxScale() / 2, ruler->getMaxScale()}) {
            bar->setValue(bar->maximum());
            ruler->setScaleRatio(scale);
        }
        view()->resizeMaxWidth();
        QVERIFY(bar->maximum() > timeline.TimelineInfo()->timeConvertPos(14 * kHour * kSecond));
        bar->setValue(bar->maximum());
        timeline.grab();
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {},
                          view()->viewport()->rect().bottomRight() - QPoint(50, 5));
        QCOMPARE(m_line->selected(), std::vector<QMediaBlockChunk *>{m_line->line("long")});
        timeline.grab();
    }
}

void TrackViewEditTest::randomEdits_data()
{
    addSeeds(20);
}

void TrackViewEditTest::randomEdits()
{
    QFETCH(unsigned int, seed);
    std::mt19937 random(seed);
    m_line->timeline.setEmptyTrackHide(seed % 2 == 0);
    m_line->stack.clear();
    std::vector<QStringList> states{m_line->state()};
    for (int i = 0; i < 40; ++i) {
        editAtRandom(random);
        states.push_back(m_line->state());
        QCOMPARE(m_line->stack.index(), int(states.size()) - 1);
    }
    for (int place = int(states.size()) - 2; place >= 0; --place) {
        m_line->stack.undo();
        QCOMPARE(m_line->state(), states[size_t(place)]);
    }
    for (size_t place = 1; place < states.size(); ++place) {
        m_line->stack.redo();
        QCOMPARE(m_line->state(), states[place]);
    }
}

static const RegisterTest<TrackViewEditTest> s_registered("asan");

#include "TrackViewEditTest.moc"
