#include "PolicySupport.h"

#include "QTLMediaChunk.h"

bool TL::isEffectSupported(PolicySupport policy, const QTLMediaChunk *block)
{
    if (!block)
        return false;
    if (policy == SupportByMediaType)
        return (block->getMediaType() & ~(MediaAudio | MediaText | MediaPlain)) != 0;
    return policy == SupportAlways;
}
