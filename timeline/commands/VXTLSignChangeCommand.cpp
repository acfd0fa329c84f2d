#include "VXTLSignChangeCommand.h"

VXTLSignChangeCommand::VXTLSignChangeCommand(QTimeSignView *view, const QTimeSignInfo *sign,
                                             const QTimeSignInfo &oldInfo,
                                             const QTimeSignInfo &newInfo, QUndoCommand *parent)
    : VXTLBaseSignCommand(view, sign, parent)
    , m_old(oldInfo)
    , m_new(newInfo)
{
}

void VXTLSignChangeCommand::undo()
{
    change(m_new, m_old);
}

void VXTLSignChangeCommand::redo()
{
    if (canRedo())
        change(m_old, m_new);
}
