#include "BlockTimes.h"
#include "EffectTimeline.h"
#include "MediaWalk.h"
#include "PaintLog.h"
#include "QBaseUndoCommands.h"
#include "QBlockTipsWgt.h"
#include "QEffectController.h"
#include "QKeyframeChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLBaseTrackViewEventFilter.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLKeyframeDelegate.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLMotionController.h"
#include "QTLMotionEventFilter.h"
#include "QTLMotionManager.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTimeSignView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TimelineAccess.h"
#include "TransitionEdits.h"
#include "UndoBracket.h"

#include <QMouseEvent>
#include <QScrollBar>
#include <QTest>

namespace {

/// Takes hold of every block and tells what happens to its gesture.
class HoldingFilter : public QTLBaseTrackViewEventFilter
{
public:
    explicit HoldingFilter(QTrackView *view)
        : QTLBaseTrackViewEventFilter(view)
    {
        InstallEventFilter();
    }

    using QTLBaseTrackViewEventFilter::setCursor;
    using QTLBaseTrackViewEventFilter::showTipAt;
    using QTLBaseTrackViewEventFilter::unsetCursor;

    bool mousePress(QMouseEvent *event) override
    {
        if (event->button() != Qt::LeftButton || blocksAt(event->pos()).empty())
            return false;
        beginGesture();
        setCursor(Qt::ClosedHandCursor);
        showTipAt(event->pos(), "held");
        return true;
    }
    bool mouseMove(QMouseEvent *event) override
    {
        if (!isInGesture())
            return false;
        trackManager()->trackOpeateChange();  // its own edits do not end it
        scrollAtEdges(event->pos());
        return true;
    }
    bool mouseRelease(QMouseEvent *) override
    {
        if (isInGesture())
            calls << "release";
        return isInGesture();
    }

    QStringList calls;

private:
    void finishGesture() override { calls << "finish"; }
    void forgetGesture() override { calls << "forget"; }
};

bool hasController(const QMediaBlockChunk *block)
{
    return block->effectControllerIfAny() || block->audioControllerIfAny() ||
           block->transitionControllerIfAny() || block->motionControllerIfAny() ||
           block->combinerControllerIfAny() || block->speedRateControllerIfAny() ||
           block->signControllerIfAny() || block->keyframeControllerIfAny();
}

}  // namespace

/// What the filters, painters and commands of all effects share.
class EffectBaseTest : public QObject
{
    Q_OBJECT

private slots:
    void init() { m_host = std::make_unique<EffectTimeline>(); }
    void cleanup() { m_host.reset(); }

    void textBlocksPayNothing();
    void gesturesEnd_data();
    void gesturesEnd();
    void secondPressIsAPress();
    void gesturesScroll();
    void zoomWhileHeld_data();
    void zoomWhileHeld();
    void tremblingClicks_data();
    void tremblingClicks();
    void effectsAtTheirLimit();
    void cursorAndTip();
    void dragsThroughTheHeader_data();
    void dragsThroughTheHeader();
    void blocksAndRowsUnderPoints();
    void commandsFindTheirBlock();
    void deletedBlockStaysMuted();
    void pastedMotionsFollowTheirBlock();

private:
    QMap<QString, QPoint> addGrips();

    std::unique_ptr<EffectTimeline> m_host;
};

void EffectBaseTest::textBlocksPayNothing()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaText, 1, 1, 2, "a");
    host.addBlock(MediaText, 1, 3, 2, "b");
    host.addBlock(MediaVideo, 2, 1, 4, "video");
    host.addBlock(MediaAudio, 3, 2, 6, "audio");
    host.screenshot("blocks");
    host.hover(host.at(0));
    QCoreApplication::sendPostedEvents(nullptr, QEvent::UpdateRequest);

    PaintLog log(host.viewport());
    for (int x = 0; x < 600; x += 7)
        host.hover({x, host.at(0).y()});
    QCoreApplication::sendPostedEvents(nullptr, QEvent::UpdateRequest);
    QCOMPARE(log.paints, 0);

    host.click(host.at(2));
    QCOMPARE(host.oneStep([&] { host.dragMouse(host.at(4), host.at(5)); }), QString());
    QCOMPARE(host.oneStep([&] { host.dragMouse(host.at(4), host.at(3)); }), QString());
    host.timeline.playControl()->setCurrentTime(host.us(4), false);
    QCOMPARE(host.oneStep([&] { host.view()->cutApartSelectChunk(); }), QString());
    host.click(host.at(2));
    host.key(Qt::Key_C, Qt::ControlModifier);
    host.timeline.playControl()->setCurrentTime(host.us(6), false);
    QCOMPARE(host.oneStep([&] { host.key(Qt::Key_V, Qt::ControlModifier); }), QString());
    host.screenshot("edited");
    QCOMPARE(host.track(1)->getChildrenCount(), 4);
    for (const QMediaBlockChunk *block : host.blocks())
        QCOMPARE(hasController(block), block->getMediaType() != MediaText);
}

