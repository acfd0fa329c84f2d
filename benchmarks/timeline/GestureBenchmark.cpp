#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QMouseEvent>

#include <algorithm>
#include <cstdio>
#include <vector>

namespace {

constexpr qint64 kSecond = 1000000;
constexpr int kMoves = 200;

enum Selection { One, EverySecond, All };

void send(QTrackView *view, QEvent::Type type, const QPoint &position)
{
    const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const auto buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, position, button, buttons, Qt::NoModifier);
    QCoreApplication::sendEvent(view->viewport(), &event);
}

double milliseconds(const QElapsedTimer &timer)
{
    return double(timer.nsecsElapsed()) / 1e6;
}

/// Presses on the second line, at `x`, and drags it to the right and back. What is painted
/// afterwards is not counted.
void run(int lines, Selection selection, int x, const char *name)
{
    QVXTimeLineWgt timeline(0);
    timeline.resize(1600, 400);
    timeline.show();
    QTrackView *view = timeline.trackViewView();
    QTrackManager *tracks = timeline.trackManager(false);
    view->setBlockMagnetEable(false);
    auto *track = static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(1));
    for (int i = 0; i < lines; ++i) {
        QMediaBlockChunk *block = tracks->creatBlockChunk(60 * kSecond, MediaText);
        block->setBlockStartTime(100 * i * kSecond);
        tracks->addTrackBlockChunk(track, block);
        if (selection == All || i == 1 || (selection == EverySecond && i % 2 == 1))
            block->SetCheck(2);
    }
    timeline.setTimelineFixedMode(110 * qint64(lines) * kSecond);
    timeline.TimelineInfo()->setSecondPixelLen(1);
    QCoreApplication::processEvents();

    const auto rowY = [&](int row) {
        const QModelIndex index = view->model()->index(timeline.sourceToSortIndex(row), 0);
        return view->visualRect(index).center().y();
    };
    const int y = rowY(1);
    QElapsedTimer timer;
    timer.start();
    send(view, QEvent::MouseButtonPress, {x, y});
    const double press = milliseconds(timer);
    std::vector<double> moves;
    for (int move = 1; move <= kMoves; ++move) {
        timer.start();
        const int way = move <= kMoves / 2 ? move : kMoves - move;
        send(view, QEvent::MouseMove, {x + 5 * way, y});
        moves.push_back(milliseconds(timer));
    }
    timer.start();
    send(view, QEvent::MouseMove, {x, rowY(2)});
    const double toOtherTrack = milliseconds(timer);
    timer.start();
    send(view, QEvent::MouseButtonRelease, {x, y});
    const double release = milliseconds(timer);
    std::sort(moves.begin(), moves.end());
    std::printf("  %-20s press %7.3f  move %7.3f, slowest %7.3f, to other track %7.3f  "
                "release %7.3f ms\n",
                name, press, moves[moves.size() / 2], moves.back(), toOtherTrack, release);
}

}  // namespace

/// What each mouse event of a drag costs.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    for (const int lines : {1000, 10000, 50000}) {
        std::printf("%d lines\n", lines);
        run(lines, One, 130, "move one");
        run(lines, EverySecond, 130, "move every second");
        run(lines, All, 130, "move all");
        run(lines, One, 100, "trim one");
        run(lines, All, 100, "trim all");
    }
}
