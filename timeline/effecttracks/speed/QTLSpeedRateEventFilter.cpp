// The arithmetic of the sections.
#include "QTLSpeedRateEventFilter.h"

#include "BlockTimes.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLSpeedRateController.h"
#include "QTrackBlockDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "SpeedSection.h"
#include "TLMediaTimeSpeed.h"
#include "VXTLMediaAddMultiSpeedCommands.h"

#include <algorithm>
#include <limits>

namespace {

constexpr qint64 kShortest = 1000;  // of a block, a section and the source that a block shows
constexpr qint64 kFreezeFrame = 5000000;
constexpr qint64 kNoLimit = std::numeric_limits<qint64>::max();
constexpr double kFastest = 100.0;
constexpr double kSlowest = 0.01;
constexpr double kSpeedTolerance = 0.001;

bool hasSource(const QMediaBlockChunk &block)
{
    if (block.getSourceDuration() == 0)
        qWarning("QTLSpeedRateEventFilter::initMediaSpeedData file Duration is 0!");
    return block.getSourceDuration() != 0;
}

/// By how much a block can grow; not above 0 when it touches or covers the next one.
qint64 roomBehind(const QMediaBlockChunk &block)
{
    const auto *track = static_cast<const QTrackItemChunk *>(block.getParent());
    const QMediaBlockChunk *next = track ? track->getNextLocationNode(&block) : nullptr;
    return next ? next->getBlockStartTime() - endOf(block) : kNoLimit;
}

bool refuseInFreezeFrame()
{
    qWarning("can't add speed,speedRateDuration");
    return false;
}

bool cutSection(TLMediaMultiSpeed &record, const SpeedSection &section, qint64 playTime,
                qint64 minimum)
{
    const qint64 tailPlay = section.end() - playTime;
    const QTLSpeedRateInfo tail{section.sourceOf(tailPlay), tailPlay};
    const QTLSpeedRateInfo head{section.sourceDuration - tail.sourceDuration,
                                section.playDuration - tailPlay};
    if (std::min(head.sourceDuration, tail.sourceDuration) < std::max<qint64>(minimum, 1))
        return false;
    record.sections[section.index] = head;
    record.sections.insert(section.index + 1, tail);
    return true;
}

bool insertFreezeFrame(TLMediaMultiSpeed &record, const SpeedSection &section, qint64 playTime,
                       qint64 minimum, qint64 duration)
{
    const qint64 headPlay = playTime - section.start;
    const QTLSpeedRateInfo head{section.sourceOf(headPlay), headPlay};
    const QTLSpeedRateInfo tail{section.sourceDuration - head.sourceDuration,
                                section.playDuration - headPlay};
    const auto isTooShort = [minimum](const QTLSpeedRateInfo &part) {
        return 0 < part.sourceDuration && part.sourceDuration < minimum;
    };
    if (duration < 1 || isTooShort(head) || isTooShort(tail))
        return false;
    if (playTime == section.end() && section.index + 1 < record.sections.size())
        return refuseInFreezeFrame();  // between two sections
    int place = section.index;
    record.sections.removeAt(place);
    if (head.sourceDuration != 0)
        record.sections.insert(place++, head);
    record.sections.insert(place++, {0, duration});
    if (tail.sourceDuration != 0)
        record.sections.insert(place, tail);
    record.timeInfo.duration += duration;
    return true;
}

void removeFreezeFrame(TLMediaMultiSpeed &record, const SpeedSection &section)
{
    record.sections.removeAt(section.index);
    record.timeInfo.trimLeft -= section.hiddenLeft;
    record.timeInfo.duration -= section.visible;
    record.timeInfo.fitRightEnd(record.playLength());
}

/// Lets a section play for `play`. Its hidden parts follow in proportion, so the block shows the
/// same source as before. The block grows by `room` at most; false when it should and cannot.
bool stretchSection(TLMediaMultiSpeed &record, const SpeedSection &section, qint64 play,
                    qint64 room)
{
    if (play == section.playDuration)
        return false;
    const double ratio = double(play) / double(section.playDuration);
    const qint64 hiddenLeft = qint64(double(section.hiddenLeft) * ratio);
    // Nothing may be left over by rounding when the block shows the section to its end.
    const qint64 visible =
        section.hiddenRight == 0 ? play - hiddenLeft : qint64(double(section.visible) * ratio);
    qint64 growth = visible - section.visible;
    qint64 leftGrowth = hiddenLeft - section.hiddenLeft;
    qint64 rightGrowth = play - visible - hiddenLeft - section.hiddenRight;
    if (growth > 0 && growth >= room) {
        if (room < 1)
            return false;
        const double share = double(room) / double(growth);
        leftGrowth = qint64(double(leftGrowth) * share);
        rightGrowth = qint64(double(rightGrowth) * share);
        growth = room;
        play = section.playDuration + leftGrowth + growth + rightGrowth;
    }
    record.sections[section.index].playDuration = play;
    record.timeInfo.trimLeft += leftGrowth;
    record.timeInfo.duration += growth;
    record.timeInfo.fitRightEnd(record.playLength());
    return true;
}

/// What is missing comes out of the right trim, then out of the left one.
void raiseToShortest(TLMediaMultiSpeed &record)
{
    VXTLMediaTimeInfo &times = record.timeInfo;
    if (times.duration >= kShortest)
        return;
    const qint64 length = record.playLength();
    times.duration = kShortest;
    times.trimLeft = std::min(times.trimLeft, std::max<qint64>(length - kShortest, 0));
    times.fitRightEnd(length);
}

qint64 withinSpeedLimits(const SpeedSection &section, qint64 play)
{
    play = std::max(play, kShortest);
    if (section.isFreezeFrame())
        return play;
    const double source = double(section.sourceDuration);
    const double speed = source / double(play) + kSpeedTolerance;
    if (speed > kFastest)
        return qint64(source * (1 / kFastest));
    return speed < kSlowest ? qint64(source * (1 / kSlowest)) : play;
}

}  // namespace

