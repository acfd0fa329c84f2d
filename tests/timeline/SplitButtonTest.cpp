#include "EffectTimeline.h"
#include "PaintLog.h"
#include "QMediaBlockChunk.h"
#include "QTLCutBtnDrawWgt.h"
#include "QTLCutEventFilter.h"
#include "QTLPlayControl.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QHelpEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTest>
#include <QToolTip>

namespace {

constexpr auto us = EffectTimeline::us;
constexpr QColor kNormal(200, 200, 200);
constexpr QColor kHover(255, 200, 0);
constexpr QColor kPressed(255, 0, 0);
constexpr QColor kDisabled(90, 90, 90);

}  // namespace

/// The button on the play head that splits the selected blocks.
class SplitButtonTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void buttonIsDrawn();
    void repaintsOnlyItsPlaces();
    void clickSplits();
    void dragMovesPlayHead();
    void pressIsInterrupted_data();
    void pressIsInterrupted();
    void toolTipOncePerVisit();
    void realMouse();

private:
    QTLCutEventFilter &filter() const { return *m_host->view()->cutFilter(); }
    QTLPlayControl &playHead() const { return *m_host->timeline.playControl(); }
    QPoint middle() const { return filter().btnRectRelativeCentre().center() + QPoint(1, 0); }
    int blockCount() const { return m_host->track(1)->getChildrenCount(); }

    std::unique_ptr<EffectTimeline> m_host;
    QStringList m_heard;
};

/// The play head stands at 3 s, in a selected block. The button is 20 by 30 pixels.
void SplitButtonTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_host->select({m_host->addBlock(MediaVideo, 1, 1, 18, "video")});
    playHead().setCurrentTime(us(3), false);

    QImage strip(160, 60, QImage::Format_RGB32);
    int left = 0;
    for (const QColor &color : {kNormal, kHover, kPressed, kDisabled})
        QPainter(&strip).fillRect(std::exchange(left, left + 40), 0, 40, 60, color);
    const QTemporaryDir folder;
    QVERIFY(strip.save(folder.filePath("split.png")));
    filter().setButtonImage(folder.filePath("split.png"));
    filter().setCutOperateEnable(true);

    m_heard.clear();
    connect(&filter(), &QTLCutEventFilter::emitCutOperate, this, [this] { m_heard << "cut"; });
    connect(&playHead(), &QTLPlayControl::sendPressEvent, this, [this] { m_heard << "press"; });
    connect(&playHead(), &QTLPlayControl::sendReleseEvent, this, [this] { m_heard << "release"; });
}

void SplitButtonTest::cleanup()
{
    RealInput::release();
    RealInput::moveTo(&m_host->timeline, {-20, -20});
    m_host.reset();
}

void SplitButtonTest::buttonIsDrawn()
{
    EffectTimeline &host = *m_host;
    host.screenshot("split-rest");
    const QRect rect(290, 0, 20, 30);
    QCOMPARE(filter().btnRectRelativeCentre(), rect);
    QCOMPARE(filter().btnTopOffset(), host.viewport()->mapTo(&host.timeline, QPoint()).y());
    QCOMPARE(host.colorAt(rect.topLeft()), kNormal);
    QCOMPARE(host.colorAt(rect.bottomRight()), kNormal);
    QVERIFY(host.colorAt(rect.bottomRight() + QPoint(1, 0)) != kNormal);
    host.hover(middle());
    QCOMPARE(host.colorAt(middle()), kHover);
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(host.viewport(), &leave);
    QCOMPARE(host.colorAt(middle()), kNormal);

    host.view()->viewHScrollBar()->setValue(200);
    host.select({});
    host.screenshot("split-scrolled-disabled");
    QCOMPARE(host.colorAt({91, 5}), kDisabled);
    filter().setBtnLRMargins(4, 4);
    QCOMPARE(filter().btnRectRelativeCentre(), QRect(94, 0, 12, 30));

    filter().setButtonImage("missing.png");
    const QColor shade = host.colorAt({91, 29});
    QVERIFY(shade.green() > shade.red() + 90);
}

void SplitButtonTest::repaintsOnlyItsPlaces()
{
    // The first paint finds the play head and asks for a second.
    for (int paint = 0; paint < 2; ++paint)
        QCoreApplication::sendPostedEvents(nullptr, QEvent::UpdateRequest);
    PaintLog painted(m_host->viewport());
    playHead().setCurrentTime(us(8), false);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::UpdateRequest);
    QVERIFY(painted.region.contains(QPoint(790, 29)));
    QVERIFY(painted.region.contains(QPoint(290, 29)));
    QVERIFY(!painted.region.intersects(QRect(320, 0, 460, 300)));
}

