#include "EditedTimeline.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLMediaBlockEvent.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "Seeds.h"

#include <QDialog>
#include <QElapsedTimer>
#include <QMimeData>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

#include <algorithm>
#include <random>

namespace {

constexpr int kPixelsPerSecond = 20;
constexpr double kEnd = 45;  // of the timeline, where it is fixed

}  // namespace

/// Gestures with the mouse on the lines of a timeline.
class BlockGestureTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void hitZones_data();
    void hitZones();
    void clicksSelect_data();
    void clicksSelect();
    void linesWithEqualTimes();
    void secondPresses_data();
    void secondPresses();
    void secondPressAfterScrolling();
    void realMouse();
    void drags_data();
    void drags();
    void rows_data();
    void rows();
    void slippedClicks_data();
    void slippedClicks();
    void narrowEdges_data();
    void narrowEdges();
    void blockedDrags_data();
    void blockedDrags();
    void spareTrackIsReplaced();
    void replacedSpareTrackShiftsRows_data();
    void replacedSpareTrackShiftsRows();
    void mediaTrims_data();
    void mediaTrims();
    void effects();
    void packedTrack_data();
    void packedTrack();
    void snapping_data();
    void snapping();
    void nearestPairOfTimes();
    void reportsAreRare();
    void scrollsWhileOutside();
    void pointerStaysBehind();
    void copiesMakeRoom();
    void interruptions_data();
    void interruptions();
    void editsWhileHeld_data();
    void editsWhileHeld();
    void randomGestures_data();
    void randomGestures();

private:
    QTrackView *view() const { return m_line->timeline.trackViewView(); }
    QTLMediaBlockEvent *gestures() const { return view()->findChild<QTLMediaBlockEvent *>(); }
    QPoint at(double seconds, int row = 1) const { return m_line->at(seconds, row); }
    void send(QEvent::Type type, const QPoint &position, Qt::KeyboardModifiers modifiers = {});
    /// Presses at the first point and moves to the others.
    void drag(const QList<QPoint> &points, Qt::KeyboardModifiers modifiers = {},
              QEvent::Type press = QEvent::MouseButtonPress);
    /// The same soon after a click.
    void dragAgain(const QList<QPoint> &points, Qt::KeyboardModifiers modifiers = {})
    {
        drag(points, modifiers, QEvent::MouseButtonDblClick);
    }
    void edit(const QString &name);
    QString times(const QString &line) const;
    QStringList selected() const { return m_line->selectedTexts(); }
    void select(const QStringList &lines);

    std::unique_ptr<EditedTimeline> m_line;
    ulong m_time = 0;  // of the last event of the mouse, in ms
};

void BlockGestureTest::init()
{
    qRegisterMetaType<QMediaBlockChunk *>("QMediaBlockChunk*");
    m_line = std::make_unique<EditedTimeline>();
    m_line->addTrack();
    m_line->addTrack();
    m_line->addLine(1, 2, 4, "a");
    m_line->addLine(1, 10, 4, "b");
    m_line->addLine(1, 14, 4, "c");
    m_line->addLine(2, 30, 4, "d");
    m_line->timeline.setTimelineFixedMode(qint64(kEnd * EditedTimeline::kSecond));
    QVERIFY(m_line->show(1200, 500));
    m_line->setPixelsPerSecond(kPixelsPerSecond);
    view()->setBlockMagnetEable(false);
}

void BlockGestureTest::cleanup()
{
    RealInput::release();  // of a test that failed half way
    m_line.reset();
}

void BlockGestureTest::send(QEvent::Type type, const QPoint &position,
                            Qt::KeyboardModifiers modifiers)
{
    const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const auto buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QWidget *viewport = view()->viewport();
    QMouseEvent event(type, position, viewport->mapToGlobal(position), button, buttons, modifiers);
    event.setTimestamp(m_time += 100);
    QCoreApplication::sendEvent(viewport, &event);
}

void BlockGestureTest::drag(const QList<QPoint> &points, Qt::KeyboardModifiers modifiers,
                            QEvent::Type press)
{
    send(press, points.first(), modifiers);
    for (const QPoint &point : points.mid(1))
        send(QEvent::MouseMove, point, modifiers);
    send(QEvent::MouseButtonRelease, points.last(), modifiers);
}

/// "row: start to end", in seconds.
QString BlockGestureTest::times(const QString &line) const
{
    const QMediaBlockChunk *block = m_line->line(line);
    const auto *track = static_cast<const QTrackItemChunk *>(block->getParent());
    const double start = double(block->getBlockStartTime()) / EditedTimeline::kSecond;
    return QString("%1: %2 to %3")
        .arg(m_line->tracks->indexOf(track))
        .arg(start)
        .arg(start + double(block->getBlockDuration()) / EditedTimeline::kSecond);
}

void BlockGestureTest::select(const QStringList &lines)
{
    std::vector<QMediaBlockChunk *> blocks;
    for (const QString &text : lines)
        blocks.push_back(m_line->line(text));
    m_line->select(blocks);
}

void BlockGestureTest::hitZones_data()
{
    QTest::addColumn<int>("length");
    QTest::addColumn<QList<int>>("zones");  // from one column before the line to one behind it
    QTest::newRow("nothing to drag by the body") << 4 << QList<int>{0, 1, 1, 1, 2, 0};
    QTest::newRow("shortest") << 1 << QList<int>{0, 1, 1, 2, 0};
    QTest::newRow("smallest body") << 5 << QList<int>{0, 1, 1, 3, 2, 2, 0};
    QTest::newRow("two columns at each end") << 8 << QList<int>{0, 1, 1, 3, 3, 3, 3, 2, 2, 0};
}

void BlockGestureTest::hitZones()
{
    QFETCH(int, length);
    QFETCH(QList<int>, zones);
    m_line->addLine(3, 20, double(length) / kPixelsPerSecond, "short");
    QList<int> found;
    for (int column = -1; column < zones.size() - 1; ++column) {
        QTrackItemChunk *track = nullptr;
        QMediaBlockChunk *block = nullptr;
        QEffectHeadTailChunk *effect = nullptr;
        found << gestures()->mouseBlockDown(at(20, 3) + QPoint(column, 0), &track, &block, &effect);
        QCOMPARE(track, m_line->track(3));
        QCOMPARE(block != nullptr, found.last() != 0);
    }
    QCOMPARE(found, zones);
    m_line->track(3)->setTrackLocked(true);
    QTrackItemChunk *track = nullptr;
    QCOMPARE(gestures()->mouseBlockDown(at(20, 3), &track, nullptr, nullptr), 0);
    QVERIFY(gestures()->findMediaBlock(at(20, 3)));
}