QTLSpeedRateEventFilter::QTLSpeedRateEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

QTLSpeedRateEventFilter::~QTLSpeedRateEventFilter() = default;

QTLSpeedRateDelegate *QTLSpeedRateEventFilter::speedRateDelegate() const
{
    return trackView() && blockDelegate() ? blockDelegate()->speedDelegate() : nullptr;
}

bool QTLSpeedRateEventFilter::initMediaMultiSpeedData(QMediaBlockChunk *block,
                                                      QList<QTLSpeedRateInfo> &sections)
{
    QTLSpeedRateController *controller = enabledSpeedController(block);
    if (!controller || !hasSource(*block))
        return false;
    if (sections.isEmpty())
        sections = controller->getMultiSpeedRate();
    controller->setMultiSpeedRate(sections);

    const qint64 visibleStart = block->getTrimLeftTimeLeng();
    const qint64 visibleEnd =
        visibleStart + block->getBlockDuration() - block->getBlockRightAppendLeng();
    const qint64 wholeEnd = visibleEnd + block->getTrimRightTimeLeng();
    qint64 hiddenLeft = 0;
    qint64 hiddenRight = 0;
    for (const SpeedSection &section : SpeedSection::allOf(block)) {
        hiddenLeft += section.sourceOf(std::min(section.end(), visibleStart) - section.start);
        // What lies beyond the right trim was appended and has no source.
        if (section.start < wholeEnd && visibleEnd < wholeEnd)
            hiddenRight += section.sourceOf(section.end() - std::max(section.start, visibleEnd));
    }
    const qint64 shown = block->getSourceDuration() - hiddenLeft - hiddenRight;
    controller->setSrcTrimStartTime(hiddenLeft);
    controller->setSrcTrimDuration(shown > 0 ? shown : kShortest);
    controller->setSrcTrimRightTime(hiddenRight);
    return true;
}

bool QTLSpeedRateEventFilter::initMediaSpeedData(QMediaBlockChunk *block, qint64 playDuration)
{
    QTLSpeedRateController *controller = beginEdit(block);
    if (!controller || playDuration < -1 || !hasSource(*block))
        return false;
    if (playDuration == -1)
        playDuration = controller->getSpeedRateTime();
    const qint64 total = playDuration != 0 ? playDuration : block->getSourceDuration();
    const double speed = double(block->getSourceDuration()) / double(total);
    controller->setSpeedRateTime(total);
    controller->setSrcTrimStartTime(qint64(double(block->getTrimLeftTimeLeng()) * speed));
    controller->setSrcTrimDuration(qint64(double(block->getBlockDuration()) * speed));
    controller->setSrcTrimRightTime(qint64(double(block->getTrimRightTimeLeng()) * speed));
    return true;
}

void QTLSpeedRateEventFilter::mediaOperatedTrimChange(QMediaBlockChunk *block, int operate)
{
    if (operate != BlockLeftChanged && operate != BlockRightChanged)
        return;
    QList<QTLSpeedRateInfo> ownSections;
    initMediaMultiSpeedData(block, ownSections);
}

bool QTLSpeedRateEventFilter::getMediaSectionTrimInfo(QMediaBlockChunk *block, qint64 playTime,
                                                      qint64 &hiddenLeft, qint64 &visible,
                                                      qint64 &hiddenRight) const
{
    const auto section = SpeedSection::at(block, playTime);
    if (!section || section->visible == 0)
        return false;
    hiddenLeft = section->hiddenLeft;
    visible = section->visible;
    hiddenRight = section->hiddenRight;
    return true;
}

qint64 QTLSpeedRateEventFilter::getMediaValidDuration(QMediaBlockChunk *block, qint64 sectionStart,
                                                      qint64 sectionPlay, sectionLogic part) const
{
    if (!block)
        return 0;
    const SpeedSection section(*block, sectionStart, {0, sectionPlay});
    switch (part) {
    case SectionHiddenLeft:
        return section.hiddenLeft;
    case SectionVisible:
        return section.visible;
    case SectionHiddenRight:
        return section.hiddenRight;
    }
    return 0;
}

