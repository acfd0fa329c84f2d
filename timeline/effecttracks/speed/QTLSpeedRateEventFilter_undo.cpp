// The edits that are a step of the undo stack.
#include "QTLSpeedRateEventFilter.h"

#include "BlockEdit.h"
#include "BlockTimes.h"
#include "BlockTrim.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateController.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "SpeedSection.h"
#include "UndoBracket.h"
#include "VXTLMediaChangeMultiSpeedCommands.h"
#include "VXTLMediaSpeedCommands.h"

#include <algorithm>
#include <memory>

namespace {

/// Collects the records of an edit that may be refused, and is pushed only when it was not.
class ParentCommand : public VXTLBaseUndoCommand
{
public:
    void redo() override
    {
        if (canRedo())
            QUndoCommand::redo();
    }
};

/// How much of its source a block shows; 0 when that cannot be known.
qint64 shownSource(QMediaBlockChunk *block, QTLSpeedRateController &controller)
{
    if (block->getSourceDuration() == 0)
        return 0;
    QList<QTLSpeedRateInfo> ownSections;
    if (!controller.isInitSrcTrim())
        QTLSpeedRateEventFilter::initMediaMultiSpeedData(block, ownSections);
    return controller.getSrcTrimDuration();
}

qint64 playTimeOf(qint64 source, double speed)
{
    return qint64(double(source) / speed);
}

/// The duration of a block on a track that plays `source` at `speed`, as far as the next block and
/// its minimum allow. `speed` becomes the one that belongs to it.
qint64 fitDuration(const QMediaBlockChunk &block, qint64 source, double &speed)
{
    qint64 duration = playTimeOf(source, speed);
    const auto *track = static_cast<const QTrackItemChunk *>(block.getParent());
    if (const QMediaBlockChunk *next = track->getNextLocationNode(&block))
        duration = std::min(duration, next->getBlockStartTime() - block.getBlockStartTime());
    const qint64 least =
        BlockTrim::minimumFor(block.getBlockDuration(), block.getMinimumDuration());
    duration = std::max({duration, least, qint64(1)});
    speed = double(source) / double(duration);
    return duration;
}

/// Lets the block show the same source as before when all of it plays for `total`. Rounding and the
/// minimum duration must not let the block end behind that.
void layOver(VXTLMediaTimeInfo &times, const QTLSpeedRateController &controller, double speed,
             qint64 &total)
{
    times.trimLeft = playTimeOf(controller.getSrcTrimStartTime(), speed);
    total = std::max(total, times.trimLeft + times.duration);
    times.fitRightEnd(total);
}

}  // namespace

void QTLSpeedRateEventFilter::takeSpeedCommands(QMediaBlockChunk *block,
                                                const TLMediaMultiSpeed &before,
                                                const TLMediaMultiSpeed &after, const QString &name)
{
    if (!block)
        return;
    const BlockEdit edit(*trackView(), name);
    nestCommand<VXTLMediaChangeMultiSpeedCommands>(undoManager(), timelineWgt(), block, before,
                                                   after);
}

/// Runs an edit of one block that records nothing, and records what it has changed.
bool QTLSpeedRateEventFilter::recordChange(QMediaBlockChunk *block, const QString &name,
                                           const std::function<bool()> &edit)
{
    if (!beginEdit(block))
        return false;
    const TLMediaMultiSpeed before = TLMediaMultiSpeed::of(*block);
    if (!edit())
        return false;
    takeSpeedCommands(block, before, TLMediaMultiSpeed::of(*block), name);
    return true;
}

/// Runs an edit that records by itself, and makes one step of that. A macro would be a step even
/// when the edit is refused.
bool QTLSpeedRateEventFilter::recordAsParent(const QString &name, const std::function<bool()> &edit)
{
    QVXTLUndoManager *undo = undoManager();
    const UndoBracket events(undo, name, false);
    if (!isRecording(undo))
        return edit();
    auto parent = std::make_unique<ParentCommand>();
    parent->setText(name);
    undo->setCurrtCommand(parent.get());
    const bool done = edit();
    undo->setCurrtCommand(nullptr);
    if (done)
        undo->undoStack()->push(parent.release());
    return done;
}