void EffectBaseTest::gesturesEnd_data()
{
    QTest::addColumn<QString>("event");
    QTest::addColumn<QStringList>("calls");
    QTest::newRow("release") << "release" << QStringList{"release", "forget"};
    for (const char *event : {"other button", "lost release", "drag", "bracket", "selection"})
        QTest::newRow(event) << event << QStringList{"finish", "forget"};
    for (const char *event : {"reset", "block gone"})
        QTest::newRow(event) << event << QStringList{"forget"};
}

void EffectBaseTest::gesturesEnd()
{
    QFETCH(QString, event);
    QFETCH(QStringList, calls);
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 1, 4, "video");
    HoldingFilter filter(host.view());
    host.press(host.at(2));
    host.move(host.at(3));
    QVERIFY(host.view()->getIsOperating());
    QCOMPARE(filter.calls, QStringList());

    if (event == "release") {
        host.release(host.at(3));
    } else if (event == "other button") {
        host.click(host.at(8), Qt::MiddleButton);
    } else if (event == "lost release") {
        host.hover(host.at(3));
    } else if (event == "drag") {
        host.dragEnter(&filter, host.at(3));
        host.drop(host.at(3));
    } else if (event == "bracket") {
        const UndoBracket bracket(host.undo, "edit");
    } else if (event == "selection") {
        host.view()->selectBlock(block, true);
    } else if (event == "reset") {
        filter.reRefresh();
    } else {
        filter.deletedBlockChunk(block, true);
    }
    QCOMPARE(filter.calls, calls);
    QVERIFY(!host.view()->getIsOperating());
    QVERIFY(host.view()->blockResizeTipsWgt()->isHidden());
    QVERIFY(!host.viewport()->testAttribute(Qt::WA_SetCursor));
}

/// Qt calls it a double click, and the block below must not get it.
void EffectBaseTest::secondPressIsAPress()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 1, 1, 4, "video");
    const HoldingFilter filter(host.view());
    host.doubleClick(host.at(2));
    QCOMPARE(filter.calls, (QStringList{"release", "forget", "release", "forget"}));
    QVERIFY(host.selected().empty());
}

void EffectBaseTest::gesturesScroll()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 1, 0, 20, "video");
    HoldingFilter filter(host.view());
    const QScrollBar *bar = host.view()->viewHScrollBar();
    QVERIFY(bar->maximum() > 0);
    RealInput::moveTo(host.viewport(), host.at(2));
    RealInput::press();
    RealInput::moveTo(host.viewport(), {host.viewport()->width() + 40, host.at(0).y()});
    QTRY_COMPARE(bar->value(), bar->maximum());
    RealInput::release();
    QTRY_COMPARE(filter.calls, (QStringList{"release", "forget"}));
    RealInput::moveTo(&host.timeline, {-20, -20});
}

void EffectBaseTest::zoomWhileHeld_data()
{
    QTest::addColumn<QString>("held");
    for (const char *held : {"line", "start of a line", "end of a line", "rubber band", "marker",
                             "key frame", "speed section", "transition", "marker of the ruler"})
        QTest::newRow(held) << held;
}

