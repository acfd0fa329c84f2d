#pragma once

#include "QVXTLUndoManager.h"

#include <utility>

/// The manager records now: a bracket is open, recording is on and there is a stack.
inline bool isRecording(const QVXTLUndoManager *manager)
{
    return manager && manager->isBeginUndoEvents() && manager->undoStack();
}

/// Makes `Command(arguments..., nullptr)` and pushes it, if the manager records.
template <class Command, class... Arguments>
void pushCommand(QVXTLUndoManager *manager, Arguments &&...arguments)
{
    if (isRecording(manager))
        manager->undoStack()->push(new Command(std::forward<Arguments>(arguments)..., nullptr));
}

/// The same, but while a gesture has its command (`currtCommand`) the new one becomes its child,
/// to be undone and redone with it.
template <class Command, class... Arguments>
void nestCommand(QVXTLUndoManager *manager, Arguments &&...arguments)
{
    if (!isRecording(manager))
        return;
    if (QUndoCommand *parent = manager->currtCommand())
        (new Command(std::forward<Arguments>(arguments)..., parent))->setFirstHaveRedo();
    else
        manager->undoStack()->push(new Command(std::forward<Arguments>(arguments)..., nullptr));
}
