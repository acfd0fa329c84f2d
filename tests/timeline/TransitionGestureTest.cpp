#include "BlockTimes.h"
#include "QBlockTipsWgt.h"
#include "QDragTransitionBridgeChunk.h"
#include "QTLTransitionDelegate.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TransitionEdits.h"
#include "TransitionLinks.h"

#include <QDrag>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

namespace {

using Filter = QTLTransitionEventFilter;

/// The smallest rectangle around all pixels that differ.
QRect changedArea(const QImage &before, const QImage &after)
{
    QRect area;
    for (int y = 0; y < before.height(); ++y) {
        for (int x = 0; x < before.width(); ++x) {
            if (before.pixel(x, y) != after.pixel(x, y))
                area |= QRect(x, y, 1, 1);
        }
    }
    return area;
}

}  // namespace

/// Transitions under the mouse and under a drag, and their pictures. The blocks "a" and "b" touch
/// at 5 s and are 4 s long.
class TransitionGestureTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void hitZones();
    void pressSelects();
    void resizes();
    void movesBetweenModes_data();
    void movesBetweenModes();
    void moveWithoutNeighbourIsForbidden();
    void realMouse();
    void interruptions_data();
    void interruptions();
    void drops_data();
    void drops();
    void dragsLeaveNothing_data();
    void dragsLeaveNothing();
    void realDrag();
    void pictures();
    void picturesOfGestures();

private:
    QMediaBlockChunk *block(const QString &name) const { return m_host->line(name); }
    QPoint at(double seconds) const { return m_host->at(seconds); }
    Qt::CursorShape cursor() const { return m_host->viewport()->cursor().shape(); }
    QImage picture() const { return m_host->viewport()->grab().toImage(); }
    /// Deletes "a" in one of the ways of the tables.
    void takeAway(const QString &how);

    std::unique_ptr<EffectTimeline> m_host;
    std::unique_ptr<TransitionEdits> m_edits;
};

void TransitionGestureTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_edits = std::make_unique<TransitionEdits>(*m_host);
    m_host->addBlock(MediaVideo, 1, 1, 4, "a");
    m_host->addBlock(MediaVideo, 1, 5, 4, "b");
    m_host->view()->setResizeTipEnable(true);
}

void TransitionGestureTest::cleanup()
{
    RealInput::moveTo(&m_host->timeline, {-20, -20});
    const QString faults = m_edits->faults();
    m_host.reset();
    QCOMPARE(faults, QString());
}

void TransitionGestureTest::takeAway(const QString &how)
{
    if (how == "reset") {
        m_host->timeline.recreateRefresh();
    } else if (how == "block deleted") {
        block("a")->SetCheck(kCheckSelected);
        m_host->deleteSelected();
    } else if (how == "block taken") {
        const std::unique_ptr<QMediaBlockChunk> taken(block("a"));
        m_host->timeline.removeBlockChunkRefresh(m_host->track(1), taken.get(), true);
    }
}

void TransitionGestureTest::hitZones()
{
    m_edits->add(block("a"), true, 1, false);
    m_edits->add(block("a"), false, 0.5, true);
    m_edits->add(block("b"), false, 1, false);
    const auto stateAt = [this](int x, int y) {
        QTransitionBlockChunk *hit = nullptr;
        Filter::TansMoveState state = Filter::MoveBridge;
        m_edits->filter.fineOpearteChunk({x, y}, &hit, state);
        return int(state);
    };
    const int middle = m_host->rectOf(block("a")).center().y();
    QStringList changes;
    for (int x = 1; x < 1000; ++x) {
        if (stateAt(x, middle) != stateAt(x - 1, middle))
            changes << QString("%1:%2").arg(x).arg(stateAt(x, middle));
    }
    QCOMPARE(changes.join(' '), "102:1 196:2 201:0 450:3 455:1 546:2 551:0 800:3 805:1 898:0");
    for (const int below : {-18, -17, 17, 18})
        QCOMPARE(stateAt(500, middle + below), qAbs(below) < 18 ? 1 : 0);

    m_host->hover({548, middle});
    QCOMPARE(cursor(), Qt::SplitHCursor);
    m_host->hover({520, middle});
    QCOMPARE(cursor(), Qt::ArrowCursor);

    // The shortest head and a tail that fills the rest: the tail can still be resized.
    m_edits->filter.changeBridgeDuration(m_edits->bridges()[1], 2000);
    m_edits->filter.changeBridgeDuration(m_edits->bridges()[2], m_host->us(4));
    QCOMPARE(stateAt(502, middle), int(Filter::ResizeTail));

    m_edits->manager.deleteBridge(m_edits->bridges().front());
    QCOMPARE(stateAt(150, middle), 0);
    m_edits->filter.deleteTransition(transitionOf(block("a"), true));
    m_host->timeline.setRowTrackLocked(m_host->timeline.sourceToSortIndex(1), true);
    QCOMPARE(stateAt(700, middle), 0);
}

