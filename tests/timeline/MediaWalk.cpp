#include "MediaWalk.h"

#include "BlockTimes.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QTLAudioController.h"
#include "QTLAudioDelegate.h"
#include "QTLAudioEventFilter.h"
#include "QTLCutEventFilter.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLKeyframeController.h"
#include "QTLMotionController.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateDelegate.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionController.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "SpeedSection.h"
#include "TransitionEdits.h"
#include "TreeRange.h"
#include "UndoBracket.h"

#include <QCoreApplication>
#include <QDebug>
#include <QMouseEvent>
#include <QRegularExpression>
#include <QScrollBar>

#include <algorithm>
#include <cmath>

namespace {

using MediaWalk::below;

constexpr int kSteps = 120;
constexpr int kFewestBlocks = 4;

/// What may come between while a button is held: the wheel zooms, or a dialog opens and will get
/// the release.
class Meanwhile : public QObject
{
public:
    Meanwhile(EffectTimeline &host, unsigned int seed)
        : m_host(host)
        , m_random(seed)
    {
        host.viewport()->installEventFilter(this);
    }

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::MouseMove ||
            static_cast<QMouseEvent *>(event)->buttons() == Qt::NoButton)
            return false;
        const int what = below(m_random, 20);
        if (what < 2)
            m_host.setPixelsPerSecond(40 + 30 * below(m_random, 5));
        QEvent blocked(QEvent::WindowBlocked);
        if (what == 2)
            QCoreApplication::sendEvent(m_host.view(), &blocked);
        return false;
    }

private:
    EffectTimeline &m_host;
    std::mt19937 m_random;
};

/// Sometimes back to where it began, and sometimes the release is lost.
void dragAround(EffectTimeline &host, const QPoint &from, std::mt19937 &random)
{
    host.press(from);
    for (int moves = below(random, 4); moves > 0; --moves)
        host.move(from + QPoint(below(random, 300) - 150, below(random, 30) - 15));
    if (below(random, 3) == 0)
        host.move(from);
    below(random, 3) ? host.release(from) : host.hover(from);
}

QRect soundArea(const EffectTimeline &host, QMediaBlockChunk *block)
{
    return host.view()->audioFilter()->audioDelegate()->audioDrawRect(host.rectOf(block), block);
}

void dragSection(EffectTimeline &host, QMediaBlockChunk *block, qint64 playTime,
                 std::mt19937 &random)
{
    const QTLSpeedRateDelegate *painter = host.view()->speedRateFilter()->speedRateDelegate();
    const QRect cell = painter->speedSectionRect(block, host.rectOf(block), playTime);
    if (!cell.isNull())
        dragAround(host, cell.topRight(), random);
}

/// An edit of a block by call, of those that are not refused while others are dragged in.
void editByCall(EffectTimeline &host, std::mt19937 &random)
{
    const std::vector<QMediaBlockChunk *> blocks = host.blocks();
    QMediaBlockChunk *block = blocks[size_t(below(random, int(blocks.size())))];
    const qint64 time = MediaWalk::timeIn(*block, random);
    double speed = 0.5 + below(random, 200) / 100.0;
    switch (below(random, 5)) {
    case 0:
        host.view()->trimBkChunk(block, time, below(random, 2));
        break;
    case 1:
        host.view()->changeBkChunkDuration(block, host.us(0.1 + 0.1 * below(random, 60)));
        break;
    case 2:
        host.view()->speedRateFilter()->setMediaFileSpeedRate(block, speed);
        break;
    case 3:
        host.view()->speedRateFilter()->addSpeedToMedia(block, mediaTimeOf(*block, time), true);
        break;
    default:
        host.view()->audioFilter()->detachVideoMediaAudio(block);
    }
}

