#include "QTLSpeedRateEventFilter.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TLMediaMultiSpeed.h"
#include "TLMediaTimeSpeed.h"

#include <algorithm>

namespace {

constexpr qint64 s_shortestSource = 1000;

/// The controller of a block whose speed can be edited, else null.
QTLSpeedRateController *enabledController(QMediaBlockChunk *block)
{
    QTLSpeedRateController *controller =
        block && !block->stretchEnable() ? block->getSpeedRateController() : nullptr;
    return controller && controller->getIsSpeedEnable() ? controller : nullptr;
}

/// How much source a stretch of a section's play time stands for.
qint64 sourceOf(const QTLSpeedRateInfo &section, qint64 playTime)
{
    if (playTime <= 0 || section.sourceDuration < 1)
        return 0;
    if (playTime == section.playDuration)
        return section.sourceDuration;
    if (section.sourceDuration == section.playDuration)
        return playTime;
    return qint64(double(playTime) *
                  (double(section.sourceDuration) / double(section.playDuration)));
}

void setTimes(QMediaBlockChunk &block, const VXTLMediaTimeInfo &info)
{
    block.setBlockDuration(info.duration);
    block.setBlockStartTime(info.start);
    block.setTrimLeftTimeLeng(info.trimLeft);
    block.setTrimRightTimeLeng(info.trimRight);
}

}  // namespace

QTLSpeedRateEventFilter::QTLSpeedRateEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

QTLSpeedRateEventFilter::~QTLSpeedRateEventFilter() = default;

void QTLSpeedRateEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (final && block == m_selectedBlock)
        m_selectedBlock = nullptr;
}

bool QTLSpeedRateEventFilter::initMediaMultiSpeedData(QMediaBlockChunk *block,
                                                      QList<QTLSpeedRateInfo> &sections)
{
    QTLSpeedRateController *controller = enabledController(block);
    if (!controller)
        return false;
    if (block->getSourceDuration() == 0) {
        qWarning("QTLSpeedRateEventFilter::initMediaSpeedData file Duration is 0!");
        return false;
    }
    if (sections.isEmpty())
        sections = controller->getMultiSpeedRate();

    const qint64 visibleStart = block->getTrimLeftTimeLeng();
    const qint64 visibleEnd = visibleStart + block->getBlockDuration();
    const qint64 wholeEnd = visibleEnd + block->getTrimRightTimeLeng();
    qint64 hiddenLeft = 0;
    qint64 hiddenRight = 0;
    qint64 start = 0;
    for (const QTLSpeedRateInfo &section : qAsConst(sections)) {
        const qint64 end = start + section.playDuration;
        hiddenLeft += sourceOf(section, std::min(end, visibleStart) - start);
        // What lies beyond the right trim was appended and has no source.
        if (start < wholeEnd && visibleEnd < wholeEnd)
            hiddenRight += sourceOf(section, end - std::max(start, visibleEnd));
        start = end;
    }
    controller->setMultiSpeedRate(sections);
    controller->setSrcTrimStartTime(hiddenLeft);
    controller->setSrcTrimDuration(
        std::max(block->getSourceDuration() - hiddenLeft - hiddenRight, s_shortestSource));
    controller->setSrcTrimRightTime(hiddenRight);
    return true;
}

bool QTLSpeedRateEventFilter::addSpeedInfo(QMediaBlockChunk *, qint64, bool)
{
    return false;
}

bool QTLSpeedRateEventFilter::restoreMediaSpeedInfo(QMediaBlockChunk *, qint64)
{
    return false;
}

bool QTLSpeedRateEventFilter::changeChunkSpeedInfo(QMediaBlockChunk *, qint64, qint64)
{
    return false;
}

bool QTLSpeedRateEventFilter::deleteMediaSpeed(QMediaBlockChunk *, qint64)
{
    return false;
}

bool QTLSpeedRateEventFilter::setMediaSpeedDuration(QMediaBlockChunk *, qint64, qint64)
{
    return false;
}

bool QTLSpeedRateEventFilter::getMediaSpeedForPos(const QPoint &, QMediaBlockChunk **, qint64 &,
                                                  qint64 &, qint64 &) const
{
    return false;
}

void QTLSpeedRateEventFilter::refreshMediaMultiSpeedInfo(QMediaBlockChunk *block,
                                                         const TLMediaMultiSpeed *record)
{
    if (!block || !record)
        return;
    setTimes(*block, record->timeInfo);
    if (QTLSpeedRateController *controller = block->getSpeedRateController())
        controller->setMultiSpeedRate(record->sections);
    announceSpeed(block);
}

void QTLSpeedRateEventFilter::refreshMediaSpeedTimeInfo(QMediaBlockChunk *block,
                                                        const TLMediaTimeSpeed *record)
{
    if (!block || !record)
        return;
    setTimes(*block, record->timeInfo);
    if (QTLSpeedRateController *controller = block->getSpeedRateController())
        controller->setSpeedRateTime(record->speedTime);
    announceSpeed(block);
}

void QTLSpeedRateEventFilter::mediaOperatedTrimChange(QMediaBlockChunk *block, int operate)
{
    QTLSpeedRateController *controller = enabledController(block);
    if (!controller || (operate != BlockLeftChanged && operate != BlockRightChanged))
        return;
    QList<QTLSpeedRateInfo> sections = controller->getMultiSpeedRate();
    initMediaMultiSpeedData(block, sections);
}

void QTLSpeedRateEventFilter::announceSpeed(QMediaBlockChunk *block)
{
    if (QTrackManager *tracks = trackView()->trackManager()) {
        emit tracks->emitSpeedMultiChange(block);
        tracks->updateMaxTime(-1);
    }
    trackView()->viewport()->update();
}
