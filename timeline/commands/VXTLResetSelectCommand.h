#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QVXTimeLineWgt;

/// Opens an edit that changes the selection: undo and redo leave nothing selected.
class VXTLResetSelectCommand : public VXTLBaseUndoCommand
{
public:
    explicit VXTLResetSelectCommand(QVXTimeLineWgt *timeline, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void deselectAll() const;

    QPointer<QVXTimeLineWgt> m_timeline;
};
