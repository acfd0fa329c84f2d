#include "EditedTimeline.h"
#include "PaintLog.h"
#include "QAuxiliaryLineDelegate.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QPaintEvent>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTest>

#include <cstdlib>
#include <random>

namespace {

constexpr qint64 kSecond = EditedTimeline::kSecond;

}  // namespace

/// The timeline as one widget: what its parts do to one another.
class TimelineWidgetTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void partsFollowLayout();
    void scrollBarsAreReplaced();
    void zoomKeepsPlayHead_data();
    void zoomKeepsPlayHead();
    void zoomKeepsMiddle_data();
    void zoomKeepsMiddle();
    void playingPaintsStrips();
    void wheelScrollsAlongFilm_data();
    void wheelScrollsAlongFilm();
    void wheelScrollsTracksFirst();
    void rowsStayBesideHeaders();
    void loadInMidDrag_data();
    void loadInMidDrag();
    void mainTrackStays();
    void combinedBlockIsOpened();

private:
    QTrackView *view() const { return m_line->timeline.trackViewView(); }
    QTrackHeaderView *header() const { return view()->trackHeaderView(); }
    QScrollBar *bar() const { return m_line->timeline.horizontalScrollBar(); }
    int playScreenX() const;
    void checkRows() const;

    std::unique_ptr<EditedTimeline> m_line;
};

void TimelineWidgetTest::init()
{
    m_line = std::make_unique<EditedTimeline>();
    m_line->addTrack();
    for (int i = 0; i < 60; ++i)
        m_line->addLine(1 + i % 2, 10 * i, 8, QString("Line %1").arg(i));
    QVERIFY(m_line->show(1300, 400));
    m_line->timeline.setTimelineFixedMode(600 * kSecond);
    m_line->stack.clear();
}

void TimelineWidgetTest::cleanup()
{
    RealInput::release();
    m_line.reset();
}

int TimelineWidgetTest::playScreenX() const
{
    const QVXTimeLineWgt &timeline = m_line->timeline;
    return timeline.TimelineInfo()->timeConvertVisiblePos(timeline.playControl()->playTime()) -
           bar()->value();
}

void TimelineWidgetTest::partsFollowLayout()
{
    QVXTimeLineWgt &timeline = m_line->timeline;
    const auto *ruler = timeline.timeTickView();
    for (const int width : {100, 30}) {
        timeline.setHeaderWidth(width);
        const int right = timeline.width() - 11;  // the vertical scroll bar
        QCOMPARE(ruler->geometry(), QRect(width, 0, right - width, 40));
        QCOMPARE(timeline.playControl()->geometry(), ruler->geometry());
        QCOMPARE(timeline.toolAreaWidget()->geometry(), QRect(0, 0, width, 40));
        QCOMPARE(view()->geometry().topLeft(), QPoint(width, 40));
        QCOMPARE(view()->geometry().bottom() + 1, bar()->geometry().top());
        QCOMPARE(bar()->geometry().bottom() + 1, timeline.height());
        QCOMPARE(timeline.auxiliaryLineDelegate()->width(), ruler->width());
        QCOMPARE(bar()->pageStep(), ruler->width());
        // The fixed length fills whatever room there is.
        QCOMPARE(bar()->maximum(), 0);
        QCOMPARE(timeline.TimelineInfo()->timeConvertVisiblePos(600 * kSecond), ruler->width() - 1);
    }
}

void TimelineWidgetTest::scrollBarsAreReplaced()
{
    QVXTimeLineWgt &timeline = m_line->timeline;
    timeline.timeTickView()->setScaleRatio(8);
    bar()->setValue(1234);
    const int maximum = bar()->maximum();
    auto *horizontal = new QScrollBar(Qt::Horizontal);
    horizontal->resize(10, 12);
    timeline.setHorizontalScrollBar(horizontal);
    auto *vertical = new QScrollBar(Qt::Vertical);
    timeline.setVerticalScrollBar(vertical);
    QCOMPARE(bar(), horizontal);
    QCOMPARE(horizontal->value(), 1234);
    QVERIFY(std::abs(horizontal->maximum() - maximum) <= 1);
    QCOMPARE(horizontal->height(), 12);

    // Both still move what they moved before.
    const QImage before = timeline.timeTickView()->grab().toImage();
    horizontal->setValue(1300);
    QVERIFY(timeline.timeTickView()->grab().toImage() != before);
    for (int i = 0; i < 5; ++i)
        m_line->addTrack();
    QTRY_VERIFY(vertical->maximum() > 0);
    vertical->setValue(vertical->maximum());
    checkRows();

    QTest::ignoreMessage(QtWarningMsg, QRegularExpression("null scroll bar"));
    timeline.setHorizontalScrollBar(nullptr);
    QCOMPARE(bar(), horizontal);
}

