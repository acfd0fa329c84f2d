#include "QTLKeyframeEventFilter.h"

#include "BlockTimes.h"
#include "QBaseKeyframeInfo.h"
#include "QKeyframeChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLKeyframeController.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TreeRange.h"

#include <utility>

namespace {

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
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("image/x-timeLine-keyframe"));
}

QTLKeyframeEventFilter::~QTLKeyframeEventFilter() = default;

void QTLKeyframeEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    m_selectedKeyframe = nullptr;
}

void QTLKeyframeEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (m_selectedKeyframe && m_selectedKeyframe->getParentMediaChunk() == block)
        m_selectedKeyframe = nullptr;
}

void QTLKeyframeEventFilter::addKeyframeSelected(QBaseKeyframeInfo *) {}

bool QTLKeyframeEventFilter::deleteSelectKeyframeChunk()
{
    return false;
}

void QTLKeyframeEventFilter::resetKeyframeCheckState(bool notify)
{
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

void QTLKeyframeEventFilter::addDragKeyframeChunk(qint64 offset, QBaseKeyframeInfo *info)
{
    auto keyframe = std::make_unique<QKeyframeChunk>();
    keyframe->setKeyframeTime(offset);
    if (QBaseMediaDataController *clone = info ? info->mediaClone() : nullptr) {
        keyframe->setMediaDataController(clone);
        clone->release();  // the key frame holds a reference of its own
    }
    m_droppedKeyframes.push_back(std::move(keyframe));
}

QKeyframeChunk *QTLKeyframeEventFilter::dddKeyframeInfoToChunkRefresh(QMediaBlockChunk *, qint64,
                                                                      QBaseKeyframeInfo *, bool)
{
    return nullptr;
}

bool QTLKeyframeEventFilter::removeKeyframeInfo(QMediaBlockChunk *, qint64)
{
    return false;
}

bool QTLKeyframeEventFilter::changeKeyframeTime(QMediaBlockChunk *, qint64, qint64)
{
    return false;
}

bool QTLKeyframeEventFilter::changeKeyframeCheck(QKeyframeChunk *chunk, int check)
{
    if (!chunk)
        return false;
    if (check == 2)
        m_selectedKeyframe = chunk;
    chunk->SetCheck(check);
    emit emitKeyframeSelectChange();
    trackView()->viewport()->update();
    return true;
}

void QTLKeyframeEventFilter::mediaBlockSelectChange()
{
    const QTrackManager *tracks = trackView()->trackManager();
    if (!tracks || tracks->getBlockChunkSelectCount() == 1)
        return;
    resetKeyframeCheckState(true);
    trackView()->viewport()->update();
}

void QTLKeyframeEventFilter::setMediaKeyframeUnSelect(QMediaBlockChunk *bkChunk)
{
    if (!bkChunk)
        return;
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
