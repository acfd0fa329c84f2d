#include "BlockEdit.h"
#include "BlockTimes.h"
#include "BlockTransitions.h"
#include "QTLMotionManager.h"
#include "QTLTransitionManager.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackModel.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "TreeRange.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLResetSelectCommand.h"

#include <QMap>

#include <algorithm>

namespace {

/// Blocks on a fixed main track stay. A deletion that finds no others must not become a step: an
/// empty one would cost the user all that he could still redo.
bool canDeleteSelection(const QTrackManager &manager)
{
    for (const QTrackItemChunk *track : tracksOf(*manager.trackChunks())) {
        if (track->getCheckCount() > 0 && !track->isFixedMainTrack())
            return true;
    }
    return false;
}

}  // namespace

void QTrackView::copyBlockChunk()
{
    if (!isEditRefused() && m_trackManager->copySelectBlockChunk())
        emit emitCopyBlockChange();
}

void QTrackView::shearBlockChunk()
{
    copyBlockChunk();
    deleteAllSelectBlock();
}

void QTrackView::deleteAllSelectBlock()
{
    if (isEditRefused() || !canDeleteSelection(*m_trackManager))
        return;
    m_trackManager->trackOpeateChange();
    {
        const BlockEdit edit(*this, QStringLiteral("delete All Select Block"));
        m_trackManager->deleteSelectBlockChunk();
        if (m_trackManager->getCombinedMediaChunk()) {
            m_trackModel->changeRows([this] { m_trackManager->delectEmptyTrack(); });
            timelineWgt()->refreshModel();  // gives the rows their heights back
        }
    }
    updataSplitBkState();
}

void QTrackView::rippleDeleteAllSelectBlock()
{
    if (isEditRefused() || !canDeleteSelection(*m_trackManager))
        return;
    m_trackManager->trackOpeateChange();
    {
        const BlockEdit edit(*this, QStringLiteral("rippleDeleteAllSelectBlock"));
        m_trackManager->rippleDeleteSelectBlockChunk();
    }
    updataSplitBkState();
}

bool QTrackView::clipboardIsEmpty() const
{
    return m_trackManager->getClipboardList().isEmpty();
}

void QTrackView::clearClipboard()
{
    m_trackManager->clearBkChunkClipboard();
    transitionManager()->clearTransitionClipboard();
    emit emitCopyBlockChange();
}

void QTrackView::pasteBlockChunk()
{
    paste(QStringLiteral("Paste Media to PlayTime"), playTime(), 0);
}

void QTrackView::pasteBlockChunkForPoint(const QPoint &position)
{
    paste(QStringLiteral("Paste Media to Point"),
          TimelineInfo()->PosConvertTime(position.x() + hScrollValue()),
          std::max(getTrackRow(position), 0));
}

void QTrackView::paste(const QString &undoName, qint64 time, int row)
{
    // An empty step would cost the user all that he could still redo.
    if (clipboardIsEmpty() || isEditRefused() || (m_undoManager && m_undoManager->currtCommand()))
        return;
    const BlockEdit edit(*this, undoName);
    pushCommand<VXTLResetSelectCommand>(m_undoManager, timelineWgt());
    pasteBlockChunkForTime(time, row);
}

void QTrackView::pasteBlockChunkForTime(qint64 time, int row)
{
    if (clipboardIsEmpty())
        return;
    const TimelineBatch batch(m_trackManager);
    const QList<QMediaBlockChunk *> &copies = m_trackManager->getClipboardList();
    const qint64 start = insertTime(time, *copies.first());
    int startRow = findCanPasteStartRow(start, timelineWgt()->sortToSourceIndex(row));
    if (startRow < 0)
        startRow = m_trackManager->getTrackCount();
    clearSelection();

    // By the row that a copy is meant for. New tracks do not always get that row.
    QMap<int, QTrackItemChunk *> targets;
    int targetRow = 0;
    for (QTrackItemChunk *track : tracksOf(*m_trackManager->trackChunks()))
        targets.insert(targetRow++, track);
    BlockTransitions transitions(*timelineWgt());
    QList<QMediaBlockChunk *> pasted;
    for (QMediaBlockChunk *copy : copies) {
        QMediaBlockChunk *block = copyForPaste(copy, start - m_trackManager->getCopyMinimum());
        if (!block)
            continue;
        QTrackItemChunk *&track =
            targets[copy->getTempRow() - m_trackManager->getCopyMinRow() + startRow];
        track = trackForInsert(track);
        m_trackManager->addTrackBlockChunk(track, block);
        block->SetCheck(kCheckSelected);
        transitions.addPasted(block, copy);
        pushCommand<VXTLAddMediaCommand>(m_undoManager, timelineWgt(), block);
        motionManager()->pasteBlockChunkAddMotion(block, copy);  // redo needs the block for them
        pasted.append(block);
    }
    transitions.joinPasted();
    finishInsert(pasted);
}

/// Null when it does not fit into the timeline.
QMediaBlockChunk *QTrackView::copyForPaste(QMediaBlockChunk *copy, qint64 shift) const
{
    QMediaBlockChunk *block =
        m_trackManager->creatBlockChunk(copy->getBlockDuration(), copy->getMediaType());
    if (!block)
        return nullptr;
    block->copyBlockData(*copy);
    block->setBlockStartTime(copy->getBlockStartTime() + shift);
    if (correctBlockChunk(block))
        return block;
    delete block;
    return nullptr;
}

int QTrackView::findCanPasteStartRow(qint64 time, int row) const
{
    const std::vector<IBaseChunk *> &tracks = *m_trackManager->trackChunks()->getChildrenList();
    const qint64 shift = time - m_trackManager->getCopyMinimum();
    const auto fits = [&](int startRow) {
        for (const QMediaBlockChunk *copy : qAsConst(m_trackManager->getClipboardList())) {
            const int target = copy->getTempRow() - m_trackManager->getCopyMinRow() + startRow;
            const qint64 start = copy->getBlockStartTime() + shift;
            if (target < int(tracks.size()) &&
                !hasRoom(static_cast<QTrackItemChunk *>(tracks[size_t(target)]), start,
                         start + copy->getBlockDuration()))
                return false;
        }
        return true;
    };
    for (int startRow = std::max(row, 0); startRow < int(tracks.size()); ++startRow) {
        if (fits(startRow))
            return startRow;
    }
    return -1;
}
