#pragma once

#include "TrackValueCommand.h"

/// A track is about to become the spare empty track, or an ordinary one.
class VXTLSetTrackEmptyCommand : public TrackValueCommand<bool>
{
public:
    VXTLSetTrackEmptyCommand(QVXTimeLineWgt *timeline, const QTrackItemChunk *track, bool empty,
                             QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

protected:
    void apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track, const bool &empty) override;
};