void TransitionGestureTest::pressSelects()
{
    QTransitionBridgeChunk *shared = m_edits->add(block("a"), false, 0.5, true);
    QTransitionBridgeChunk *single = m_edits->add(block("b"), false, 1, false);
    const QSignalSpy changes(&m_edits->manager, &QTLTransitionManager::emitTransSelectChange);
    m_host->view()->setContentMenuEnable(false);
    const QSignalSpy menus(m_host->view(), &QTrackView::emitShowCustomContextMenu);
    m_host->select({block("a")});
    QCOMPARE(m_host->noStep([&] {
        m_host->click(at(4.8));
        m_host->click(at(5.2));
    }),
             QString());
    QVERIFY(isSelected(*shared) && m_host->selected().empty());
    QCOMPARE(changes.count(), 1);

    m_host->click(at(8.5), Qt::RightButton);
    QVERIFY(isSelected(*single) && !isSelected(*shared) && !m_host->view()->getIsOperating());
    QCOMPARE(menus.count(), 1);
    QCOMPARE(m_host->oneStep([&] { m_host->key(Qt::Key_Delete); }), QString());
    QCOMPARE(m_edits->layout(), "a 0.5|0.5 b");

    m_host->doubleClick(at(4.8));
    QVERIFY(isSelected(*shared) && m_host->selected().empty());
    m_host->click(at(3));
    QVERIFY(!isSelected(*shared) && isSelected(*block("a")));
}

void TransitionGestureTest::resizes()
{
    EffectTimeline &host = *m_host;
    m_edits->add(block("a"), false, 0.5, true);
    m_edits->add(block("b"), false, 2, false);
    QCOMPARE(host.oneStep([&] { host.dragMouse(at(5.48), at(6.48), 20); }), QString());
    QCOMPARE(m_edits->layout(), "a 1.5|1.5 b, b 2|");
    // The room of the partner stops both.
    QCOMPARE(host.oneStep([&] { host.dragMouse(at(3.52), at(0.5)); }), QString());
    QCOMPARE(m_edits->layout(), "a 2|2 b, b 2|");
    // Another button, another transition: no part of the step before.
    QCOMPARE(host.oneStep([&] {
        host.press(at(7.02), Qt::MiddleButton);
        host.move(at(11));
        host.release(at(11), Qt::MiddleButton);
    }),
             QString());
    QCOMPARE(m_edits->layout(), "a 2|2 b, b 0.001|");
}

void TransitionGestureTest::movesBetweenModes_data()
{
    QTest::addColumn<bool>("shared");
    QTest::addColumn<int>("scrolledPx");
    QTest::addColumn<double>("to");
    QTest::addColumn<QString>("layout");
    const auto row = [](const char *name, bool shared, int scrolled, double to,
                        const QString &layout) {
        QTest::newRow(name) << shared << scrolled << to << layout;
    };
    row("to the left", true, 0, 3.99, "a 2|");
    row("start of the zone", true, 0, 4.0, "a 1|1 b");
    row("on the join", true, 0, 5.0, "a 1|1 b");
    row("to the right", true, 0, 5.01, "|2 b");
    row("half of what is in view", true, 400, 4.49, "a 2|");
    row("one side to both", false, 0, 4.5, "a 0.5|0.5 b");
    row("one side to the other", false, 0, 6, "|1 b");
    row("one side stays", false, 0, 4.49, "a 1|, |2 b");
}