void TimelineWidgetTest::zoomKeepsPlayHead_data()
{
    QTest::addColumn<int>("seconds");
    QTest::addColumn<bool>("fixed");

    QTest::newRow("middle") << 300 << true;
    QTest::newRow("between pixels") << 123 << true;
    QTest::newRow("length follows the lines") << 300 << false;
}

void TimelineWidgetTest::zoomKeepsPlayHead()
{
    QFETCH(int, seconds);
    QFETCH(bool, fixed);
    QVXTimeLineWgt &timeline = m_line->timeline;
    if (!fixed)
        timeline.setTimelineFixedMode(0);
    QTimeTickView *ruler = timeline.timeTickView();
    ruler->setScaleRatio(3);
    timeline.playControl()->setCurrentTime(seconds * kSecond + 41234, true);
    bar()->setValue(bar()->value() + playScreenX() - 500);
    QCOMPARE(playScreenX(), 500);
    for (int value = 30; value < 100; ++value) {
        ruler->silderValueChange(0, 100, 0, value);
        QVERIFY2(std::abs(playScreenX() - 500) <= 1, qPrintable(QString::number(value)));
    }
}

void TimelineWidgetTest::zoomKeepsMiddle_data()
{
    QTest::addColumn<int>("seconds");
    QTest::newRow("behind the play head") << 100;
    QTest::newRow("before the play head") << 500;
}

/// The play head is out of sight, and stays so.
void TimelineWidgetTest::zoomKeepsMiddle()
{
    QFETCH(int, seconds);
    QVXTimeLineWgt &timeline = m_line->timeline;
    const auto middle = [this, &timeline] {
        return timeline.TimelineInfo()->PosConvertTime(bar()->value() + bar()->pageStep() / 2);
    };
    timeline.timeTickView()->setScaleRatio(8);
    timeline.playControl()->setCurrentTime(seconds * kSecond, true);
    bar()->setValue(bar()->maximum() / 2);
    const qint64 before = middle();
    for (const double scale : {16.0, 80.0, 400.0, 80.0, 16.0, 8.0}) {
        timeline.timeTickView()->setScaleRatio(scale);
        QVERIFY2(std::abs(middle() - before) < kSecond / 10, qPrintable(QString::number(scale)));
    }
}

void TimelineWidgetTest::playingPaintsStrips()
{
    QVXTimeLineWgt &timeline = m_line->timeline;
    timeline.timeTickView()->setScaleRatio(8);
    timeline.playControl()->setCurrentTime(20 * kSecond, true);
    QTRY_VERIFY(m_line->isPainted());
    PaintLog rows(view()->viewport());
    PaintLog ruler(timeline.timeTickView());
    for (int i = 1; i <= 5; ++i) {
        rows.region = ruler.region = QRegion();
        const int before = playScreenX();
        timeline.playControl()->setCurrentTime((20 + i) * kSecond, true);
        QTRY_VERIFY(!rows.region.isEmpty());
        const int after = playScreenX();
        QVERIFY(after > before + 8);
        QVERIFY(rows.region.contains(QPoint(before, 50)));
        QVERIFY(rows.region.contains(QPoint(after, 50)));
        int width = 0;
        for (const QRect &strip : rows.region)
            width += strip.width();
        QVERIFY2(width <= 10, qPrintable(QString::number(width)));
        // The handle moves over the ruler.
        QVERIFY(ruler.region.boundingRect().width() < after - before + 60);
    }
}

void TimelineWidgetTest::wheelScrollsAlongFilm_data()
{
    QTest::addColumn<QPoint>("place");

    QTest::newRow("line") << QPoint(600, 350);
    QTest::newRow("above the tracks") << QPoint(600, 100);
    QTest::newRow("track header") << QPoint(50, 350);
    QTest::newRow("tool area") << QPoint(50, 20);
    QTest::newRow("play head's part of the ruler") << QPoint(600, 10);
    QTest::newRow("lower part of the ruler") << QPoint(600, 30);
    QTest::newRow("handle of the play head") << QPoint(100, 10);
    QTest::newRow("vertical scroll bar") << QPoint(1295, 200);
}