void BlockGestureTest::clicksSelect_data()
{
    QTest::addColumn<QStringList>("before");
    QTest::addColumn<QPoint>("where");  // second and row
    QTest::addColumn<int>("button");
    QTest::addColumn<int>("modifiers");
    QTest::addColumn<QStringList>("after");
    const QPoint a(4, 1);
    const QPoint beside(8, 1);
    const QPoint locked(8, 3);
    const int left = Qt::LeftButton;
    const int right = Qt::RightButton;
    const int none = Qt::NoModifier;
    const int ctrl = Qt::ControlModifier;
    const int shift = Qt::ShiftModifier;
    using Names = QStringList;

    QTest::newRow("another one") << Names{"b", "c"} << a << left << none << Names{"a"};
    QTest::newRow("one of several") << Names{"a", "b"} << a << left << none << Names{"a"};
    QTest::newRow("Ctrl adds") << Names{"b"} << a << left << ctrl << Names{"a", "b"};
    QTest::newRow("Shift takes away") << Names{"a", "b"} << a << left << shift << Names{"b"};
    QTest::newRow("both keys mean nothing")
        << Names{"b"} << a << left << (ctrl | shift) << Names{"a"};
    QTest::newRow("menu of several") << Names{"a", "b"} << a << right << none << Names{"a", "b"};
    QTest::newRow("menu of another one") << Names{"b"} << a << right << none << Names{"a"};
    QTest::newRow("menu beside") << Names{"b"} << beside << right << none << Names{"b"};
    QTest::newRow("beside") << Names{"b"} << beside << left << none << Names{};
    QTest::newRow("Ctrl beside") << Names{"b"} << beside << left << ctrl << Names{};
    QTest::newRow("beside, on a locked track") << Names{"b"} << locked << left << none << Names{};
    QTest::newRow("Ctrl beside, on a locked track")
        << Names{"b"} << locked << left << ctrl << Names{"b"};
    QTest::newRow("line on a locked track")
        << Names{"b"} << QPoint(4, 3) << left << none << Names{"b"};
}

void BlockGestureTest::clicksSelect()
{
    QFETCH(QStringList, before);
    QFETCH(QPoint, where);
    QFETCH(int, button);
    QFETCH(int, modifiers);
    QFETCH(QStringList, after);
    m_line->addLine(3, 2, 4, "locked");
    m_line->track(3)->setTrackLocked(true);
    std::vector<QMediaBlockChunk *> blocks;
    for (const QString &name : before)
        blocks.push_back(m_line->line(name));
    m_line->select(blocks);
    view()->setContentMenuEnable(false);
    const int place = m_line->stack.index();
    const QSignalSpy announced(m_line->tracks, &QTrackManager::emitBlockSelectChange);

    QTest::mouseClick(view()->viewport(), Qt::MouseButton(button), Qt::KeyboardModifiers(modifiers),
                      at(where.x(), where.y()));
    QCOMPARE(selected(), after);
    QCOMPARE(announced.isEmpty(), before == after);
    QCOMPARE(m_line->stack.index(), place);
}

/// The selected one is drawn below the other, and a click takes the one that is seen.
void BlockGestureTest::linesWithEqualTimes()
{
    m_line->addLine(1, 2, 4, "twin");
    QStringList doubleClicked;
    connect(view(), &QTrackView::emitDoubleClickMediaChunk, this, [&](QMediaBlockChunk *block) {
        doubleClicked << QString::fromStdString(block->GetTitle());
    });
    for (const char *name : {"a", "twin", "a"}) {
        drag({at(4)});
        QCOMPARE(selected(), QStringList{name});
        // The second half of a double click means the same line as the first.
        QCOMPARE(gestures()->findMediaBlock(at(4)), m_line->line(name));
        dragAgain({at(4)});
        QCOMPARE(selected(), QStringList{name});
    }
    QCOMPARE(doubleClicked, (QStringList{"a", "twin", "a"}));
}

void BlockGestureTest::secondPresses_data()
{
    QTest::addColumn<int>("modifiers");
    QTest::addColumn<QList<double>>("way");  // the first click, the second press, and on from there
    QTest::addColumn<QString>("after");      // where "a" is
    QTest::addColumn<QStringList>("selection");
    QTest::addColumn<QStringList>("doubleClicked");
    using Names = QStringList;
    using Way = QList<double>;
    const int none = Qt::NoModifier;
    const int ctrl = Qt::ControlModifier;
    const QString still = "1: 2 to 6";

    QTest::newRow("drag") << none << Way{4, 4, 4.5} << "1: 2.5 to 6.5" << Names{"a"} << Names{};
    QTest::newRow("and back") << none << Way{4, 4, 5, 4} << still << Names{"a"} << Names{};
    QTest::newRow("trim") << none << Way{2, 2, 1.75} << "1: 1.75 to 6" << Names{"a"} << Names{};
    QTest::newRow("short drag") << none << Way{4, 4, 4.1, 4.2, 4.35} << "1: 2.35 to 6.35"
                                << Names{"a"} << Names{};
    QTest::newRow("quick one that rests")
        << none << Way{4, 4, 4.35, 4.35} << "1: 2.35 to 6.35" << Names{"a"} << Names{};
    QTest::newRow("slipped click") << none << Way{4, 4, 4.45} << still << Names{"a"} << Names{"a"};
    QTest::newRow("click on an edge") << none << Way{2, 2} << still << Names{"a"} << Names{"a"};
    QTest::newRow("rubber band") << none << Way{8, 8, 15} << still << Names{"b", "c"} << Names{};
    QTest::newRow("first beside") << none << Way{1.9, 2.1} << still << Names{"a"} << Names{};
    QTest::newRow("first on another line")
        << none << Way{13.8, 14.2} << still << Names{"c"} << Names{};
    QTest::newRow("Ctrl adds") << ctrl << Way{4, 4} << still << Names{"a", "d"} << Names{"a"};
    QTest::newRow("Ctrl takes away") << ctrl << Way{31, 31} << still << Names{} << Names{"d"};
    QTest::newRow("drag with Ctrl")
        << ctrl << Way{4, 4, 5} << "1: 3 to 7" << Names{"a", "d"} << Names{};
}

