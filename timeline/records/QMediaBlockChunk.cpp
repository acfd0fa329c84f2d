#include "QMediaBlockChunk.h"

#include "MediaDataClone.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QTLAudioController.h"
#include "QTLCombinerController.h"
#include "QTLKeyframeController.h"
#include "QTLMediaSignController.h"
#include "QTLMotionController.h"
#include "QTLSpeedRateController.h"
#include "QTLTransitionController.h"
#include "QTransitionBlockChunk.h"

#include <algorithm>

namespace {

constexpr char kReverseKey[] = "VXTL_MEDIA_REVERSE_KEY";

quint64 nextIdentity()
{
    static quint64 s_last = 0;
    return ++s_last;
}

qint64 lengthOfHeadAndTail(const QEffectController &effects)
{
    qint64 length = 0;
    for (const bool head : {true, false}) {
        if (const QEffectHeadTailChunk *effect = effects.getHeadTail(head))
            length += effect->getBlockDuration();
    }
    return length;
}

qint64 lengthOfTransitions(const QTLTransitionController &transitions)
{
    qint64 length = 0;
    for (const bool head : {true, false}) {
        if (const QTransitionBlockChunk *transition = transitions.getTransition(head))
            length += transition->getTransitionDuration();
    }
    return length;
}

}  // namespace

QMediaBlockChunk::QMediaBlockChunk()
    : m_identity(nextIdentity())
{
}

QMediaBlockChunk::~QMediaBlockChunk()
{
    // While these go, they may still ask the block for one another.
    m_effect.reset();
    m_audio.reset();
    m_transition.reset();
    m_motion.reset();
    m_combiner.reset();
}

qint64 QMediaBlockChunk::getMinimumDuration() const
{
    qint64 minimum = getMinimumDurationNoTrans();
    if (m_effect && !m_combinerParent && !m_effect->getRatioChangeEnable())
        minimum = std::max(minimum, lengthOfHeadAndTail(*m_effect));
    if (m_transition)
        minimum = std::max(minimum, lengthOfTransitions(*m_transition));
    return minimum;
}

qint64 QMediaBlockChunk::getMinimumDurationNoTrans() const
{
    return QTLMediaChunk::getMinimumDuration();
}

qint64 QMediaBlockChunk::getMinimumDurationNoEffect(bool withHeadTail) const
{
    const qint64 minimum = QTLMediaChunk::getMinimumDuration();
    return withHeadTail && m_effect ? std::max(minimum, lengthOfHeadAndTail(*m_effect)) : minimum;
}

bool QMediaBlockChunk::getIsRatioSpeed() const
{
    return m_combinerParent && (getMediaType() == MediaVideo || getMediaType() == MediaAudio);
}

QEffectController *QMediaBlockChunk::getEffectController()
{
    if (!m_effect) {
        m_effect = std::make_unique<QEffectController>();
        m_effect->setMediaChunk(this);
    }
    return m_effect.get();
}

QTLAudioController *QMediaBlockChunk::getAudioController()
{
    if (!m_audio)
        m_audio = std::make_unique<QTLAudioController>(this);
    return m_audio.get();
}

QTLTransitionController *QMediaBlockChunk::getTransitionController()
{
    if (!m_transition)
        m_transition = std::make_unique<QTLTransitionController>(this);
    return m_transition.get();
}

QTLMotionController *QMediaBlockChunk::getMotionController()
{
    if (!m_motion)
        m_motion = std::make_unique<QTLMotionController>(this);
    return m_motion.get();
}

QTLCombinerController *QMediaBlockChunk::getCombinerController()
{
    if (!m_combiner)
        m_combiner = std::make_unique<QTLCombinerController>(this);
    return m_combiner.get();
}

void QMediaBlockChunk::setReversed(bool reversed)
{
    setBoolValue(kReverseKey, reversed);
}

bool QMediaBlockChunk::isReversed() const
{
    return getBoolValue(kReverseKey);
}

void QMediaBlockChunk::copyBlockData(QMediaBlockChunk &source)
{
    if (&source == this)
        return;
    m_watermarkEnable = source.m_watermarkEnable;
    m_audioBgEnable = source.m_audioBgEnable;
    setBlockName(source.getBlockName());
    setBlockSpeed(source.getBlockSpeed());
    setBlockStartTime(source.getBlockStartTime());
    setBlockDuration(source.getBlockDuration());
    setBlockRightAppendLeng(source.getBlockRightAppendLeng());
    setReversed(source.isReversed());
    setBlockIcon(source.getBlockIcon(), false);
    setMediaType(source.getMediaType());
    setHaveAudioEnable(source.getHaveAudioEnable());
    setHaveVideoEnable(source.getHaveVideoEnable());
    setStretchEnable(source.stretchEnable());
    setTempRow(source.getTempRow());
    setTrimLeftTimeLeng(source.getTrimLeftTimeLeng());
    setTrimRightTimeLeng(source.getTrimRightTimeLeng());
    setVariant(source.getVariant());
    setSourceDoration(source.getSourceDuration());
    setLoopFileDuration(source.getLoopFileDuration());
    copyBlockAttribute(&source);
    setDurationRatio(source.getDurationRatio());
    setStartTimeRatio(source.getStartTimeRatio());
    copyControllers(source);
    cloneMediaData(*this, source);
}

/// Where neither block has a controller, there is nothing to copy and none is made.
void QMediaBlockChunk::copyControllers(QMediaBlockChunk &source)
{
    if (m_audioBgEnable && (source.m_audio || m_audio)) {
        const QTLAudioController &from = *source.getAudioController();
        QTLAudioController &to = *getAudioController();
        to.setFadeInTime(from.getFadeInTime(false));
        to.setFadeOutTime(from.getFadeOutTime(false));
        to.setAudioVolume(from.getAudioVolume(false));
    }
    if (source.m_effect)
        getEffectController()->copyEffectCtrlData(*source.m_effect);
    if (source.m_transition || m_transition)
        getTransitionController()->setSupportTransition(
            source.getTransitionController()->getSupportTransition());
    if (source.m_motion || m_motion) {
        QTLMotionController &from = *source.getMotionController();
        QTLMotionController &to = *getMotionController();
        to.setSupportMotion(from.getSupportMotion());
        from.effectAccepteTypeMgr()->copyListToMgr(to.effectAccepteTypeMgr());
    }
    if (source.speedRateControllerIfAny() || speedRateControllerIfAny()) {
        if (QTLSpeedRateController *speed = getSpeedRateController())
            speed->copySpeedRateData(source.getSpeedRateController());
    }
    if (source.signControllerIfAny() || signControllerIfAny())
        getSignController()->copySignData(source.getSignController());
    if (source.keyframeControllerIfAny() || keyframeControllerIfAny())
        getKeyframeController()->copyKeyframeData(source.getKeyframeController());
    if (source.m_combiner)
        getCombinerController()->copyCombinerData(source.m_combiner.get());
}