void TimelineWidgetTest::wheelScrollsAlongFilm()
{
    QFETCH(QPoint, place);
    m_line->timeline.timeTickView()->setScaleRatio(8);
    m_line->timeline.playControl()->setCurrentTime(0, false);
    const auto isAt = [this](int turned) {
        return std::abs(bar()->value() - turned * bar()->singleStep() / 120) <= 1;
    };
    for (const auto orientation : {Qt::Horizontal, Qt::Vertical}) {
        bar()->setValue(0);
        m_line->swipe(place, orientation);
        QVERIFY2(isAt(390), qPrintable(QString::number(bar()->value())));
        m_line->sendWheel(place, orientation == Qt::Horizontal ? QPoint(120, 0) : QPoint(0, 120));
        QVERIFY2(isAt(270), qPrintable(QString::number(bar()->value())));
    }
}

/// Also at their end: a swipe that reaches it does not go on along the film.
void TimelineWidgetTest::wheelScrollsTracksFirst()
{
    for (int i = 0; i < 6; ++i)
        m_line->addTrack();
    QScrollBar *rows = m_line->timeline.verticalScrollBar();
    QTRY_VERIFY(rows->maximum() > 0);
    m_line->timeline.timeTickView()->setScaleRatio(8);
    bar()->setValue(1000);
    rows->setValue(0);
    for (const QPoint place : {QPoint(600, 200), QPoint(50, 200), QPoint(600, 30)}) {
        m_line->swipe(place, Qt::Vertical);
        for (int i = 0; i < 200; ++i)
            m_line->sendWheel(place, {0, -120});
        QCOMPARE(rows->value(), rows->maximum());
        QCOMPARE(bar()->value(), 1000);
        m_line->swipe(place, Qt::Horizontal);
        QVERIFY(bar()->value() > 1000 + 3 * bar()->singleStep());
        bar()->setValue(1000);
    }
}

/// Each row has the height of its header, and the placeholder fills what the others leave.
void TimelineWidgetTest::checkRows() const
{
    QCoreApplication::processEvents();
    const int rows = m_line->timeline.trackItemCount();
    QCOMPARE(header()->count(), rows);
    int height = 0;
    for (int row = 0; row < rows; ++row) {
        const QTrackItemChunk *track = m_line->timeline.trackItemChunkAt(row);
        QCOMPARE(track->getIsReverseTrack(), row == 0);
        QCOMPARE(header()->sectionViewportPosition(row), view()->rowViewportPosition(row));
        QCOMPARE(header()->sectionSize(row), view()->rowHeight(row));
        QCOMPARE(track->getItemHeight(), view()->rowHeight(row));
        height += row == 0 ? 0 : view()->rowHeight(row);
    }
    QCOMPARE(view()->rowHeight(0), qMax(view()->viewport()->height() - height, 0));
}

void TimelineWidgetTest::rowsStayBesideHeaders()
{
    std::mt19937 random(7);
    QVXTimeLineWgt &timeline = m_line->timeline;
    for (int step = 0; step < 300; ++step) {
        const int row = 1 + int(random() % unsigned(timeline.trackItemCount() - 1));
        switch (random() % 9) {
        case 0:
        case 1:
            timeline.insertTrackItemChunk(TrackItemAny, row);
            break;
        case 2:
            if (timeline.trackItemCount() > 2)
                timeline.removeTrackItemChunk(row);
            break;
        case 3:
            timeline.trackMoveTo(row, 1);
            break;
        case 4:
            timeline.resizeRowSection(row, 60 + int(random() % 40));
            break;
        case 5:
            m_line->stack.undo();
            break;
        case 6:
            m_line->stack.redo();
            break;
        case 7:
            if (random() % 4 == 0)
                timeline.delectEmptyTrack();
            break;
        case 8:
            timeline.resize(1300, 300 + int(random() % 400));
            break;
        }
        checkRows();
        if (QTest::currentTestFailed())
            return;
    }
    timeline.recreateRefresh();
    checkRows();
    QCOMPARE(timeline.trackItemCount(), 2);
}

void TimelineWidgetTest::loadInMidDrag_data()
{
    QTest::addColumn<QPoint>("offset");

    QTest::newRow("body") << QPoint(4, 0);
    QTest::newRow("edge") << QPoint(0, 0);
    QTest::newRow("rubber band") << QPoint(-4, 0);
}

