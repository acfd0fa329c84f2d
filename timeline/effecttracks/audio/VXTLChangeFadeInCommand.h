#pragma once

#include "AudioValueCommand.h"

/// The fade-in of a block has another length, in microseconds.
class VXTLChangeFadeInCommand : public AudioValueCommand<qint64>
{
public:
    using AudioValueCommand::AudioValueCommand;

protected:
    void apply(QTLAudioEventFilter &filter, QMediaBlockChunk *block, qint64 duration) const override
    {
        filter.setMediaFadeInTime(block, duration, true);
    }
};
