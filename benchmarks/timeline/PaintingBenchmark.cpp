#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTimeLineWgt.h"
#include "TimelineBatch.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QPainter>
#include <QScrollBar>
#include <QStyleOptionViewItem>

#include <cstdio>

namespace {

constexpr qint64 s_second = 1000000;
constexpr int s_width = 1600;
constexpr int s_height = 60;

double paintMs(const QTrackDelegate &painter, const QModelIndex &index, int density)
{
    QImage image(s_width * density, s_height * density, QImage::Format_RGB32);
    image.setDevicePixelRatio(density);
    QStyleOptionViewItem option;
    option.rect = QRect(0, 0, s_width, s_height);
    constexpr int repeats = 50;
    QElapsedTimer timer;
    for (int i = 0; i <= repeats; ++i) {
        if (i == 1)
            timer.start();  // the first one fills the caches
        QPainter imagePainter(&image);
        painter.paint(&imagePainter, option, index);
    }
    return double(timer.nsecsElapsed()) / 1e6 / repeats;
}

void run(int lines)
{
    QVXTimeLineWgt timeline(0);
    QTrackManager *tracks = timeline.trackManager(false);
    auto *track = static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(1));
    {
        const TimelineBatch batch(tracks);
        for (int i = 0; i < lines; ++i) {
            QMediaBlockChunk *block = tracks->creatAddBlockChunk(track, 5 * s_second / 2,
                                                                 3 * i * s_second, MediaText, 0, 0);
            block->setBlockName("A line of this film, number " + std::to_string(i));
        }
    }
    QTrackDelegate painter(nullptr);
    painter.setTimelineWgt(&timeline);
    QScrollBar scrollBar(Qt::Horizontal);
    scrollBar.setPageStep(s_width);
    timeline.TimelineInfo()->setViewHScorllBar(&scrollBar);

    std::printf("%d lines on one row of %d x %d pixels\n", lines, s_width, s_height);
    const double whole = s_width / (3.0 * lines);
    for (const double secondPixels : {whole, 10.0, 60.0}) {
        timeline.TimelineInfo()->setSecondPixelLen(secondPixels);
        const QModelIndex index = timeline.indexForRow(timeline.indexOf(track));
        std::printf("  %6.2f pixels a second  %7.2f ms, at double density %7.2f ms\n", secondPixels,
                    paintMs(painter, index, 1), paintMs(painter, index, 2));
    }
}

}  // namespace

/// Painting a row with all lines of a film on it.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    run(1500);
    run(10000);
}
