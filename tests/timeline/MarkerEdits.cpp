#include "MarkerEdits.h"

#include "BlockTimes.h"
#include "MediaWalk.h"
#include "QKeyframeChunk.h"
#include "QTLKeyframeController.h"
#include "QTLKeyframeDelegate.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaSignController.h"
#include "QTLMediaSignDelegate.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLPlayControl.h"
#include "QTimeSignInfo.h"
#include "QTrackView.h"

namespace {

using MediaWalk::below;

/// One of a few in the block, its ends among them, so that times often meet.
qint64 mediaTimeIn(const QMediaBlockChunk &block, std::mt19937 &random)
{
    return block.getPlayTrimStartTime() + block.getPlayDuration() * below(random, 9) / 8;
}

/// Now and then the release is lost.
void dragFrom(EffectTimeline &host, const QPoint &point, std::mt19937 &random)
{
    host.press(point);
    for (int moves = below(random, 4); moves > 0; --moves)
        host.move(point + QPoint(below(random, 400) - 200, 0));
    below(random, 3) ? host.release(point) : host.hover(point);
}

}  // namespace

void MarkerEdits::editMarkers(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = MediaWalk::anyBlock(host, random);
    if (!block)
        return;
    QTLMediaSignEventFilter *filter = host.view()->mediaSignFilter();
    const QTimeSignInfo values{QString::number(below(random, 3)), mediaTimeIn(*block, random),
                               QString::number(below(random, 3))};
    const int count = int(block->getSignController()->signList()->size());
    QTimeSignInfo *sign = filter->at(block, below(random, qMax(count, 1)));
    const int kind = below(random, 20);
    if (!sign || kind < 5) {
        filter->addMediaSign(block, values);
    } else if (kind < 7) {
        host.select({block});
        host.timeline.playControl()->setCurrentTime(timelineTimeOf(*block, values.time), false);
        filter->addSignForPlayTime();
    } else if (kind < 10) {
        filter->changeMediaSignInfo(block, sign, values);
    } else if (kind < 13) {
        filter->removeMediaSign(block, sign);
    } else if (kind == 13) {
        filter->clear();
    } else {
        const QRect rect = host.rectOf(block);
        const QRect tag = filter->signDeleagte()->signRect(rect, *block, *sign) & rect;
        if (!tag.isEmpty())
            dragFrom(host, tag.center(), random);
    }
}

void MarkerEdits::editKeyframes(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = MediaWalk::anyBlock(host, random);
    if (!TL::takesKeyframes(block))
        return;
    QTLKeyframeEventFilter *filter = host.view()->keyframeFilter();
    const QTLKeyframeController *keyframes = block->getKeyframeController();
    QKeyframeChunk *keyframe = keyframes->indexAt(below(random, qMax(keyframes->count(), 1)));
    KeyframeValue values(below(random, 100));
    const qint64 time = mediaTimeIn(*block, random);
    const QRect band = filter->keyframeDelegate()->keyframeDrawRect(host.rectOf(block), block);
    const QRect button =
        keyframe ? filter->keyframeDelegate()->buttonRect(band, *block, *keyframe) & band : QRect();
    const int kind = below(random, 10);
    if (button.isEmpty() || kind == 0) {
        filter->addKeyframeInfo(block, time, &values);
    } else if (kind == 1) {
        host.select({block});
        filter->addKeyframeSelected(&values);
    } else if (kind == 2) {
        filter->removeKeyframeChunk(block, keyframe);
    } else if (kind == 3) {
        host.click(button.center());
        filter->deleteSelectKeyframeChunk();
    } else if (kind < 6) {
        host.dragged.keyframeOffsets = {0, below(random, 9) - 4.0};
        host.dragAndDrop(filter, button.center());
    } else {
        dragFrom(host, button.center(), random);
    }
}
