#pragma once

#include "QTimeSignInfo.h"
#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QTimeSignView;

/// Base of the commands for markers of the timeline. They keep copies and find a marker again by
/// its time and texts. Without a view or marker they do nothing.
class VXTLBaseSignCommand : public VXTLBaseUndoCommand
{
public:
    VXTLBaseSignCommand(QTimeSignView *view, const QTimeSignInfo *sign, QUndoCommand *parent);

protected:
    void putBack() const;
    void takeAway() const;
    void change(const QTimeSignInfo &from, const QTimeSignInfo &to) const;

private:
    QPointer<QTimeSignView> m_view;
    QTimeSignInfo m_sign;
};
