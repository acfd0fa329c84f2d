#include "EditedTimeline.h"
#include "QTLPlayControl.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

#include <cmath>
#include <cstdlib>

namespace {

constexpr qint64 kSecond = EditedTimeline::kSecond;

/// Glyphs are blended a little differently at other places.
bool isAlike(const QImage &a, const QImage &b)
{
    constexpr int kTolerance = 10;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x) {
            if (std::abs(qGray(a.pixel(x, y)) - qGray(b.pixel(x, y))) > kTolerance)
                return false;
        }
    }
    return a.size() == b.size();
}

}  // namespace

Q_DECLARE_METATYPE(QMouseEvent *)

/// The time ruler with its zoom, and the play head on it.
class TimeRulerTest : public QObject
{
    Q_OBJECT

private slots:
    void zoomIsSmooth();
    void sliderSpansScales();
    void fixedLengthFillsRuler();
    void labelsAreDrawn_data();
    void labelsAreDrawn();

    void playHeadTurnsPages();
    void playedFilmLeavesViewToUser();
    void pageStaysWhileMouseHolds_data();
    void pageStaysWhileMouseHolds();
    void pressPlacesPlayHead();
    void handleScrollsAtEdges();
    void lowerPartMovesRuler();
    void lowerPartZoomsByWheel();
};

void TimeRulerTest::zoomIsSmooth()
{
    QTimeTickView ruler(nullptr);
    ruler.setDefaultTickTime(20 * kSecond);
    ruler.setDefaultTickPixel(200);
    for (double scale = ruler.getMixScale(); scale < ruler.getMaxScale(); scale *= 1.003) {
        ruler.setScaleRatio(scale);
        QVERIFY(qFuzzyCompare(ruler.getScaleRatio(), scale));
        QVERIFY(qFuzzyCompare(ruler.getScaleSecondPixel(), 10 * scale));
    }
    const QSignalSpy changes(&ruler, &QTimeTickView::emitScaleSencondPixelChange);
    ruler.setScaleRatio(0);
    QVERIFY(qFuzzyCompare(ruler.getScaleRatio(), 20 / 7272.0));
    ruler.setScaleRatio(1e9);
    QVERIFY(qFuzzyCompare(ruler.getScaleRatio(), 20 / 0.005));
    QCOMPARE(changes.count(), 2);
}

void TimeRulerTest::sliderSpansScales()
{
    QTimeTickView ruler(nullptr);
    const auto scaleAt = [&ruler](int min, int max, int mid, int value) {
        ruler.silderValueChange(min, max, mid, value);
        return ruler.getScaleRatio();
    };
    QCOMPARE(scaleAt(0, 100, 50, 0), ruler.getMixScale());
    QCOMPARE(scaleAt(0, 100, 50, 50), 1.0);
    QCOMPARE(scaleAt(0, 100, 50, 100), ruler.getMaxScale());
    // The halves that a slider has not.
    QCOMPARE(scaleAt(0, 100, 0, 0), 1.0);
    QCOMPARE(scaleAt(0, 100, 100, 100), 1.0);
    for (const int mid : {0, 30, 100}) {
        for (int value = 0; value <= 100; ++value) {
            const int back = ruler.getScaleSilderValue(0, 100, mid, scaleAt(0, 100, mid, value));
            QVERIFY2(std::abs(back - value) <= 1, qPrintable(QString::number(value)));
        }
    }
}

void TimeRulerTest::fixedLengthFillsRuler()
{
    QTimeTickView ruler(nullptr);
    ruler.resize(601, 40);
    const QSignalSpy changes(&ruler, &QTimeTickView::emitFixedTimeChange);
    ruler.setFixedTimeLenght(60 * kSecond);
    ruler.setFixedTimeLenght(60 * kSecond);
    QCOMPARE(changes.count(), 1);
    QCOMPARE(ruler.getDefaultTickTime(), 15 * kSecond);
    QCOMPARE(ruler.getScaleSecondPixel(), 10.0);
    ruler.show();
    ruler.resize(1201, 40);
    QTRY_COMPARE(ruler.getScaleSecondPixel(), 20.0);
}