/// The timeline ends with the block that starts last on its track, or with one that it covers.
bool hasRightLength(const EffectTimeline &host)
{
    qint64 longest = 0;
    for (const QTrackItemChunk *track : tracksOf(*host.tracks->trackChunks()))
        longest = std::max(longest, track->timeIndex().largestEnd());
    const qint64 length = host.tracks->getPlayDuration();
    return host.timeline.TimelineInfo()->fixedTimeLength() != 0 ||
           (host.view()->playValidDuration() <= length && length <= longest);
}

/// Head and tail effects know which share of their block they take.
bool hasRightRatios(const QMediaBlockChunk &block)
{
    constexpr double kRounding = 2;  // microseconds
    std::vector<QEffectHeadTailChunk *> effects;
    if (QEffectController *controller = block.effectControllerIfAny())
        controller->getHeadTailList(effects);
    return std::all_of(effects.begin(), effects.end(), [&](const QEffectHeadTailChunk *effect) {
        const double share = effect->getDurationRatio() / 100 * double(block.getBlockDuration());
        return std::abs(share - double(effect->getEffectDuration())) < kRounding;
    });
}

/// In ratio mode undo brings effects back by their share, which the shortest ones lose.
QStringList stateOf(const EffectTimeline &host)
{
    QStringList state = host.state();
    if (host.view()->headTailFilter()->getMediaOperateChangeRatio()) {
        static const QRegularExpression s_duration("(?<= effect )(.*) \\d+ types ");
        state.replaceInStrings(s_duration, "\\1 types ");
    }
    return state;
}

/// `states` are those that the places of the stack had when they were first reached.
QString faultOf(EffectTimeline &host, const std::vector<QStringList> &states)
{
    for (const QMediaBlockChunk *block : host.blocks()) {
        const VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
        if (times.duration < 1 || std::min({times.start, times.trimLeft, times.trimRight}) < 0)
            return "a block with impossible times";
        if (!hasRightRatios(*block))
            return "an effect with another share of its block";
    }
    if (!hasRightLength(host))
        return "a timeline of another length than its blocks";
    const QStringList &expected = states[size_t(host.stack.index())];
    const QStringList state = stateOf(host);
    if (state == expected)
        return TransitionEdits(host).faults();
    qWarning().noquote() << state.join('\n') << "\ninstead of\n" << expected.join('\n');
    return "another state";
}

/// Undoes or redoes up to that place of the stack.
QString replay(EffectTimeline &host, const std::vector<QStringList> &states, int place)
{
    while (host.stack.index() != place) {
        const bool back = host.stack.index() > place;
        const int step = host.stack.index() - back;
        back ? host.stack.undo() : host.stack.redo();
        if (const QString fault = faultOf(host, states); !fault.isEmpty())
            return QString("%1 of step %2 (%3) leaves %4")
                .arg(back ? "undo" : "redo", QString::number(step), host.stack.text(step), fault);
    }
    return {};
}

}  // namespace

QMediaBlockChunk *MediaWalk::anyBlock(EffectTimeline &host, std::mt19937 &random)
{
    const std::vector<QMediaBlockChunk *> blocks = host.blocks();
    if (blocks.empty())
        return nullptr;
    QMediaBlockChunk *block = blocks[size_t(below(random, int(blocks.size())))];
    QScrollBar *bar = host.view()->viewHScrollBar();
    bar->setValue(bar->value() + host.rectOf(block).left() - 200);
    host.view()->showIndexValidLocation(
        host.timeline.indexOf(static_cast<QTrackItemChunk *>(block->getParent())));
    return block;
}

qint64 MediaWalk::timeIn(const QMediaBlockChunk &block, std::mt19937 &random)
{
    constexpr qint64 kPixel = EffectTimeline::kSecond / EffectTimeline::kPixelsPerSecond;
    const qint64 time =
        block.getBlockStartTime() + block.getBlockDuration() * below(random, 1000) / 1000;
    return qMax(time / kPixel * kPixel, block.getBlockStartTime());
}

