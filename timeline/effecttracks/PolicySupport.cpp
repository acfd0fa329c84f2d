#include "PolicySupport.h"

#include "QMediaBlockChunk.h"
#include "QTLKeyframeController.h"
#include "QTLMotionController.h"
#include "QTLTransitionController.h"

bool TL::isEffectSupported(PolicySupport policy, const QTLMediaChunk *block)
{
    if (!block)
        return false;
    if (policy == SupportByMediaType)
        return (block->getMediaType() & ~(MediaAudio | MediaText | MediaPlain)) != 0;
    return policy == SupportAlways;
}

bool TL::takesTransitions(const QMediaBlockChunk *block)
{
    const QTLTransitionController *own = block ? block->transitionControllerIfAny() : nullptr;
    return own ? own->isSupportTransition() : isEffectSupported(SupportByMediaType, block);
}

bool TL::takesMotions(const QMediaBlockChunk *block)
{
    const QTLMotionController *own = block ? block->motionControllerIfAny() : nullptr;
    return own ? own->isSupportMotion() : isEffectSupported(SupportByMediaType, block);
}

bool TL::takesMotion(const QMediaBlockChunk *block, int effectType)
{
    QTLMotionController *own = block ? block->motionControllerIfAny() : nullptr;
    return own && own->isSupportMotion() && own->effectAccepteTypeMgr()->findType(effectType);
}

bool TL::takesKeyframes(const QMediaBlockChunk *block)
{
    const QTLKeyframeController *own = block ? block->keyframeControllerIfAny() : nullptr;
    return own ? own->isSupportKeyframe() : isEffectSupported(SupportByMediaType, block);
}

bool TL::takesHeadTail(const QMediaBlockChunk *block)
{
    return block && (block->getMediaType() & ~MediaAudio) != 0;
}

bool TL::takesHeadTail(const QMediaBlockChunk *block, int mediaTypes)
{
    return takesHeadTail(block) && (block->getMediaType() & mediaTypes) != 0;
}
