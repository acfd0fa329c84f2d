#include "BlockTimes.h"
#include "PolicySupport.h"
#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLMotionDelegate.h"
#include "QTLMotionEventFilter.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLResetSelectCommand.h"
#include "VXTLSetMediaCheckCommand.h"

#include <QDropEvent>
#include <QMimeData>

#include <algorithm>
#include <utility>

QMotionBlockChunk *QTLMotionEventFilter::dragMotionChunk()
{
    if (!m_dragMotion)
        m_dragMotion = std::make_unique<QMotionBlockChunk>();
    return m_dragMotion.get();
}

bool QTLMotionEventFilter::dragEnterEvent(QDragEnterEvent *event)
{
    resetDrag();
    if (!event->mimeData()->hasFormat(dragAcceptFormat()))
        return false;
    emit emitDragAddMotion(const_cast<QMimeData *>(event->mimeData()));
    if (QTLMotionDelegate *painter = motionDelegate()) {
        painter->setDrawMediaEffectType(dragMotionChunk()->getEffectMediaType());
        painter->setShowAcceptDraw(isDragPrepared());
    }
    repaint();
    m_dragEntered = true;
    emit trackView()->emitDragEnter();
    event->accept();
    return true;
}

bool QTLMotionEventFilter::dragMoveEvent(QDragMoveEvent *event)
{
    if (!isDragPrepared())
        return false;
    event->setAccepted(dragMotionToTrack(event->pos()) || fineAcceptMedia(event->pos()) >= 0);
    return true;
}

bool QTLMotionEventFilter::dragLeaveEvent(QDragLeaveEvent *event)
{
    if (!m_dragEntered)
        return false;
    resetDrag();
    emit trackView()->emitDragLeave();
    event->accept();
    return true;
}

bool QTLMotionEventFilter::dropEvent(QDropEvent *event)
{
    const bool prepared = isDragPrepared();
    if (prepared && dragTarget())
        addDraggedMotion(dragTarget());
    resetDrag();
    if (prepared)
        event->accept();
    return prepared;
}

int QTLMotionEventFilter::fineAcceptMedia(const QPoint &position)
{
    return nearestRow(position, [this](const QTrackItemChunk *track) {
        return checkTrackAcceptMedia(track, dragMotionChunk());
    });
}

bool QTLMotionEventFilter::checkTrackAcceptMedia(const QTrackItemChunk *track,
                                                 const QMotionBlockChunk *motion) const
{
    return motion && trackHasBlock(track, [motion](const QMediaBlockChunk *block) {
               return TL::takesMotion(block, motion->getEffectMediaType());
           });
}

bool QTLMotionEventFilter::dragMotionToTrack(const QPoint &position)
{
    if (!isDragPrepared())
        return false;
    const std::vector<BlockPlace> places = blocksAt(position);
    const bool found = std::any_of(places.rbegin(), places.rend(), [&](const BlockPlace &place) {
        return dragMotionToMediaChunk(place.block, position.x());
    });
    if (!found)
        setDragTarget(nullptr);
    return found;
}

bool QTLMotionEventFilter::dragMotionToMediaChunk(QMediaBlockChunk *block, int x)
{
    if (!TL::takesMotion(block, dragMotionChunk()->getEffectMediaType()))
        return false;
    const QRect columns = drawMediaRect(QRect(), block);
    if (x < columns.left() || x > columns.right())
        return false;
    setDragTarget(block);
    return true;
}

bool QTLMotionEventFilter::isDragPrepared() const
{
    return m_dragMotion && m_dragMotion->getStartDrag();
}

QMediaBlockChunk *QTLMotionEventFilter::dragTarget() const
{
    return m_dragMotion ? static_cast<QMediaBlockChunk *>(m_dragMotion->getParentMediaChunk())
                        : nullptr;
}

void QTLMotionEventFilter::setDragTarget(QMediaBlockChunk *block)
{
    if (block == dragTarget())
        return;
    dragMotionChunk()->setParentMediaChunk(block);
    if (QTLMotionDelegate *painter = motionDelegate())
        painter->setAcceptMedia(block);
    repaint();
}

void QTLMotionEventFilter::addDraggedMotion(QMediaBlockChunk *block)
{
    if (!TL::takesMotions(block))
        return;
    const UndoBracket bracket(undoManager(), QStringLiteral("drag add Motion medias"));
    announceEdit();
    pushCommand<VXTLResetSelectCommand>(undoManager(), timelineWgt());
    pushCommand<VXTLSetMediaCheckCommand>(undoManager(), timelineWgt(), block, true);
    trackView()->resetAllMediaCheckState();
    trackView()->changeBkChunkCheck(block, kCheckSelected);
    addCopy(block, *m_dragMotion);
}

void QTLMotionEventFilter::resetDrag()
{
    setDragTarget(nullptr);
    if (m_dragMotion) {
        m_dragMotion->setStartDrag(false);
        m_dragMotion->setMotionDurtion(0);
        m_dragMotion->setEffectMediaType(0);
    }
    if (!std::exchange(m_dragEntered, false))
        return;
    if (QTLMotionDelegate *painter = motionDelegate())
        painter->setShowAcceptDraw(false);
    repaint();
}