void MediaWalk::dropBlocks(EffectTimeline &host, std::mt19937 &random)
{
    QTrackView *view = host.view();
    const auto answer = QObject::connect(view, &QTrackView::emitDropAddChunk, view, [&] {
        for (int count = below(random, 3); count >= 0; --count) {
            QMediaBlockChunk *block =
                view->addDragFileBlockChunk(host.us(0.1 + below(random, 40) / 10.0), MediaVideo);
            block->setSourceDoration(block->getBlockDuration());
            block->setBlockName(std::to_string(below(random, 1000)));
        }
    });
    const auto anywhere = [&] {
        return QPoint(below(random, host.viewport()->width()), host.at(0, below(random, 4)).y());
    };
    if (host.dragEnter(view->dragAcceptFormat(), anywhere())) {
        const int place = host.stack.index();
        for (int moves = below(random, 4); moves > 0; --moves) {
            host.dragMove(anywhere());
            if (below(random, 3) == 0 && host.stack.index() == place)
                editByCall(host, random);
        }
        if (host.stack.index() != place) {
            // The drag adds nothing to the step of that edit.
            if (below(random, 2) && host.drop(anywhere()))
                host.stack.undo();
            else
                host.dragLeave();
            QObject::disconnect(answer);
            return;
        }
        const int end = below(random, 6);
        const int row = 1 + below(random, host.tracks->getTrackCount() - 1);
        if (end == 0 && host.blocks().size() > 2 * kFewestBlocks)
            host.timeline.removeTrackItemChunk(host.timeline.sourceToSortIndex(row));
        end == 1 ? host.dragLeave() : void(host.drop(anywhere()));
    }
    QObject::disconnect(answer);
}

void MediaWalk::editBlocks(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = anyBlock(host, random);
    if (!block)
        return;
    host.select({block});
    host.timeline.playControl()->setCurrentTime(timeIn(*block, random), false);
    const QRect rect = host.rectOf(block);
    const int y = rect.center().y() - 2;  // below the speed band, above the sound
    const int way = below(random, 300) - 150;
    const auto dragFrom = [&](int x, int toY) {
        host.dragMouse({x, y}, {x + way, toY});
    };
    switch (below(random, 11)) {
    case 0:
        return dragFrom(rect.center().x(), host.at(0, 1 + below(random, 3)).y());
    case 1:
        return dragFrom(rect.left(), y);
    case 2:
        return dragFrom(rect.right(), y);
    case 3:
        return host.view()->trimBlockChunkToPlayhead(way > 0);
    case 4:
        return host.view()->cutApartSelectChunk();
    case 5:
        host.view()->copyBlockChunk();
        return host.view()->pasteBlockChunk();
    case 6:
        return host.view()->changeBkChunkDuration(block, host.us(0.1 * below(random, 60)));
    case 7:
        host.view()->trimBkChunk(block, timeIn(*block, random) + host.us(0.01 * way), way > 0);
        return;
    case 8:
        return dropBlocks(host, random);
    default:
        if (host.blocks().size() > kFewestBlocks)
            host.deleteSelected();
    }
}

void MediaWalk::editSpeed(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = anyBlock(host, random);
    if (!block)
        return;
    QTLSpeedRateEventFilter *filter = host.view()->speedRateFilter();
    const qint64 time = timeIn(*block, random);
    const qint64 playTime = mediaTimeOf(*block, time);
    double speed = 0.3 + below(random, 300) / 100.0;
    qint64 duration = qint64(double(block->getSourceDuration()) / speed);
    switch (below(random, 12)) {
    case 0:
    case 1:
    case 2:
        filter->addSpeedToMedia(block, playTime, below(random, 3) == 0);
        break;
    case 3:
        host.select(host.blocks());
        host.timeline.playControl()->setCurrentTime(time, false);
        filter->addSpeedInfoSelected();
        break;
    case 4:
    case 5:
        filter->deleteMediaSpeed(block, playTime);
        break;
    case 6:
    case 7:
        filter->setMediaSpeedDuration(block, playTime, 1 + below(random, 3000000));
        break;
    case 8:
        if (SpeedSection::allOf(block).size() == 1)
            filter->changeMediaSpeed(block, duration);
        else
            filter->setMediaFileSpeedRate(block, speed);
        break;
    default:
        dragSection(host, block, playTime, random);
    }
}

