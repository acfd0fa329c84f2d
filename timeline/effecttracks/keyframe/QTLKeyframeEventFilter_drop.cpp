// Key frames that are dragged onto the tracks.
#include "QTLKeyframeEventFilter.h"

#include "MediaDataClone.h"
#include "QBaseKeyframeInfo.h"
#include "QKeyframeChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLKeyframeController.h"
#include "QTLKeyframeDelegate.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLAddKeyframeCommand.h"
#include "VXTLRemoveKeyframeCommand.h"

#include <QDropEvent>
#include <QMimeData>

#include <algorithm>
#include <utility>

QMediaBlockChunk *QTLKeyframeEventFilter::findAcceptKeyframeChunk(const QPoint &position,
                                                                  qint64 &time) const
{
    const std::vector<BlockPlace> places = blocksAt(position);
    if (places.empty() || !TL::takesKeyframes(places.front().block))
        return nullptr;
    const BlockPlace &place = places.front();
    time = place.block->getPlayTrimStartTime() +
           TimelineInfo()->PosConvertTime(position.x() - place.rect.left());
    return place.block;
}

void QTLKeyframeEventFilter::setDragKeyframeMedia(QMediaBlockChunk *block)
{
    const QMediaBlockChunk *old = std::exchange(m_dragTarget, block);
    if (old && old->keyframeControllerIfAny())
        old->keyframeControllerIfAny()->setDragKeyframe(nullptr);
}

bool QTLKeyframeEventFilter::dragEnterEvent(QDragEnterEvent *event)
{
    if (m_dragging)  // the last one was never told to leave
        resetDrag();
    if (!event->mimeData()->hasFormat(dragAcceptFormat()))
        return false;
    m_dragging = true;
    keyframeDelegate()->setShowAcceptDraw(true);
    emit trackView()->emitDragEnter();
    followDrag(event->pos());
    event->accept();  // else no moves would follow
    return true;
}

bool QTLKeyframeEventFilter::dragMoveEvent(QDragMoveEvent *event)
{
    if (!m_dragging)
        return false;
    event->setAccepted(followDrag(event->pos()));
    return true;
}

/// Shows where a drop at that point would land. False when nowhere.
bool QTLKeyframeEventFilter::followDrag(const QPoint &position)
{
    qint64 time = 0;
    setDragKeyframeMedia(findAcceptKeyframeChunk(position, time));
    m_dragPreview->setKeyframeTime(time);
    if (m_dragTarget)
        m_dragTarget->getKeyframeController()->setDragKeyframe(m_dragPreview.get());
    repaint();
    return m_dragTarget != nullptr;
}

bool QTLKeyframeEventFilter::dragLeaveEvent(QDragLeaveEvent *event)
{
    if (!m_dragging)
        return false;
    emit trackView()->emitDragLeave();
    resetDrag();
    event->accept();
    return true;
}

bool QTLKeyframeEventFilter::dropEvent(QDropEvent *event)
{
    if (!std::exchange(m_dragging, false))
        return false;
    emit emitDragAddKeyframe(const_cast<QMimeData *>(event->mimeData()));
    dropFinishRefresh();
    resetDrag();
    event->accept();
    return true;
}

void QTLKeyframeEventFilter::resetDrag()
{
    m_dragging = false;
    setDragKeyframeMedia(nullptr);
    m_droppedKeyframes.clear();
    if (QTLKeyframeDelegate *painter = keyframeDelegate())
        painter->setShowAcceptDraw(false);
    repaint();
}

void QTLKeyframeEventFilter::addDragKeyframeChunk(qint64 offset, QBaseKeyframeInfo *info)
{
    auto keyframe = std::make_unique<QKeyframeChunk>();
    keyframe->setKeyframeTime(offset);
    cloneMediaData(*keyframe, info);
    m_droppedKeyframes.push_back(std::move(keyframe));
}

void QTLKeyframeEventFilter::dropFinishRefresh()
{
    if (m_droppedKeyframes.empty() || !TL::takesKeyframes(m_dragTarget))
        return;
    UndoBracket bracket(undoManager(), QStringLiteral("QTLKeyframeEventFilter::dropFinishRefresh"));
    for (const auto &dropped : std::exchange(m_droppedKeyframes, {}))
        dropKeyframe(*dropped);
    bracket.close();
    repaint();
    if (m_dragTarget)
        emit trackManager()->emitKeyframeChange(m_dragTarget);
}

void QTLKeyframeEventFilter::dropKeyframe(const QKeyframeChunk &dropped)
{
    if (!m_dragTarget)  // deleted by one who heard of the key frame before
        return;
    QMediaBlockChunk *block = m_dragTarget;
    const qint64 first = block->getPlayTrimStartTime();
    const qint64 time = std::clamp(m_dragPreview->getKeyframeTime() + dropped.getKeyframeTime(),
                                   first, first + block->getPlayDuration());
    // Of two that are too near, one is replaced. Redo could not keep the other apart from it.
    const QKeyframeChunk *replaced = findNear(block, time, Reach::UpToMillisecond);
    if (QKeyframeChunk *other = findNear(block, time, Reach::BelowMillisecond, replaced)) {
        removeKeyframeChunk(block, other);
        return dropKeyframe(dropped);  // who heard of that may have deleted anything
    }
    if (replaced)
        pushCommand<VXTLRemoveKeyframeCommand>(undoManager(), timelineWgt(), block, replaced);
    if (QKeyframeChunk *keyframe = placeKeyframe(block, time, dropped.getMediaDataController(),
                                                 true, Reach::UpToMillisecond)) {
        pushCommand<VXTLAddKeyframeCommand>(undoManager(), timelineWgt(), block, keyframe);
        emit emitAddedKeyframe(block, keyframe);
    }
}