/// One of everything that can be held, each with a place where the mouse takes it. The marker of
/// the ruler is its only one.
QMap<QString, QPoint> EffectBaseTest::addGrips()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaText, 2, 2, 6, "line");
    QMediaBlockChunk *withEffect = host.addBlock(MediaText, 2, 9, 3, "with an effect");
    withEffect->getEffectController()->addHeadTailHead(host.us(1));
    host.addBlock(MediaText, 3, 0.1, 0.2, "before the band");
    host.addBlock(MediaText, 3, 1, 0.2, "in the band");
    QMediaBlockChunk *video = host.addBlock(MediaVideo, 1, 2, 6, "video");
    QList<QTLSpeedRateInfo> sections{{host.us(6), host.us(3)}, {host.us(3), host.us(3)}};
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(video, sections);
    TransitionEdits(host).add(video, false, 2, false);
    host.view()->mediaSignFilter()->addMediaSign(video, host.us(1));
    host.view()->keyframeFilter()->addKeyframeInfoToChunk(video, host.us(2), nullptr, false);
    host.timeline.timeSignView()->addSign(host.us(4));

    const QRect rect = host.rectOf(video);
    const QRect keyframes =
        host.view()->keyframeFilter()->keyframeDelegate()->keyframeDrawRect(rect, video);
    return {
        {"line", host.at(5, 2)},
        {"start of a line", host.at(2, 2)},
        {"end of a line", host.at(8, 2) - QPoint(1, 0)},
        {"head effect", host.at(10, 2) - QPoint(2, 0)},
        {"rubber band", host.at(0.5, 3)},
        {"marker", {host.at(3).x(), rect.top() + 5}},
        {"key frame", {host.at(4).x(), keyframes.center().y()}},
        {"speed section", {host.at(5).x() - 1, rect.top() + 10}},
        {"transition", {host.at(6).x() + 1, rect.center().y()}},
        {"volume", MediaWalk::volumeLine(host, video)},
        {"fade", MediaWalk::fadeHandle(host, video, true)},
        {"marker of the ruler", {host.at(4).x(), 7}},
    };
}

/// What is held stays under the mouse, so the drag ends where it would have ended without.
void EffectBaseTest::zoomWhileHeld()
{
    QFETCH(QString, held);
    EffectTimeline &host = *m_host;
    const QMap<QString, QPoint> grips = addGrips();
    QTimeSignView *ruler = host.timeline.timeSignView();
    const QTimeSignInfo *sign = ruler->at(0);
    QWidget *target = held.endsWith("ruler") ? ruler : host.viewport();
    const auto send = [&](QEvent::Type type, const QPoint &point, Qt::MouseButtons buttons) {
        const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, point, target->mapToGlobal(point), button, buttons, {});
        QCoreApplication::sendEvent(target, &event);
    };
    const auto dragOneSecond = [&](int zoom, int scroll) {
        const int place = host.stack.index();
        send(QEvent::MouseButtonPress, grips[held], Qt::LeftButton);
        host.setPixelsPerSecond(zoom * host.kPixelsPerSecond);
        host.view()->viewHScrollBar()->setValue(scroll);
        const QPoint to((grips[held].x() + host.kPixelsPerSecond) * zoom - scroll, grips[held].y());
        send(QEvent::MouseMove, to, Qt::LeftButton);
        send(QEvent::MouseButtonRelease, to, Qt::NoButton);
        const QStringList after = host.state() + host.selectedTexts()
                                  << QString::number(sign->time);
        host.setPixelsPerSecond(host.kPixelsPerSecond);
        host.view()->viewHScrollBar()->setValue(0);
        host.stack.setIndex(place);
        return after;
    };
    const QStringList before = host.state() + host.selectedTexts() << QString::number(sign->time);
    const QStringList expected = dragOneSecond(1, 0);
    QVERIFY(expected != before);
    QCOMPARE(dragOneSecond(2, 250), expected);
}

void EffectBaseTest::tremblingClicks_data()
{
    QTest::addColumn<QString>("held");
    for (const char *held :
         {"line", "start of a line", "end of a line", "head effect", "marker", "key frame",
          "speed section", "transition", "volume", "fade", "marker of the ruler"})
        QTest::newRow(held) << held;
}

