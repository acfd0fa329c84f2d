#include "HeadTailPlace.h"

#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLHeadTailManager.h"
#include "TimelineAccess.h"

HeadTailPlace::HeadTailPlace(const QVXTimeLineWgt *timeline, const QEffectHeadTailChunk *effect)
    : m_block(QBaseUndoCommands::mediaInfo(timeline, QTLHeadTailManager::blockOf(effect)))
    , m_head(effect && effect->getIsHeadHeadTail())
{
}

QMediaBlockChunk *HeadTailPlace::block(const QVXTimeLineWgt *timeline) const
{
    return isValid() ? TimelineAccess::blockOf(timeline, m_block) : nullptr;
}

QEffectHeadTailChunk *HeadTailPlace::effect(const QVXTimeLineWgt *timeline) const
{
    const QMediaBlockChunk *found = block(timeline);
    const QEffectController *effects = found ? found->effectControllerIfAny() : nullptr;
    return effects ? effects->getHeadTail(m_head) : nullptr;
}
