#include "EditedTimeline.h"
#include "PaintLog.h"
#include "QMediaBlockChunk.h"
#include "QTLMediaBlockEvent.h"
#include "QTLPlayControl.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QDialog>
#include <QMimeData>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>
#include <QToolTip>
#include <QUrl>

Q_DECLARE_METATYPE(std::shared_ptr<int>)

namespace {

constexpr int kPixelsPerSecond = 20;

}  // namespace

/// The track view under a real mouse and keyboard.
class TrackViewInputTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void rubberBandSelects();
    void rubberBandTogglesWithCtrl();
    void rubberBandScrolls();
    void rubberBandEndsInDialog();
    void undoAfterLostRelease_data();
    void undoAfterLostRelease();
    void keysEditSelection();
    void keysCanBeLeftToOthers();
    void rightClickAsksForMenu();
    void doubleClickTellsLine();
    void toolTipOfBlock();
    void linesWhereEdgesMeet();
    void zoomKeepsPlayHead();
    void zoomKeepsHeldLine();
    void wheelTakesHeldLineAlong();
    void zoomKeepsRubberBand_data();
    void zoomKeepsRubberBand();
    void resetForgetsBlockUnderMouse();
    void filesAreDropped_data();
    void filesAreDropped();
    void draggedBlocks_data();
    void draggedBlocks();
    void dragsEnd_data();
    void dragsEnd();
    void draggedBlocksThatDoNotFit();
    void trackBelowDragIsDeleted_data();
    void trackBelowDragIsDeleted();

private:
    QTrackView *view() const { return m_line->timeline.trackViewView(); }
    QPoint at(double seconds, int row = 1) const { return m_line->at(seconds, row); }
    QStringList selected() const { return m_line->selectedTexts(); }
    void releaseInDialog(int button = 1) const;
    bool sendDrag(QDropEvent &&event) const;

    std::unique_ptr<EditedTimeline> m_line;
};

void TrackViewInputTest::init()
{
    m_line = std::make_unique<EditedTimeline>();
    m_line->addTrack();
    m_line->addLine(1, 1, 2, "a");
    m_line->addLine(1, 5, 2, "b");
    m_line->addLine(1, 9, 2, "c");
    m_line->addLine(2, 5, 2, "d");
    m_line->addLine(2, 120, 2, "far");
    QVERIFY(m_line->show(700, 400));
    m_line->setPixelsPerSecond(kPixelsPerSecond);
    view()->setFocus();
}

void TrackViewInputTest::cleanup()
{
    // A test that failed half way must not hold anything down.
    RealInput::keyUp("ctrl");
    RealInput::release();
    RealInput::moveTo(&m_line->timeline, QPoint(-20, -20));
    m_line.reset();
}

void TrackViewInputTest::rubberBandSelects()
{
    const QSignalSpy selection(m_line->tracks, &QTrackManager::emitBlockSelectChange);
    RealInput::moveTo(view()->viewport(), at(0.5));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), at(6));
    QTRY_COMPARE(selected(), (QStringList{"a", "b"}));
    RealInput::moveTo(view()->viewport(), at(6, 2));
    QTRY_COMPARE(selected(), (QStringList{"a", "b", "d"}));
    QTRY_COMPARE(selection.count(), 2);
    // What the band leaves again gets back what it had.
    RealInput::moveTo(view()->viewport(), at(4));
    QTRY_COMPARE(selected(), (QStringList{"a"}));
    RealInput::release();
    RealInput::moveTo(view()->viewport(), at(9));
    QTRY_COMPARE(view()->cursor().shape(), Qt::SizeHorCursor);  // the edge of "c"
    QCOMPARE(selected(), (QStringList{"a"}));
}

