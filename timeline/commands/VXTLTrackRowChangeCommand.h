#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QVXTimeLineWgt;

/// A track moved from one sorted row to another.
class VXTLTrackRowChangeCommand : public VXTLBaseUndoCommand
{
public:
    VXTLTrackRowChangeCommand(QVXTimeLineWgt *timeline, int fromRow, int toRow,
                              QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void move(int fromRow, int toRow) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_fromRow;
    int m_toRow;
};
