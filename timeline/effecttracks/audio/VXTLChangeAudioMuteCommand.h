#pragma once

#include "AudioValueCommand.h"

/// A block was muted or unmuted.
class VXTLChangeAudioMuteCommand : public AudioValueCommand<bool>
{
public:
    using AudioValueCommand::AudioValueCommand;

protected:
    void apply(QTLAudioEventFilter &filter, QMediaBlockChunk *block, bool mute) const override
    {
        filter.changeAudioMute(block, mute, true, false);
    }
};
