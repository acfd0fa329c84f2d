#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QTrackItemChunk;
class QVXTimeLineWgt;

/// A track is about to become the spare empty track, or an ordinary one.
class VXTLSetTrackEmptyCommand : public VXTLBaseUndoCommand
{
public:
    VXTLSetTrackEmptyCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track, bool empty,
                             QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void apply(bool empty) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    bool m_before = false;
    bool m_after = false;
};
