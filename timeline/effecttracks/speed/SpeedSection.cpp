#include "SpeedSection.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"

#include <algorithm>

QTLSpeedRateController *enabledSpeedController(QMediaBlockChunk *block)
{
    return block && !block->stretchEnable() ? block->getSpeedRateController() : nullptr;
}

SpeedSection::SpeedSection(const QBaseTrackChunk &block, qint64 sectionStart,
                           const QTLSpeedRateInfo &info)
    : QTLSpeedRateInfo(info)
    , start(sectionStart)
{
    const qint64 from = std::max(start, block.getTrimLeftTimeLeng());
    const qint64 to = std::min(end(), block.getTrimLeftTimeLeng() + block.getBlockDuration());
    if (from >= to)
        return;
    hiddenLeft = from - start;
    visible = to - from;
    hiddenRight = end() - to;
}

std::vector<SpeedSection> SpeedSection::allOf(QMediaBlockChunk *block)
{
    std::vector<SpeedSection> sections;
    QTLSpeedRateController *controller = enabledSpeedController(block);
    if (!controller)
        return sections;
    const QList<QTLSpeedRateInfo> infos = controller->getMultiSpeedRate();
    for (const QTLSpeedRateInfo &info : infos) {
        SpeedSection section(*block, sections.empty() ? 0 : sections.back().end(), info);
        section.index = int(sections.size());
        sections.push_back(section);
    }
    return sections;
}

std::optional<SpeedSection> SpeedSection::at(QMediaBlockChunk *block, qint64 time)
{
    for (const SpeedSection &section : allOf(block)) {
        if (section.start <= time && time < section.end())
            return section;
    }
    return std::nullopt;
}

qint64 SpeedSection::sourceOf(qint64 playTime) const
{
    if (playTime <= 0 || isFreezeFrame())
        return 0;
    if (playTime == playDuration)
        return sourceDuration;
    if (sourceDuration == playDuration)
        return playTime;
    return qint64(double(playTime) * (double(sourceDuration) / double(playDuration)));
}
