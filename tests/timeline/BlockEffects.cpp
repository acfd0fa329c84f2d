#include "BlockEffects.h"

#include "MediaWalk.h"
#include "QCombinerTrackManger.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QFileMotionBlockChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLMotionController.h"
#include "QTLMotionDelegate.h"
#include "QTLMotionEventFilter.h"
#include "QTLMotionManager.h"
#include "QTLPlayControl.h"
#include "QTrackBlockDelegate.h"
#include "QTrackView.h"
#include "UndoBracket.h"

namespace {

using MediaWalk::below;

QString anyName(std::mt19937 &random)
{
    return QString::number(below(random, 1000));
}

void giveName(QTLMediaChunk &chunk, const QString &name)
{
    chunk.setBlockName(name.toStdString());
    chunk.setVariant(name);
}

QPoint pointIn(const EffectTimeline &host, const QMediaBlockChunk *block, std::mt19937 &random)
{
    const QRect rect = host.rectOf(block);
    return {rect.left() + below(random, rect.width()), rect.center().y()};
}

/// A block that an application has prepared, with motions and a head, for an insertion.
QMediaBlockChunk *newVideo(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = host.timeline.creatMediaBlock(host.us(2), MediaVideo);
    giveName(*block, anyName(random));
    block->setSourceDoration(host.us(2));
    block->getEffectController()->addHeadTailHead(host.us(0.25));
    QTLMotionController *motions = block->getMotionController();
    motions->effectAccepteTypeMgr()->addType(EffectTimeline::kMotionType);
    for (int count = below(random, 4); count > 0; --count) {
        auto *motion = new QMotionBlockChunk;
        giveName(*motion, anyName(random));
        motions->addMotion(motion);
    }
    return block;
}

/// Over the block, and now and then out of the view again.
void dragOnto(EffectTimeline &host, const QTLBaseTrackViewEventFilter *filter,
              const QMediaBlockChunk *block, std::mt19937 &random)
{
    host.dragged.name = anyName(random);
    host.dragged.duration = 0.1 + below(random, 200) / 100.0;
    host.dragEnter(filter, host.at(0));
    host.dragMove(pointIn(host, block, random));
    const QPoint point = pointIn(host, block, random);
    if (host.dragMove(point) && below(random, 6))
        host.drop(point);
    else
        host.dragLeave();
}

void resize(EffectTimeline &host, const QEffectHeadTailChunk *effect, std::mt19937 &random)
{
    const QPoint grip = BlockEffects::gripOf(host, effect);
    const Qt::KeyboardModifiers keys = below(random, 2) ? Qt::ShiftModifier : Qt::NoModifier;
    host.press(grip, Qt::LeftButton, keys);
    for (int moves = below(random, 4); moves > 0; --moves)
        host.move(grip + QPoint(below(random, 300) - 150, 0), keys);
    below(random, 3) ? host.release(grip, Qt::LeftButton, keys) : host.hover(grip);
}

}  // namespace

QMotionBlockChunk *BlockEffects::addMotion(EffectTimeline &host, QMediaBlockChunk *block,
                                           const QString &name, int index)
{
    if (!TL::takesMotions(block))
        return nullptr;
    auto *motion = new QMotionBlockChunk;
    giveName(*motion, name);
    const UndoBracket bracket(host.undo, "add motion");
    host.view()->motionFilter()->insetMotionRefresh(block, motion, index);
    return motion;
}

QString BlockEffects::motionsOf(const QMediaBlockChunk *block)
{
    QStringList names;
    const QTLMotionController *motions = block->motionControllerIfAny();
    for (int i = 0; motions && i < motions->count(); ++i)
        names << QString::fromStdString(motions->indexAt(i)->getBlockName());
    return names.join(' ');
}

QPoint BlockEffects::buttonOf(const EffectTimeline &host, const QMediaBlockChunk *block)
{
    return host.painters()->motionDelegate()->motionBtnDrawRect(host.rectOf(block)).center();
}

QEffectHeadTailChunk *BlockEffects::addHeadTail(EffectTimeline &host, QMediaBlockChunk *block,
                                                bool head, double duration, const QString &name)
{
    if (!TL::takesHeadTail(block))
        return nullptr;
    auto *effect = new QEffectHeadTailChunk;
    giveName(*effect, name);
    effect->setIsHeadHeadTail(head);
    effect->setEffectDuration(host.us(duration));
    const UndoBracket bracket(host.undo, "add head or tail");
    host.view()->headTailFilter()->addHeadTailRefresh(block, effect, false);
    return effect;
}