bool QTLSpeedRateEventFilter::deleteMediaSpeed(QMediaBlockChunk *block, qint64 playTime)
{
    return recordChange(block, QStringLiteral("delete Media Speed"),
                        [&] { return restoreMediaSpeedInfo(block, playTime); });
}

bool QTLSpeedRateEventFilter::setMediaSpeedDuration(QMediaBlockChunk *block, qint64 playTime,
                                                    qint64 playDuration)
{
    return recordChange(block, QStringLiteral("set Media Speed Duration"),
                        [&] { return changeChunkSpeedInfo(block, playTime, playDuration); });
}

bool QTLSpeedRateEventFilter::addSpeedToMedia(QMediaBlockChunk *block, qint64 playTime, bool freeze)
{
    return recordAsParent(QStringLiteral("add Speed To Media"),
                          [&] { return addSpeedInfo(block, playTime, freeze); });
}

void QTLSpeedRateEventFilter::addSpeedInfoSelected()
{
    recordAsParent(QStringLiteral("add Speed Info Selected"), [this] {
        return addSpeedInfoSelectedForTime(timelineWgt()->playControl()->playTime(), true);
    });
}

bool QTLSpeedRateEventFilter::addSpeedInfoSelectedForTime(qint64 time, bool freeze)
{
    finishOtherGesture();
    bool done = false;
    for (const QTrackItemChunk *track : trackView()->tracksByRow()) {
        for (QMediaBlockChunk *block : track->timeIndex().blocksTouching(time, time)) {
            if (isSelected(*block) && addSpeedInfo(block, mediaTimeOf(*block, time), freeze)) {
                done = true;
                break;
            }
        }
    }
    return done;
}

qint64 QTLSpeedRateEventFilter::setMediaFileSpeedRate(QMediaBlockChunk *block, double &speed)
{
    QTLSpeedRateController *controller = enabledSpeedController(block);
    if (!controller || !block->getParent() || !(speed > 0))
        return 0;
    trackManager()->trackOpeateChange();
    const qint64 source = block->getSourceDuration();
    const qint64 shown = shownSource(block, *controller);
    if (shown == 0 || double(std::max(source, shown)) / speed > kLongestPlay)
        return 0;
    const bool normal = QTimelinePrivate::equalDouble(speed, 1.0);
    if (normal)
        qDebug("-------setMediaFileSpeedRate------reset");

    const TLMediaMultiSpeed before = TLMediaMultiSpeed::of(*block);
    VXTLMediaTimeInfo times = before.timeInfo;
    times.duration = fitDuration(*block, shown, speed);
    qint64 total = normal ? source : playTimeOf(source, speed);
    layOver(times, *controller, speed, total);
    const TLMediaMultiSpeed after{{{source, total}}, times};
    if (after.sections == before.sections && after.timeInfo == before.timeInfo)
        return times.duration;
    refreshMediaMultiSpeedInfo(block, &after);
    takeSpeedCommands(block, before, after, QStringLiteral("set Media File SpeedRate"));
    return times.duration;
}

bool QTLSpeedRateEventFilter::changeMediaSpeed(QMediaBlockChunk *block, qint64 &playTotal)
{
    if (!block || !block->getParent() || playTotal < 1 || double(playTotal) > kLongestPlay)
        return false;
    QTLSpeedRateController *controller = block->getSpeedRateController();
    const qint64 shown = controller ? shownSource(block, *controller) : 0;
    if (shown == 0 || playTotal == controller->getSpeedRateTime())
        return false;
    trackManager()->trackOpeateChange();
    const qint64 source = block->getSourceDuration();
    double speed = double(source) / double(playTotal);
    VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
    times.duration = fitDuration(*block, shown, speed);
    playTotal = playTimeOf(source, speed);
    layOver(times, *controller, speed, playTotal);
    if (playTotal == controller->getSpeedRateTime() && times == block->getCurrtTimeInfo())
        return false;
    const TLMediaTimeSpeed after{playTotal, times};

    const BlockEdit edit(*trackView(), QStringLiteral("changeMediaSpeed:start"));
    pushCommand<VXTLMediaSpeedCommands>(undoManager(), timelineWgt(), block, after);
    qDebug("---------correctDuration %lld", times.duration);
    qDebug("---------SpeedRateTime %lld", playTotal);
    refreshMediaSpeedTimeInfo(block, &after);
    return true;
}
