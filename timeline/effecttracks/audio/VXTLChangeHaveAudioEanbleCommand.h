#pragma once

#include "AudioValueCommand.h"

/// A block has lost its sound, or got it back.
class VXTLChangeHaveAudioEanbleCommand : public AudioValueCommand<bool>
{
public:
    using AudioValueCommand::AudioValueCommand;

protected:
    void apply(QTLAudioEventFilter &filter, QMediaBlockChunk *block, bool enable) const override
    {
        filter.changeMediaAudioEnable(block, enable, false);
    }
};
