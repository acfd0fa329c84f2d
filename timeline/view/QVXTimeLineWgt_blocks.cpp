#include "QVXTimeLineWgt.h"

#include "BlockTimes.h"
#include "QCombinerTrackManger.h"
#include "QMediaBlockChunk.h"
#include "QTLHeadTailManager.h"
#include "QTLMotionManager.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "TreeRange.h"
#include "UndoBracket.h"
#include "UndoPause.h"
#include "VXTLAddCombinedMediaCommands.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLResetSelectCommand.h"

QMediaBlockChunk *QVXTimeLineWgt::creatMediaBlock(qint64 duration, blockMediaType type)
{
    QMediaBlockChunk *block = m_trackManager->creatBlockChunk(duration, type);
    if (block)
        block->setBoolValue("MEDIA_IS_IN_KEY", true);
    return block;
}

QMediaBlockChunk *QVXTimeLineWgt::copyCreateBlockChunk(QMediaBlockChunk *block)
{
    if (!block)
        return nullptr;
    QMediaBlockChunk *copy = m_trackManager->creatBlockChunk(block->getBlockDuration(),
                                                             blockMediaType(block->getMediaType()));
    if (copy)
        copy->copyBlockData(*block);
    return copy;
}

void QVXTimeLineWgt::initMediaChunkTrimInfo(QMediaBlockChunk *block, qint64 trimLeft,
                                            qint64 trimRight)
{
    if (!block)
        return;
    block->setTrimLeftTimeLeng(trimLeft);
    block->setTrimRightTimeLeng(trimRight);
}

QMediaBlockChunk *QVXTimeLineWgt::addTrackBlockChunk(QTrackItemChunk *track, qint64 duration,
                                                     qint64 start, blockMediaType type,
                                                     qint64 trimLeft, qint64 trimRight)
{
    if (!track || (track->getIsMainTrack() && track->isFixedMainTrack()))
        return nullptr;
    QMediaBlockChunk *block =
        m_trackManager->creatAddBlockChunk(track, duration, start, type, trimLeft, trimRight);
    if (!block)
        return nullptr;
    QList<QTLSpeedRateInfo> noSections;
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(block, noSections);
    m_trackView->resizeMaxWidth();
    return block;
}

QMediaBlockChunk *QVXTimeLineWgt::addMainFixedBlockChunk(qint64 duration, blockMediaType type)
{
    if (duration < 1 || !m_mainTrack)
        return nullptr;
    QMediaBlockChunk *block =
        m_trackManager->creatAddBlockChunk(m_mainTrack, duration, 0, type, 0, 0);
    block->setFixedMedia(true);
    setTimelineFixedMode(duration);
    setMainTrackObstinate(true);
    return block;
}

bool QVXTimeLineWgt::addBlockChunkRefresh(QTrackItemChunk *track, QMediaBlockChunk *block,
                                          bool refresh)
{
    const int check = block->GetCheck();
    block->SetCheck(0);
    m_trackManager->addTrackBlockChunk(track, block);
    block->SetCheck(check);
    if (refresh) {
        const qint64 end = endOf(*block);
        if (m_trackManager->blockChunkCompareMaxTime(end) != -1)
            m_trackManager->updateMaxTime(end);
        m_trackView->resizeMaxWidth();
        m_trackView->viewport()->update();
        m_trackManager->checkStateChanged();
        refreshTrackItem(track);
    }
    return true;
}

bool QVXTimeLineWgt::removeBlockChunkRefresh(QTrackItemChunk *track, QMediaBlockChunk *block,
                                             bool refresh)
{
    const qint64 end = endOf(*block);
    m_trackManager->removeBlockChunk(track, block, true);
    if (refresh) {
        if (m_trackManager->blockChunkCompareMaxTime(end) != -1)
            m_trackManager->updateMaxTime(-1);
        m_trackView->resizeMaxWidth();
        m_trackView->viewport()->update();
        m_trackManager->checkStateChanged();
    }
    return true;
}

