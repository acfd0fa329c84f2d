#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QTrackItemChunk;
class QVXTimeLineWgt;

/// A track is about to be locked or unlocked.
class VXTLSetTrackLockedCommand : public VXTLBaseUndoCommand
{
public:
    VXTLSetTrackLockedCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track, bool locked,
                              QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void apply(bool locked) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    bool m_before = false;
    bool m_after = false;
};