// On the free part of a locked track a press with Ctrl leaves the selection as it is.
void TrackViewInputTest::rubberBandTogglesWithCtrl()
{
    m_line->select({m_line->line("a")});
    m_line->track(2)->setTrackLocked(true);
    RealInput::keyDown("ctrl");
    RealInput::moveTo(view()->viewport(), at(0.5, 2));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), at(6));
    QTRY_COMPARE(selected(), (QStringList{"b"}));
    RealInput::release();
    RealInput::keyUp("ctrl");
    QTRY_VERIFY(!view()->getIsOperating());
    QCOMPARE(selected(), (QStringList{"b"}));
}

void TrackViewInputTest::rubberBandScrolls()
{
    QScrollBar *bar = view()->viewHScrollBar();
    RealInput::moveTo(view()->viewport(), at(8, 2));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), {view()->viewport()->width() + 60, at(0, 2).y()});
    QTRY_COMPARE(bar->value(), bar->maximum());
    QTRY_COMPARE(selected(), (QStringList{"far"}));
    RealInput::release();
}

/// A key may open one while a button is held, and it takes the release.
void TrackViewInputTest::releaseInDialog(int button) const
{
    QDialog dialog(&m_line->timeline);
    QTimer::singleShot(0, &dialog, [&] {
        RealInput::release(button);
        // Closed before that, it would leave the release to the timeline.
        QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::NoButton);
        dialog.accept();
    });
    dialog.exec();
}

void TrackViewInputTest::rubberBandEndsInDialog()
{
    RealInput::moveTo(view()->viewport(), at(0.5));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), at(4));
    QTRY_COMPARE(selected(), QStringList{"a"});
    releaseInDialog();

    RealInput::moveTo(view()->viewport(), at(6));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), at(7));
    QTRY_COMPARE(m_line->line("b")->getBlockStartTime(), 6 * EditedTimeline::kSecond);
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    QCOMPARE(selected(), QStringList{"b"});
}

void TrackViewInputTest::undoAfterLostRelease_data()
{
    QTest::addColumn<int>("button");
    QTest::addColumn<bool>("visible");
    QTest::newRow("right button") << 3 << true;
    QTest::newRow("line of a hidden track") << 1 << false;
}

/// A press that holds nothing does not keep undo waiting.
void TrackViewInputTest::undoAfterLostRelease()
{
    QFETCH(int, button);
    QFETCH(bool, visible);
    m_line->track(1)->setTrackVisible(visible);
    int presses = 0;
    connect(view(), &QTrackView::pressed, this, [&presses] { ++presses; });
    RealInput::moveTo(view()->viewport(), at(6));
    RealInput::press(button);
    QTRY_COMPARE(presses, 1);
    releaseInDialog(button);
    QVERIFY(!view()->getIsOperating());
    QCOMPARE(view()->findChild<QTLMediaBlockEvent *>()->getBlockMoveState(), 0);
}

void TrackViewInputTest::keysEditSelection()
{
    RealInput::key("ctrl+a");
    QTRY_COMPARE(selected().size(), 5);
    RealInput::key("ctrl+c");
    RealInput::key("Delete");
    QTRY_VERIFY(m_line->blocks().empty());
    RealInput::key("ctrl+v");
    QTRY_COMPARE(selected().size(), 5);
    RealInput::key("ctrl+x");
    QTRY_VERIFY(m_line->blocks().empty());
    m_line->stack.undo();
    QCOMPARE(int(m_line->blocks().size()), 5);
}

void TrackViewInputTest::keysCanBeLeftToOthers()
{
    m_line->timeline.setTLShortcutEnabled(false);
    for (const int key : {Qt::Key_A, Qt::Key_C, Qt::Key_V, Qt::Key_X, Qt::Key_Delete}) {
        QKeyEvent press(QEvent::KeyPress, key, Qt::ControlModifier);
        QCoreApplication::sendEvent(view(), &press);
        QVERIFY(!press.isAccepted());
    }
    QCOMPARE(int(m_line->blocks().size()), 5);
    QVERIFY(selected().isEmpty());
    QVERIFY(view()->clipboardIsEmpty());
}