void SplitButtonTest::clickSplits()
{
    EffectTimeline &host = *m_host;
    const auto shakyClick = [&] {
        host.dragMouse(middle(), middle() + QPoint(4, -4));
    };
    QCOMPARE(host.oneStep(shakyClick), QString());
    QCOMPARE(m_heard, (QStringList{"press", "cut", "release"}));
    QCOMPARE(host.selected().front()->getBlockStartTime(), us(3));

    // The second click of a double one reaches neither the button nor the block below it.
    playHead().setCurrentTime(us(5), false);
    filter().moveBtnTo(host.at(5));
    connect(host.view(), &QTrackView::emitDoubleClickMediaChunk, this,
            [this] { m_heard << "block"; });
    m_heard.clear();
    host.doubleClick(middle());
    QCOMPARE(m_heard, (QStringList{"press", "cut", "release"}));
    QCOMPARE(blockCount(), 3);

    playHead().setCurrentTime(us(7), false);
    filter().setCutOperateEnable(false);
    QCOMPARE(host.noStep([&] { host.click(middle()); }), QString());
    QCOMPARE(m_heard.size(), 3);
}

void SplitButtonTest::dragMovesPlayHead()
{
    EffectTimeline &host = *m_host;
    const QPoint from = middle() + QPoint(6, 0);
    QCOMPARE(host.noStep([&] { host.dragMouse(from, from + QPoint(5, 0), 1); }), QString());
    QCOMPARE(playHead().playTime(), us(3.05));
    QCOMPARE(m_heard, (QStringList{"press", "release"}));

    host.dragMouse(middle(), middle() + QPoint(0, 900));
    host.screenshot("split-bottom");
    QCOMPARE(playHead().playTime(), us(3.05));
    QCOMPARE(filter().cutBtnWgt()->getDrawRect().bottom(), filter().cutBtnWgt()->rect().bottom());
    QCOMPARE(host.colorAt(middle()), kNormal);
}

void SplitButtonTest::pressIsInterrupted_data()
{
    QTest::addColumn<QString>("event");
    for (const char *event : {"lost release", "delete", "reset"})
        QTest::newRow(event) << event;
}

void SplitButtonTest::pressIsInterrupted()
{
    QFETCH(QString, event);
    EffectTimeline &host = *m_host;
    const QPoint point = middle();
    host.press(point);
    QVERIFY(host.view()->getIsOperating());
    if (event == "lost release")
        host.hover(point + QPoint(50, 0));
    else if (event == "delete")
        host.key(Qt::Key_Delete);
    else
        host.timeline.recreateRefresh();
    QVERIFY(!host.view()->getIsOperating());
    QCOMPARE(m_heard, (QStringList{"press", "release"}));
    QCOMPARE(host.noStep([&] { host.release(point); }), QString());
    QCOMPARE(m_heard.size(), 2);
    QVERIFY(host.colorAt(middle()) != kPressed);
}

void SplitButtonTest::toolTipOncePerVisit()
{
    EffectTimeline &host = *m_host;
    filter().setToolTip("Split");
    host.hover(middle());
    QCOMPARE(QToolTip::text(), "Split");
    filter().setToolTip("Split again");
    host.hover(middle() + QPoint(1, 1));
    QCOMPARE(QToolTip::text(), "Split");
    QHelpEvent rest(QEvent::ToolTip, middle(), host.viewport()->mapToGlobal(middle()));
    QVERIFY(filter().eventFilter(host.viewport(), &rest));
    host.hover(middle() + QPoint(50, 0));
    host.hover(middle());
    QCOMPARE(QToolTip::text(), "Split again");
}

void SplitButtonTest::realMouse()
{
    EffectTimeline &host = *m_host;
    RealInput::moveTo(host.viewport(), middle());
    RealInput::press();
    RealInput::moveTo(host.viewport(), middle() + QPoint(200, 120));
    QTRY_COMPARE(playHead().playTime(), us(5));
    host.screenshot("split-drag");
    QCOMPARE(host.colorAt({500, 135}), kPressed);
    RealInput::release();
    QTRY_COMPARE(m_heard, (QStringList{"press", "release"}));
    QCOMPARE(host.colorAt(middle()), kHover);
    QCOMPARE(blockCount(), 1);

    RealInput::click(host.viewport(), middle());
    QTRY_COMPARE(blockCount(), 2);
    host.screenshot("split-done");
    QCOMPARE(host.stack.count(), 1);
}

static const RegisterTest<SplitButtonTest> s_registered("asan");

#include "SplitButtonTest.moc"
