#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "TimelineBatch.h"
#include "UndoBracket.h"
#include "VXTLMediaMoveCommands.h"

#include <QApplication>
#include <QElapsedTimer>

#include <cstdio>

namespace {

constexpr qint64 kSecond = 1000000;

template <class Action>
void measure(const char *name, QTrackManager *tracks, Action action)
{
    QElapsedTimer timer;
    timer.start();
    {
        const TimelineBatch batch(tracks);
        action();
    }
    std::printf("  %-24s %8.1f ms\n", name, double(timer.nsecsElapsed()) / 1e6);
}

void run(int lines)
{
    std::printf("%d lines\n", lines);
    QVXTimeLineWgt timeline(0);
    QTrackManager *tracks = timeline.trackManager(false);
    QUndoStack *stack = timeline.undoManager()->undoStack();
    auto *track = static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(1));
    std::vector<QMediaBlockChunk *> blocks;
    measure("add", tracks, [&] {
        for (int i = 0; i < lines; ++i)
            blocks.push_back(
                tracks->creatAddBlockChunk(track, kSecond, 2 * i * kSecond, MediaText, 0, 0));
        track->setCheckAllItem(true);
    });
    measure("drag all, 10 steps", tracks, [&] {
        for (QMediaBlockChunk *block : blocks) {
            block->savePressUndoValue();
            block->savePressUndoRow(timeline.indexOf(track));
        }
        for (int step = 0; step < 10; ++step) {
            for (QMediaBlockChunk *block : blocks)
                block->setBlockStartTime(block->getBlockStartTime() + kSecond);
            stack->push(new VXTLMediaMoveCommands(&timeline, blocks, 3, 1));
        }
    });
    measure("undo", tracks, [&] { stack->undo(); });
    measure("redo", tracks, [&] { stack->redo(); });
    timeline.trackViewView()->copyBlockChunk();
    measure("paste all", tracks, [&] { timeline.trackViewView()->pasteBlockChunk(); });
    measure("undo", tracks, [&] { stack->undo(); });
    measure("redo", tracks, [&] { stack->redo(); });
    tracks->trackChunks()->setCheckAllItem(true);
    measure("delete all", tracks, [&] {
        const UndoBracket bracket(timeline.undoManager(), "delete");
        tracks->deleteSelectBlockChunk();
    });
    measure("undo", tracks, [&] { stack->undo(); });
}

}  // namespace

/// Undo and redo of steps that concern every line of a timeline.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    run(1500);
    run(10000);
    run(100000);
}