QEffectHeadTailChunk *BlockEffects::headTailOf(const QMediaBlockChunk *block, bool head)
{
    const QEffectController *effects = block->effectControllerIfAny();
    return effects ? effects->getHeadTail(head) : nullptr;
}

QPoint BlockEffects::gripOf(const EffectTimeline &host, const QEffectHeadTailChunk *effect)
{
    const QRect rect = host.rectOf(static_cast<QMediaBlockChunk *>(effect->getParentMediaChunk()));
    const int inside = effect->getVisibleLength(host.timeline.TimelineInfo(), false) - 2;
    // Below the speed band, above the sound.
    return {effect->getIsHeadHeadTail() ? rect.left() + inside : rect.right() - inside,
            rect.center().y() - 2};
}

QMediaBlockChunk *BlockEffects::addCombined(EffectTimeline &host, int row, double start,
                                            double duration, const QString &name)
{
    QMediaBlockChunk *block = host.addBlock(MediaCombined, row, start, duration, name);
    QCombinerTrackManger inside;
    inside.setCombinerMediaChunk(block);
    giveName(*inside.addMediaChunk(MediaText, 0, 0, 50, 0), "title");
    giveName(*inside.addMediaChunk(MediaVideo, host.us(duration), 20, 80, 0), "clip");
    giveName(*inside.addMediaChunk(MediaAudio, host.us(duration), 60, 30, 0), "sound");
    return block;
}

void BlockEffects::editMotions(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = MediaWalk::anyBlock(host, random);
    if (!block)
        return;
    QTLMotionEventFilter *filter = host.view()->motionFilter();
    const QTLMotionController *motions = block->motionControllerIfAny();
    const int index = below(random, (motions ? motions->count() : 0) + 1);
    switch (below(random, 9)) {
    case 0:
    case 1:
        addMotion(host, block, anyName(random), index);
        break;
    case 2:
    case 3:
        dragOnto(host, filter, block, random);
        break;
    case 4:
        if (QFileMotionBlockChunk *motion = filter->createFileMotionChunk(block)) {
            giveName(*motion, anyName(random));
            motion->setIsBuiltIn(below(random, 2));
            filter->addFileMotionChunk(motion);
            filter->releaseFileMotionChunk(motion);
        }
        break;
    case 5:
        host.click(buttonOf(host, block));
        break;
    case 6:
        host.timeline.playControl()->setCurrentTime(MediaWalk::timeIn(*block, random), false);
        host.timeline.addBlockChunkToPlayTime(newVideo(host, random), false, 0);
        break;
    default:
        filter->removeMotionSynchr(motions ? motions->indexAt(index) : nullptr);
    }
}

void BlockEffects::editHeadTails(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = MediaWalk::anyBlock(host, random);
    if (!block)
        return;
    QTLHeadTailEventFilter *filter = host.view()->headTailFilter();
    const bool head = below(random, 2);
    QEffectHeadTailChunk *effect = headTailOf(block, head);
    const int kind = below(random, effect ? 8 : 3);
    if (kind < 2) {
        dragOnto(host, filter, block, random);
    } else if (kind == 2) {
        const qint64 room = filter->getHeadTailMaxRangeForMediaChunk(block, head);
        if (room > 1)
            addHeadTail(host, block, head, double(room / 2) / host.kSecond, anyName(random));
    } else if (kind < 7) {
        resize(host, effect, random);
    } else {
        host.view()->resetOtherMediaCheckState(QTrackView::CheckBlocks |
                                               QTrackView::CheckTransitions);
        filter->changeHeadTailCheck(effect, Qt::Checked);
        host.key(Qt::Key_Delete);
    }
}

void BlockEffects::editCombined(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = MediaWalk::anyBlock(host, random);
    if (!host.timeline.getCombinedMediaChunk()) {
        QMediaBlockChunk *combined = host.timeline.creatMediaBlock(host.us(3), MediaCombined);
        giveName(*combined, anyName(random));
        QCombinerTrackManger inside;
        inside.setCombinerMediaChunk(combined);
        for (const blockMediaType type : {MediaText, MediaVideo, MediaAudio})
            inside.addMediaChunk(type, host.us(2), below(random, 100), below(random, 100), 0);
        host.timeline.addBlockChunkToPlayTime(combined, false, 0);
    } else if (block && below(random, 2)) {
        host.select({block});
        host.deleteSelected();
    } else {
        QMediaBlockChunk *video = newVideo(host, random);
        video->setSourceDoration(0);  // as long as it is made there
        host.timeline.addMediaToCombined(video);
    }
}