void TransitionGestureTest::movesBetweenModes()
{
    QFETCH(bool, shared);
    QFETCH(int, scrolledPx);
    QFETCH(double, to);
    QFETCH(QString, layout);
    m_host->addBlock(MediaText, 2, 30, 1, "far");
    m_host->view()->resizeMaxWidth();
    m_host->timeline.TimelineInfo()->getViewHScorllBar()->setValue(scrolledPx);
    m_edits->add(block("b"), true, 2, false, "in the way");
    m_edits->add(block("a"), false, 1, shared);
    const auto drag = [&] {
        m_host->dragMouse(at(4.8), at(to));
    };
    QCOMPARE(layout == m_edits->layout() ? m_host->noStep(drag) : m_host->oneStep(drag), QString());
    QCOMPARE(m_edits->layout(), layout);
}

void TransitionGestureTest::moveWithoutNeighbourIsForbidden()
{
    m_edits->add(block("b"), false, 1, false);
    QCOMPARE(m_host->noStep([&] {
        m_host->press(at(8.5));
        m_host->move(at(9.5));
        QCOMPARE(cursor(), Qt::ForbiddenCursor);
        m_host->release(at(9.5));
    }),
             QString());
    QCOMPARE(cursor(), Qt::ArrowCursor);
}

void TransitionGestureTest::realMouse()
{
    const QTransitionBridgeChunk *bridge = m_edits->add(block("a"), false, 0.5, true);
    const auto drag = [this](double from, double to, const QString &layout) {
        const int place = m_host->stack.index();
        RealInput::moveTo(m_host->viewport(), at(from));
        RealInput::press();
        QTRY_VERIFY(m_host->view()->getIsOperating());
        RealInput::moveTo(m_host->viewport(), at((from + to) / 2));
        RealInput::moveTo(m_host->viewport(), at(to));
        RealInput::release();
        QTRY_VERIFY(!m_host->view()->getIsOperating());
        QCOMPARE(m_edits->layout(), layout);
        QCOMPARE(m_host->stack.index(), place + 1);
    };
    RealInput::moveTo(m_host->viewport(), at(5.48));
    QTRY_COMPARE(cursor(), Qt::SplitHCursor);
    drag(5.48, 5.98, "a 1|1 b");
    drag(4.8, 3, "a 2|");
    drag(3.5, 6, "|2 b");
    drag(6.5, 4.6, "a 1|1 b");

    m_host->view()->setContentMenuEnable(false);
    const QSignalSpy menus(m_host->view(), &QTrackView::emitShowCustomContextMenu);
    RealInput::press(3);
    RealInput::release(3);
    QTRY_COMPARE(menus.count(), 1);
    QVERIFY(isSelected(*bridge));
    RealInput::key("Delete");
    QTRY_COMPARE(m_edits->layout(), "");
}

void TransitionGestureTest::interruptions_data()
{
    QTest::addColumn<bool>("resize");
    QTest::addColumn<QString>("how");
    QTest::addColumn<QString>("layout");
    QTest::addColumn<int>("steps");  // -1: not all of it can be undone
    const auto rows = [](const char *how, const QString &moved, const QString &resized, int steps) {
        QTest::addRow("move, %s", how) << false << how << moved << steps;
        QTest::addRow("resize, %s", how) << true << how << resized << steps;
    };
    rows("release lost", "|1 b", "a 2|, |2 b", 1);
    rows("dialog", "|1 b", "a 2|, |2 b", 1);
    rows("Delete", "", "|2 b", 2);
    rows("edit of the neighbour", "|1 b", "a 2|, |3 b", 0);
    rows("bridge taken", "|2 b", "|2 b", -1);
    rows("side taken", "|, |2 b", "|, |2 b", -1);
    rows("neighbour's bridge taken", "|1 b", "a 2|", -1);
    rows("block deleted", "|1 b", "|2 b", 2);
    rows("block taken", "|2 b", "|2 b", -1);
    rows("reset", "", "", -1);
}

