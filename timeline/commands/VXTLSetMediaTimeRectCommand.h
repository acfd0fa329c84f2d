#pragma once

#include "BlockMove.h"
#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QVXTimeLineWgt;

/// A block was moved, perhaps to another track.
class VXTLSetMediaTimeRectCommand : public VXTLBaseUndoCommand
{
public:
    VXTLSetMediaTimeRectCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                const TLMediaTimeRect &before, int operate,
                                QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    QPointer<QVXTimeLineWgt> m_timeline;
    BlockMove m_move;
    int m_operate;
};
