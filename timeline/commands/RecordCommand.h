#pragma once

#include "QVXTLUndoManager.h"
#include "VXTLBaseUndoCommand.h"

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

/// Takes over the record of one move of a gesture and pushes it, with or without a bracket; as a
/// rule it merges into the one before, which deletes it. Until the gesture ends its first record is
/// the current command, of which all that is nested becomes a part.
inline void pushGestureCommand(QVXTLUndoManager *manager, VXTLBaseUndoCommand *command)
{
    if (!manager || !manager->undoStack()) {
        delete command;
        return;
    }
    const std::weak_ptr<const void> life = command->life();
    manager->undoStack()->push(command);
    if (!manager->currtCommand() && !life.expired())
        manager->setCurrtCommand(command);
}