/// A step that was undone is lost only when the mouse takes something along.
void EffectBaseTest::tremblingClicks()
{
    QFETCH(QString, held);
    EffectTimeline &host = *m_host;
    const QPointF grip = addGrips()[held];
    QTimeSignView *ruler = host.timeline.timeSignView();
    QWidget *target = held.endsWith("ruler") ? ruler : host.viewport();
    host.addLine(3, 9, 1, "undone");
    host.stack.undo();
    const auto state = [&] {
        return host.state() << QString::number(ruler->at(0)->time);
    };
    const QStringList before = state();
    const auto drag = [&](const QPointF &way) {
        host.sendMouse(target, QEvent::MouseButtonPress, grip);
        host.sendMouse(target, QEvent::MouseMove, grip + way);
        host.sendMouse(target, QEvent::MouseButtonRelease, grip + way);
    };
    const QPointF far = held == "volume" ? QPointF(0, 5) : QPointF(5, 0);
    const QPointF slip = far * 0.9;
    const QPointF across(far.y(), far.x());
    for (const QPointF &way : {slip, -slip, across, slip + across}) {
        drag(way);
        QCOMPARE(state(), before);
        QVERIFY(host.stack.canRedo());
    }
    drag(far);
    QVERIFY(state() != before);
    QVERIFY(!host.stack.canRedo());
}

/// They fill their blocks, so the drag changes nothing.
void EffectBaseTest::effectsAtTheirLimit()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *video = host.addBlock(MediaVideo, 1, 2, 3, "video");
    TransitionEdits(host).add(video, false, 3, false);
    host.addBlock(MediaText, 2, 2, 3, "text")->getEffectController()->addHeadTailLast(host.us(3));
    for (const int row : {1, 2}) {
        const QPoint edge = host.at(2, row) + QPoint(2, 0);
        QCOMPARE(host.noStep([&] { host.dragMouse(edge, edge - QPoint(30, 0)); }), QString());
        QCOMPARE(host.oneStep([&] { host.dragMouse(edge, edge + QPoint(30, 0)); }), QString());
    }
}

void EffectBaseTest::cursorAndTip()
{
    const QWidget *viewport = m_host->viewport();
    HoldingFilter first(m_host->view());
    HoldingFilter second(m_host->view());
    first.setCursor(Qt::SplitHCursor);
    second.setCursor(Qt::SplitHCursor);
    first.unsetCursor();
    QCOMPARE(viewport->cursor().shape(), Qt::SplitHCursor);
    second.unsetCursor();
    QCOMPARE(viewport->cursor().shape(), Qt::ArrowCursor);

    const QWidget *tip = m_host->view()->blockResizeTipsWgt();
    first.showTipAt({-5, -5}, "tip");
    QCOMPARE(tip->pos(), QPoint(0, 0));
    first.showTipAt({5000, 5000}, "a much longer tip\nof two lines");
    QCOMPARE(tip->geometry().bottomRight(), viewport->rect().bottomRight() - QPoint(0, 2));
}

void EffectBaseTest::dragsThroughTheHeader_data()
{
    QTest::addColumn<int>("kind");
    QTest::newRow("transition") << 0;
    QTest::newRow("motion") << 1;
    QTest::newRow("head or tail") << 2;
    QTest::newRow("key frame") << 3;
}

/// The view holds a drag while it is over the header, and must let go when a filter takes it.
void EffectBaseTest::dragsThroughTheHeader()
{
    QFETCH(int, kind);
    EffectTimeline &host = *m_host;
    QTrackView *view = host.view();
    host.addBlock(MediaVideo, 1, 1, 4, "video");
    const std::array<const QTLBaseTrackViewEventFilter *, 4> filters{
        view->transitionFilter(), view->motionFilter(), view->headTailFilter(),
        view->keyframeFilter()};
    const QTLBaseTrackViewEventFilter *filter = filters[size_t(kind)];
    RealInput::moveTo(host.viewport(), host.at(0.5));

    QStringList told;
    const QObject listener;
    connect(view, &QTrackView::emitDragEnter, &listener, [&told] { told << "enter"; });
    connect(view, &QTrackView::emitDragLeave, &listener, [&told] { told << "leave"; });
    QMimeData mime;
    mime.setData(filter->dragAcceptFormat(), "effect");
    QDragEnterEvent enter(QPoint(5, 5), Qt::CopyAction, &mime, Qt::LeftButton, {});
    view->dragEnterHeadViewEvent(&enter);
    QDragLeaveEvent leave;
    view->dragLeaveHeadViewEvent(&leave);
    QVERIFY(host.dragEnter(filter, host.at(0.5)));
    QCoreApplication::processEvents();
    QCOMPARE(told.join(' '), "enter leave enter");
    QVERIFY(host.dragMove(host.at(2)));
    QCOMPARE(host.oneStep([&] { host.drop(host.at(2)); }), QString());
}

