#include "QTLKeyframeEventFilter.h"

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

bool QTLKeyframeEventFilter::eventFilter(QObject *, QEvent *)
{
    return false;
}

void QTLKeyframeEventFilter::reRefresh()
{
    m_selectedKeyframe = nullptr;
}

void QTLKeyframeEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool)
{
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
    const qint64 time = block->getPlayStartTime() + m_selectedKeyframe->getKeyframeTime() -
                        block->getPlayTrimStartTime();
    if (time != playTime)
        changeKeyframeCheck(std::exchange(m_selectedKeyframe, nullptr), 0);
}
