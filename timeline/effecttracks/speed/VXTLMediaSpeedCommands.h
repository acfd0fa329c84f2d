#pragma once

#include "TLMediaTimeSpeed.h"
#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// The speed of a block, and with it its times, is about to change.
class VXTLMediaSpeedCommands : public VXTLBaseUndoCommand
{
public:
    VXTLMediaSpeedCommands(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                           const TLMediaTimeSpeed &after, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    /// False when no block has the times of `from`.
    bool change(const TLMediaTimeSpeed &from, const TLMediaTimeSpeed &to) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    quint64 m_identity = 0;
    int m_check = 0;
    TLMediaTimeSpeed m_before;
    TLMediaTimeSpeed m_after;
};