void EffectBaseTest::blocksAndRowsUnderPoints()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *early = host.addBlock(MediaVideo, 1, 1, 20, "early");
    QMediaBlockChunk *late = host.addBlock(MediaVideo, 1, 3, 1, "late");
    host.addBlock(MediaText, 2, 1, 4, "text");
    host.addBlock(MediaVideo, 3, 18, 1, "above");
    host.view()->viewHScrollBar()->setValue(150);
    const HoldingFilter filter(host.view());
    const auto places = filter.blocksAt(host.at(3));
    QCOMPARE(int(places.size()), 2);
    QCOMPARE(places[0].block, late);
    QCOMPARE(places[0].rect.left(), 150);
    QCOMPARE(places[1].block, early);
    QCOMPARE(int(filter.blocksAt(host.at(4)).size()), 1);

    const auto nearest = [&](int row) {
        return host.timeline.sortToSourceIndex(
            filter.nearestRow(host.at(3, row), [&](const QTrackItemChunk *track) {
                return filter.trackHasBlock(track, TL::takesTransitions);
            }));
    };
    QCOMPARE(nearest(1), 1);
    QCOMPARE(nearest(2), 3);
    host.track(3)->setTrackLocked(true);
    QCOMPARE(nearest(2), 1);
    host.track(1)->setTrackLocked(true);
    QCOMPARE(nearest(2), -1);
    QVERIFY(filter.blocksAt(host.at(3)).empty());
}

void EffectBaseTest::commandsFindTheirBlock()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = host.addBlock(MediaText, 1, 1, 2, "a");
    const VXTLMediaChunkInfo info = QBaseUndoCommands::mediaInfo(&host.timeline, block);
    host.dragMouse(host.at(2), host.at(6));
    const QMediaBlockChunk *other = host.addBlock(MediaText, 1, 1, 2, "in its place");
    QCOMPARE(TimelineAccess::blockOf(&host.timeline, info), block);
    host.dragMouse(host.at(6), host.at(6, 3));
    QCOMPARE(TimelineAccess::blockOf(&host.timeline, info), block);
    host.deleteSelected();
    QCOMPARE(TimelineAccess::blockOf(&host.timeline, info), other);
    host.stack.undo();
    QCOMPARE(TimelineAccess::blockOf(&host.timeline, info), host.line("a"));
}

void EffectBaseTest::deletedBlockStaysMuted()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = host.addBlock(MediaAudio, 1, 1, 2, "audio");
    block->getAudioController()->setAudioMute(true);
    host.select({block});
    QCOMPARE(host.oneStep([&] { host.deleteSelected(); }), QString());
}

/// Undo takes a block away with the motions that it has, whether they were recorded or not.
void EffectBaseTest::pastedMotionsFollowTheirBlock()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 1, 2, "video");
    QTLMotionManager *motions = host.view()->motionManager();
    motions->addMotionChunk(block, motions->createMotionChunk());
    host.select({block});
    host.view()->copyBlockChunk();
    int recordsBeforeMotion = 0;
    const auto counting = connect(motions, &QTLMotionManager::emitAddMotion, this, [&] {
        recordsBeforeMotion = host.stack.command(0)->childCount();
    });
    host.view()->pasteBlockChunk();
    disconnect(counting);
    QVERIFY(recordsBeforeMotion >= 2);  // of the selection and of the block

    QMediaBlockChunk *pasted = host.selected().front();
    motions->addMotionChunk(pasted, motions->createMotionChunk());
    int removed = 0;
    connect(motions, &QTLMotionManager::emitRemoveMotion, &host.timeline, [&] { ++removed; });
    host.stack.undo();
    QCOMPARE(removed, 2);
    motions->disconnect(&host.timeline);
}

static const RegisterTest<EffectBaseTest> s_registered("asan");

#include "EffectBaseTest.moc"
