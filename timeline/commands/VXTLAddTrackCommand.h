#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QVXTimeLineWgt;

/// A track was inserted at a source row.
class VXTLAddTrackCommand : public VXTLBaseUndoCommand
{
public:
    VXTLAddTrackCommand(QVXTimeLineWgt *timeline, int row, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row;
};
