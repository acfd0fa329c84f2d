#include "TLMediaMultiSpeed.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"
#include "SpeedSection.h"

#include <numeric>

TLMediaMultiSpeed TLMediaMultiSpeed::of(QMediaBlockChunk &block)
{
    QTLSpeedRateController *controller = enabledSpeedController(&block);
    return {controller ? controller->getMultiSpeedRate() : QList<QTLSpeedRateInfo>(),
            block.getCurrtTimeInfo()};
}

qint64 TLMediaMultiSpeed::playLength() const
{
    return std::accumulate(
        sections.begin(), sections.end(), qint64(0),
        [](qint64 sum, const QTLSpeedRateInfo &section) { return sum + section.playDuration; });
}
