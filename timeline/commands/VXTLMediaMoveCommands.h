#pragma once

#include "BlockMove.h"
#include "VXTLBaseUndoCommand.h"

#include <QPointer>

#include <vector>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// Blocks that a gesture moved or trimmed, from the press of the mouse to now. One is pushed for
/// each step of the gesture; those with the same gesture id merge into one.
class VXTLMediaMoveCommands : public VXTLBaseUndoCommand
{
public:
    VXTLMediaMoveCommands(QVXTimeLineWgt *timeline, const std::vector<QMediaBlockChunk *> &blocks,
                          int operate, unsigned int gestureId, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
    int id() const override;
    bool mergeWith(const QUndoCommand *other) override;

private:
    bool move(bool forward) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    std::vector<BlockMove> m_moves;
    int m_operate;
    int m_gestureId;
};
