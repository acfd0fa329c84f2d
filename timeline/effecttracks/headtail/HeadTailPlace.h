#pragma once

#include "QBaseUndoCommands.h"

class QEffectHeadTailChunk;

/// One end of a block: by this a command finds a head or tail effect again.
class HeadTailPlace
{
public:
    /// Without a timeline, or for an effect of no block, it is no place and finds nothing.
    HeadTailPlace(const QVXTimeLineWgt *timeline, const QEffectHeadTailChunk *effect);

    bool isValid() const { return m_block.identity != 0; }
    // Null when there is none now, or no timeline.
    QMediaBlockChunk *block(const QVXTimeLineWgt *timeline) const;
    QEffectHeadTailChunk *effect(const QVXTimeLineWgt *timeline) const;

private:
    VXTLMediaChunkInfo m_block;
    bool m_head;
};
