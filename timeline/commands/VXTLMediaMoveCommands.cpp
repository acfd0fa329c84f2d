#include "VXTLMediaMoveCommands.h"

#include "QMediaBlockChunk.h"
#include "QTrackManager.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "TimelineBatch.h"

VXTLMediaMoveCommands::VXTLMediaMoveCommands(QVXTimeLineWgt *timeline,
                                             const std::vector<QMediaBlockChunk *> &blocks,
                                             int operate, unsigned int gestureId,
                                             QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(timeline)
    , m_operate(operate)
    , m_gestureId(int(gestureId))
{
    setMergeWithType(QStringLiteral("MediaType"));
    if (!timeline)
        return;
    m_moves.reserve(blocks.size());
    int pressRow = -1;  // blocks come row by row
    int sourceRow = -1;
    for (const QMediaBlockChunk *block : blocks) {
        if (block->getPressUndoRow() != pressRow) {
            pressRow = block->getPressUndoRow();
            sourceRow = timeline->sortToSourceIndex(pressRow);
        }
        m_moves.push_back(
            {block->identity(),
             block->GetCheck(),
             {sourceRow, block->getPressUndoValue()},
             {TimelineAccess::rowOfBlock(timeline, block), block->getCurrtTimeInfo()}});
    }
    setText(QObject::tr("operate Media MoveCommands :%1").arg(operate));
}

void VXTLMediaMoveCommands::undo()
{
    PrintCommands(QStringLiteral("VXTLMediaMoveCommands->undo-------------->"));
    if (move(false))
        QUndoCommand::undo();
}

void VXTLMediaMoveCommands::redo()
{
    if (!canRedo())
        return;
    PrintCommands(QStringLiteral("VXTLMediaMoveCommands->redo-------------->"));
    if (!m_timeline)
        return;
    QUndoCommand::redo();
    move(true);
}

int VXTLMediaMoveCommands::id() const
{
    return m_gestureId;
}

bool VXTLMediaMoveCommands::mergeWith(const QUndoCommand *other)
{
    const auto *newer = dynamic_cast<const VXTLMediaMoveCommands *>(other);
    if (!newer || newer->id() != id() || newer->mergeWithType() != mergeWithType())
        return false;
    m_moves = newer->m_moves;
    return true;
}

bool VXTLMediaMoveCommands::move(bool forward) const
{
    if (!m_timeline)
        return false;
    const TimelineBatch batch(m_timeline->trackManager(false));
    TimelineAccess::deselectAll(*m_timeline);
    if (!BlockMove::applyAll(m_moves, *m_timeline, forward, m_operate))
        return false;
    m_timeline->trackManager(false)->checkStateChanged();
    return true;
}
