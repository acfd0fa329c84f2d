#include "QTLKeyframeEventFilter.h"

#include "BlockTimes.h"
#include "MediaDataClone.h"
#include "QBaseKeyframeInfo.h"
#include "QKeyframeChunk.h"
#include "QTLKeyframeController.h"
#include "QTLPlayControl.h"
#include "QTrackBlockDelegate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TreeRange.h"
#include "UndoBracket.h"
#include "VXTLAddKeyframeCommand.h"
#include "VXTLRemoveKeyframeCommand.h"

#include <algorithm>
#include <utility>

namespace {

/// Null unless the block has had one. It may take none any more.
QTreeNode *keyframesOf(const QMediaBlockChunk *block)
{
    const QTLKeyframeController *controller = block ? block->keyframeControllerIfAny() : nullptr;
    return controller ? controller->keyframeNotes() : nullptr;
}

/// The first, in the order in which they were added, that `matches`.
template <class Matches>
QKeyframeChunk *findKeyframe(const QMediaBlockChunk *block, Matches matches)
{
    if (const QTreeNode *keyframes = keyframesOf(block)) {
        for (QKeyframeChunk *keyframe : TreeRange<QKeyframeChunk>(*keyframes)) {
            if (matches(*keyframe))
                return keyframe;
        }
    }
    return nullptr;
}

QKeyframeChunk *keyframeAt(const QMediaBlockChunk *block, qint64 time)
{
    return findKeyframe(block, [time](const QKeyframeChunk &keyframe) {
        return keyframe.getKeyframeTime() == time;
    });
}

/// True when a key frame of the block was selected.
bool deselectKeyframes(const QMediaBlockChunk *block)
{
    const QTLKeyframeController *controller = block->keyframeControllerIfAny();
    QTreeNode *keyframes = controller ? controller->keyframeNotes() : nullptr;
    if (!keyframes || keyframes->getCheckCount() == 0)
        return false;
    keyframes->setCheckAllItem(false);
    return true;
}

}  // namespace

QTLKeyframeEventFilter::QTLKeyframeEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
    , m_dragPreview(std::make_unique<QKeyframeChunk>())
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("image/x-timeLine-keyframe"));
}

QTLKeyframeEventFilter::~QTLKeyframeEventFilter() = default;

void QTLKeyframeEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    m_selectedKeyframe = nullptr;
    resetDrag();
}

void QTLKeyframeEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (block == m_press.block)
        endGesture();
    if (m_selectedKeyframe && m_selectedKeyframe->getParentMediaChunk() == block)
        m_selectedKeyframe = nullptr;
    if (block == m_dragTarget)
        setDragKeyframeMedia(nullptr);
}

QTLKeyframeDelegate *QTLKeyframeEventFilter::keyframeDelegate() const
{
    return blockDelegate() ? blockDelegate()->keyframeDelegate() : nullptr;
}

/// The key frame that is too near to a new one: that at the very time, else the last added.
QKeyframeChunk *QTLKeyframeEventFilter::findNear(const QMediaBlockChunk *block, qint64 time,
                                                 Reach reach, const QKeyframeChunk *except)
{
    const QTreeNode *keyframes = keyframesOf(block);
    if (!keyframes)
        return nullptr;
    constexpr qint64 kDistance = QTLKeyframeController::kDistance;
    QKeyframeChunk *near = nullptr;
    for (QKeyframeChunk *keyframe : TreeRange<QKeyframeChunk>(*keyframes)) {
        if (keyframe == except)
            continue;
        const qint64 ahead = keyframe->getKeyframeTime() - time;
        if (ahead == 0)
            return keyframe;
        if (qAbs(ahead) < kDistance || (ahead == kDistance && reach == Reach::UpToMillisecond))
            near = keyframe;
    }
    return near;
}

QKeyframeChunk *QTLKeyframeEventFilter::placeKeyframe(QMediaBlockChunk *block, qint64 time,
                                                      QBaseMediaDataController *values,
                                                      bool replace, Reach reach)
{
    if (!TL::takesKeyframes(block) || (!replace && findNear(block, time, reach)))
        return nullptr;
    QKeyframeChunk *keyframe = keyframeFor(block, time, reach);
    cloneMediaData(*keyframe, values);
    return keyframe;
}

