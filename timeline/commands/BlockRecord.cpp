#include "BlockRecord.h"

#include "QBaseUndoCommands.h"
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
    copyBlock(block);
    m_copy->SetCheck(block->GetCheck());
}

BlockRecord::~BlockRecord() = default;

void BlockRecord::copyBlock(QMediaBlockChunk *block)
{
    QTrackManager *tracks = m_timeline->trackManager(false);
    m_row = TimelineAccess::rowOfBlock(m_timeline, block);
    QVariant payload = block->getVariant();
    tracks->copyBlockChunkData(block, payload);
    m_copy = std::make_unique<QMediaBlockChunk>();
    tracks->copyMediaBlockData(m_copy.get(), block);
    m_copy->setVariant(payload);
    m_copy->setIdentity(block->identity());
    const QTLAudioController *audio = block->audioControllerIfAny();
    m_muted = audio && audio->getAudioMute();
}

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
    m_timeline->trackManager(false)->updateMaxTime(-1);
}

void BlockRecord::takeAway()
{
    if (!m_timeline)
        return;
    QMediaBlockChunk *block = TimelineAccess::blockOf(
        m_timeline, {m_row, m_copy->getBlockStartTime(), m_copy->identity()},
        m_copy->getBlockDuration());
    if (!block)
        return;
    const UndoPause pause(m_timeline->undoManager());
    const int check = m_copy->GetCheck();
    copyBlock(block);
    m_copy->SetCheck(check);
    const QTrackView *view = m_timeline->trackViewView();
    view->transitionManager()->releaseMediaBridge(block);
    view->motionManager()->releaseMediaMotion(block);
    m_timeline->removeBlockChunkRefresh(static_cast<QTrackItemChunk *>(block->getParent()), block,
                                        true);
    delete block;
    // Another may end the timeline now, even if this one did not.
    m_timeline->trackManager(false)->updateMaxTime(-1);
}