void TimeRulerTest::labelsAreDrawn_data()
{
    QTest::addColumn<int>("scrolled");
    QTest::addColumn<double>("scale");
    QTest::addColumn<int>("x");
    QTest::addColumn<QString>("label");

    QTest::newRow("second label") << 0 << 1.0 << 100 << "00:00:10.000";
    QTest::newRow("far away") << 37230 << 1.0 << 70 << "01:02:10.000";
    QTest::newRow("close") << 0 << 100.0 << 100 << "00:00:00.100";
}

void TimeRulerTest::labelsAreDrawn()
{
    QFETCH(int, scrolled);
    QFETCH(double, scale);
    QFETCH(int, x);
    QFETCH(QString, label);
    QTimeTickView ruler(nullptr);
    ruler.resize(600, 40);
    ruler.setDefaultTickTime(20 * kSecond);
    ruler.setDefaultTickPixel(200);
    ruler.setScaleRatio(scale);
    ruler.setStartValue(scrolled);

    const QRect place(x, 12, 65, 15);
    QImage expected(place.size(), QImage::Format_RGB32);
    expected.fill(ruler.palette().color(QPalette::Active, QPalette::Window));
    QPainter painter(&expected);
    painter.setFont(ruler.font());
    painter.setPen(ruler.palette().color(QPalette::Active, QPalette::WindowText));
    painter.drawText(0, 40 - 15 - place.top(), label);
    painter.end();
    const QImage drawn = ruler.grab().toImage().convertToFormat(QImage::Format_RGB32);
    QVERIFY(isAlike(drawn.copy(place), expected));
}

/// A timeline of ten minutes, a view of one.
class WideTimeline : public EditedTimeline
{
public:
    WideTimeline()
        : playHead(*timeline.playControl())
        , bar(*timeline.horizontalScrollBar())
    {
        if (!show(1311, 300))  // 1200 pixels of ruler
            qFatal("the timeline does not show");
        timeline.setTimelineFixedMode(600 * kSecond);
        timeline.timeTickView()->setScaleRatio(10);
    }

    int playX() const
    {
        return timeline.TimelineInfo()->timeConvertVisiblePos(playHead.playTime()) - bar.value();
    }

    QTLPlayControl &playHead;
    QScrollBar &bar;
};

void TimeRulerTest::playHeadTurnsPages()
{
    WideTimeline t;
    const QSignalSpy moved(&t.playHead, &QTLPlayControl::emitPlayTimeChange);
    const QSignalSpy edited(&t.playHead, &QTLPlayControl::emitPlayTimeEdit);
    const auto timeAt = [&t](int x) {
        return t.timeline.TimelineInfo()->PosConvertTime(x);
    };
    t.bar.setValue(1000);
    t.playHead.setCurrentTime(timeAt(1500), true);
    QCOMPARE(t.bar.value(), 1000);
    t.playHead.setCurrentTime(timeAt(2900), false);
    QCOMPARE(t.bar.value(), 1000);
    t.playHead.setCurrentTime(timeAt(2901), true);
    QCOMPARE(t.bar.value(), 2400);

    // Not while the user scrolls.
    t.bar.setSliderDown(true);
    t.playHead.setCurrentTime(timeAt(4000), true);
    QCOMPARE(t.bar.value(), 2400);
    t.bar.setSliderDown(false);
    t.playHead.setCurrentTime(timeAt(4001), true);
    QCOMPARE(t.bar.value(), 3600);

    QCOMPARE(moved.count(), 5);
    t.playHead.setCurrentTime(-5, false);
    QCOMPARE(moved.last().first().toLongLong(), 0);
    t.playHead.setCurrentTime(-5, false);
    QCOMPARE(moved.count(), 6);
    QCOMPARE(edited.count(), 0);
    t.playHead.resetPlayTime();
    QCOMPARE(moved.count(), 6);
    QCOMPARE(edited.count(), 1);
}