/// The one that is too near, moved to `time`, else a new one.
QKeyframeChunk *QTLKeyframeEventFilter::keyframeFor(QMediaBlockChunk *block, qint64 time,
                                                    Reach reach)
{
    pausePlay();
    QKeyframeChunk *keyframe = findNear(block, time, reach);
    if (!keyframe) {
        keyframe = new QKeyframeChunk;
        block->getKeyframeController()->addKeyframe(keyframe);
    }
    keyframe->setKeyframeTime(time);
    return keyframe;
}

void QTLKeyframeEventFilter::announceAdded(QMediaBlockChunk *block, QKeyframeChunk *keyframe)
{
    repaint();
    emit trackManager()->emitKeyframeChange(block);
    emit emitAddedKeyframe(block, keyframe);
}

QKeyframeChunk *QTLKeyframeEventFilter::addKeyframeInfoToChunk(QMediaBlockChunk *block, qint64 time,
                                                               QBaseKeyframeInfo *info,
                                                               bool replace)
{
    return placeKeyframe(block, time, info, replace, Reach::UpToMillisecond);
}

QKeyframeChunk *QTLKeyframeEventFilter::dddKeyframeInfoToChunkRefresh(QMediaBlockChunk *block,
                                                                      qint64 time,
                                                                      QBaseKeyframeInfo *info,
                                                                      bool replace)
{
    QKeyframeChunk *keyframe = placeKeyframe(block, time, info, replace, Reach::BelowMillisecond);
    if (keyframe)
        announceAdded(block, keyframe);
    return keyframe;
}

void QTLKeyframeEventFilter::restoreKeyframe(QMediaBlockChunk *block, const QKeyframeChunk &copy)
{
    QKeyframeChunk *keyframe = keyframeFor(block, copy.getKeyframeTime(), Reach::BelowMillisecond);
    keyframe->copyKeyframeInfo(copy);
    announceAdded(block, keyframe);
}

QKeyframeChunk *QTLKeyframeEventFilter::addKeyframeInfo(QMediaBlockChunk *block, qint64 time,
                                                        QBaseKeyframeInfo *info)
{
    QKeyframeChunk *keyframe = addKeyframeInfoToChunk(block, time, info, false);
    if (!keyframe)
        return nullptr;
    UndoBracket bracket(undoManager(), QStringLiteral("QTLKeyframeEventFilter::addKeyframeInfo"));
    pushCommand<VXTLAddKeyframeCommand>(undoManager(), timelineWgt(), block, keyframe);
    bracket.close();
    resetKeyframeCheckState(false);
    changeKeyframeCheck(keyframe, kCheckSelected);
    seekPlayToKeyframe(block, keyframe);
    announceAdded(block, keyframe);
    return keyframe;
}

void QTLKeyframeEventFilter::addKeyframeSelected(QBaseKeyframeInfo *info)
{
    finishOtherGesture();
    QTLPlayControl *playHead = timelineWgt()->playControl();
    qint64 time = playHead->playTime();
    qint64 seek = 0;
    for (const QTrackItemChunk *track : trackView()->tracksByRow()) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            if (!isSelected(*block) || !TL::takesKeyframes(block))
                continue;
            // The following blocks go on from where this one has taken the play head.
            if (const qint64 inside = std::clamp(time, block->getBlockStartTime(), endOf(*block));
                inside != time)
                seek = time = inside;
            if (addKeyframeInfo(block, mediaTimeOf(*block, time), info))
                break;
        }
    }
    if (seek != 0)
        playHead->setCurrentTime(seek, true);
}

bool QTLKeyframeEventFilter::removeKeyframeChunk(QMediaBlockChunk *block, QKeyframeChunk *keyframe)
{
    const QTreeNode *keyframes = keyframesOf(block);
    if (!keyframes || keyframes->indexOf(keyframe) < 0)
        return false;
    letGo();
    UndoBracket bracket(undoManager(),
                        QStringLiteral("QTLKeyframeEventFilter::removeKeyframeChunk"));
    pushCommand<VXTLRemoveKeyframeCommand>(undoManager(), timelineWgt(), block, keyframe);
    bracket.close();
    if (keyframe == m_selectedKeyframe)
        m_selectedKeyframe = nullptr;
    block->getKeyframeController()->removeKeyframe(keyframe);
    const std::unique_ptr<QKeyframeChunk> removed(keyframe);  // outlives the signals
    repaint();
    emit trackManager()->emitKeyframeChange(block);
    emit emitKeyframeSelectChange();
    return true;
}