void TrackViewInputTest::rightClickAsksForMenu()
{
    view()->setContentMenuEnable(false);
    const QSignalSpy menu(view(), &QTrackView::emitShowCustomContextMenu);
    RealInput::moveTo(view()->viewport(), at(6));
    RealInput::press(3);
    RealInput::release(3);
    QTRY_COMPARE(menu.count(), 1);
    QCOMPARE(menu.first().first().toPoint(), at(6));
    // Released elsewhere, it was no click on the tracks.
    RealInput::press(3);
    QTRY_VERIFY(QApplication::mouseButtons() == Qt::RightButton);
    RealInput::moveTo(&m_line->timeline, QPoint(-20, -20));
    RealInput::release(3);
    QTRY_VERIFY(QApplication::mouseButtons() == Qt::NoButton);
    RealInput::click(view()->viewport(), at(10), 3);
    QTRY_COMPARE(menu.last().first().toPoint(), at(10));
    QCOMPARE(menu.count(), 2);
}

void TrackViewInputTest::doubleClickTellsLine()
{
    QStringList lines;
    connect(view(), &QTrackView::emitDoubleClickMediaChunk, this,
            [&](QMediaBlockChunk *block) { lines << QString::fromStdString(block->GetTitle()); });
    for (const double second : {6.0, 8.0, 10.0})  // nothing is at 8
        RealInput::doubleClick(view()->viewport(), at(second));
    QTRY_VERIFY(lines.contains("c"));
    QCOMPARE(lines, (QStringList{"b", "c"}));
}

void TrackViewInputTest::toolTipOfBlock()
{
    RealInput::moveTo(view()->viewport(), at(6));
    QTRY_VERIFY(QToolTip::isVisible());
    QCOMPARE(QToolTip::text(), QString("Name: b\nStart Time: 00:00:05.000\n"
                                       "Duration: 00:00:02.000\nMedia Type: Text"));
    // Qt's own question for a tip comes later, and takes this one away when nobody answers it.
    QHelpEvent question(QEvent::ToolTip, at(6), QCursor::pos());
    QApplication::sendEvent(view()->viewport(), &question);
    QVERIFY(question.isAccepted());
    RealInput::moveTo(view()->viewport(), at(8));
    QTRY_VERIFY(!QToolTip::isVisible());
    view()->setUiToolTipMediaStringCb(
        [](QMediaBlockChunk *block) { return QString::fromStdString(block->GetTitle()); });
    RealInput::moveTo(view()->viewport(), at(10));
    QTRY_COMPARE(QToolTip::text(), QString("c"));
    m_line->line("a")->SetTitle("<i>a</i>");
    RealInput::moveTo(view()->viewport(), at(2));
    QTRY_VERIFY(QToolTip::text().contains("&lt;i&gt;a"));
}

// The overlay that draws these lines lies over the tracks: its repaint repaints them, too, and they
// must not ask for the next one.
void TrackViewInputTest::linesWhereEdgesMeet()
{
    const auto colorAt = [this](double seconds) {
        const QPoint place =
            view()->viewport()->mapTo(&m_line->timeline, QPoint(at(seconds).x(), 5));
        return m_line->timeline.grab().toImage().pixelColor(place);
    };
    const QColor line(Qt::yellow);
    QVERIFY(colorAt(5) != line);
    RealInput::moveTo(view()->viewport(), at(6));
    RealInput::press();
    QTRY_COMPARE(colorAt(5), line);  // where "d" begins, too
    QCOMPARE(colorAt(7), line);
    PaintLog log(view()->viewport());
    QTest::qWait(200);
    QVERIFY2(log.paints < 5, qPrintable(QString::number(log.paints)));
    RealInput::release();
    QTRY_VERIFY(colorAt(5) != line);
}

