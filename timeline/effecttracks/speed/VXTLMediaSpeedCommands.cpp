#include "VXTLMediaSpeedCommands.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLMediaSpeedCommands::VXTLMediaSpeedCommands(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                               const TLMediaTimeSpeed &after, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(block && block->getParent() ? timeline : nullptr)
    , m_after(after)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOfBlock(timeline, block);
    m_identity = block->identity();
    m_check = block->GetCheck();
    QTLSpeedRateController *speed = block->getSpeedRateController();
    m_before = {speed ? speed->getSpeedRateTime() : 0, block->getCurrtTimeInfo()};
    setText(QObject::tr("media speed change"));
}

void VXTLMediaSpeedCommands::undo()
{
    if (!change(m_after, m_before))
        qDebug("------VXTLMediaSpeedCommands::undo--no----");
}

void VXTLMediaSpeedCommands::redo()
{
    if (canRedo() && !change(m_before, m_after))
        qDebug("------VXTLMediaSpeedCommands::redo--no----");
}

bool VXTLMediaSpeedCommands::change(const TLMediaTimeSpeed &from, const TLMediaTimeSpeed &to) const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    QMediaBlockChunk *block =
        track
            ? track->timeIndex().findBlock(from.timeInfo.start, from.timeInfo.duration, m_identity)
            : nullptr;
    if (!block)
        return false;
    if (QTLSpeedRateEventFilter *filter = m_timeline->trackViewView()->speedRateFilter()) {
        block->SetCheck(m_check);
        filter->refreshMediaSpeedTimeInfo(block, &to);
        m_timeline->trackManager(false)->checkStateChanged();
    }
    return true;
}
