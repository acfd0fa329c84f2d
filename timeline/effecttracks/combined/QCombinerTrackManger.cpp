#include "QCombinerTrackManger.h"

#include "QMediaBlockChunk.h"
#include "QTLCombinerController.h"
#include "QTLMotionManager.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "TreeRange.h"

#include <cmath>

namespace {

QTrackManager *s_trackManager = nullptr;

/// Calls `visit(block)` for every block on the tracks below `root`.
template <class Visit>
void visitBlocks(QTrackItemChunk *root, Visit visit)
{
    for (QTrackItemChunk *track : tracksOf(*root)) {
        for (QMediaBlockChunk *block : blocksOf(*track))
            visit(block);
    }
}

qint64 timeOf(double percent, qint64 whole)
{
    return qint64(double(whole) * percent / 100);
}

/// Rounded up where `timeOf` would else give back a microsecond less.
double percentOf(qint64 time, qint64 whole)
{
    double percent = double(time) / double(whole) * 100;
    while (timeOf(percent, whole) < time)
        percent = std::nextafter(percent, HUGE_VAL);
    return percent;
}

/// Media keep their speeds. What reaches beyond their end is appended.
void fitToSource(QMediaBlockChunk *child)
{
    const QTLSpeedRateController *speed = child->speedRateControllerIfAny();
    VXTLMediaTimeInfo times = child->getCurrtTimeInfo();
    times.fitRightEnd(speed ? speed->getSpeedRateAllTime() : child->getSourceDuration());
    child->setTimes(times);
    QList<QTLSpeedRateInfo> ownSections;
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(child, ownSections);
}

}  // namespace

QCombinerTrackManger::QCombinerTrackManger(QObject *parent)
    : QObject(parent)
{
}

void QCombinerTrackManger::setCombinerMediaChunk(QMediaBlockChunk *block)
{
    m_combined = block;
}

QTrackItemChunk *QCombinerTrackManger::currtTrackItems() const
{
    return m_combined ? m_combined->getCombinerController()->trackItemChunks() : nullptr;
}

QMediaBlockChunk *QCombinerTrackManger::addMediaChunk(blockMediaType type, qint64 sourceDuration,
                                                      double startRatio, double durationRatio,
                                                      qint64 trimLeft)
{
    QTrackItemChunk *root = currtTrackItems();
    if (!root)
        return nullptr;
    QMediaBlockChunk *child = creatRotioBlockChunk(type, sourceDuration, trimLeft);
    changeMediaRatioToTime(child, startRatio, durationRatio);
    child->setCombinerParent(m_combined);
    auto *track = new QTrackItemChunk;
    track->setCombinerMedia(m_combined);
    root->addChildren(track);
    track->addChildren(child);
    return child;
}

QMediaBlockChunk *QCombinerTrackManger::creatRotioBlockChunk(blockMediaType type, qint64 duration,
                                                             qint64 trimLeft)
{
    auto *block = new QMediaBlockChunk;
    block->setMediaType(type);
    if (duration != 0) {
        block->setBlockDuration(duration);
        block->setSourceDoration(duration);
        block->setTrimLeftTimeLeng(trimLeft);
    }
    return block;
}

void QCombinerTrackManger::changeMediaRatioToTime(QMediaBlockChunk *child, double startRatio,
                                                  double durationRatio)
{
    // Ratios of a block without length have no meaning.
    const qint64 whole = m_combined ? m_combined->getPlayDuration() : 0;
    if (!child || whole <= 0)
        return;
    qint64 start = timeOf(startRatio, whole);
    qint64 duration = timeOf(durationRatio, whole);
    if (child->getMinimumDuration() > duration) {
        duration = child->getMinimumDuration();
        durationRatio = percentOf(duration, whole);
    }
    if (start + duration > whole) {
        start = whole - duration;
        startRatio = percentOf(start, whole);
    }
    if (start < 0) {
        start = 0;
        startRatio = 0;
    }
    child->setBlockStartTime(start);
    child->setStartTimeRatio(startRatio);
    child->setDurationRatio(durationRatio);
    child->setBlockDuration(duration);
    if (child->getSourceDuration() == 0)
        child->setSourceDoration(child->getTrimLeftTimeLeng() + duration);
    if (child->getMediaType() == MediaVideo || child->getMediaType() == MediaAudio)
        fitToSource(child);
}

