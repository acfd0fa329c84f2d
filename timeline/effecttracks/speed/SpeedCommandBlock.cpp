#include "SpeedCommandBlock.h"

#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

SpeedCommandBlock::SpeedCommandBlock(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block)
    : m_timeline(timeline)
    , m_row(TimelineAccess::rowOfBlock(timeline, block))
    , m_identity(block ? block->identity() : 0)
    , m_check(block ? block->GetCheck() : 0)
{
}

bool SpeedCommandBlock::change(const VXTLMediaTimeInfo &times, bool restoreCheck,
                               const Change &apply) const
{
    const QTrackItemChunk *track = isValid() ? TimelineAccess::trackAt(m_timeline, m_row) : nullptr;
    QMediaBlockChunk *block =
        track ? track->timeIndex().findBlock(times.start, times.duration, m_identity) : nullptr;
    if (!block)
        return false;
    const UndoPause pause(m_timeline->undoManager());
    if (restoreCheck)
        block->SetCheck(m_check);
    apply(*m_timeline->trackViewView()->speedRateFilter(), block);
    m_timeline->trackManager(false)->checkStateChanged();
    return true;
}