void QVXTimeLineWgt::refreshBlockData(QMediaBlockChunk *block)
{
    m_trackManager->refreshBKChunk(block);
}

bool QVXTimeLineWgt::addBlockChunkToPlayTime(QMediaBlockChunk *block, bool aboveOthers, int row)
{
    if (!block)
        return false;
    QList<QMediaBlockChunk *> blocks{block};
    return m_trackView->addBlockChunkToPlayTime(blocks, aboveOthers, row);
}

bool QVXTimeLineWgt::addBlockChunkToPlayTime(QList<QMediaBlockChunk *> &blocks, bool aboveOthers,
                                             int row)
{
    return m_trackView->addBlockChunkToPlayTime(blocks, aboveOthers, row);
}

QMediaBlockChunk *QVXTimeLineWgt::addDragFileBlockChunk(qint64 duration, blockMediaType type)
{
    return m_trackView->addDragFileBlockChunk(duration, type);
}

void QVXTimeLineWgt::dropFinishRefresh()
{
    const UndoBracket bracket(m_undoManager, QStringLiteral("drag add outside medias"));
    pushCommand<VXTLResetSelectCommand>(m_undoManager, this);
    m_trackView->dropFinishRefresh(true);
    m_trackView->allMainTrackSort();
    refreshEmptyTrack();
}

QMediaBlockChunk *QVXTimeLineWgt::getCombinedMediaChunk() const
{
    return m_trackManager->getCombinedMediaChunk();
}

bool QVXTimeLineWgt::setCombinedMediaEdit(QMediaBlockChunk *block)
{
    if (!block || block->getMediaType() != MediaCombined)
        return false;
    const UndoPause pause(m_undoManager);
    forgetBlocks();
    // The tracks that are shown now may be deleted.
    m_mainTrack = nullptr;
    m_trackModel.setDatas(nullptr);
    const bool shown = m_trackManager->setCombinedMediaData(block);
    QTrackItemChunk *tracks = m_trackManager->trackChunks();
    if (shown) {
        for (QTrackItemChunk *track : tracksOf(*tracks))
            initHeaderOfTrack(track);
        // Before the model has the rows: else the top track is given the height of the placeholder.
        if (m_reverse)
            m_trackManager->addReverseTrack();
    }
    m_trackModel.setDatas(tracks->getChildrenList());
    refreshModel();
    if (!shown)
        return false;
    refreshReverseTrack(m_reverse);
    refreshEmptyTrack();
    restart(-1);
    m_trackView->headTailManager()->headTailCheckStateChanged();
    return true;
}

bool QVXTimeLineWgt::addMediaToCombined(QMediaBlockChunk *block)
{
    QMediaBlockChunk *combined = getCombinedMediaChunk();
    if (!block || !combined)
        return false;
    QCombinerTrackManger places;
    places.setCombinerMediaChunk(combined);
    if (m_trackView->getRightAppendEnable())
        places.changeMediaRatioToTime(block, block->getStartTimeRatio(), block->getDurationRatio());
    else
        places.changeMediaRatioToTime(block, 0, 100);
    QTrackView::fitContents(block);

    {
        const QString name = QStringLiteral("addMediaToCombined");
        const UndoBracket events(m_undoManager, name, false);
        if (isRecording(m_undoManager) && !m_undoManager->currtCommand()) {
            auto *command = new VXTLAddCombinedMediaCommands;
            command->setText(name);
            m_undoManager->undoStack()->push(command);
            m_undoManager->setCurrtCommand(command);
        }
        m_trackView->resetAllMediaCheckState();
        QTrackItemChunk *track = addTrackItemChunk(TrackItemAny);
        block->SetCheck(kCheckSelected);
        addBlockChunkRefresh(track, block, true);
        nestCommand<VXTLAddMediaCommand>(m_undoManager, this, block);
        m_trackView->motionManager()->synchrAddMotionUndoCommand(block);
    }
    m_undoManager->setCurrtCommand(nullptr);
    return true;
}
