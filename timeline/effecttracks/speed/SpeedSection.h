#pragma once

#include "QTLSpeedRateInfo.h"

#include <QList>

#include <optional>
#include <vector>

class QBaseTrackChunk;
class QMediaBlockChunk;
class QTLSpeedRateController;

/// The controller of a block whose speed can be edited, else null. Text blocks get none.
QTLSpeedRateController *enabledSpeedController(QMediaBlockChunk *block);

/// A speed section in its place, as the trims of its block divide it. Play times in microseconds.
struct SpeedSection : QTLSpeedRateInfo
{
    SpeedSection(const QBaseTrackChunk &block, qint64 sectionStart, const QTLSpeedRateInfo &info);

    /// In play order; none for a block whose speed cannot be edited.
    static std::vector<SpeedSection> allOf(QMediaBlockChunk *block);
    /// The one in which a play time lies. A boundary belongs to the later section.
    static std::optional<SpeedSection> at(QMediaBlockChunk *block, qint64 time);

    qint64 end() const { return start + playDuration; }
    bool isFreezeFrame() const { return sourceDuration < 1; }
    /// How much source a stretch of its play time stands for.
    qint64 sourceOf(qint64 playTime) const;

    int index = 0;
    qint64 start;
    // All three are 0 when nothing of the section is visible.
    qint64 hiddenLeft = 0;
    qint64 visible = 0;
    qint64 hiddenRight = 0;
};
