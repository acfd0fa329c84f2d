#pragma once

#include "QTimeSignInfo.h"
#include "VXTLBaseMediaSignCommand.h"

/// Texts or time of a marker on a block were changed.
class VXTLMediaSignChangeCommand : public VXTLBaseMediaSignCommand
{
public:
    VXTLMediaSignChangeCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block,
                               const QTimeSignInfo &oldInfo, const QTimeSignInfo &newInfo,
                               QUndoCommand *parent);

    void undo() override;
    void redo() override;

private:
    void change(const QTimeSignInfo &from, const QTimeSignInfo &to) const;

    QTimeSignInfo m_old;
    QTimeSignInfo m_new;
};