bool QTLSpeedRateEventFilter::getTimeIsCanSpeedEnable(QMediaBlockChunk *block, qint64 time) const
{
    return block && block->getBlockStartTime() <= time && time <= endOf(*block);
}

bool QTLSpeedRateEventFilter::addSpeedInfo(QMediaBlockChunk *block, qint64 playTime, bool freeze)
{
    if (!beginEdit(block))
        return false;
    // Here a boundary belongs to the earlier section, so that the last one has an end.
    auto section = SpeedSection::at(block, playTime > 0 ? playTime - 1 : playTime);
    if (!section)
        return false;
    if (section->sourceDuration == -1)
        section->sourceDuration = block->getSourceDuration();
    if (section->isFreezeFrame())
        return refuseInFreezeFrame();

    TLMediaMultiSpeed record = TLMediaMultiSpeed::of(*block);
    const qint64 minimum = block->getMinimumDuration();
    const bool done = freeze ? insertFreezeFrame(record, *section, playTime, minimum,
                                                 std::min(kFreezeFrame, roomBehind(*block)))
                             : cutSection(record, *section, playTime, minimum);
    if (!done)
        return false;
    nestCommand<VXTLMediaAddMultiSpeedCommands>(undoManager(), timelineWgt(), block, record);
    refreshMediaMultiSpeedInfo(block, &record);
    return true;
}

bool QTLSpeedRateEventFilter::restoreMediaSpeedInfo(QMediaBlockChunk *block, qint64 playTime)
{
    const auto section = beginEdit(block) ? SpeedSection::at(block, playTime) : std::nullopt;
    if (!section || section->visible == 0)
        return false;
    TLMediaMultiSpeed record = TLMediaMultiSpeed::of(*block);
    if (section->isFreezeFrame())
        removeFreezeFrame(record, *section);
    else if (!stretchSection(record, *section, section->sourceDuration, roomBehind(*block)))
        return false;
    raiseToShortest(record);
    refreshMediaMultiSpeedInfo(block, &record);
    return true;
}

bool QTLSpeedRateEventFilter::changeChunkSpeedInfo(QMediaBlockChunk *block, qint64 playTime,
                                                   qint64 playDuration)
{
    const auto section =
        playDuration > 0 && beginEdit(block) ? SpeedSection::at(block, playTime) : std::nullopt;
    if (!section || section->visible == 0)
        return false;
    qint64 room = roomBehind(*block);
    if (const qint64 length = trackView()->fixedTimeLenght())
        room = std::min(room, length - endOf(*block));
    TLMediaMultiSpeed record = TLMediaMultiSpeed::of(*block);
    if (!stretchSection(record, *section, withinSpeedLimits(*section, playDuration), room) ||
        record.timeInfo.duration < std::min(kShortest, block->getBlockDuration()))
        return false;
    refreshMediaMultiSpeedInfo(block, &record);
    return true;
}

void QTLSpeedRateEventFilter::refreshMediaMultiSpeedInfo(QMediaBlockChunk *block,
                                                         const TLMediaMultiSpeed *record)
{
    if (!block || !record)
        return;
    block->setTimes(record->timeInfo);
    if (QTLSpeedRateController *controller = enabledSpeedController(block))
        controller->setMultiSpeedRate(record->sections);
    announceSpeed(block);
}

void QTLSpeedRateEventFilter::refreshMediaSpeedTimeInfo(QMediaBlockChunk *block,
                                                        const TLMediaTimeSpeed *record)
{
    if (!block || !record)
        return;
    block->setTimes(record->timeInfo);
    if (QTLSpeedRateController *controller = block->getSpeedRateController())
        controller->setSpeedRateTime(record->speedTime);
    announceSpeed(block);
}

/// Null for a block whose speed cannot be edited. For another it ends the gesture in progress,
/// before anything is read.
QTLSpeedRateController *QTLSpeedRateEventFilter::beginEdit(QMediaBlockChunk *block) const
{
    QTLSpeedRateController *controller = enabledSpeedController(block);
    if (controller)
        finishOtherGesture();
    return controller;
}

void QTLSpeedRateEventFilter::announceSpeed(QMediaBlockChunk *block)
{
    trackView()->headTailFilter()->syncEffectTimeToRatio(block);  // they keep their lengths
    if (QTrackManager *tracks = trackManager()) {
        emit tracks->emitSpeedMultiChange(block);
        tracks->updateMaxTime(-1);
    }
    // Under a drag the tracks must not get narrower: they would scroll back, which shortens the
    // section further, and so on.
    if (!isInGesture() || trackView()->clacMaxBlackWidth() > trackView()->horizontalSection())
        trackView()->resizeMaxWidth();
    repaint();
}
