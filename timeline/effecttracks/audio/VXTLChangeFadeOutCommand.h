#pragma once

#include "VXTLChangeFadeInCommand.h"

/// The fade-out of a block has another length, in microseconds.
class VXTLChangeFadeOutCommand : public VXTLChangeFadeInCommand
{
public:
    using VXTLChangeFadeInCommand::VXTLChangeFadeInCommand;

protected:
    void apply(QTLAudioEventFilter &filter, QMediaBlockChunk *block, qint64 duration) const override
    {
        filter.setMediaFadeOutTime(block, duration, true);
    }
};
