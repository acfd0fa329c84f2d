#include "TLMediaMultiSpeed.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"
#include "SpeedSection.h"

TLMediaMultiSpeed TLMediaMultiSpeed::of(QMediaBlockChunk &block)
{
    QTLSpeedRateController *controller = enabledSpeedController(&block);
    return {controller ? controller->getMultiSpeedRate() : QList<QTLSpeedRateInfo>(),
            block.getCurrtTimeInfo()};
}
