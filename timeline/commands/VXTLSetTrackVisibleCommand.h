#pragma once

#include "TrackValueCommand.h"

/// A track is about to be shown or hidden.
class VXTLSetTrackVisibleCommand : public TrackValueCommand<bool>
{
public:
    VXTLSetTrackVisibleCommand(QVXTimeLineWgt *timeline, const QTrackItemChunk *track, bool visible,
                               QUndoCommand *parent = nullptr);

protected:
    void apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track, const bool &visible) override;
};