// A video that is opened while the mouse is down deletes every line.
void TimelineWidgetTest::loadInMidDrag()
{
    QFETCH(QPoint, offset);
    QVXTimeLineWgt &timeline = m_line->timeline;
    const QMediaBlockChunk *block = m_line->line("Line 20");
    const QRect row = view()->visualRect(timeline.indexForRow(timeline.indexOf(m_line->track(1))));
    const QPoint place(block->getVisibleStartX(timeline.TimelineInfo(), false), row.center().y());
    RealInput::moveTo(view()->viewport(), place + offset);
    RealInput::press();
    QTRY_VERIFY(QApplication::mouseButtons() == Qt::LeftButton);
    RealInput::moveTo(view()->viewport(), place + QPoint(30, 0));
    RealInput::moveTo(view()->viewport(), place + QPoint(60, 0));
    timeline.recreateRefresh();
    m_line->stack.clear();
    const QMediaBlockChunk *loaded = m_line->addLine(1, 0, 500, "loaded");
    RealInput::moveTo(view()->viewport(), place + QPoint(90, 0));
    RealInput::release();
    RealInput::moveTo(view()->viewport(), place + QPoint(95, 0));
    QTest::qWait(300);  // timers of tool tips and reports
    QCOMPARE(loaded->getBlockStartTime(), 0);
    QCOMPARE(m_line->blocks().size(), size_t(1));
    QVERIFY(!view()->getIsOperating());
    m_line->stack.undo();
    QCOMPARE(m_line->blocks().size(), size_t(0));
}

void TimelineWidgetTest::mainTrackStays()
{
    QVXTimeLineWgt timeline(1);
    timeline.setEmptyTrackHide(true);
    const int row = 1;
    QVERIFY(timeline.trackItemChunkAt(row)->getIsMainTrack());
    timeline.removeTrackItemChunk(row);
    timeline.setRowTrackVisible(row, false);
    timeline.setRowTrackLocked(row, true);
    QVERIFY(timeline.trackItemChunkAt(row)->trackIsVisible());
    QVERIFY(timeline.trackItemChunkAt(row)->trackIsLocked());

    const QMediaBlockChunk *film = timeline.addMainFixedBlockChunk(20 * kSecond, MediaVideo);
    QVERIFY(film && film->getFixedMedia());
    QCOMPARE(timeline.TimelineInfo()->fixedTimeLength(), 20 * kSecond);
    QVERIFY(!timeline.addTrackBlockChunk(timeline.trackItemChunkAt(row), kSecond, -1, MediaText));
    timeline.recreateRefresh();
    QVERIFY(timeline.trackItemChunkAt(row)->getIsMainTrack());
    QVERIFY(!timeline.trackItemChunkAt(row)->isFixedMainTrack());
}

void TimelineWidgetTest::combinedBlockIsOpened()
{
    QVXTimeLineWgt &timeline = m_line->timeline;
    QVERIFY(!timeline.setCombinedMediaEdit(m_line->line("Line 1")));
    QVERIFY(!timeline.addMediaToCombined(m_line->line("Line 1")));
    QMediaBlockChunk *combined =
        timeline.addTrackBlockChunk(m_line->track(1), 30 * kSecond, -1, MediaCombined);
    QVERIFY(timeline.setCombinedMediaEdit(combined));
    QCOMPARE(timeline.getCombinedMediaChunk(), combined);
    QVERIFY(m_line->undo->getUndoEable());
    checkRows();

    const QStringList before = m_line->state();
    QMediaBlockChunk *added = timeline.creatMediaBlock(kSecond, MediaText);
    added->setBlockName("added");
    QVERIFY(timeline.addMediaToCombined(added));
    QCOMPARE(added->getBlockDuration(), 30 * kSecond);
    QCOMPARE(m_line->selected(), std::vector<QMediaBlockChunk *>{added});
    const QStringList after = m_line->state();
    QVERIFY(after != before);
    m_line->stack.undo();
    QCOMPARE(m_line->state(), before);
    m_line->stack.redo();
    QCOMPARE(m_line->state(), after);
    checkRows();

    // Its track goes with the last block; the others keep their heights.
    timeline.addMediaToCombined(timeline.creatMediaBlock(kSecond, MediaText));
    timeline.resizeRowSection(timeline.sourceToSortIndex(1), 77);
    m_line->deleteSelected();
    QCOMPARE(view()->rowHeight(timeline.sourceToSortIndex(1)), 77);
    checkRows();
}

static const RegisterTest<TimelineWidgetTest> s_registered;

#include "TimelineWidgetTest.moc"
