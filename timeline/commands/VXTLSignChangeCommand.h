#pragma once

#include "VXTLBaseSignCommand.h"

/// Texts or time of a marker were changed.
class VXTLSignChangeCommand : public VXTLBaseSignCommand
{
public:
    VXTLSignChangeCommand(QTimeSignView *view, const QTimeSignInfo *sign,
                          const QTimeSignInfo &oldInfo, const QTimeSignInfo &newInfo,
                          QUndoCommand *parent);

    void undo() override;
    void redo() override;

private:
    QTimeSignInfo m_old;
    QTimeSignInfo m_new;
};
