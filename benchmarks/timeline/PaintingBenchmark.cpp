#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineBatch.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QPainter>

#include <cstdio>

namespace {

constexpr qint64 kSecond = 1000000;
constexpr int kWidth = 1600;

/// Time of one repaint of a part of the rows.
double paintMs(QWidget *rows, const QRect &part, int density)
{
    QImage image(rows->size() * density, QImage::Format_RGB32);
    image.setDevicePixelRatio(density);
    constexpr int kRepeats = 50;
    QElapsedTimer timer;
    for (int i = 0; i <= kRepeats; ++i) {
        if (i == 1)
            timer.start();  // the first one fills the caches
        QPainter painter(&image);
        rows->render(&painter, part.topLeft(), part, {});
    }
    return double(timer.nsecsElapsed()) / 1e6 / kRepeats;
}

void run(int lines)
{
    QVXTimeLineWgt timeline(0);
    timeline.resize(kWidth, 300);
    timeline.show();
    QTrackManager *tracks = timeline.trackManager(false);
    auto *track = static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(1));
    {
        const TimelineBatch batch(tracks);
        for (int i = 0; i < lines; ++i) {
            QMediaBlockChunk *block = tracks->creatAddBlockChunk(track, 5 * kSecond / 2,
                                                                 3 * i * kSecond, MediaText, 0, 0);
            block->setBlockName("A line of this film, number " + std::to_string(i));
        }
    }
    QTrackView *view = timeline.trackViewView();
    QWidget *rows = view->viewport();
    std::printf("%d lines on one track, view of %d x %d pixels\n", lines, rows->width(),
                rows->height());
    std::printf("  pixels a second   whole    at double density   strip of the play line\n");
    const double whole = rows->width() / (3.0 * lines);
    for (const double secondPixels : {whole, 10.0, 60.0}) {
        timeline.TimelineInfo()->setSecondPixelLen(secondPixels);
        view->timeScaleChange();
        std::printf("  %15.2f  %6.2f ms         %6.2f ms                %6.2f ms\n", secondPixels,
                    paintMs(rows, rows->rect(), 1), paintMs(rows, rows->rect(), 2),
                    paintMs(rows, QRect(400, 0, 3, rows->height()), 1));
    }
}

}  // namespace

/// Painting a track with all lines of a film on it.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    run(1500);
    run(10000);
}
