#include "BlockTimes.h"
#include "PolicySupport.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLHeadTailDelegate.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLResetSelectCommand.h"
#include "VXTLSetHeadTailCheckCommand.h"

#include <QDropEvent>
#include <QMimeData>

#include <algorithm>
#include <utility>

QEffectHeadTailChunk *QTLHeadTailEventFilter::dragHeadTailChunk()
{
    if (!m_dragEffect) {
        m_dragEffect = std::make_unique<QEffectHeadTailChunk>();
        m_dragEffect->resetHeadTail();
        m_dragEffect->setIsTempDrag(true);
    }
    return m_dragEffect.get();
}

bool QTLHeadTailEventFilter::dragEnterEvent(QDragEnterEvent *event)
{
    resetDrag();
    if (!event->mimeData()->hasFormat(dragAcceptFormat()))
        return false;
    emit emitDragAddHeadTail(const_cast<QMimeData *>(event->mimeData()));
    if (dragHeadTailChunk()->getEffectDuration() <= 0) {
        resetDrag();
        return false;
    }
    m_dragDuration = m_dragEffect->getEffectDuration();
    if (QTLHeadTailDelegate *painter = headTailDelegate())
        painter->setShowAcceptDraw(QFlags<blockMediaType>(m_dragEffect->getMediaType()));
    repaint();
    emit trackView()->emitDragEnter();
    event->accept();
    return true;
}

bool QTLHeadTailEventFilter::dragMoveEvent(QDragMoveEvent *event)
{
    if (m_dragDuration == 0)
        return false;
    detachPreview();
    m_dragEffect->setEffectDuration(m_dragDuration);
    event->setAccepted(dragHeadTailToTrack(event->pos()) ||
                       fineAcceptHeadTail(event->pos(), m_dragEffect->getMediaType()) >= 0);
    repaint();
    return true;
}

bool QTLHeadTailEventFilter::dragLeaveEvent(QDragLeaveEvent *event)
{
    if (m_dragDuration == 0)
        return false;
    resetDrag();
    emit trackView()->emitDragLeave();
    event->accept();
    return true;
}

bool QTLHeadTailEventFilter::dropEvent(QDropEvent *event)
{
    if (m_dragDuration == 0)
        return false;
    trackManager()->trackOpeateChange();
    dropHeadTailChange();
    resetDrag();
    emit trackView()->emitFinishDrop();
    event->accept();
    return true;
}

int QTLHeadTailEventFilter::fineAcceptHeadTail(const QPoint &position,
                                               QFlags<blockMediaType> types) const
{
    return nearestRow(position, [this, types](const QTrackItemChunk *track) {
        return checkTrackAcceptHeadTail(track, types);
    });
}

bool QTLHeadTailEventFilter::checkTrackAcceptHeadTail(const QTrackItemChunk *track,
                                                      QFlags<blockMediaType> types) const
{
    return trackHasBlock(
        track, [types](const QMediaBlockChunk *block) { return TL::takesHeadTail(block, types); });
}

bool QTLHeadTailEventFilter::dragHeadTailToTrack(const QPoint &position)
{
    const std::vector<BlockPlace> places = blocksAt(position);
    return std::any_of(places.rbegin(), places.rend(), [&](const BlockPlace &place) {
        return dragHeadTailToMediaChunk(place.block, position.x());
    });
}

bool QTLHeadTailEventFilter::dragHeadTailToMediaChunk(QMediaBlockChunk *block, int x)
{
    QEffectHeadTailChunk *preview = dragHeadTailChunk();
    if (preview->getEffectDuration() == 0 || !TL::takesHeadTail(block, preview->getMediaType()))
        return false;
    const QRect columns = drawMediaRect(QRect(), block);
    if (x < columns.left() || x > columns.right())
        return false;
    const bool head = x <= columns.left() + columns.width() / 2;
    const qint64 room = getHeadTailMaxRangeForMediaChunk(block, head);
    if (room < preview->getMinimumDuration()) {
        qDebug("-----no accept!!!!--------");
        return false;
    }
    detachPreview();
    QEffectController *effects = block->getEffectController();
    const QEffectHeadTailChunk *replaced = effects->getHeadTail(head);
    preview->setEffectDuration(replaced ? replaced->getEffectDuration()
                                        : std::min(preview->getEffectDuration(), room));
    preview->setParentMediaChunk(block);
    preview->setIsHeadHeadTail(head);
    effects->setDragHeadTailChunk(preview, head);
    repaint();
    return true;
}

bool QTLHeadTailEventFilter::dropHeadTailChange()
{
    QMediaBlockChunk *block = previewBlock();
    if (!TL::takesHeadTail(block) || m_dragEffect->getEffectDuration() == 0)
        return false;
    trackView()->resetAllMediaCheckState();
    const UndoBracket bracket(undoManager(), QStringLiteral("drag add HeadTail medias"));
    QEffectHeadTailChunk *effect = m_manager->createHeadTailChunk();
    effect->copyHeadTailData(*m_dragEffect);
    m_manager->deleteHeadTail(
        block->getEffectController()->getHeadTail(effect->getIsHeadHeadTail()));
    pushCommand<VXTLResetSelectCommand>(undoManager(), timelineWgt());
    m_manager->addHeadTail(block, effect);
    changeHeadTailCheck(effect, kCheckSelected);
    pushCommand<VXTLSetHeadTailCheckCommand>(undoManager(), timelineWgt(), effect, true);
    return true;
}

QMediaBlockChunk *QTLHeadTailEventFilter::previewBlock() const
{
    return m_dragEffect ? static_cast<QMediaBlockChunk *>(m_dragEffect->getParentMediaChunk())
                        : nullptr;
}

void QTLHeadTailEventFilter::detachPreview()
{
    QMediaBlockChunk *block = previewBlock();
    if (!block)
        return;
    for (const bool head : {true, false})
        block->getEffectController()->setDragHeadTailChunk(nullptr, head);
    m_dragEffect->setParentMediaChunk(nullptr);
}

void QTLHeadTailEventFilter::resetDrag()
{
    detachPreview();
    if (m_dragEffect)
        m_dragEffect->resetHeadTail();
    if (std::exchange(m_dragDuration, 0) == 0)
        return;
    if (QTLHeadTailDelegate *painter = headTailDelegate())
        painter->setShowAcceptDraw(QFlags<blockMediaType>());
    repaint();
}
