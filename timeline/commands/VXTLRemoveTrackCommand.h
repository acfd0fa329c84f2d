#pragma once

#include "VXTLBaseUndoCommand.h"
#include "VXTLTrackInfo.h"

#include <QPointer>

class QTrackItemChunk;
class QVXTimeLineWgt;

/// A track is removed. Made while it still exists, but after its blocks were removed, each with a
/// command of its own.
class VXTLRemoveTrackCommand : public VXTLBaseUndoCommand
{
public:
    VXTLRemoveTrackCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track,
                           QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    VXTLTrackInfo m_info;
};
