#pragma once

#include "QTimeSignInfo.h"
#include "VXTLBaseMediaSignCommand.h"

/// A marker was added to a block.
class VXTLAddMediaSignCommand : public VXTLBaseMediaSignCommand
{
public:
    VXTLAddMediaSignCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block,
                            const QTimeSignInfo *sign, QUndoCommand *parent);

    void undo() override;
    void redo() override;

protected:
    void putBack() const;
    void takeAway() const;

private:
    QTimeSignInfo m_sign;
};