void TransitionGestureTest::interruptions()
{
    QFETCH(bool, resize);
    QFETCH(QString, how);
    QFETCH(int, steps);
    EffectTimeline &host = *m_host;
    QTransitionBridgeChunk *pressed = m_edits->add(block("a"), false, 1, false);
    QTransitionBridgeChunk *other = m_edits->add(block("b"), true, 2, false);
    const QStringList before = host.state();
    const int place = host.stack.index();
    const QPoint target = at(resize ? 3.02 : 6);
    host.press(at(resize ? 4.02 : 4.5));
    host.move(target);
    QVERIFY(host.view()->getIsOperating());
    QCOMPARE(other->getDrawHide(), !resize);

    QEvent blocked(QEvent::WindowBlocked);
    if (how == "release lost")
        host.hover(at(11));
    else if (how == "dialog")
        QCoreApplication::sendEvent(host.view(), &blocked);
    else if (how == "Delete")
        host.key(Qt::Key_Delete);
    else if (how == "edit of the neighbour")
        m_edits->filter.changeBridgeDuration(other, host.us(3));
    else if (how == "bridge taken")
        m_edits->manager.deleteTransBridge(pressed, false);
    else if (how == "side taken")
        m_edits->manager.deleteTransition(sideOf(pressed, false), false);
    else if (how == "neighbour's bridge taken")
        m_edits->manager.deleteTransBridge(other, false);
    else
        takeAway(how);
    picture();
    host.move(target - QPoint(0, 30));
    host.release(target);

    QVERIFY(!host.view()->getIsOperating() && !host.undo->currtCommand());
    QVERIFY(!host.view()->blockResizeTipsWgt()->isVisible());
    QCOMPARE(cursor(), Qt::ArrowCursor);
    if (how == "side taken") {
        QVERIFY(m_edits->manager.retrieveDeleteBridge(pressed));
        return;
    }
    QTEST(m_edits->layout(), "layout");
    if (steps > 0)
        QCOMPARE(host.stack.index(), place + steps);
    host.stack.setIndex(place);
    if (steps >= 0)
        QCOMPARE(host.state(), before);
}

void TransitionGestureTest::drops_data()
{
    QTest::addColumn<QList<double>>("sides");  // head and tail of "a" and of "b"; below 0: shared
    QTest::addColumn<double>("duration");
    QTest::addColumn<double>("time");
    QTest::addColumn<QString>("layout");
    QTest::addColumn<int>("track");
    const auto row = [](const char *name, const QList<double> &sides, double duration, double time,
                        const QString &layout, int track = 1) {
        QTest::newRow(name) << sides << duration << time << layout << track;
    };
    row("left half", {}, 1, 3, "|1 a");
    row("right half", {}, 1, 3.01, "a 1|");
    row("before the zone", {}, 1, 4.49, "a 1|");
    row("in the zone", {}, 1, 4.5, "a 0.5|0.5 b");
    row("a quarter of the block", {}, 6, 3.99, "a 4|");
    row("at most 100 pixels", {}, 6, 7.99, "long 6|", 2);
    row("behind the join", {}, 1, 5, "|1 b");
    row("free end", {}, 1, 8.99, "b 1|");
    row("room of the neighbour", {0, 0, 0, 3.75}, 1, 4.9, "a 0.25|0.25 b, b 3.75|");
    row("keeps the shape", {0, -1.5}, 1, 6, "a 1.5|1.5 b");
    row("keeps the shape at the join", {0, -1.5}, 1, 4.1, "a 1.5|1.5 b");
    row("doubles one side", {0, 0, 2}, 1, 4.9, "a 2|2 b");
    row("replaces two by the shorter", {0, 1.5, 2}, 1, 4.9, "a 1.5|1.5 b");
}

