#pragma once

#include "VXTLBaseUndoCommand.h"
#include "VXTLMediaTimeInfo.h"

#include <QPointer>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// The times of a block changed. `operate` says which, as `QTrackManager::blockMoveOperated` tells
/// it.
class VXTLMediaTimeChangeCommand : public VXTLBaseUndoCommand
{
public:
    VXTLMediaTimeChangeCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                               const VXTLMediaTimeInfo &before, const VXTLMediaTimeInfo &after,
                               int operate, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    /// False when no block has the times of `from`.
    bool change(const VXTLMediaTimeInfo &from, const VXTLMediaTimeInfo &to) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    quint64 m_identity = 0;
    VXTLMediaTimeInfo m_before;
    VXTLMediaTimeInfo m_after;
    int m_operate;
};