QPoint MediaWalk::volumeLine(const EffectTimeline &host, QMediaBlockChunk *block)
{
    const QRect area =
        host.view()->audioFilter()->audioDelegate()->audioVolumeRect(soundArea(host, block));
    const double volume = block->getAudioController()->getAudioVolume(false);
    return {area.center().x(), area.top() + 1 + int((1 - volume) * (area.height() - 3))};
}

QPoint MediaWalk::fadeHandle(const EffectTimeline &host, QMediaBlockChunk *block, bool fadeIn)
{
    const QRect area = soundArea(host, block);
    const QTLAudioController *audio = block->getAudioController();
    const int length = host.timeline.TimelineInfo()->timeConvertVisiblePos(
        fadeIn ? audio->getFadeInTime(false) : audio->getFadeOutTime(false));
    return {fadeIn ? area.left() + length : area.right() - length, area.top() + 5};
}

void MediaWalk::editSound(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = anyBlock(host, random);
    if (!block)
        return;
    QTLAudioEventFilter *filter = host.view()->audioFilter();
    if (!block->getHaveAudioEnable()) {
        if (block->getMediaType() == MediaVideo)
            filter->changeMediaAudioEnable(block, true, true);
        return;
    }
    const int kind = below(random, 12);
    if (kind < 3) {
        dragAround(host, volumeLine(host, block), random);
    } else if (kind < 8) {
        dragAround(host, fadeHandle(host, block, kind % 2), random);
    } else if (kind == 8) {
        const UndoBracket bracket(host.undo, "long fades");
        filter->setMediaFadeInTime(block, block->getBlockDuration() / 2, true);
        filter->setMediaFadeOutTime(block, block->getBlockDuration() / 3, true);
    } else if (kind < 11) {
        filter->changeAudioMute(block, !block->getAudioController()->getAudioMute(), true, true);
    } else {
        filter->detachVideoMediaAudio(block);
    }
}

void MediaWalk::useSplitButton(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = anyBlock(host, random);
    if (!block)
        return;
    QTLCutEventFilter *filter = host.view()->cutFilter();
    host.select({block});
    host.timeline.playControl()->setCurrentTime(timeIn(*block, random), true);
    filter->setCutOperateEnable(true);
    dragAround(host, filter->btnRectRelativeCentre().center(), random);
    filter->setCutOperateEnable(false);
}

void MediaWalk::dropVideo(EffectTimeline &host, std::mt19937 &random)
{
    const QMediaBlockChunk *block = anyBlock(host, random);
    if (!block)
        return;
    const QRect rect = host.rectOf(block);
    host.dragged.name = QString("dropped %1").arg(host.stack.index());
    host.dragged.duration = 0.5 + below(random, 20) / 10.0;
    host.dropVideo({below(random, 3) ? rect.right() + 1 : rect.center().x(), rect.center().y()},
                   true);
}

void MediaWalk::insertAtSpeed(EffectTimeline &host, std::mt19937 &random)
{
    const QMediaBlockChunk *other = anyBlock(host, random);
    host.timeline.playControl()->setCurrentTime(other ? timeIn(*other, random) : 0, false);
    QMediaBlockChunk *block = host.timeline.creatMediaBlock(host.us(2), MediaVideo);
    block->setSourceDoration(host.us(2));
    block->setBlockName(std::to_string(below(random, 1000)));
    const UndoBracket bracket(host.undo, "insert at another speed");
    if (!host.timeline.addBlockChunkToPlayTime(block, false, 0)) {
        delete block;
        return;
    }
    auto speed = unsigned(300 + below(random, 3000));
    host.view()->changeBkChunkSpeed(block, speed);
}