void TransitionGestureTest::drops()
{
    QFETCH(QList<double>, sides);
    QFETCH(double, duration);
    QFETCH(double, time);
    QFETCH(int, track);
    m_host->addBlock(MediaVideo, 2, 1, 8, "long");
    m_host->addBlock(MediaVideo, 2, 9, 4, "next");
    for (int i = 0; i < sides.size(); ++i)
        m_edits->add(block(i < 2 ? "a" : "b"), i % 2 == 0, qAbs(sides[i]), sides[i] < 0);
    m_host->select({block("b")});
    m_host->dragged.duration = duration;
    const QPoint point = m_host->at(time, track);
    QCOMPARE(m_host->oneStep([&] { QVERIFY(m_host->dragAndDrop(&m_edits->filter, point)); }),
             QString());
    QTEST(m_edits->layout(), "layout");
    QVERIFY(m_host->selected().empty());
    QCOMPARE(m_edits->manager.getTransChunkSelectCount(), 1);
    QCOMPARE(m_edits->manager.getTransitionSelected()->getVariant().toString(), "dragged");
}

void TransitionGestureTest::dragsLeaveNothing_data()
{
    QTest::addColumn<QString>("how");
    for (const char *how : {"declined", "left", "dropped on nothing", "no room", "text only",
                            "block trimmed", "block deleted", "block taken", "reset"})
        QTest::newRow(how) << how;
}

void TransitionGestureTest::dragsLeaveNothing()
{
    QFETCH(QString, how);
    EffectTimeline &host = *m_host;
    Filter &filter = m_edits->filter;
    m_edits->add(host.addBlock(MediaVideo, 1, 10, 1, "full"), true, 1, false);
    host.dragged.duration = how == "declined" ? 0 : 1;
    host.dragEnter(&filter, at(4.9));
    QCOMPARE(host.dragMove(at(4.9)), how != "declined");
    QCOMPARE(filter.transDelegate()->isShowAcceptDraw(), how != "declined");
    if (how == "dropped on nothing") {
        QCOMPARE(filter.fineAcceptTrans(host.at(4.9, 3)), host.timeline.sourceToSortIndex(1));
        QVERIFY(host.dragMove(host.at(4.9, 3)));
    } else if (how == "no room") {
        QVERIFY(!host.dragMove(at(10.9)));
    } else if (how == "block trimmed") {
        host.view()->trimBkChunk(block("b"), host.us(6), true);
    } else if (how == "text only") {
        host.addBlock(MediaText, 2, 1, 4, "text");
        host.timeline.setRowTrackLocked(host.timeline.sourceToSortIndex(1), true);
        QVERIFY(!host.dragMove(host.at(2, 2)));
        QVERIFY(!block("text")->transitionControllerIfAny());
    }
    takeAway(how);
    picture();
    QCOMPARE(host.noStep([&] { how == "left" ? host.dragLeave() : void(host.drop(at(4.9))); }),
             QString());
    QVERIFY(!filter.transDelegate()->isShowAcceptDraw());
    QCOMPARE(filter.dragBridgeChunk()->getBlockDuration(), 0);
}

void TransitionGestureTest::realDrag()
{
    RealInput::moveTo(m_host->viewport(), m_host->at(11, 3));
    RealInput::press();
    QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::LeftButton);
    auto *data = new QMimeData;
    data->setData("image/x-timeLine-transition", "any");
    auto *drag = new QDrag(&m_host->timeline);
    drag->setMimeData(data);
    QTimer hand;
    int moves = 0;
    connect(&hand, &QTimer::timeout, this, [&] {
        const QTLTransitionController *own = block("b")->transitionControllerIfAny();
        if ((own && own->getDragTransition(true)) || ++moves > 500) {
            hand.stop();
            RealInput::release();
        } else {
            RealInput::moveTo(m_host->viewport(), at(4.8) + QPoint(moves % 2, 0));
        }
    });
    hand.start(50);
    drag->exec(Qt::CopyAction);
    QTRY_COMPARE(m_edits->layout(), "a 0.5|0.5 b");
}

