#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QMouseEvent>

#include <cstdio>

namespace {

constexpr qint64 kSecond = 1000000;
constexpr int kSteps = 200;

template <class Action>
void measure(const char *name, int times, Action action)
{
    QElapsedTimer timer;
    timer.start();
    for (int i = 0; i < times; ++i)
        action(i);
    std::printf("  %-28s %9.3f ms\n", name, double(timer.nsecsElapsed()) / 1e6 / times);
}

void mouse(QTrackView *view, QEvent::Type type, int x, int y, Qt::MouseButtons held)
{
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const QPoint place(x, y);
    QMouseEvent event(type, place, view->viewport()->mapToGlobal(place), button, held, {});
    QCoreApplication::sendEvent(view->viewport(), &event);
}

void run(int lines)
{
    std::printf("%d lines on one track, each step:\n", lines);
    QVXTimeLineWgt timeline(0);
    timeline.resize(1500, 400);
    timeline.show();
    QTrackView *view = timeline.trackViewView();
    view->setBlockMagnetEable(false);  // as in the editor
    QTrackManager *tracks = timeline.trackManager(false);
    QUndoStack *stack = timeline.undoManager()->undoStack();
    timeline.setTimelineFixedMode(2 * lines * kSecond);
    auto *track = static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(1));
    for (int i = 0; i < lines; ++i)
        tracks->creatAddBlockChunk(track, kSecond, 2 * i * kSecond, MediaText, 0, 0);
    timeline.TimelineInfo()->setSecondPixelLen(20);
    view->timeScaleChange();
    QApplication::processEvents();

    const QModelIndex row = view->model()->index(timeline.indexOf(track), 0);
    const int y = view->visualRect(row).center().y();
    measure("paint", 20, [&](int) { view->viewport()->repaint(); });
    measure("hover", kSteps,
            [&](int i) { mouse(view, QEvent::MouseMove, 3 * i, y, Qt::NoButton); });
    mouse(view, QEvent::MouseButtonPress, 25, y, Qt::LeftButton);
    measure("rubber band", kSteps,
            [&](int i) { mouse(view, QEvent::MouseMove, 25 + 3 * i, y + 5, Qt::LeftButton); });
    mouse(view, QEvent::MouseButtonRelease, 600, y, Qt::NoButton);
    mouse(view, QEvent::MouseButtonPress, 90, y, Qt::LeftButton);
    measure("drag of one line", kSteps,
            [&](int i) { mouse(view, QEvent::MouseMove, 90 + 3 * i, y, Qt::LeftButton); });
    mouse(view, QEvent::MouseButtonRelease, 600, y, Qt::NoButton);
    measure("click", kSteps, [&](int i) {
        mouse(view, QEvent::MouseButtonPress, 10 + 40 * (i % 30), y, Qt::LeftButton);
        mouse(view, QEvent::MouseButtonRelease, 10 + 40 * (i % 30), y, Qt::NoButton);
    });
    measure("select all", 1, [&](int) { view->selectAllBlock(); });
    measure("split where nothing is", kSteps,
            [&](int) { view->cutApartSelectChunkForTime(3 * kSecond / 2); });
    measure("copy all", 1, [&](int) { view->copyBlockChunk(); });
    measure("delete all", 1, [&](int) { view->deleteAllSelectBlock(); });
    measure("paste all", 1, [&](int) { view->pasteBlockChunk(); });
    measure("undo of the paste", 1, [&](int) { stack->undo(); });
}

}  // namespace

/// What the user's hand waits for: mouse moves and edits among few and many lines.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    run(1500);
    run(10000);
}
