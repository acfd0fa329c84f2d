#include "KeyframeRecord.h"

#include "BlockTimes.h"
#include "QKeyframeChunk.h"
#include "QTLKeyframeEventFilter.h"
#include "QTrackView.h"

KeyframeRecord::KeyframeRecord(const QKeyframeChunk *keyframe)
    : m_copy(keyframe ? std::make_unique<QKeyframeChunk>(*keyframe) : nullptr)
{
}

KeyframeRecord::~KeyframeRecord() = default;

void KeyframeRecord::putBack(QTrackView &view, QMediaBlockChunk *block) const
{
    if (!m_copy)
        return;
    view.keyframeFilter()->restoreKeyframe(block, *m_copy);
    view.changeBkChunkCheck(block, kCheckSelected);
}

void KeyframeRecord::takeAway(QTrackView &view, QMediaBlockChunk *block) const
{
    if (m_copy)
        view.keyframeFilter()->removeKeyframeInfo(block, m_copy->getKeyframeTime());
}