void TransitionGestureTest::pictures()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 1, 9, 20, "c");
    host.view()->resizeMaxWidth();
    QScrollBar *scrollBar = host.timeline.TimelineInfo()->getViewHScorllBar();
    const int top = host.rectOf(block("a")).center().y() - 17;
    // In view, and with either block scrolled out of it.
    for (const auto &[name, scrolled] : {std::pair("a", 0), {"a", 520}, {"c", 0}}) {
        const bool last = name == QString("c");
        if (last) {
            host.view()->trimBkChunk(block("c"), host.us(13.2), false);
            host.addBlock(MediaVideo, 1, 13.2, 10, "d");
        }
        scrollBar->setValue(scrolled);
        const QImage without = picture();
        m_edits->add(block(name), false, 0.5, true);
        const QRect frame(at(last ? 12.7 : 4.5).x(), top, 100, 35);
        QCOMPARE(changedArea(without, picture()), frame & without.rect());
        host.screenshot(QString("scrolled-%1-%2").arg(name).arg(scrolled));
        host.stack.undo();
    }

    QImage icon(80, 50, QImage::Format_RGB32);
    icon.fill(Qt::red);
    m_edits->add(block("a"), true, 1, false);
    m_edits->add(block("b"), false, 0.3, false)->setBlockIcon(icon, true);
    m_edits->add(block("c"), false, 0.01, false);
    QTransitionBridgeChunk *bridge = m_edits->add(block("a"), false, 0.5, true);
    const QImage plain = picture();
    bridge->setBlockIcon(icon, true);
    QCOMPARE(changedArea(plain, picture()), QRect(480, top + 5, 40, 25));
    host.screenshot("at-rest");
    host.click(at(4.8));
    const QColor outline = picture().pixelColor(470, top);
    QVERIFY2(outline.green() > 2 * outline.red() && outline.green() > 2 * outline.blue(),
             qPrintable(outline.name()));
    host.screenshot("selected");

    // Once its blocks are apart it is not drawn, although it goes only at the release.
    host.press(at(3) - QPoint(0, 30));
    host.move(at(2.5) - QPoint(0, 30));
    const QImage apart = picture();
    bridge->setDrawHide(true);
    QCOMPARE(changedArea(apart, picture()), QRect());
    host.release(at(2.5) - QPoint(0, 30));
}

void TransitionGestureTest::picturesOfGestures()
{
    EffectTimeline &host = *m_host;
    const QMediaBlockChunk *text = host.addBlock(MediaText, 2, 1, 4, "text");
    const int top = host.rectOf(block("a")).center().y() - 17;
    const QImage bare = picture();
    host.dragEnter(&m_edits->filter, at(4.9));
    const QImage shaded = picture();
    const QRect shade = changedArea(bare, shaded);
    QVERIFY(shade.width() > 790 && !shade.intersects(host.rectOf(text)));
    host.dragMove(at(4.9));
    QCOMPARE(changedArea(shaded, picture()), QRect(450, top + 4, 100, 27));
    host.screenshot("drag");
    host.dragMove(at(2));
    QCOMPARE(changedArea(shaded, picture()), QRect(100, top + 4, 100, 27));
    host.dragLeave();
    QCOMPARE(changedArea(bare, picture()), QRect());

    m_edits->add(block("b"), true, 2, false);
    m_edits->add(block("a"), false, 1, false);
    host.press(at(4.3));
    host.move(at(4.9));
    QCOMPARE(cursor(), Qt::DragMoveCursor);
    QCOMPARE(changedArea(bare, picture()), QRect(450, top, 100, 35));
    host.screenshot("moving");
    host.release(at(4.9));

    host.press(at(5.48));
    host.move(at(6.48));
    const QWidget *tip = host.view()->blockResizeTipsWgt();
    QVERIFY(tip->isVisible());
    QCOMPARE(tip->x(), 652);
    host.screenshot("resizing");
    host.release(at(6.48));
}

static const RegisterTest<TransitionGestureTest> s_registered("asan");

#include "TransitionGestureTest.moc"
