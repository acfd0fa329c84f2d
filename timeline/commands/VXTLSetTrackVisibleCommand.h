#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QTrackItemChunk;
class QVXTimeLineWgt;

/// A track is about to be shown or hidden.
class VXTLSetTrackVisibleCommand : public VXTLBaseUndoCommand
{
public:
    VXTLSetTrackVisibleCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track, bool visible,
                               QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void apply(bool visible) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    bool m_before = false;
    bool m_after = false;
};
