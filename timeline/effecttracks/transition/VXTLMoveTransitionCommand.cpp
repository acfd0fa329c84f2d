#include "VXTLMoveTransitionCommand.h"

#include "BlockTimes.h"
#include "QVXTLUndoManager.h"
#include "TimelineAccess.h"

VXTLMoveTransitionCommand::VXTLMoveTransitionCommand(QVXTimeLineWgt *timeline,
                                                     QTransitionBlockChunk *transition,
                                                     qint64 oldDuration, qint64 newDuration,
                                                     int gestureId, QUndoCommand *parent)
    : VXTLTrimTransitionCommand(timeline, transition, newDuration, parent)
    , m_gestureId(gestureId)
{
    m_before.duration = oldDuration;
    m_checkAfter = kCheckSelected;
    setMergeWithType(QStringLiteral("TransitionMove"));
    setText(QStringLiteral("Move Transition Command"));
}

void VXTLMoveTransitionCommand::undo()
{
    if (!timeline())
        return;
    TimelineAccess::deselectAll(*timeline());
    QUndoCommand::undo();
    VXTLTrimTransitionCommand::undo();
}

void VXTLMoveTransitionCommand::redo()
{
    if (!canRedo() || !timeline())
        return;
    PrintCommands(QStringLiteral("VXTLMoveTransitionCommand->redo-------------->"));
    QUndoCommand::redo();
    TimelineAccess::deselectAll(*timeline());
    VXTLTrimTransitionCommand::redo();
}

bool VXTLMoveTransitionCommand::mergeWith(const QUndoCommand *other)
{
    const auto *newer = dynamic_cast<const VXTLMoveTransitionCommand *>(other);
    if (!newer || newer->id() != id() || newer->mergeWithType() != mergeWithType() ||
        m_before.isEmpty())
        return false;
    m_newDuration = newer->m_newDuration;
    return true;
}