void TimeRulerTest::playedFilmLeavesViewToUser()
{
    WideTimeline t;
    const QPoint rows(600, 100);
    const auto playTo = [&t](int x) {
        t.playHead.followPlayer(t.timeline.TimelineInfo()->PosConvertTime(x));
    };
    playTo(1100);
    playTo(1201);
    QCOMPARE(t.bar.value(), 1200);

    // By little, to where the play head is still seen, and far away.
    t.sendWheel(rows, {30, 0});
    playTo(2350);
    QCOMPARE(t.bar.value(), 1200);
    t.sendWheel(rows, {0, -1200});
    const int chosen = t.bar.value();
    QVERIFY(chosen > 2400);
    playTo(2400);
    playTo(2500);
    QCOMPARE(t.bar.value(), chosen);

    // They meet again.
    playTo(chosen + 100);
    QCOMPARE(t.bar.value(), chosen);
    playTo(chosen + 1300);
    QCOMPARE(t.playX(), (chosen + 1300) % 1200);

    // Who goes elsewhere or begins to play wants to see it.
    t.bar.triggerAction(QAbstractSlider::SliderToMinimum);
    playTo(5000);
    QCOMPARE(t.bar.value(), 0);
    t.playHead.setCurrentTime(t.timeline.TimelineInfo()->PosConvertTime(2500), true);
    QCOMPARE(t.bar.value(), 2400);
    t.bar.triggerAction(QAbstractSlider::SliderToMinimum);
    t.playHead.setUserScrolled(false);
    playTo(2510);
    QCOMPARE(t.bar.value(), 2400);
}

void TimeRulerTest::pageStaysWhileMouseHolds_data()
{
    QTest::addColumn<double>("place");

    QTest::newRow("line") << 35.0;
    QTest::newRow("rubber band") << 50.0;
}

/// Else the line would be a page further when the mouse moves on.
void TimeRulerTest::pageStaysWhileMouseHolds()
{
    QFETCH(double, place);
    WideTimeline t;
    t.addLine(1, 30, 10, "line");
    t.playHead.followPlayer(59 * kSecond);
    RealInput::moveTo(t.view()->viewport(), t.at(place));
    RealInput::press();
    QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::LeftButton);
    t.playHead.followPlayer(61 * kSecond);
    QCOMPARE(t.bar.value(), 0);
    RealInput::release();
    QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::NoButton);
    t.playHead.followPlayer(62 * kSecond);
    QCOMPARE(t.bar.value(), 1200);
}

void TimeRulerTest::pressPlacesPlayHead()
{
    WideTimeline t;
    t.bar.setValue(2000);
    qRegisterMetaType<QMouseEvent *>();
    QSignalSpy edited(&t.playHead, &QTLPlayControl::emitPlayTimeEdit);
    const QSignalSpy pressed(&t.playHead, &QTLPlayControl::sendPressEvent);
    const QSignalSpy released(&t.playHead, &QTLPlayControl::sendReleseEvent);
    // Close to the right edge, too, where only a drag scrolls.
    for (const int x : {300, 1195}) {
        RealInput::click(&t.playHead, QPoint(x, 10));
        QTRY_COMPARE(t.playX(), x);
        QCOMPARE(t.bar.value(), 2000);
        QCOMPARE(edited.takeLast().first().toLongLong(), t.playHead.playTime());
    }
    QTRY_COMPARE(released.count(), 2);
    QCOMPARE(pressed.count(), 2);

    RealInput::moveTo(&t.playHead, QPoint(500, 10));
    RealInput::press();
    RealInput::moveTo(&t.playHead, QPoint(600, 12));
    QTRY_COMPARE(t.playX(), 600);
    RealInput::release();
    RealInput::moveTo(&t.playHead, QPoint(700, 12));
    QTRY_COMPARE(released.count(), 3);
    QCOMPARE(t.playX(), 600);

    t.playHead.setPlaySliderEnable(false);
    RealInput::click(&t.playHead, QPoint(300, 10));
    QTRY_COMPARE(released.count(), 4);
    QCOMPARE(t.playX(), 600);
}

