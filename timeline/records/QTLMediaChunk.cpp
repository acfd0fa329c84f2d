#include "QTLMediaChunk.h"

#include "QBaseMediaDataController.h"
#include "QTLBasePrivateCommonApi.h"
#include "QTLKeyframeController.h"
#include "QTLMediaSignController.h"
#include "QTLSpeedRateController.h"

QTLMediaChunk::QTLMediaChunk() = default;

QTLMediaChunk::~QTLMediaChunk()
{
    // While these go, they may still ask the block for one another.
    m_speedRate.reset();
    m_sign.reset();
    m_keyframe.reset();
    if (m_mediaData)
        m_mediaData->release();
}

// A new speed controller has no sections: it would answer with the duration and no trims.

qint64 QTLMediaChunk::getTrimDuration() const
{
    return m_speedRate ? m_speedRate->getSrcTrimDuration() : getBlockDuration();
}

qint64 QTLMediaChunk::getTrimStartTime() const
{
    if (m_speedRate)
        return m_speedRate->getSrcTrimStartTime();
    const bool trims = !stretchEnable() && !QTLBasePrivateCommonApi::getEditSpeedEnable();
    return trims ? getTrimLeftTimeLeng() : 0;
}

qint64 QTLMediaChunk::getTrimRightTime() const
{
    if (m_speedRate)
        return m_speedRate->getSrcTrimRightTime();
    const bool trims = !stretchEnable() && !QTLBasePrivateCommonApi::getEditSpeedEnable();
    return trims ? getTrimRightTimeLeng() : 0;
}

QTLSpeedRateController *QTLMediaChunk::getSpeedRateController()
{
    if (!m_speedRate && QTLBasePrivateCommonApi::getEditSpeedEnable())
        m_speedRate = std::make_unique<QTLSpeedRateController>(this);
    return m_speedRate.get();
}

QTLMediaSignController *QTLMediaChunk::getSignController()
{
    if (!m_sign)
        m_sign = std::make_unique<QTLMediaSignController>(this);
    return m_sign.get();
}

QTLKeyframeController *QTLMediaChunk::getKeyframeController()
{
    if (!m_keyframe)
        m_keyframe = std::make_unique<QTLKeyframeController>(this);
    return m_keyframe.get();
}

void QTLMediaChunk::setMediaDataController(QBaseMediaDataController *controller)
{
    // In this order, the block's own controller survives being given again.
    if (controller)
        controller->addRef();
    if (m_mediaData)
        m_mediaData->release();
    m_mediaData = controller;
}

void *QTLMediaChunk::getMediaData() const
{
    return m_mediaData ? m_mediaData->mediaData() : nullptr;
}
