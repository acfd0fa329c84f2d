#pragma once

#include "AudioValueCommand.h"

/// The volume of a block has changed.
class VXTLChangeVolumeCommand : public AudioValueCommand<double>
{
public:
    using AudioValueCommand::AudioValueCommand;

protected:
    void apply(QTLAudioEventFilter &filter, QMediaBlockChunk *block, double volume) const override
    {
        filter.setMediaVolume(block, volume, true);
    }
};
