// Puts subtitle lines on a timeline, without and with a preview beside it, gives them all another
// look and edits one of them. The difference is what their texts on the picture cost.
#include "QBaseMediaSettings.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTimeLineWgt.h"
#include "TreeRange.h"

#include <QApplication>
#include <QElapsedTimer>

#include <cstdio>
#include <functional>
#include <memory>

namespace {

double milliseconds(const std::function<void()> &work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return double(timer.nsecsElapsed()) / 1e6;
}

void addLines(QVXTimeLineWgt &timeline, int count)
{
    QTrackItemChunk *track = timeline.addTrackItemChunk(TrackItemAny);
    QBaseSubtitleInfo line;
    line.fontFamily = QStringLiteral("DejaVu Sans");
    line.duration = 2900;
    for (int i = 0; i < count; ++i) {
        line.text = QStringLiteral("Line number %1 of many\nis as long as others").arg(i);
        line.startTime = i * 3000;
        line.boxColor = i % 4 == 0 ? 0x80102030 : 0;
        QMediaBlockChunk *block = timeline.creatMediaBlock(line.duration * 1000, MediaText);
        block->setBlockStartTime(line.startTime * 1000);
        block->setWatermarkEnable(true);
        block->setVariant(QVariant::fromValue(line));
        timeline.addBlockChunkRefresh(track, block, false);
    }
}

void refreshLines(QVXTimeLineWgt &timeline)
{
    for (QTrackItemChunk *track : tracksOf(*timeline.trackManager(false)->trackChunks())) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            if (auto *settings = static_cast<QBaseMediaSettings *>(block->getMediaSettingData())) {
                settings->baseSubtitleInfo(false)->bold ^= 1;
                settings->baseSubtitleInfo(false)->bLayoutChanged = true;
            }
            timeline.refreshBlockData(block);
        }
    }
}

void measure(int count, bool withPreview)
{
    QVXTimeLineWgt timeline(0);
    std::unique_ptr<QTLPlayManager> manager;
    if (withPreview) {
        manager = std::make_unique<QTLPlayManager>(&timeline);
        manager->setPlayType(QTLPlayManager::PlayMedia, false);
        manager->refreshPlayObject(false);
    }
    const double add = milliseconds([&] { addLines(timeline, count); });
    const double restyle = milliseconds([&] { refreshLines(timeline); });
    std::printf("%6d lines, %-15s added in %7.1f ms, all made bold in %7.1f ms\n", count,
                withPreview ? "with preview" : "timeline alone", add, restyle);
}

}  // namespace

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    for (int count : {2000, 10000}) {
        measure(count, false);
        measure(count, true);
    }
    return 0;
}
