#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// A block was selected or deselected.
class VXTLSetMediaCheckCommand : public VXTLBaseUndoCommand
{
public:
    VXTLSetMediaCheckCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block, bool select,
                             QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void select(bool select) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    quint64 m_identity = 0;
    int m_childIndex = -1;  // where no block has the identity
    bool m_select;
};
