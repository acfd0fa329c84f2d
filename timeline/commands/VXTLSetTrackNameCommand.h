#pragma once

#include "TrackValueCommand.h"

#include <string>

/// A track is about to get another name.
class VXTLSetTrackNameCommand : public TrackValueCommand<std::string>
{
public:
    VXTLSetTrackNameCommand(QVXTimeLineWgt *timeline, const QTrackItemChunk *track,
                            const QString &name, QUndoCommand *parent = nullptr);

protected:
    void apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track, const std::string &name) override;
};