void TrackViewInputTest::zoomKeepsPlayHead()
{
    QTLPlayControl *playHead = m_line->timeline.playControl();
    const auto placeOnScreen = [&] {
        return m_line->timeline.TimelineInfo()->timeConvertVisiblePos(playHead->playTime()) -
               view()->viewHScrollBar()->value();
    };
    m_line->timeline.setTimelineFixedMode(600 * EditedTimeline::kSecond);
    m_line->timeline.timeTickView()->setScaleRatio(4);
    playHead->setCurrentTime(250 * EditedTimeline::kSecond, true);
    const int place = placeOnScreen();
    QVERIFY(place >= 0 && place < view()->viewport()->width());
    for (const double scale : {5.0, 9.0, 6.5, 3.0}) {
        m_line->timeline.timeTickView()->setScaleRatio(scale);
        QVERIFY2(qAbs(placeOnScreen() - place) <= 1, qPrintable(QString::number(scale)));
    }
}

void TrackViewInputTest::zoomKeepsHeldLine()
{
    QTimeTickView *ruler = m_line->timeline.timeTickView();
    m_line->timeline.setTimelineFixedMode(600 * EditedTimeline::kSecond);
    ruler->setScaleRatio(4);
    view()->viewHScrollBar()->setValue(view()->viewHScrollBar()->value() + at(121, 2).x() - 300);
    const QPoint press = at(121, 2);
    RealInput::moveTo(view()->viewport(), press);
    RealInput::press();
    QTRY_COMPARE(selected(), QStringList{"far"});
    QPoint mouse = press;
    for (const double scale : {5.0, 9.0, 6.0}) {
        const qint64 before = m_line->line("far")->getBlockStartTime();
        const auto movedPx = [&] {
            return m_line->timeline.TimelineInfo()->timeConvertVisiblePos(
                m_line->line("far")->getBlockStartTime() - before);
        };
        ruler->setScaleRatio(scale);
        mouse.rx() += 5;
        RealInput::moveTo(view()->viewport(), mouse);
        QTRY_VERIFY(movedPx() > 0);
        QVERIFY(movedPx() < 12);  // by the pixels of both zooms
    }
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
}

/// Also below a mouse that rests until the release.
void TrackViewInputTest::wheelTakesHeldLineAlong()
{
    const QScrollBar *bar = view()->viewHScrollBar();
    RealInput::moveTo(view()->viewport(), at(10));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), at(11));
    QTRY_COMPARE(m_line->line("c")->getBlockStartTime(), 10 * EditedTimeline::kSecond);
    RealInput::press(5);
    RealInput::release(5);
    QTRY_COMPARE(bar->value(), bar->singleStep());
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    QCOMPARE(m_line->line("c")->getBlockStartTime(),
             (10 + bar->value() / double(kPixelsPerSecond)) * EditedTimeline::kSecond);
    m_line->stack.undo();
    QCOMPARE(m_line->line("c")->getBlockStartTime(), 9 * EditedTimeline::kSecond);
}

void TrackViewInputTest::zoomKeepsRubberBand_data()
{
    QTest::addColumn<bool>("moves");
    QTest::newRow("under a mouse at rest") << false;
    QTest::newRow("under a moving mouse") << true;
}

/// It lies on the same times, whatever the zoom, until the tracks are scrolled below the mouse.
void TrackViewInputTest::zoomKeepsRubberBand()
{
    QFETCH(bool, moves);
    QTimeTickView *ruler = m_line->timeline.timeTickView();
    QScrollBar *bar = view()->viewHScrollBar();
    m_line->addLine(2, 116, 2, "before");
    m_line->addLine(2, 124, 2, "after");
    m_line->timeline.setTimelineFixedMode(600 * EditedTimeline::kSecond);
    ruler->setScaleRatio(4);
    bar->setValue(bar->value() + at(121, 2).x() - 300);
    QPoint mouse = at(123, 2);
    RealInput::moveTo(view()->viewport(), at(119, 2));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), mouse);
    QTRY_COMPARE(selected(), QStringList{"far"});
    const QSignalSpy selection(m_line->tracks, &QTrackManager::emitBlockSelectChange);
    for (const double scale : {6.0, 12.0, 3.0, 4.0}) {
        ruler->setScaleRatio(scale);
        if (moves) {
            mouse.ry() += 1;
            RealInput::moveTo(view()->viewport(), mouse);
        }
        QCoreApplication::processEvents();
        QVERIFY(qAbs(at(123, 2).x() - mouse.x()) <= 1);
        QCOMPARE(selected(), QStringList{"far"});
    }
    QCOMPARE(selection.count(), 0);
    bar->setValue(bar->value() + at(125, 2).x() - at(123, 2).x());
    QTRY_COMPARE(selected(), (QStringList{"far", "after"}));
    bar->setValue(bar->value() + at(117, 2).x() - at(125, 2).x());
    QTRY_COMPARE(selected(), QStringList{"before"});
    RealInput::release();
}