void MediaWalk::editTracks(EffectTimeline &host, std::mt19937 &random)
{
    const int count = host.tracks->getTrackCount();
    const int row = 1 + below(random, count - 1);
    const int shown = host.timeline.sourceToSortIndex(row);
    const int others = int(host.blocks().size()) - host.track(row)->getChildrenCount();
    if (below(random, 2))
        host.timeline.trackMoveTo(shown,
                                  host.timeline.sourceToSortIndex(1 + below(random, count - 1)));
    else if (count > 4 && others >= kFewestBlocks)
        host.timeline.removeTrackItemChunk(shown);
    else
        host.timeline.insertTrackItemChunk(TrackItemAny, row);
}

void MediaWalk::changePolicy(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *block = anyBlock(host, random);
    if (!block)
        return;
    const auto policy = below(random, 2) ? TL::SupportNever : TL::SupportByMediaType;
    switch (below(random, 3)) {
    case 0:
        return block->getTransitionController()->setSupportTransition(policy);
    case 1:
        return block->getMotionController()->setSupportMotion(policy);
    default:
        return block->getKeyframeController()->setSupportKeyframe(policy);
    }
}

QString MediaWalk::walk(EffectTimeline &host, unsigned int seed, const Edit &edit)
{
    std::mt19937 random(seed);
    const Meanwhile meanwhile(host, seed);
    if (seed % 3 == 0)
        host.view()->setBlockOperateMode(QTrackView::OperateCopies);
    host.view()->setRightAppendEnable(seed % 4 == 1);
    host.view()->headTailFilter()->setMediaOperateChangeRatio(seed % 11 == 0);
    host.view()->refreshMaxPlayTime();  // blocks may have been moved without telling anyone
    std::vector<QStringList> states{stateOf(host)};  // by the place of the stack
    int accepted = 0;
    for (int i = 0; i < kSteps; ++i) {
        const int place = host.stack.index();
        edit(host, random);
        if (host.stack.index() > place + 1 || host.view()->getIsOperating())
            return QString("edit %1 (%2) is not one step").arg(i).arg(host.stack.text(place));
        if (host.stack.index() > place) {
            ++accepted;
            states.resize(size_t(place) + 1);
            states.push_back(stateOf(host));
            // What the edit has undone itself is tried, too.
            while (host.stack.canRedo()) {
                host.stack.redo();
                states.push_back(stateOf(host));
            }
            host.stack.setIndex(place + 1);
        }
        QString fault = faultOf(host, states);
        const int end = host.stack.index();
        host.view()->allMainTrackSort();
        if (fault.isEmpty() && host.stack.index() != end)
            fault = QString("%1 leaves a gap in a packed track").arg(host.stack.text(end - 1));
        // Now and then back a few steps, to go on from there.
        if (fault.isEmpty() && below(random, 10) == 0)
            fault = replay(host, states, qMax(host.stack.index() - below(random, 5), 0));
        if (!fault.isEmpty())
            return QString("after edit %1: %2").arg(i).arg(fault);
    }
    if (accepted < kSteps / 4)
        return "too few edits were accepted";
    for (const int place : {0, host.stack.count(), 0, host.stack.count()}) {
        if (const QString fault = replay(host, states, place); !fault.isEmpty())
            return fault;
    }
    return {};
}

QString MediaWalk::run(EffectTimeline &host, unsigned int seed, const Edit &edit)
{
    for (int i = 0; i < 6; ++i)
        host.addBlock(i % 3 ? MediaVideo : MediaAudio, 1 + i / 2, 4 * (i % 2), 2 + i / 2,
                      QString::number(i), i % 2, i % 3);
    return walk(host, seed, [&edit](EffectTimeline &timeline, std::mt19937 &random) {
        below(random, 5) < 3 ? edit(timeline, random) : editBlocks(timeline, random);
    });
}
