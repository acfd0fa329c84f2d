#include "SpeedCommandBlock.h"

#include "QBaseUndoCommands.h"
#include "QMediaBlockChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

namespace {

/// The noted block on whatever row, if it has these times. Another stands in only when it is gone.
QMediaBlockChunk *findBlock(const QVXTimeLineWgt *timeline, const VXTLMediaChunkInfo &info,
                            qint64 duration)
{
    QMediaBlockChunk *block = TimelineAccess::blockOf(timeline, info, duration);
    const bool fits = block && block->getBlockStartTime() == info.blockStart &&
                      block->getBlockDuration() == duration;
    return fits ? block : nullptr;
}

}  // namespace

SpeedCommandBlock::SpeedCommandBlock(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block)
    : m_timeline(timeline)
    // What is dragged in is recorded where it is dropped, if it is.
    , m_row(block && !block->isDraggedIn() ? TimelineAccess::rowOfBlock(timeline, block) : -1)
    , m_identity(block ? block->identity() : 0)
    , m_check(block ? block->GetCheck() : 0)
{
}

bool SpeedCommandBlock::change(const VXTLMediaTimeInfo &times, bool restoreCheck,
                               const Change &apply) const
{
    QMediaBlockChunk *block =
        isValid() ? findBlock(m_timeline, {m_row, times.start, m_identity}, times.duration)
                  : nullptr;
    if (!block)
        return false;
    const UndoPause pause(m_timeline->undoManager());
    if (restoreCheck)
        block->SetCheck(m_check);
    apply(*m_timeline->trackViewView()->speedRateFilter(), block);
    m_timeline->trackManager(false)->checkStateChanged();
    return true;
}