// Opening another file clears the timeline while the mouse rests on a line, or even drags it.
void TrackViewInputTest::resetForgetsBlockUnderMouse()
{
    view()->updateToolTipChunk(at(6));
    QTRY_COMPARE(QToolTip::text().section('\n', 0, 0), QString("Name: b"));
    m_line->timeline.recreateRefresh();
    QVERIFY(m_line->blocks().empty());
    // While it knows a block, the view leaves no question for a tip to Qt.
    QHelpEvent question(QEvent::ToolTip, at(6), QCursor::pos());
    QApplication::sendEvent(view()->viewport(), &question);
    QVERIFY(!question.isAccepted());

    m_line->addLine(1, 5, 2, "new");
    RealInput::moveTo(view()->viewport(), at(6.1));
    RealInput::press();
    RealInput::moveTo(view()->viewport(), at(7));
    QTRY_VERIFY(m_line->line("new")->getBlockStartTime() > 5 * EditedTimeline::kSecond);
    m_line->timeline.recreateRefresh();
    RealInput::moveTo(view()->viewport(), at(8));
    RealInput::release();
    QTRY_VERIFY(!view()->getIsOperating());
    QVERIFY(m_line->blocks().empty());
}

bool TrackViewInputTest::sendDrag(QDropEvent &&event) const
{
    event.ignore();
    QCoreApplication::sendEvent(view()->viewport(), &event);
    return event.isAccepted();
}

void TrackViewInputTest::filesAreDropped_data()
{
    QTest::addColumn<QString>("suffixes");
    QTest::addColumn<QString>("name");
    QTest::addColumn<bool>("accepted");
    QTest::newRow("capitals") << "*.mp4 *.mov"
                              << "a.MP4" << true;
    QTest::newRow("other suffix") << "*.mp4 *.mov"
                                  << "a.txt" << false;
    QTest::newRow("no suffix") << "*.mp4 *.mov"
                               << "mp4" << false;
    QTest::newRow("every file") << ""
                                << "mp4" << true;
}

