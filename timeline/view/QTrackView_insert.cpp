#include "BlockEdit.h"
#include "BlockTimes.h"
#include "QCombinerTrackManger.h"
#include "QEffectController.h"
#include "QTLMotionManager.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "TreeRange.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLResetSelectCommand.h"
#include "VXTLSetTrackEmptyCommand.h"

#include <algorithm>

bool QTrackView::addBlockChunkToPlayTime(QList<QMediaBlockChunk *> &blocks, bool aboveOthers,
                                         int row)
{
    if (isEditRefused() || (m_undoManager && m_undoManager->currtCommand()))
        return false;
    const BlockEdit edit(*this, QStringLiteral("add BlockChunk To PlayTime"));
    pushCommand<VXTLResetSelectCommand>(m_undoManager, timelineWgt());
    return addBlockChunkForTime(playTime(), &blocks, aboveOthers, row);
}

bool QTrackView::addBlockChunkForTime(qint64 time, QList<QMediaBlockChunk *> *blocks,
                                      bool aboveOthers, int row)
{
    if (!blocks || blocks->isEmpty())
        return false;
    qint64 duration = 0;
    for (const QMediaBlockChunk *block : qAsConst(*blocks))
        duration += block->getBlockDuration();
    if (duration < 1)
        return false;
    qint64 start = insertTime(time, *blocks->first());
    const int sourceRow = findCanAddStartRow(start, duration, row, aboveOthers);
    const TimelineBatch batch(m_trackManager);
    QTrackItemChunk *track = nullptr;
    QList<QMediaBlockChunk *> added;
    for (QMediaBlockChunk *block : qAsConst(*blocks)) {
        block->setBlockStartTime(start);
        if (!correctBlockChunk(block))
            break;
        if (!track) {
            clearSelection();
            track = trackForInsert(sourceTrack(sourceRow));
        }
        QList<QTLSpeedRateInfo> sections;
        QTLSpeedRateEventFilter::initMediaMultiSpeedData(block, sections);
        m_trackManager->addTrackBlockChunk(track, block);
        block->SetCheck(kCheckSelected);
        pushCommand<VXTLAddMediaCommand>(m_undoManager, timelineWgt(), block);
        motionManager()->synchrAddMotionUndoCommand(block);
        added.append(block);
        start = endOf(*block);
    }
    if (!added.isEmpty())
        finishInsert(added);
    return added.size() == blocks->size();
}

/// With a fixed length, time 0 when not even the shortest form of `first` fits behind `time`.
qint64 QTrackView::insertTime(qint64 time, const QMediaBlockChunk &first) const
{
    const qint64 length = fixedTimeLenght();
    return length > 0 && time + first.getMinimumDuration() >= length ? 0 : time;
}

QTrackItemChunk *QTrackView::sourceTrack(int row) const
{
    return m_trackManager->IsValid(row)
               ? static_cast<QTrackItemChunk *>(m_trackManager->trackChunks()->getChildren(row))
               : nullptr;
}

/// The track itself, no longer a spare one; or a new track for null.
QTrackItemChunk *QTrackView::trackForInsert(QTrackItemChunk *track)
{
    if (!track)
        track = timelineWgt()->addTrackItemChunk(TrackItemAny);
    if (track->getIsEmptyTrack()) {
        pushCommand<VXTLSetTrackEmptyCommand>(m_undoManager, timelineWgt(), track, false);
        track->setIsEmptyTrack(false);
        timelineWgt()->refreshTrackItem(track);
    }
    return track;
}

void QTrackView::finishInsert(const QList<QMediaBlockChunk *> &added)
{
    qint64 end = 0;
    for (const QMediaBlockChunk *block : added)
        end = std::max(end, endOf(*block));
    if (m_trackManager->blockChunkCompareMaxTime(end) != -1)
        m_trackManager->updateMaxTime(end);
    resizeMaxWidth();
    refreshEmptyTrack();
    viewport()->update();
    if (!added.isEmpty())
        showIndexValidLocation(timelineWgt()->indexOf(
            static_cast<const QTrackItemChunk *>(added.first()->getParent())));
    m_trackManager->checkStateChanged();
}

/// The track takes new blocks, and none of its own reaches into the span.
bool QTrackView::hasRoom(const QTrackItemChunk *track, qint64 from, qint64 to) const
{
    return trackIsEditEnable(track) && !track->getIsReverseTrack() && !track->isFixedMainTrack() &&
           !track->timeIndex().isOccupied(from, to);
}

int QTrackView::findCanAddStartRow(qint64 time, qint64 duration, int row, bool aboveOthers) const
{
    const auto covers = [time](const QMediaBlockChunk *block) {
        return block->getBlockStartTime() <= time && time < endOf(*block);
    };
    const int count = m_trackManager->getTrackCount();
    int startRow = std::max(row, 0);
    for (int other = startRow; aboveOthers && other < count; ++other) {
        const auto blocks = sourceTrack(other)->timeIndex().blocksTouching(time, time);
        if (std::any_of(blocks.begin(), blocks.end(), covers))
            startRow = other;
    }
    for (; startRow < count; ++startRow) {
        if (hasRoom(sourceTrack(startRow), time, time + duration))
            return startRow;
    }
    return -1;
}

bool QTrackView::correctBlockChunk(QMediaBlockChunk *block) const
{
    if (!block)
        return false;
    const qint64 length = fixedTimeLenght();
    if (length == 0)
        return true;
    if (block->getBlockStartTime() + block->getMaximumDuration() >= length)
        return false;
    if (endOf(*block) <= length)
        return true;
    const qint64 start = block->getBlockStartTime();
    if (length - start < block->getMinimumDuration())
        return false;
    block->setTimes(block->timesBetween(block->getCurrtTimeInfo(), start, length));
    fitContents(block);
    return true;
}

void QTrackView::fitContents(QMediaBlockChunk *block)
{
    if (QEffectController *effects = block->effectControllerIfAny())
        effects->syncEffectTimeToRatio();
    if (block->getMediaType() == MediaCombined) {
        QCombinerTrackManger inside;
        inside.setCombinerMediaChunk(block);
        inside.syncRatioToTime();
    }
    if (block->speedRateControllerIfAny()) {
        QList<QTLSpeedRateInfo> ownSections;
        QTLSpeedRateEventFilter::initMediaMultiSpeedData(block, ownSections);
    }
}
