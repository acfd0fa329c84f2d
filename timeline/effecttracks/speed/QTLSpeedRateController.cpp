#include "QTLSpeedRateController.h"

#include "QTLMediaChunk.h"

QTLSpeedRateController::QTLSpeedRateController(QTLMediaChunk *owner)
    : m_owner(owner)
{
}

QTLSpeedRateController::~QTLSpeedRateController() = default;

qint64 QTLSpeedRateController::getSrcTrimDuration() const
{
    return m_srcTrimDuration != 0 || !m_owner ? m_srcTrimDuration : m_owner->getBlockDuration();
}

qint64 QTLSpeedRateController::getSrcTrimStartTime() const
{
    return m_srcTrimStart;
}

qint64 QTLSpeedRateController::getSrcTrimRightTime() const
{
    return m_srcTrimRight;
}

bool QTLSpeedRateController::getIsSpeedEnable() const
{
    return m_owner && !m_owner->stretchEnable();
}

bool QTLSpeedRateController::getSpeedIsChange() const
{
    if (!getIsSpeedEnable() || m_sections.isEmpty())
        return false;
    return m_sections.size() > 1 || m_sections[0].sourceDuration != m_sections[0].playDuration;
}

void QTLSpeedRateController::setSrcTrimDuration(qint64 duration)
{
    m_srcTrimDuration = duration;
}

void QTLSpeedRateController::setSrcTrimStartTime(qint64 time)
{
    m_srcTrimStart = time;
}

void QTLSpeedRateController::setSrcTrimRightTime(qint64 time)
{
    m_srcTrimRight = time;
}

bool QTLSpeedRateController::isInitSpeedRate() const
{
    return !m_sections.isEmpty();
}

QList<QTLSpeedRateInfo> QTLSpeedRateController::getMultiSpeedRate()
{
    if (m_sections.isEmpty() && m_owner) {
        m_sections.append(
            {m_owner->getSourceDuration(), m_owner->getCurrtTimeInfo().mediaLength()});
    }
    return m_sections;
}

void QTLSpeedRateController::setMultiSpeedRate(const QList<QTLSpeedRateInfo> &sections)
{
    m_sections = sections;
}

qint64 QTLSpeedRateController::getSpeedRateTime()
{
    if (m_sections.isEmpty() && m_owner)
        m_sections.append({m_owner->getSourceDuration(), m_owner->getBlockDuration()});
    return m_sections.isEmpty() ? 0 : m_sections[0].playDuration;
}

void QTLSpeedRateController::setSpeedRateTime(qint64 duration)
{
    if (duration <= 0)
        return;
    if (!m_sections.isEmpty())
        m_sections[0].playDuration = duration;
    else if (m_owner)
        m_sections.append({m_owner->getSourceDuration(), duration});
}

qint64 QTLSpeedRateController::getSpeedRateAllTime() const
{
    qint64 sum = 0;
    for (const QTLSpeedRateInfo &section : m_sections)
        sum += section.playDuration;
    return sum > 0 || !m_owner ? sum : m_owner->getSourceDuration();
}

void QTLSpeedRateController::setSelectSection(qint64 start)
{
    m_selectSection = start;
}

qint64 QTLSpeedRateController::getSelectSection() const
{
    return m_selectSection;
}

void QTLSpeedRateController::synchroMediaTime()
{
    if (!m_owner)
        return;
    m_srcTrimDuration = m_owner->getTrimDuration();
    m_srcTrimStart = m_owner->getTrimStartTime();
    m_srcTrimRight = m_owner->getTrimRightTime();
}

void QTLSpeedRateController::copySpeedRateData(QTLSpeedRateController *source)
{
    if (!source)
        return;
    m_sections = source->getMultiSpeedRate();
    m_srcTrimStart = source->getSrcTrimStartTime();
    m_srcTrimDuration = source->m_srcTrimDuration;
    m_srcTrimRight = source->getSrcTrimRightTime();
}
