#pragma once

#include "TrackValueCommand.h"

/// A track is about to be locked or unlocked.
class VXTLSetTrackLockedCommand : public TrackValueCommand<bool>
{
public:
    VXTLSetTrackLockedCommand(QVXTimeLineWgt *timeline, const QTrackItemChunk *track, bool locked,
                              QUndoCommand *parent = nullptr);

protected:
    void apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track, const bool &locked) override;
};
