// New bridges, from a drag or from a description.
#include "BlockTimes.h"
#include "QDragTransitionBridgeChunk.h"
#include "QFileTransitionBridgeChunk.h"
#include "QTLTransitionDelegate.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "TransitionLinks.h"
#include "UndoBracket.h"
#include "VXTLResetSelectCommand.h"
#include "VXTLSetTransBridgeCheckCommand.h"

#include <QDebug>
#include <QDropEvent>
#include <QMimeData>

#include <algorithm>

namespace {

constexpr int kWidestJoinZonePx = 100;

bool acceptsDrop(qint64 room)
{
    if (room < QTransitionBlockChunk::kShortest)
        qDebug() << "-----no accept!!!!--------";
    return room >= QTransitionBlockChunk::kShortest;
}

/// The duration that a description asks for on that side; 0 when the side cannot be made.
qint64 wantedSide(const QTransitionBridgeChunk &description, bool head)
{
    const QTransitionBlockChunk *side = sideOf(&description, head);
    return TL::takesTransitions(blockOf(side)) ? std::max<qint64>(durationOf(side), 0) : 0;
}

bool wantsAnySide(const QTransitionBridgeChunk *description)
{
    return description && wantedSide(*description, false) + wantedSide(*description, true) > 0;
}

}  // namespace

bool QTLTransitionEventFilter::isDragging() const
{
    return m_dragBridge && m_dragBridge->getBlockDuration() > 0;
}

void QTLTransitionEventFilter::showAccepting(bool show)
{
    QTLTransitionDelegate *painter = transDelegate();
    if (!painter || painter->isShowAcceptDraw() == show)
        return;
    painter->setShowAcceptDraw(show);
    repaint();
}

void QTLTransitionEventFilter::withdrawPreview()
{
    if (!m_dragBridge)
        return;
    m_dragBridge->resetTrans();
    for (const bool head : {false, true})
        sideOf(m_dragBridge.get(), head)->setTransitionDuration(0);
}

void QTLTransitionEventFilter::endDrag()
{
    withdrawPreview();
    if (m_dragBridge)
        m_dragBridge->resetBridge();
    showAccepting(false);
}

bool QTLTransitionEventFilter::dragEnterEvent(QDragEnterEvent *event)
{
    endDrag();  // in case the one before never left
    if (!event->mimeData()->hasFormat(dragAcceptFormat()))
        return false;
    showAccepting(true);
    emit emitDragAddTransition(const_cast<QMimeData *>(event->mimeData()));
    if (!isDragging()) {
        endDrag();
        return false;
    }
    emit trackView()->emitDragEnter();
    event->accept();
    return true;
}

bool QTLTransitionEventFilter::dragMoveEvent(QDragMoveEvent *event)
{
    if (!isDragging())
        return false;
    withdrawPreview();
    repaint();
    const std::vector<BlockPlace> places = blocksAt(event->pos());
    const bool overTarget = std::any_of(places.begin(), places.end(), [](const BlockPlace &place) {
        return TL::takesTransitions(place.block);
    });
    event->setAccepted(overTarget ? dragTransToTrack(event->pos())
                                  : fineAcceptTrans(event->pos()) >= 0);
    return true;
}

bool QTLTransitionEventFilter::dragLeaveEvent(QDragLeaveEvent *)
{
    if (!isDragging())
        return false;
    emit trackView()->emitDragLeave();
    endDrag();
    return true;
}

bool QTLTransitionEventFilter::dropEvent(QDropEvent *event)
{
    if (!isDragging())
        return false;
    trackManager()->trackOpeateChange();
    dropTransChange();
    endDrag();
    event->accept();
    return true;
}

bool QTLTransitionEventFilter::checkTrackAcceptTrans(const QTrackItemChunk *track) const
{
    return trackHasBlock(track, TL::takesTransitions);
}

int QTLTransitionEventFilter::fineAcceptTrans(const QPoint &position) const
{
    return nearestRow(position,
                      [this](QTrackItemChunk *track) { return checkTrackAcceptTrans(track); });
}

bool QTLTransitionEventFilter::dragTransToTrack(const QPoint &position)
{
    if (!isDragging())
        return false;
    repaint();
    const std::vector<BlockPlace> places = blocksAt(position);
    return std::any_of(places.rbegin(), places.rend(), [&](const BlockPlace &place) {
        return dragTransToMediaChunk(place.block, position.x());
    });
}

bool QTLTransitionEventFilter::dragTransToMediaChunk(QMediaBlockChunk *block, int x)
{
    if (!isDragging() || !TL::takesTransitions(block))
        return false;
    const QTimelinePrivate *scale = TimelineInfo();
    const int column = contentX({x, 0});
    const int inside = column - block->getVisibleStartX(scale, false);
    const int length = block->getVisibleLength(scale, false);
    if (inside < 0 || inside >= length)
        return false;
    withdrawPreview();
    if (inside <= length / 2)
        return previewAlone(block, true);

    const QTransitionBridgeChunk *present = bridgeOf(transitionOf(block, false));
    const qint64 wanted =
        std::max(m_dragBridge->getBlockDuration(), present ? present->getBlockDuration() : 0);
    const qint64 zone = std::min(
        {block->getBlockDuration() / 4, wanted / 2, scale->PosConvertTime(kWidestJoinZonePx)});
    QMediaBlockChunk *next = findBridgeChunkForLogic(block, false);
    if (next && scale->PosConvertTime(column) >= endOf(*block) - zone)
        return previewOverlap(block, next);
    return previewAlone(block, false);
}