bool QCombinerTrackManger::syncRatioToTime()
{
    QTrackItemChunk *root = currtTrackItems();
    if (!root)
        return false;
    visitBlocks(root, [this](QMediaBlockChunk *child) {
        const double startRatio = child->getStartTimeRatio();
        const double durationRatio = child->getDurationRatio();
        changeMediaRatioToTime(child, startRatio, durationRatio);
        // What a short block forces on them must not outlast it: an undo may bring the length back.
        child->setStartTimeRatio(startRatio);
        child->setDurationRatio(durationRatio);
    });
    return true;
}

bool QCombinerTrackManger::syncTimeToRatio()
{
    QTrackItemChunk *root = currtTrackItems();
    if (!root)
        return false;
    const qint64 whole = m_combined->getPlayDuration();
    if (whole <= 0)
        return true;
    visitBlocks(root, [whole](QMediaBlockChunk *child) {
        child->setStartTimeRatio(percentOf(child->getPlayStartTime(), whole));
        child->setDurationRatio(percentOf(child->getPlayDuration(), whole));
    });
    return true;
}

bool QCombinerTrackManger::syncMediaParentObject()
{
    QTrackItemChunk *root = currtTrackItems();
    if (!root)
        return false;
    for (QTrackItemChunk *track : tracksOf(*root))
        track->setCombinerMedia(m_combined);
    visitBlocks(root, [this](QMediaBlockChunk *child) { child->setCombinerParent(m_combined); });
    return true;
}

void QCombinerTrackManger::releaseCombinerAllMedia(QTLCombinerController *controller)
{
    QTrackItemChunk *root = controller ? controller->trackItemChunksIfAny() : nullptr;
    if (!root)
        return;
    root->setCheckAllItem(false);
    const std::vector<IBaseChunk *> tracks = *root->getChildrenList();
    root->removeAllchildren();
    for (IBaseChunk *item : tracks) {
        auto *track = static_cast<QTrackItemChunk *>(item);
        const std::vector<IBaseChunk *> blocks = *track->getChildrenList();
        track->removeAllchildren();
        for (IBaseChunk *block : blocks) {
            QTLMotionManager::releaseMediaAllMotion(static_cast<QMediaBlockChunk *>(block));
            delete block;
        }
        delete track;
    }
}

void QCombinerTrackManger::copyCombinerAllMediaData(QMediaBlockChunk *target,
                                                    QMediaBlockChunk *source)
{
    if (target && source && source->combinerControllerIfAny())
        copyCombinerController(target->getCombinerController(), source->getCombinerController());
}

void QCombinerTrackManger::copyCombinerController(QTLCombinerController *target,
                                                  QTLCombinerController *source)
{
    QTrackItemChunk *sourceRoot = source ? source->trackItemChunksIfAny() : nullptr;
    if (!target || !sourceRoot || target == source)
        return;
    QMediaBlockChunk *parent = target->getParentChunk();
    for (QTrackItemChunk *sourceTrack : tracksOf(*sourceRoot)) {
        auto *track = new QTrackItemChunk;
        track->copyTrackData(sourceTrack);
        track->setCombinerMedia(parent);
        for (QMediaBlockChunk *sourceBlock : blocksOf(*sourceTrack)) {
            QVariant payload = sourceBlock->getVariant();
            if (s_trackManager)
                s_trackManager->copyBlockChunkData(sourceBlock, payload);
            auto *block = new QMediaBlockChunk;
            block->copyBlockData(*sourceBlock);
            block->setVariant(payload);
            block->setCombinerParent(parent);
            track->addChildren(block);
        }
        target->trackItemChunks()->addChildren(track);
    }
}

void QCombinerTrackManger::setTrackManager(QTrackManager *manager)
{
    s_trackManager = manager;
}

QTrackManager *QCombinerTrackManger::getTrackManger()
{
    return s_trackManager;
}