bool QTLKeyframeEventFilter::removeKeyframeInfo(QMediaBlockChunk *block, qint64 time)
{
    return removeKeyframeChunk(block, keyframeAt(block, time));
}

bool QTLKeyframeEventFilter::deleteSelectKeyframeChunk()
{
    std::vector<std::pair<QMediaBlockChunk *, QKeyframeChunk *>> selection;
    for (const QTrackItemChunk *track : trackView()->tracksByRow()) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            QKeyframeChunk *keyframe = findKeyframe(block, isSelected);
            if (keyframe && TL::takesKeyframes(block))
                selection.emplace_back(block, keyframe);
        }
    }
    for (const auto &[block, keyframe] : selection)
        removeKeyframeChunk(block, keyframe);
    return !selection.empty();
}

bool QTLKeyframeEventFilter::changeKeyframeTime(QMediaBlockChunk *block, qint64 from, qint64 to)
{
    if (!keyframesOf(block))
        return false;
    letGo();
    if (QKeyframeChunk *keyframe = keyframeAt(block, from))
        keyframe->setKeyframeTime(to);
    repaint();
    emit trackManager()->emitKeyframeChange(block);
    return true;
}

void QTLKeyframeEventFilter::seekPlayToKeyframe(QMediaBlockChunk *block, QKeyframeChunk *keyframe)
{
    if (!block || !keyframe)
        return;
    QTLPlayControl *playHead = timelineWgt()->playControl();
    const qint64 time = timelineTimeOf(*block, keyframe->getKeyframeTime());
    if (time == playHead->playTime())
        return;
    playHead->setCurrentTime(time, true);
    emit playHead->emitPlayTimeEdit(time);
}

void QTLKeyframeEventFilter::pausePlay()
{
    trackManager()->trackOpeateChange();
}

void QTLKeyframeEventFilter::resetKeyframeCheckState(bool notify)
{
    letGo();
    m_selectedKeyframe = nullptr;
    QTrackManager *tracks = trackView()->trackManager();
    if (!tracks)
        return;
    bool changed = false;
    for (const QTrackItemChunk *track : tracksOf(*tracks->trackChunks())) {
        for (const QMediaBlockChunk *block : blocksOf(*track))
            changed |= deselectKeyframes(block);
    }
    if (changed && notify)
        emit emitKeyframeSelectChange();
}

bool QTLKeyframeEventFilter::changeKeyframeCheck(QKeyframeChunk *chunk, int check)
{
    if (!chunk)
        return false;
    if (check == kCheckSelected)
        m_selectedKeyframe = chunk;
    chunk->SetCheck(check);
    emit emitKeyframeSelectChange();
    repaint();
    return true;
}

void QTLKeyframeEventFilter::mediaBlockSelectChange()
{
    const QTrackManager *tracks = trackView()->trackManager();
    if (!tracks || tracks->getBlockChunkSelectCount() == 1)
        return;
    resetKeyframeCheckState(true);
    repaint();
}

void QTLKeyframeEventFilter::setMediaKeyframeUnSelect(QMediaBlockChunk *bkChunk)
{
    if (!bkChunk)
        return;
    if (bkChunk == m_press.block)
        letGo();
    if (m_selectedKeyframe && m_selectedKeyframe->getParentMediaChunk() == bkChunk)
        m_selectedKeyframe = nullptr;
    if (deselectKeyframes(bkChunk))
        emit emitKeyframeSelectChange();
}

void QTLKeyframeEventFilter::playTimeChanged(qint64 playTime)
{
    const QTLMediaChunk *block =
        m_selectedKeyframe ? m_selectedKeyframe->getParentMediaChunk() : nullptr;
    if (!block)
        return;
    if (timelineTimeOf(*block, m_selectedKeyframe->getKeyframeTime()) != playTime)
        changeKeyframeCheck(std::exchange(m_selectedKeyframe, nullptr), 0);
}