void TimeRulerTest::handleScrollsAtEdges()
{
    WideTimeline t;
    t.bar.setValue(2000);
    t.playHead.setCurrentTime(t.timeline.TimelineInfo()->PosConvertTime(2600), false);
    const auto *handle = t.playHead.findChild<QVXBaseButton *>();
    const QPoint grip(4, 5);
    const auto dragTo = [&](int x) {
        RealInput::moveTo(&t.playHead, QPoint(x - handle->width() / 2 + grip.x(), 8));
    };
    RealInput::moveTo(handle, grip);
    RealInput::press();
    dragTo(700);
    QTRY_COMPARE(t.playX(), 700);
    QCOMPARE(handle->geometry().left() + handle->width() / 2, 700);

    dragTo(1190);
    dragTo(1199);
    QTRY_COMPARE(t.playX(), 1180);
    QVERIFY(t.bar.value() > 2000);
    for (int i = 0; i < 20; ++i)
        dragTo(i % 2 == 0 ? -300 : -100);
    QTRY_COMPARE(t.bar.value(), 0);
    QCOMPARE(t.playHead.playTime(), 0);
    RealInput::release();
}

void TimeRulerTest::lowerPartMovesRuler()
{
    WideTimeline t;
    t.playHead.setCurrentTime(t.timeline.TimelineInfo()->PosConvertTime(400), false);
    QTimeTickView *ruler = t.timeline.timeTickView();
    const QSignalSpy begun(ruler, &QTimeTickView::emitBeginMoveChange);
    QSignalSpy moved(ruler, &QTimeTickView::emitMoveChange);
    RealInput::moveTo(&t.playHead, QPoint(500, 30));
    QTRY_COMPARE(t.playHead.cursor().shape(), Qt::SizeHorCursor);
    RealInput::press();
    QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::LeftButton);
    QTest::qWait(150);  // a shorter press is a click
    RealInput::moveTo(&t.playHead, QPoint(504, 30));
    RealInput::release();
    QTRY_COMPARE(t.playX(), 504);  // the hand of a slow click slips, too
    QCOMPARE(begun.count(), 0);

    RealInput::press();
    QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::LeftButton);
    QTest::qWait(150);
    RealInput::moveTo(&t.playHead, QPoint(510, 30));
    QTRY_COMPARE(begun.count(), 1);
    RealInput::moveTo(&t.playHead, QPoint(560, 30));
    QTRY_VERIFY(!moved.isEmpty() && moved.last().at(1) == 560);
    QCOMPARE(moved.last(), (QVariantList{510, 560, 504}));
    RealInput::release();
    QTest::qWait(50);
    QCOMPARE(t.playX(), 504);

    RealInput::click(&t.playHead, QPoint(250, 30));
    QTRY_COMPARE(t.playX(), 250);
    QCOMPARE(begun.count(), 1);
}

void TimeRulerTest::lowerPartZoomsByWheel()
{
    WideTimeline t;
    QTimeTickView *ruler = t.timeline.timeTickView();
    const QSignalSpy closer(ruler, &QTimeTickView::emitZoomIn);
    const QSignalSpy further(ruler, &QTimeTickView::emitZoomOut);
    const QPoint place(600, 30);
    t.sendWheel(place, {0, 120});
    QCOMPARE(closer.count(), 1);
    QCOMPARE(further.count(), 0);
    t.swipe(place, Qt::Vertical);
    QCOMPARE(closer.count(), 1);
    QCOMPARE(further.count(), 3);
    QCOMPARE(t.bar.value(), 0);
}

static const RegisterTest<TimeRulerTest> s_registered;

#include "TimeRulerTest.moc"
