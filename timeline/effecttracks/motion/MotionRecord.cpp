#include "MotionRecord.h"

#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLMotionController.h"
#include "QTLMotionEventFilter.h"
#include "QTLMotionManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

MotionRecord::MotionRecord(QVXTimeLineWgt *timeline, QMotionBlockChunk *motion)
{
    QMediaBlockChunk *block = QTLMotionManager::blockOf(motion);
    if (!timeline || !block)
        return;
    m_timeline = timeline;
    m_block = QBaseUndoCommands::mediaInfo(timeline, block);
    m_index = block->getMotionController()->indexOf(motion);
    m_copy.reset(timeline->trackViewView()->motionManager()->copyWithData(motion));
}

MotionRecord::~MotionRecord() = default;

void MotionRecord::putBack() const
{
    QMediaBlockChunk *block = TimelineAccess::blockOf(m_timeline, m_block);
    if (!block)
        return;
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->trackViewView()->motionFilter()->restoreMotion(block, *m_copy, m_index);
}

void MotionRecord::takeAway() const
{
    const QMediaBlockChunk *block = TimelineAccess::blockOf(m_timeline, m_block);
    const QTLMotionController *motions = block ? block->motionControllerIfAny() : nullptr;
    if (!motions)
        return;
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->trackViewView()->motionFilter()->removeMotionRefresh(motions->indexAt(m_index));
}
