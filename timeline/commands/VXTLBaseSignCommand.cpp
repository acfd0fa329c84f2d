#include "VXTLBaseSignCommand.h"

#include "QTimeSignView.h"
#include "UndoPause.h"

VXTLBaseSignCommand::VXTLBaseSignCommand(QTimeSignView *view, const QTimeSignInfo *sign,
                                         QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_view(sign ? view : nullptr)
    , m_sign(sign ? sign->unselected() : QTimeSignInfo())
{
}

void VXTLBaseSignCommand::putBack() const
{
    if (!m_view)
        return;
    const UndoPause pause(m_view->undoManager());
    m_view->addSign(m_sign);
}

void VXTLBaseSignCommand::takeAway() const
{
    if (!m_view)
        return;
    const UndoPause pause(m_view->undoManager());
    m_view->removeSign(m_view->findSign(m_sign));
}

void VXTLBaseSignCommand::change(const QTimeSignInfo &from, const QTimeSignInfo &to) const
{
    if (!m_view)
        return;
    const UndoPause pause(m_view->undoManager());
    m_view->changeSingInfo(m_view->findSign(from), to);
}
