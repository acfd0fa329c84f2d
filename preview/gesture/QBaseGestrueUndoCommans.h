#pragma once

#include "QBaseUndoCommands.h"

/// Base of the commands for edits on the picture.
class QBaseGestrueUndoCommans : public QBaseUndoCommands
{
public:
    using QBaseUndoCommands::QBaseUndoCommands;
};
