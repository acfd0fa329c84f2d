#include "EditedTimeline.h"
#include "PaintLog.h"
#include "QAuxiliaryLineDelegate.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "RegisterTest.h"

#include <QPaintEvent>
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
        setPixelsPerSecond(10);
        // The track view would take away the snap lines of the tests: it drags nothing.
        timeline.trackViewView()->setNearLineDelegate(nullptr);
    }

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
    QVERIFY(t.show(700, 300));
    QTRY_VERIFY(t.isPainted());
    PaintLog log(t.rows);
    for (int i = 1; i <= 20; ++i) {
        t.timeline.playControl()->setCurrentTime(i * 1300000, true);
        QTRY_VERIFY(log.paints >= i);
    }
    QVERIFY2(log.widest <= 8, qPrintable(QString::number(log.widest)));
    QTRY_VERIFY(t.isPainted());
    QCOMPARE(t.colorAt(t.screen(), 260), QColor(Qt::red));

    t.timeline.playControl()->setPlaySliderEnable(false);
    QTRY_VERIFY(t.colorAt(t.screen(), 260) != QColor(Qt::red));
}

void LineOverlayTest::linesMoveWithTheContent()
{
    ShownTimeline t;
    QVERIFY(t.show(700, 300));
    t.overlay->setPlayLineColor(Qt::red);
    t.timeline.playControl()->setCurrentTime(40000000, true);
    t.overlay->addNearLine(500);
    t.overlay->nearLineRefresh();
    QTRY_COMPARE(t.colorAt(t.screen(), 400), QColor(Qt::red));
    t.timeline.trackViewView()->viewHScrollBar()->setValue(300);
    QTRY_VERIFY(t.isPainted());
    const QImage scrolled = t.screen();
    QCOMPARE(t.colorAt(scrolled, 100), QColor(Qt::red));
    for (const int x : {200, 201})
        QCOMPARE(t.colorAt(scrolled, x), QColor(Qt::yellow));
}

void LineOverlayTest::snapLinesDoNotRepaintForever()
{
    ShownTimeline t;
    QVERIFY(t.show(700, 300));
    QTRY_VERIFY(t.isPainted());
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
    QTRY_COMPARE(t.colorAt(t.screen(), 100), QColor(Qt::yellow));
}

static const RegisterTest<LineOverlayTest> s_registered;

#include "LineOverlayTest.moc"
