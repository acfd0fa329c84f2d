#include "EditedTimeline.h"
#include "PaintLog.h"
#include "QAuxiliaryLineDelegate.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "RegisterTest.h"

#include <QPaintEvent>
#include <QScreen>
#include <QScrollBar>
#include <QTest>

#include <algorithm>
#include <functional>

namespace {

class ShownTimeline : public EditedTimeline
{
public:
    ShownTimeline()
        : overlay(timeline.auxiliaryLineDelegate())
        , rows(timeline.trackViewView()->viewport())
    {
        for (int i = 0; i < 100; ++i)
            addLine(1, 3 * i, 2, QString("Line %1").arg(i));
        timeline.resize(700, 300);
        setPixelsPerSecond(10);
        // The track view would take away the snap lines of the tests: it drags nothing.
        timeline.trackViewView()->setNearLineDelegate(nullptr);
        timeline.show();
    }

    /// What the user sees, made of all partial repaints so far.
    QImage screen() const
    {
        QTest::qWait(50);
        return timeline.screen()
            ->grabWindow(timeline.winId())
            .toImage()
            .convertToFormat(QImage::Format_RGB32);
    }
    QImage repainted() { return timeline.grab().toImage().convertToFormat(QImage::Format_RGB32); }
    QColor colorAt(const QImage &image, int x) const
    {
        return image.pixelColor(overlay->mapTo(&timeline, QPoint(x, overlay->height() - 5)));
    }

    QAuxiliaryLineDelegate *overlay;
    QWidget *rows;
};

}  // namespace

class LineOverlayTest : public QObject
{
    Q_OBJECT

private slots:
    void playLineRepaintsStrips();
    void linesMoveWithTheContent();
    void snapLinesDoNotRepaintForever();
};

void LineOverlayTest::playLineRepaintsStrips()
{
    ShownTimeline t;
    t.overlay->setPlayLineColor(Qt::red);
    QVERIFY(QTest::qWaitForWindowExposed(&t.timeline));
    t.screen();
    PaintLog log(t.rows);
    for (int i = 1; i <= 20; ++i) {
        t.timeline.playControl()->setCurrentTime(i * 1300000, true);
        QTRY_VERIFY(log.paints >= i);
    }
    QVERIFY2(log.widest <= 8, qPrintable(QString::number(log.widest)));
    QCOMPARE(t.colorAt(t.screen(), 260), QColor(Qt::red));
    QCOMPARE(t.screen(), t.repainted());

    t.timeline.playControl()->setPlaySliderEnable(false);
    QVERIFY(t.colorAt(t.screen(), 260) != QColor(Qt::red));
}

void LineOverlayTest::linesMoveWithTheContent()
{
    ShownTimeline t;
    t.overlay->setPlayLineColor(Qt::red);
    t.timeline.playControl()->setCurrentTime(40000000, true);
    t.overlay->addNearLine(500);
    t.overlay->nearLineRefresh();
    QVERIFY(QTest::qWaitForWindowExposed(&t.timeline));
    QCOMPARE(t.colorAt(t.screen(), 400), QColor(Qt::red));
    t.timeline.trackViewView()->viewHScrollBar()->setValue(300);
    const QImage scrolled = t.screen();
    QCOMPARE(t.colorAt(scrolled, 100), QColor(Qt::red));
    for (const int x : {200, 201})
        QCOMPARE(t.colorAt(scrolled, x), QColor(Qt::yellow));
    QCOMPARE(scrolled, t.repainted());
}

void LineOverlayTest::snapLinesDoNotRepaintForever()
{
    ShownTimeline t;
    QVERIFY(QTest::qWaitForWindowExposed(&t.timeline));
    t.screen();
    // As the track view does: it finds the lines anew whenever it paints.
    PaintLog log(t.rows);
    log.painted = [&t] {
        t.overlay->clearNearLine();
        t.overlay->addNearLine(100);
        t.overlay->nearLineRefresh();
    };
    t.rows->update();
    QTest::qWait(200);
    QVERIFY2(log.paints <= 3, qPrintable(QString::number(log.paints)));
    QCOMPARE(t.colorAt(t.screen(), 100), QColor(Qt::yellow));
}

static const RegisterTest<LineOverlayTest> s_registered;

#include "LineOverlayTest.moc"