void QTLTransitionEventFilter::preview(QMediaBlockChunk *block, bool head, qint64 duration)
{
    if (!block)
        return;
    QTransitionBlockChunk *side = sideOf(m_dragBridge.get(), head);
    side->setTransitionDuration(duration);
    side->setParentMediaChunk(block);
    block->getTransitionController()->setDragTransition(side, head);
}

/// At one end of a block. A bridge that is there already is replaced by one of its shape.
bool QTLTransitionEventFilter::previewAlone(QMediaBlockChunk *block, bool head)
{
    const qint64 room = getTransMaxRangeForMediaChunk(block, head);
    if (!acceptsDrop(room))
        return false;
    const QTransitionBlockChunk *present = transitionOf(block, head);
    if (!present) {
        preview(block, head, std::min(room, m_dragBridge->getBlockDuration()));
        return true;
    }
    for (const bool sideIsHead : {false, true}) {
        const QTransitionBlockChunk *side = sideOf(bridgeOf(present), sideIsHead);
        preview(blockOf(side), sideIsHead, durationOf(side));
    }
    return true;
}

/// Transitions that are there already give it their duration.
bool QTLTransitionEventFilter::previewOverlap(QMediaBlockChunk *left, QMediaBlockChunk *right)
{
    const qint64 room = std::min(getTransMaxRangeForMediaChunk(left, false),
                                 getTransMaxRangeForMediaChunk(right, true));
    if (!acceptsDrop(room))
        return false;
    const QTransitionBlockChunk *tail = transitionOf(left, false);
    const QTransitionBlockChunk *head = transitionOf(right, true);
    qint64 half = m_dragBridge->getBlockDuration() / 2;
    if (tail && head && partnerOf(tail) == head)
        half = (durationOf(tail) + durationOf(head)) / 2;
    else if (tail && head)
        half = std::min(durationOf(tail), durationOf(head));
    else if (tail || head)
        half = durationOf(tail ? tail : head);
    preview(left, false, std::min(half, room));
    preview(right, true, std::min(half, room));
    return true;
}

bool QTLTransitionEventFilter::dropTransChange()
{
    // The application may have moved a block since the preview was placed.
    if (!wantsAnySide(m_dragBridge.get()) ||
        QTransitionBridgeChunk::checkBridgeDisconnect(m_dragBridge.get()))
        return false;
    {
        const UndoBracket bracket(undoManager(), QStringLiteral("drag add transition medias"));
        trackView()->resetAllMediaCheckState();
        pushCommand<VXTLResetSelectCommand>(undoManager(), timelineWgt());
        if (QTransitionBridgeChunk *bridge = placeBridge(*m_dragBridge)) {
            bridge->SetCheck(kCheckSelected);
            pushCommand<VXTLSetTransBridgeCheckCommand>(undoManager(), timelineWgt(), bridge, true);
        }
    }
    m_manager->transCheckStateChanged();
    return true;
}

/// Makes and records the described bridge in place of those that are in its way.
QTransitionBridgeChunk *QTLTransitionEventFilter::placeBridge(QTransitionBridgeChunk &description)
{
    if (!wantsAnySide(&description))
        return nullptr;
    QTransitionBridgeChunk *bridge = m_manager->createTransBridge();
    for (const bool head : {false, true}) {
        const qint64 duration = wantedSide(description, head);
        if (duration == 0)
            continue;
        QMediaBlockChunk *block = blockOf(sideOf(&description, head));
        m_manager->deleteTransBridge(bridgeOf(transitionOf(block, head)), false);
        m_manager->createBridgeTrans(bridge,
                                     m_manager->addTransitionToMedia(block, duration, 0, head));
    }
    bridge->copyTranstionBridgeData(description, false);
    m_manager->addTransBridge(bridge);
    repaint();
    return bridge;
}

QFileTransitionBridgeChunk *QTLTransitionEventFilter::createFileBridgeChunk(QMediaBlockChunk *block,
                                                                            bool head,
                                                                            qint64 duration,
                                                                            qint64 withNeighbour)
{
    if (!TL::takesTransitions(block))
        return nullptr;
    QMediaBlockChunk *neighbour = withNeighbour ? findBridgeChunkForLogic(block, head) : nullptr;
    qint64 room = getTransMaxRangeForMediaChunk(block, head);
    if (withNeighbour)
        room = std::min(room, getTransMaxRangeForMediaChunk(neighbour, !head));
    if (room < QTransitionBlockChunk::kShortest)
        return nullptr;
    duration = std::min(duration, room);

    auto *description = new QFileTransitionBridgeChunk;
    for (QMediaBlockChunk *parent : {block, neighbour}) {
        if (!parent)
            continue;
        QTransitionBlockChunk *side =
            m_manager->creatTransition(duration, duration, parent == block ? head : !head);
        side->setParentMediaChunk(parent);
        side->setBridgeObject(description);
    }
    return description;
}

QTransitionBridgeChunk *
QTLTransitionEventFilter::addFileBridgeChunk(QFileTransitionBridgeChunk *description)
{
    if (!wantsAnySide(description))
        return nullptr;
    const UndoBracket bracket(undoManager(), QStringLiteral("file->code add bridge medias"));
    return placeBridge(*description);
}

bool QTLTransitionEventFilter::releaseFileBridgeChunk(QFileTransitionBridgeChunk *description)
{
    if (!description)
        return false;
    delete sideOf(description, false);
    delete sideOf(description, true);
    delete description;
    return true;
}