/// Soon after a click, a press can begin all that others do. Without a drag it selects nothing anew
/// on the line of the click, and the line is told as double-clicked.
void BlockGestureTest::secondPresses()
{
    QFETCH(int, modifiers);
    QFETCH(QList<double>, way);
    QFETCH(QString, after);
    QFETCH(QStringList, selection);
    QFETCH(QStringList, doubleClicked);
    select({"d"});
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    QStringList told;
    connect(view(), &QTrackView::emitDoubleClickMediaChunk, this,
            [&](QMediaBlockChunk *block) { told << QString::fromStdString(block->GetTitle()); });

    QList<QPoint> points;
    for (const double seconds : way)
        points << at(seconds, seconds > 30 ? 2 : 1);
    drag({points.takeFirst()}, Qt::KeyboardModifiers(modifiers));
    dragAgain(points, Qt::KeyboardModifiers(modifiers));
    QCOMPARE(times("a"), after);
    QCOMPARE(selected(), selection);
    QCOMPARE(told, doubleClicked);
    if (after != "1: 2 to 6")
        m_line->checkOneStep(before, place);
}

/// A click may bring the start of its line into view. What is below the mouse then was not meant.
void BlockGestureTest::secondPressAfterScrolling()
{
    m_line->setPixelsPerSecond(100);
    QScrollBar *bar = view()->viewHScrollBar();
    const QSignalSpy doubleClicks(view(), &QTrackView::emitDoubleClickMediaChunk);
    int start = 0;
    connect(m_line->tracks, &QTrackManager::emitBlockSelectChange, bar,
            [&] { bar->setValue(start); });
    for (const char *nowBelow : {"a", "b"}) {
        select({});
        bar->setValue(1100);
        const QPoint click = at(13);
        drag({click});
        QCOMPARE(bar->value(), start);
        QCOMPARE(gestures()->findMediaBlock(click), m_line->line(nowBelow));
        dragAgain({click});
        QCOMPARE(selected(), QStringList{"b"});
        QCOMPARE(doubleClicks.count(), start > 0 ? 1 : 0);
        start = 1000;
    }
}

/// The way of a user's mouse, through the X server.
void BlockGestureTest::realMouse()
{
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    QWidget *viewport = view()->viewport();
    RealInput::moveTo(viewport, at(10));
    QTRY_COMPARE(viewport->cursor().shape(), Qt::SizeHorCursor);
    RealInput::moveTo(viewport, at(12));
    QTRY_COMPARE(viewport->cursor().shape(), Qt::ArrowCursor);

    RealInput::press();
    QTRY_COMPARE(selected(), (QStringList{"b"}));
    QVERIFY(view()->getIsOperating());
    RealInput::moveTo(viewport, at(14));
    QTRY_COMPARE(times("b"), QString("1: 10 to 14"));  // before "c"
    RealInput::moveTo(viewport, at(21, 2));
    QTRY_COMPARE(times("b"), QString("2: 19 to 23"));
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    m_line->checkOneStep(before, place);

    RealInput::moveTo(viewport, at(6) - QPoint(1, 0));
    RealInput::press();
    RealInput::moveTo(viewport, at(9) - QPoint(1, 0));
    QTRY_COMPARE(times("a"), QString("1: 2 to 9"));
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    QCOMPARE(m_line->stack.index(), place + 2);
}