void TrackViewInputTest::filesAreDropped()
{
    QFETCH(QString, suffixes);
    QFETCH(QString, name);
    QFETCH(bool, accepted);
    view()->setDragFileFormat(suffixes);
    QMimeData mime;
    mime.setUrls({QUrl::fromLocalFile("/videos/" + name)});
    const QSignalSpy dropped(view(), &QTrackView::emitDropFiles);
    QCOMPARE(sendDrag(QDragEnterEvent(at(3), Qt::CopyAction, &mime, Qt::LeftButton, {})), accepted);
    QCOMPARE(view()->getIsOperating(), accepted);
    if (!accepted)
        return;
    QVERIFY(sendDrag(QDropEvent(at(3), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QCOMPARE(dropped.count(), 1);
    QCOMPARE(dropped.first().first().toStringList(), QStringList{"/videos/" + name});
    QVERIFY(!view()->getIsOperating());

    // The receiver makes a block for each file and has them placed where they were dropped.
    view()->addDragFileBlockChunk(3 * EditedTimeline::kSecond, MediaVideo)->SetTitle("video");
    const QStringList before = m_line->state();
    m_line->timeline.dropFinishRefresh();
    QVERIFY(m_line->line("video"));
    QCOMPARE(m_line->line("video")->getBlockStartTime(), 3 * EditedTimeline::kSecond);
    m_line->stack.undo();
    QCOMPARE(m_line->state(), before);
}

void TrackViewInputTest::draggedBlocks_data()
{
    QTest::addColumn<int>("mode");
    QTest::newRow("themselves") << int(QTrackView::OperateBlocks);
    QTest::newRow("as copies") << int(QTrackView::OperateCopies);
}

void TrackViewInputTest::draggedBlocks()
{
    QFETCH(int, mode);
    view()->setBlockOperateMode(QTrackView::BlockOperateMode(mode));
    RealInput::moveTo(view()->viewport(), at(14));  // a drag that is cancelled leaves from here
    QMimeData mime;
    mime.setData(view()->dragAcceptFormat(), "blocks");
    const QStringList before = m_line->state();
    const auto enter = [&] {
        return sendDrag(QDragEnterEvent(at(14), Qt::CopyAction, &mime, Qt::LeftButton, {}));
    };
    QVERIFY(!enter());
    connect(view(), &QTrackView::emitDropAddChunk, this, [this] {
        view()->addDragFileBlockChunk(2 * EditedTimeline::kSecond, MediaText)->SetTitle("dragged");
    });
    QVERIFY(enter());
    QCOMPARE(m_line->line("dragged")->getBlockStartTime(), 14 * EditedTimeline::kSecond);
    QDragLeaveEvent leave;
    QCoreApplication::sendEvent(view()->viewport(), &leave);
    QCOMPARE(m_line->state(), before);

    // Over the header of the tracks and back it is still the same drag.
    const QSignalSpy entered(view(), &QTrackView::emitDragEnter);
    QVERIFY(enter());
    RealInput::moveTo(view()->trackHeaderView(), QPoint(5, 5));
    QCoreApplication::sendEvent(view()->viewport(), &leave);
    QDragEnterEvent header(QPoint(5, 5), Qt::CopyAction, &mime, Qt::LeftButton, {});
    view()->dragEnterHeadViewEvent(&header);
    RealInput::moveTo(view()->viewport(), at(14));
    view()->dragLeaveHeadViewEvent(&leave);
    QVERIFY(enter());
    QCoreApplication::processEvents();
    view()->deleteAllSelectBlock();  // not while they are dragged
    QCOMPARE(entered.count(), 1);
    QVERIFY(sendDrag(QDragMoveEvent(at(16), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QVERIFY(sendDrag(QDropEvent(at(16), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QCOMPARE(m_line->line("dragged")->getBlockStartTime(), 16 * EditedTimeline::kSecond);
    const QStringList after = m_line->state();
    m_line->stack.undo();
    QCOMPARE(m_line->state(), before);
    m_line->stack.redo();
    QCOMPARE(m_line->state(), after);
}

void TrackViewInputTest::dragsEnd_data()
{
    QTest::addColumn<QString>("format");
    QTest::addColumn<bool>("overHeader");  // the drag went on from the tracks to there
    QTest::addColumn<QString>("pointer");  // when it leaves; nowhere for a drop
    const QString blocks = "image/x-timeLine-block";
    QTest::newRow("text is released") << "text/plain" << false << "tracks";
    QTest::newRow("Escape") << blocks << false << "tracks";
    QTest::newRow("Escape over the header") << blocks << true << "header";
    QTest::newRow("leaves through the header") << "text/uri-list" << true << "outside";
    QTest::newRow("passes the header unseen") << blocks << false << "header";
    QTest::newRow("file on the header") << "text/uri-list" << true << "";
}

/// However a drag ends, undo is possible again and nothing of the drag stays behind.
void TrackViewInputTest::dragsEnd()
{
    QFETCH(QString, format);
    QFETCH(bool, overHeader);
    QFETCH(QString, pointer);
    connect(view(), &QTrackView::emitDropAddChunk, this,
            [this] { view()->addDragFileBlockChunk(2 * EditedTimeline::kSecond, MediaText); });
    QMimeData mime;
    mime.setData(format, "file:///videos/a.mp4");
    const QStringList before = m_line->state();
    QVERIFY(sendDrag(QDragEnterEvent(at(14), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QDragEnterEvent enter(QPoint(5, 5), Qt::CopyAction, &mime, Qt::LeftButton, {});
    if (overHeader)
        view()->dragEnterHeadViewEvent(&enter);
    QVERIFY(view()->getIsOperating());

    if (pointer == "tracks")
        RealInput::moveTo(view()->viewport(), at(14));
    else
        RealInput::moveTo(view()->trackHeaderView(), QPoint(pointer == "outside" ? -20 : 5, 5));
    QDragLeaveEvent leave;
    if (pointer.isEmpty())
        view()->dropHeadViewEvent(&enter);
    else if (overHeader)
        view()->dragLeaveHeadViewEvent(&leave);
    else
        QCoreApplication::sendEvent(view()->viewport(), &leave);
    QCoreApplication::processEvents();
    QVERIFY(!view()->getIsOperating());
    QCOMPARE(m_line->state(), before);
}

void TrackViewInputTest::draggedBlocksThatDoNotFit()
{
    m_line->timeline.setTimelineFixedMode(20 * EditedTimeline::kSecond);
    m_line->timeline.TimelineInfo()->setSecondPixelLen(kPixelsPerSecond);
    const auto alive = std::make_shared<int>();  // held by every block that was not deleted
    connect(view(), &QTrackView::emitDropAddChunk, this, [&] {
        for (int i = 0; i < 3; ++i) {
            view()
                ->addDragFileBlockChunk(6 * EditedTimeline::kSecond, MediaText)
                ->setVariant(QVariant::fromValue(alive));
        }
    });
    QMimeData mime;
    mime.setData(view()->dragAcceptFormat(), "blocks");
    const QStringList before = m_line->state();
    QVERIFY(sendDrag(QDragEnterEvent(at(14), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QVERIFY(sendDrag(QDropEvent(at(14), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QCOMPARE(int(m_line->blocks().size()), 6);
    m_line->stack.undo();
    m_line->stack.clear();
    QCOMPARE(alive.use_count(), 1L);

    QVERIFY(!sendDrag(QDragEnterEvent(at(21), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QCOMPARE(m_line->state(), before);
    QCOMPARE(alive.use_count(), 1L);
}

void TrackViewInputTest::trackBelowDragIsDeleted_data()
{
    draggedBlocks_data();
}

/// It goes without the dragged blocks, which are no part of the timeline yet.
void TrackViewInputTest::trackBelowDragIsDeleted()
{
    QFETCH(int, mode);
    view()->setBlockOperateMode(QTrackView::BlockOperateMode(mode));
    const auto alive = std::make_shared<int>();
    connect(view(), &QTrackView::emitDropAddChunk, this, [&] {
        view()
            ->addDragFileBlockChunk(2 * EditedTimeline::kSecond, MediaText)
            ->setVariant(QVariant::fromValue(alive));
    });
    QMimeData mime;
    mime.setData(view()->dragAcceptFormat(), "blocks");
    const QStringList before = m_line->state();
    const int place = m_line->stack.index();
    QVERIFY(sendDrag(QDragEnterEvent(at(14), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    m_line->timeline.removeTrackItemChunk(m_line->timeline.sourceToSortIndex(1));
    QCOMPARE(alive.use_count(), 1L);
    const QStringList after = m_line->state();
    QVERIFY(!sendDrag(QDragMoveEvent(at(15), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QVERIFY(!sendDrag(QDropEvent(at(15), Qt::CopyAction, &mime, Qt::LeftButton, {})));
    QCOMPARE(m_line->state(), after);
    m_line->checkOneStep(before, place);
}

static const RegisterTest<TrackViewInputTest> s_registered("asan slow");

#include "TrackViewInputTest.moc"
