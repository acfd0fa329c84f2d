#include "BlockRecord.h"

#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLMotionManager.h"
#include "QTLTransitionManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

BlockRecord::BlockRecord(QVXTimeLineWgt *timeline, QMediaBlockChunk *block)
    : m_timeline(block && block->getParent() ? timeline : nullptr)
{
    if (!m_timeline)
        return;
    QTrackManager *tracks = timeline->trackManager(false);
    m_row = TimelineAccess::rowOfBlock(timeline, block);
    QVariant payload = block->getVariant();
    tracks->copyBlockChunkData(block, payload);
    m_copy = std::make_unique<QMediaBlockChunk>();
    tracks->copyMediaBlockData(m_copy.get(), block);
    m_copy->SetCheck(block->GetCheck());
    m_copy->setVariant(payload);
    m_copy->setIdentity(block->identity());
    const QTLAudioController *audio = block->audioControllerIfAny();
    m_muted = audio && audio->getAudioMute();
}

BlockRecord::~BlockRecord() = default;

void BlockRecord::putBack() const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    QMediaBlockChunk *block =
        track ? m_timeline->creatMediaBlock(m_copy->getBlockDuration(), m_copy->getMediaType())
              : nullptr;
    if (!block)
        return;
    m_timeline->trackManager(false)->copyMediaBlockData(block, m_copy.get());
    block->SetCheck(m_copy->GetCheck());
    block->setIdentity(m_copy->identity());
    if (m_muted)
        block->getAudioController()->setAudioMute(true);
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->addBlockChunkRefresh(track, block, true);
}

void BlockRecord::takeAway() const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    QMediaBlockChunk *block =
        track ? track->timeIndex().findBlock(m_copy->getBlockStartTime(),
                                             m_copy->getBlockDuration(), m_copy->identity())
              : nullptr;
    if (!block)
        return;
    const UndoPause pause(m_timeline->undoManager());
    const QTrackView *view = m_timeline->trackViewView();
    view->transitionManager()->releaseMediaBridge(block);
    view->motionManager()->releaseMediaMotion(block);
    m_timeline->removeBlockChunkRefresh(track, block, true);
    delete block;
}