void BlockGestureTest::drags_data()
{
    QTest::addColumn<QStringList>("selection");
    QTest::addColumn<double>("from");
    QTest::addColumn<QList<double>>("to");
    QTest::addColumn<QStringList>("after");  // a, b, c
    using Names = QStringList;
    using Way = QList<double>;
    const double edge = 1.0 / kPixelsPerSecond;

    QTest::newRow("move") << Names{"a"} << 4.0 << Way{5.5}
                          << Names{"1: 3.5 to 7.5", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("stop before the next one")
        << Names{"a"} << 4.0 << Way{11} << Names{"1: 6 to 10", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("jump over the others")
        << Names{"a"} << 4.0 << Way{11, 20} << Names{"1: 18 to 22", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("stop behind them on the way back")
        << Names{"a"} << 4.0 << Way{24, 19} << Names{"1: 18 to 22", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("and jump back")
        << Names{"a"} << 4.0 << Way{24, 7} << Names{"1: 5 to 9", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("stop at 0") << Names{"a"} << 4.0 << Way{-3}
                               << Names{"1: 0 to 4", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("stop at the end")
        << Names{"c"} << 16.0 << Way{50} << Names{"1: 2 to 6", "1: 10 to 14", "1: 41 to 45"};
    QTest::newRow("several stop together") << Names{"a", "b", "c"} << 16.0 << Way{12}
                                           << Names{"1: 0 to 4", "1: 8 to 12", "1: 12 to 16"};
    QTest::newRow("back to the press")
        << Names{"b"} << 12.0 << Way{8, 12} << Names{"1: 2 to 6", "1: 10 to 14", "1: 14 to 18"};

    QTest::newRow("trim the start")
        << Names{"b"} << 10.0 << Way{11} << Names{"1: 2 to 6", "1: 11 to 14", "1: 14 to 18"};
    QTest::newRow("start stops at the one before")
        << Names{"b"} << 10.0 << Way{3} << Names{"1: 2 to 6", "1: 6 to 14", "1: 14 to 18"};
    QTest::newRow("start stops at 0")
        << Names{"a"} << 2.0 << Way{-1} << Names{"1: 0 to 6", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("shortest line")
        << Names{"a"} << 2.0 << Way{9} << Names{"1: 5.999 to 6", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("trim the end") << Names{"a"} << 6 - edge << Way{5 - edge}
                                  << Names{"1: 2 to 5", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("end stops at the next one")
        << Names{"a"} << 6 - edge << Way{12} << Names{"1: 2 to 10", "1: 10 to 14", "1: 14 to 18"};
    QTest::newRow("end stops at the end")
        << Names{"c"} << 18 - edge << Way{50} << Names{"1: 2 to 6", "1: 10 to 14", "1: 14 to 45"};
    QTest::newRow("several ends, each with its limit")
        << Names{"a", "b", "c"} << 6 - edge << Way{7 - edge}
        << Names{"1: 2 to 7", "1: 10 to 14", "1: 14 to 19"};
    QTest::newRow("several starts")
        << Names{"b", "c"} << 10.0 << Way{11} << Names{"1: 2 to 6", "1: 11 to 14", "1: 15 to 18"};
}

void BlockGestureTest::drags()
{
    QFETCH(QStringList, selection);
    QFETCH(double, from);
    QFETCH(QList<double>, to);
    QFETCH(QStringList, after);
    select(selection);
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();

    QList<QPoint> way{at(from)};
    for (const double seconds : to)
        way << at(seconds);
    drag(way);
    QCOMPARE((QStringList{times("a"), times("b"), times("c")}), after);
    QCOMPARE(selected(), selection);
    m_line->checkOneStep(before, place);
}

void BlockGestureTest::rows_data()
{
    QTest::addColumn<QStringList>("selection");
    QTest::addColumn<QPoint>("from");  // second and row
    QTest::addColumn<QPoint>("to");
    QTest::addColumn<QStringList>("after");  // a and d
    using Names = QStringList;

    QTest::newRow("down") << Names{"a"} << QPoint(4, 1) << QPoint(5, 2)
                          << Names{"2: 3 to 7", "2: 30 to 34"};
    QTest::newRow("onto another line")
        << Names{"a"} << QPoint(4, 1) << QPoint(30, 2) << Names{"1: 28 to 32", "2: 30 to 34"};
    QTest::newRow("several") << Names{"a", "d"} << QPoint(4, 1) << QPoint(5, 2)
                             << Names{"2: 3 to 7", "3: 31 to 35"};
    QTest::newRow("one has no row left")
        << Names{"a", "d"} << QPoint(4, 1) << QPoint(5, 3) << Names{"1: 3 to 7", "2: 31 to 35"};
    QTest::newRow("to the placeholder")
        << Names{"a"} << QPoint(4, 1) << QPoint(5, 0) << Names{"1: 3 to 7", "2: 30 to 34"};
    QTest::newRow("to a locked track")
        << Names{"a"} << QPoint(4, 1) << QPoint(5, 4) << Names{"1: 3 to 7", "2: 30 to 34"};
    QTest::newRow("that reaches past the end")
        << Names{"e"} << QPoint(43, 1) << QPoint(43, 2) << Names{"1: 2 to 6", "2: 30 to 34"};
    // Held by the end of the timeline, the line would lie on another one.
    QTest::newRow("past the end, above another line")
        << Names{"d"} << QPoint(31, 2) << QPoint(60, 3) << Names{"1: 2 to 6", "2: 41 to 45"};
}

void BlockGestureTest::rows()
{
    QFETCH(QStringList, selection);
    QFETCH(QPoint, from);
    QFETCH(QPoint, to);
    QFETCH(QStringList, after);
    m_line->addTrack();
    m_line->track(4)->setTrackLocked(true);
    m_line->addLine(1, 42, 4, "e");
    if (selection.size() == 1)
        m_line->addLine(3, 31.5, 13, "long");
    select(selection);
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();

    drag({at(from.x(), from.y()), at(to.x(), to.y())});
    QCOMPARE((QStringList{times("a"), times("d")}), after);
    if (selection.first() == "e")
        QCOMPARE(times("e"), QString("2: 42 to 46"));
    QCOMPARE(selected(), selection);
    m_line->checkOneStep(before, place);
}

void BlockGestureTest::slippedClicks_data()
{
    QTest::addColumn<QPointF>("way");  // from the last pixel of a row
    QTest::addColumn<QString>("after");
    const QString clicked = "2: 30 to 34";
    QTest::newRow("four to the side") << QPointF(4, 0) << clicked;
    QTest::newRow("four to the next row") << QPointF(0, 4) << clicked;
    QTest::newRow("up") << QPointF(0, -5) << clicked;
    QTest::newRow("to the side") << QPointF(5, 0) << "2: 30.25 to 34.25";
    QTest::newRow("to the next row") << QPointF(0, 5) << "1: 30 to 34";
}

/// Less than five pixels, or five that lead nowhere, are a click: what was undone can be redone.
void BlockGestureTest::slippedClicks()
{
    QFETCH(QPointF, way);
    QFETCH(QString, after);
    m_line->addLine(3, 2, 4, "undone");
    m_line->stack.undo();
    const QRect row = view()->visualRect(view()->indexAt(at(31, 2)));
    const QPointF press(at(31, 2).x(), row.bottom());
    EditedTimeline::sendMouse(view()->viewport(), QEvent::MouseButtonPress, press);
    EditedTimeline::sendMouse(view()->viewport(), QEvent::MouseMove, press + way);
    EditedTimeline::sendMouse(view()->viewport(), QEvent::MouseButtonRelease, press + way);
    QCOMPARE(times("d"), after);
    QCOMPARE(m_line->stack.canRedo(), after == "2: 30 to 34");
}

void BlockGestureTest::narrowEdges_data()
{
    QTest::addColumn<int>("pixelsPerSecond");
    QTest::addColumn<QStringList>("selection");
    QTest::addColumn<int>("modifiers");
    QTest::addColumn<int>("cursor");
    QTest::addColumn<QStringList>("after");  // c and d
    using Names = QStringList;
    const int none = Qt::NoModifier;
    const int ctrl = Qt::ControlModifier;
    const int trims = Qt::SizeHorCursor;
    const int moves = Qt::ArrowCursor;
    const Names moved{"1: 24 to 28", "2: 40 to 44"};

    QTest::newRow("one") << 1 << Names{"d"} << none << trims
                         << Names{"1: 14 to 18", "2: 33.999 to 34"};
    QTest::newRow("another one") << 1 << Names{"c"} << none << trims
                                 << Names{"1: 14 to 18", "2: 33.999 to 34"};
    QTest::newRow("several") << 1 << Names{"c", "d"} << none << moves << moved;
    QTest::newRow("Ctrl adds one") << 1 << Names{"c"} << ctrl << moves << moved;
    QTest::newRow("several that are wide enough")
        << 4 << Names{"c", "d"} << none << trims << Names{"1: 17.999 to 18", "2: 33.999 to 34"};
}

/// The mouse takes the start of "d" ten seconds to the right.
void BlockGestureTest::narrowEdges()
{
    QFETCH(int, pixelsPerSecond);
    QFETCH(QStringList, selection);
    QFETCH(int, modifiers);
    QFETCH(int, cursor);
    QFETCH(QStringList, after);
    m_line->setPixelsPerSecond(pixelsPerSecond);
    select(selection);
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();

    const QPoint start = at(0, 2) + QPoint(30 * pixelsPerSecond, 0);
    send(QEvent::MouseMove, start, Qt::KeyboardModifiers(modifiers));
    QCOMPARE(int(view()->viewport()->cursor().shape()), cursor);
    drag({start, start + QPoint(10 * pixelsPerSecond, 0)}, Qt::KeyboardModifiers(modifiers));
    QCOMPARE((QStringList{times("c"), times("d")}), after);
    m_line->checkOneStep(before, place);
}

void BlockGestureTest::blockedDrags_data()
{
    QTest::addColumn<QPoint>("from");  // second and row
    QTest::addColumn<QPoint>("to");
    QTest::newRow("against the line before") << QPoint(16, 1) << QPoint(15, 1);
    QTest::newRow("start, against the line before") << QPoint(14, 1) << QPoint(12, 1);
    QTest::newRow("to the space above the tracks") << QPoint(31, 2) << QPoint(31, 0);
}

/// Nothing changes, so what was undone can be redone; the way back is a drag like any other.
void BlockGestureTest::blockedDrags()
{
    QFETCH(QPoint, from);
    QFETCH(QPoint, to);
    m_line->addLine(2, 2, 4, "undone");
    m_line->stack.undo();
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    const QPoint press = at(from.x(), from.y());
    const QPoint blocked = at(to.x(), to.y());
    drag({press, blocked});
    QCOMPARE(m_line->state(), before);
    QVERIFY(m_line->stack.canRedo());
    drag({press, blocked, press + QPoint(20, 0)});
    QVERIFY(m_line->state() != before);
    m_line->checkOneStep(before, place);
}

/// The new spare track belongs to the step of the drag that needs it.
void BlockGestureTest::spareTrackIsReplaced()
{
    m_line->timeline.setEmptyTrackHide(false);
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    QTrackItemChunk *spare = m_line->timeline.getEmptyTrack();
    drag({at(4), at(4, m_line->tracks->indexOf(spare))});
    QCOMPARE(m_line->line("a")->getParent(), spare);
    QCOMPARE(m_line->state().size(), before.size() + 1);
    QVERIFY(m_line->timeline.getEmptyTrack() != spare);
    m_line->checkOneStep(before, place);
}

void BlockGestureTest::replacedSpareTrackShiftsRows_data()
{
    QTest::addColumn<QString>("edit");
    for (const char *edit : {"hide", "lock", "select"})
        QTest::newRow(edit) << edit;
}

void BlockGestureTest::replacedSpareTrackShiftsRows()
{
    QFETCH(QString, edit);
    QVXTimeLineWgt &timeline = m_line->timeline;
    timeline.setEmptyTrackHide(false);
    send(QEvent::MouseButtonPress, at(4));
    send(QEvent::MouseMove, at(4, m_line->tracks->indexOf(timeline.getEmptyTrack())));
    const int row = timeline.sourceToSortIndex(2);
    if (edit == "hide")
        timeline.setRowTrackVisible(row, false);
    else if (edit == "lock")
        timeline.setRowTrackLocked(row, true);
    else
        view()->setlectTrackAllBlockChunk(row);
    QVERIFY(timeline.sourceToSortIndex(2) != row);
    for (int track = 1; track < m_line->tracks->getTrackCount(); ++track) {
        const bool isMeant = track == 2;
        QCOMPARE(!m_line->track(track)->trackIsVisible(), isMeant && edit == "hide");
        QCOMPARE(m_line->track(track)->trackIsLocked(), isMeant && edit == "lock");
    }
    QCOMPARE(selected(), QStringList(edit == "select" ? "d" : "a"));
}

void BlockGestureTest::mediaTrims_data()
{
    QTest::addColumn<double>("from");
    QTest::addColumn<double>("to");
    QTest::addColumn<bool>("append");
    QTest::addColumn<QList<double>>("after");  // start, duration, both trims, length appended
    const double end = 15 - 1.0 / kPixelsPerSecond;
    using Times = QList<double>;

    QTest::newRow("start") << 5.0 << 7.0 << false << Times{7, 8, 3, 2, 0};
    QTest::newRow("start of the media") << 5.0 << 0.0 << false << Times{4, 11, 0, 2, 0};
    QTest::newRow("end") << end << end - 3 << false << Times{5, 7, 1, 5, 0};
    QTest::newRow("end of the media") << end << end + 9 << false << Times{5, 12, 1, 0, 0};
    QTest::newRow("behind the media") << end << end + 9 << true << Times{5, 19, 1, 0, 7};
}

void BlockGestureTest::mediaTrims()
{
    QFETCH(double, from);
    QFETCH(double, to);
    QFETCH(bool, append);
    QFETCH(QList<double>, after);
    const qint64 second = EditedTimeline::kSecond;
    view()->setRightAppendEnable(append);
    const QMediaBlockChunk *video = m_line->tracks->creatAddBlockChunk(
        m_line->track(3), 10 * second, 5 * second, MediaVideo, 1 * second, 2 * second);
    drag({at(from, 3), at(to, 3)});
    const VXTLMediaTimeInfo times = video->getCurrtTimeInfo();
    QList<double> found;
    for (const qint64 time :
         {times.start, times.duration, times.trimLeft, times.trimRight, times.rightAppend})
        found << qRound(double(time) / 1000) / 1000.0;
    QCOMPARE(found, after);
}

/// Head and tail effects are clicked and resized; dragged by their middle, the line moves.
void BlockGestureTest::effects()
{
    const qint64 second = EditedTimeline::kSecond;
    QEffectController *effects = m_line->line("a")->getEffectController();
    QEffectHeadTailChunk *head = effects->addHeadTailHead(second);
    QEffectHeadTailChunk *tail = effects->addHeadTailLast(second);
    m_line->select({m_line->line("b")});

    drag({at(2.5)});
    dragAgain({at(2.5)});
    QCOMPARE(head->GetCheck(), 2);
    QCOMPARE(selected(), QStringList());
    drag({at(5), at(4)});
    QCOMPARE(tail->GetCheck(), 2);
    QCOMPARE(head->GetCheck(), 0);
    QCOMPARE(qRound(double(tail->getBlockDuration()) / 1000), 2000);
    drag({at(5), at(-20)});
    QCOMPARE(times("a"), QString("1: 0 to 4"));
    QCOMPARE(tail->GetCheck(), 0);
    drag({at(1) - QPoint(1, 0), at(10)});  // as far as the tail leaves room
    QCOMPARE(qRound(double(head->getBlockDuration()) / 1000), 2000);
}

void BlockGestureTest::packedTrack_data()
{
    QTest::addColumn<QList<QPoint>>("way");  // seconds and rows
    QTest::addColumn<bool>("copies");
    QTest::addColumn<QStringList>("after");  // a, b, c
    using Way = QList<QPoint>;
    using Times = QStringList;
    for (const bool copies : {false, true}) {
        const auto row = [copies](const char *name, const Way &way, const Times &after) {
            QTest::addRow("%s%s", name, copies ? ", copies" : "") << way << copies << after;
        };
        row("move", {{16, 1}, {3, 1}}, {"1: 4 to 8", "1: 8 to 12", "1: 0 to 4"});
        row("trim", {{10, 1}, {12, 1}}, {"1: 0 to 4", "1: 4 to 6", "1: 6 to 10"});
        row("away", {{12, 1}, {12, 2}}, {"1: 0 to 4", "2: 10 to 14", "1: 4 to 8"});
        row("in between", {{32, 2}, {8, 1}}, {"1: 0 to 4", "1: 8 to 12", "1: 12 to 16"});
        row("click", {{12, 1}}, {"1: 0 to 4", "1: 4 to 8", "1: 8 to 12"});
    }
}

void BlockGestureTest::packedTrack()
{
    QFETCH(QList<QPoint>, way);
    QFETCH(bool, copies);
    QFETCH(QStringList, after);
    m_line->track(1)->setIsMainTrack(true);
    m_line->track(1)->setMainTrackAttribute(2);
    view()->setBlockOperateMode(copies ? QTrackView::OperateCopies : QTrackView::OperateBlocks);
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    for (QPoint &point : way)
        point = at(point.x(), point.y());
    drag(way);
    QCOMPARE((QStringList{times("a"), times("b"), times("c")}), after);
    m_line->checkOneStep(before, place);
}

void BlockGestureTest::snapping_data()
{
    QTest::addColumn<double>("from");
    QTest::addColumn<double>("to");
    QTest::addColumn<int>("modifiers");
    QTest::addColumn<double>("other");  // start of a line on another track
    QTest::addColumn<QString>("after");
    const double px = 1.0 / kPixelsPerSecond;
    const int none = Qt::NoModifier;

    QTest::newRow("nine pixels") << 4.0 << 8 - 9 * px << none << 30.0 << "1: 6 to 10";
    QTest::newRow("ten pixels") << 4.0 << 8 - 10 * px << none << 30.0 << "1: 5.5 to 9.5";
    QTest::newRow("Ctrl") << 4.0 << 8 - 9 * px << int(Qt::ControlModifier) << 30.0
                          << "1: 5.55 to 9.55";
    QTest::newRow("nearest of all") << 4.0 << 8 - 5 * px << none << 5.8 << "1: 5.8 to 9.8";
    QTest::newRow("start") << 2.0 << 7 * px << none << 30.0 << "1: 0 to 6";
    QTest::newRow("end") << 6 - px << 10 - 8 * px << none << 30.0 << "1: 2 to 10";
    QTest::newRow("never past the end") << 4.0 << 43 - 2 * px << none << 41.2 << "1: 40.9 to 44.9";
}

void BlockGestureTest::snapping()
{
    QFETCH(double, from);
    QFETCH(double, to);
    QFETCH(int, modifiers);
    QFETCH(double, other);
    QFETCH(QString, after);
    m_line->addLine(3, other, 1, "other");
    view()->setBlockMagnetEable(true);
    drag({at(from), at(to)}, Qt::KeyboardModifiers(modifiers));
    QCOMPARE(times("a"), after);
}

void BlockGestureTest::nearestPairOfTimes()
{
    std::mt19937 random(7);
    const auto below = [&random](int end) {
        return int(random() % unsigned(end));
    };
    for (int run = 0; run < 5000; ++run) {
        std::vector<qint64> first(size_t(below(6)));
        std::vector<qint64> second(size_t(below(6)));
        for (std::vector<qint64> *times : {&first, &second})
            std::generate(times->begin(), times->end(), [&] { return below(30) - 5; });
        qint64 best = first.empty() || second.empty() ? 0 : second[0] - first[0];
        for (const qint64 from : first) {
            for (const qint64 to : second) {
                if (qAbs(to - from) < qAbs(best))
                    best = to - from;
            }
        }
        QCOMPARE(QTLMediaBlockEvent::fineBlockNearOffest(first, second), best);
    }
}

void BlockGestureTest::reportsAreRare()
{
    QList<qint64> reports;
    QElapsedTimer time;
    QString reported;
    connect(m_line->tracks, &QTrackManager::emitBlockOperatedChange, this,
            [&](QMediaBlockChunk *, int operate) {
                QCOMPARE(operate, int(QTLMediaBlockEvent::ZoneBody));
                reports << time.elapsed();
                reported = times("a");
            });
    RealInput::moveTo(view()->viewport(), at(4));
    RealInput::press();
    time.start();
    for (int step = 1; step <= 20; ++step)
        RealInput::moveTo(view()->viewport(), at(4) + QPoint(step, 0));
    QTRY_COMPARE(times("a"), QString("1: 3 to 7"));
    const qint64 duration = time.elapsed();
    const int during = reports.size();
    QVERIFY2(during > 0 && during <= duration / 100, qPrintable(QString::number(during)));
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    QCOMPARE(reported, QString("1: 3 to 7"));
    disconnect(m_line->tracks, nullptr, this, nullptr);
}

void BlockGestureTest::scrollsWhileOutside()
{
    m_line->setPixelsPerSecond(100);
    QScrollBar *bar = view()->viewHScrollBar();
    const QPoint press(400, at(4).y());
    RealInput::moveTo(view()->viewport(), press);
    RealInput::press();
    RealInput::moveTo(view()->viewport(), {view()->viewport()->width() + 40, press.y()});
    QTRY_COMPARE(bar->value(), bar->maximum());
    QTRY_COMPARE(times("a"), QString("1: 41 to 45"));
    RealInput::moveTo(view()->viewport(), {-60, press.y()});
    QTRY_COMPARE(bar->value(), 0);
    QCOMPARE(times("a"), QString("1: 0 to 4"));
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
}

/// Where the mouse was last, while a finger drags.
void BlockGestureTest::pointerStaysBehind()
{
    m_line->setPixelsPerSecond(100);
    RealInput::moveTo(&m_line->timeline, {-20, -20});
    QString reported;
    const QObject listener;
    connect(m_line->tracks, &QTrackManager::emitBlockOperatedChange, &listener,
            [&] { reported = times("a"); });
    const int y = at(4).y();
    send(QEvent::MouseButtonPress, {400, y});
    for (const int x : {500, 600}) {
        send(QEvent::MouseMove, {x, y});
        QTRY_COMPARE(reported, QString("1: %1 to %2").arg(x / 100 - 2).arg(x / 100 + 2));
    }
    send(QEvent::MouseMove, {view()->viewport()->width() + 40, y});
    QTRY_COMPARE(view()->viewHScrollBar()->value(), view()->viewHScrollBar()->maximum());
    QTRY_COMPARE(reported, QString("1: 41 to 45"));
    send(QEvent::MouseButtonRelease, {view()->viewport()->width() + 40, y});
}

void BlockGestureTest::copiesMakeRoom()
{
    view()->setBlockOperateMode(QTrackView::OperateCopies);
    m_line->select({m_line->line("a")});
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    drag({at(4), at(8), at(14)});
    QCOMPARE(int(m_line->blocks().size()), 5);
    QCOMPARE(times("a"), QString("1: 12 to 16"));
    QCOMPARE(times("b"), QString("1: 10 to 12"));
    QCOMPARE(times("c"), QString("1: 18 to 22"));
    m_line->checkOneStep(before, place);
}

void BlockGestureTest::interruptions_data()
{
    QTest::addColumn<QString>("event");
    for (const char *event : {"reset", "track deleted", "line deleted", "steps forgotten", "dialog",
                              "reset from a dialog", "other button"})
        QTest::newRow(event) << event;
}

/// What can happen while the button is held down.
void BlockGestureTest::interruptions()
{
    QFETCH(QString, event);
    const QStringList atFirst = m_line->state();
    const int firstPlace = m_line->stack.index();
    QVXTimeLineWgt &timeline = m_line->timeline;
    QWidget *viewport = view()->viewport();
    RealInput::moveTo(viewport, at(4));
    RealInput::press();
    RealInput::moveTo(viewport, at(5));
    QTRY_COMPARE(times("a"), QString("1: 3 to 7"));

    if (event == "track deleted") {
        timeline.removeTrackItemChunk(timeline.sourceToSortIndex(1));
    } else if (event == "line deleted") {
        view()->deleteAllSelectBlock();
    } else if (event == "steps forgotten") {
        m_line->stack.clear();
    } else if (event.contains("dialog")) {
        QDialog dialog(&timeline);
        QTimer::singleShot(100, &dialog, [&] {
            RealInput::release();
            dialog.accept();
        });
        dialog.exec();
        // The user may well go on with a step back, without touching the timeline again.
        QVERIFY(!view()->getIsOperating());
        QVERIFY(!m_line->undo->currtCommand());
    }
    if (event.startsWith("reset"))
        timeline.recreateRefresh();
    if (event == "other button") {
        view()->setContentMenuEnable(false);
        RealInput::press(3);
        RealInput::release(3);
    }

    // Whatever is left of the gesture comes to its end.
    const bool lineIsLeft = m_line->line("a") != nullptr;
    RealInput::moveTo(viewport, at(6));
    if (event == "steps forgotten")
        QTRY_COMPARE(times("a"), QString("1: 4 to 8"));
    if (!event.contains("dialog"))
        RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    QCOMPARE(gestures()->getBlockMoveState(), 0);
    QVERIFY(!m_line->undo->currtCommand());
    if (event == "dialog" || event == "other button")
        QCOMPARE(times("a"), QString("1: 3 to 7"));
    QCOMPARE(lineIsLeft, !event.startsWith("reset") && !event.endsWith("deleted"));

    // And the next one is as good as any.
    m_line->addTrack();
    m_line->addLine(1, 20, 4, "new");
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    drag({at(22), at(23)});
    QCOMPARE(times("new"), QString("1: 21 to 25"));
    m_line->checkOneStep(before, place);

    if (event.startsWith("reset") || event == "steps forgotten")
        return;
    while (m_line->stack.index() > firstPlace)
        m_line->stack.undo();
    QCOMPARE(m_line->state(), atFirst);
}

/// What a key or another program may bring about while the mouse is busy.
void BlockGestureTest::edit(const QString &name)
{
    QVXTimeLineWgt &timeline = m_line->timeline;
    if (name == "split") {
        m_line->split(4.5);
    } else if (name == "next line") {
        view()->deSelectAllBlock();
        view()->selectBlock(m_line->line("b"), true);
    } else if (name == "paste") {
        view()->pasteBlockChunk();
    } else if (name == "new line") {
        std::unique_ptr<QMediaBlockChunk> line(
            timeline.creatMediaBlock(EditedTimeline::kSecond, MediaText));
        if (timeline.addBlockChunkToPlayTime(line.get(), true, 0))
            line.release();
    } else if (name == "delete") {
        view()->deleteAllSelectBlock();
    } else if (name == "add track") {
        timeline.insertTrackItemChunk(TrackItemAny, 1);
    } else if (name == "move track") {
        timeline.trackMoveTo(timeline.sourceToSortIndex(1), timeline.sourceToSortIndex(2));
    } else if (name == "delete track") {
        timeline.removeTrackItemChunk(timeline.sourceToSortIndex(2));
    } else if (name == "lock") {
        timeline.setRowTrackLocked(timeline.sourceToSortIndex(1), true);
    } else {
        QMimeData mime;
        mime.setData(view()->dragAcceptFormat(), "blocks");
        const auto answer = connect(view(), &QTrackView::emitDropAddChunk, this, [this] {
            view()->addDragFileBlockChunk(EditedTimeline::kSecond, MediaText);
        });
        QDragEnterEvent enter(at(24), Qt::CopyAction, &mime, Qt::LeftButton, {});
        QDropEvent drop(at(24), Qt::CopyAction, &mime, Qt::LeftButton, {});
        if (name == "drop") {
            QCoreApplication::sendEvent(view()->viewport(), &enter);
            QCoreApplication::sendEvent(view()->viewport(), &drop);
        } else {
            view()->dragEnterHeadViewEvent(&enter);
            view()->dropHeadViewEvent(&drop);
        }
        disconnect(answer);
    }
}

void BlockGestureTest::editsWhileHeld_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<double>("from");
    QTest::addColumn<bool>("moved");
    for (const char *name : {"split", "next line", "paste", "new line", "delete", "add track",
                             "move track", "delete track", "lock", "drop", "drop on the header"}) {
        QTest::addRow("%s, pressed", name) << name << 4.0 << false;
        QTest::addRow("%s, dragged", name) << name << 4.0 << true;
        QTest::addRow("%s, trimmed", name) << name << 2.0 << true;
    }
}

/// The edit ends the gesture or is refused; either way all can be undone and redone.
void BlockGestureTest::editsWhileHeld()
{
    QFETCH(QString, name);
    QFETCH(double, from);
    QFETCH(bool, moved);
    m_line->select({m_line->line("d")});
    view()->copyBlockChunk();
    m_line->timeline.playControl()->setCurrentTime(20 * EditedTimeline::kSecond, false);
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();

    send(QEvent::MouseButtonPress, at(from));
    if (moved)
        send(QEvent::MouseMove, at(from + 1));
    const QStringList held = m_line->state();
    edit(name);
    const QStringList edited = m_line->state();
    const bool refused = moved && (name == "paste" || name == "new line");
    QCOMPARE(view()->getIsOperating(), refused);
    QCOMPARE(edited == held, refused || name == "next line");
    send(QEvent::MouseMove, at(from + 8, 2));
    send(QEvent::MouseButtonRelease, at(from + 8, 2));
    const QStringList after = m_line->state();
    QCOMPARE(after == edited, !refused);

    m_line->stack.setIndex(place);
    QCOMPARE(m_line->state(), before);
    m_line->stack.setIndex(m_line->stack.count());
    QCOMPARE(m_line->state(), after);
}

void BlockGestureTest::randomGestures_data()
{
    addSeeds(20);
}

/// Lines never come to lie on one another, before 0 or behind the end, and every gesture is undone
/// exactly.
void BlockGestureTest::randomGestures()
{
    QFETCH(unsigned int, seed);
    std::mt19937 random(seed);
    const auto below = [&random](int end) {
        return int(random() % unsigned(end));
    };
    m_line->addTrack();
    for (int row = 3; row <= 4; ++row) {
        double start = below(8);
        for (int line = 0; start < kEnd - 7; ++line) {
            const double duration = 1 + below(50) / 10.0;
            m_line->addLine(row, start, duration, QString("%1.%2").arg(row).arg(line));
            start += duration + below(3) * below(20) / 10.0;
        }
    }
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    for (int gesture = 0; gesture < 40; ++gesture) {
        const std::vector<QMediaBlockChunk *> blocks = m_line->blocks();
        const QMediaBlockChunk *block = blocks[size_t(below(int(blocks.size())))];
        const int row =
            m_line->tracks->indexOf(static_cast<const QTrackItemChunk *>(block->getParent()));
        const double start = double(block->getBlockStartTime()) / EditedTimeline::kSecond;
        const int length = block->getVisibleLength(m_line->timeline.TimelineInfo(), false);
        // Often on an edge, else anywhere.
        const QList<int> columns{0, length - 1, below(length)};
        QList<QPoint> way{at(start, row) + QPoint(columns[below(3)], 0)};
        for (int moves = below(6); moves > 0; --moves)
            way << at(below(60) - 5, 1 + below(4)) + QPoint(below(20), 0);
        const int steps = m_line->stack.index();
        const QStringList atPress = m_line->state();
        drag(way, below(3) == 0 ? Qt::ControlModifier : Qt::NoModifier);
        // One that only pushes against its neighbours leaves no step.
        const bool moved = m_line->state() != atPress;
        QVERIFY(m_line->stack.index() >= steps + (moved ? 1 : 0));
        QVERIFY(m_line->stack.index() <= steps + (way.size() > 1 ? 1 : 0));

        for (int other = 1; other <= 4; ++other) {
            const auto &entries = m_line->track(other)->timeIndex().entries();
            for (size_t i = 0; i < entries.size(); ++i) {
                QVERIFY(entries[i].start >= 0);
                QVERIFY(entries[i].end <= qint64(kEnd * EditedTimeline::kSecond));
                // The shortest duration wins over the neighbour.
                QVERIFY(i == 0 || entries[i].start > entries[i - 1].end - 1000);
            }
        }
    }
    const QStringList after = m_line->state();
    while (m_line->stack.index() > place)
        m_line->stack.undo();
    QCOMPARE(m_line->state(), before);
    while (m_line->stack.canRedo())
        m_line->stack.redo();
    QCOMPARE(m_line->state(), after);
}

static const RegisterTest<BlockGestureTest> s_registered("asan");

#include "BlockGestureTest.moc"
