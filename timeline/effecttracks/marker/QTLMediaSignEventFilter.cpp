#include "QTLMediaSignEventFilter.h"

#include "BlockTimes.h"
#include "QTLMediaSignController.h"
#include "QTLPlayControl.h"
#include "QTimeSignInfo.h"
#include "QTrackBlockDelegate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TreeRange.h"
#include "UndoBracket.h"
#include "VXTLAddMediaSignCommand.h"
#include "VXTLMediaSignChangeCommand.h"
#include "VXTLRemoveMediaSignCommand.h"

#include <algorithm>

namespace {

/// Calls `visit(block, markers)` for every block that has markers.
template <class Visit>
void visitMarkers(const QTrackView *view, Visit visit)
{
    if (!view->trackManager())
        return;
    for (const QTrackItemChunk *track : tracksOf(*view->trackManager()->trackChunks())) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            QTLMediaSignController *controller = block->signControllerIfAny();
            if (controller && !controller->signList()->empty())
                visit(block, *controller);
        }
    }
}

}  // namespace

QTLMediaSignEventFilter::QTLMediaSignEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

QTLMediaSignEventFilter::~QTLMediaSignEventFilter() = default;

QTLMediaSignDelegate *QTLMediaSignEventFilter::signDeleagte() const
{
    return blockDelegate() ? blockDelegate()->mediaSignDelegate() : nullptr;
}

qint64 QTLMediaSignEventFilter::convertMediaTime(const QMediaBlockChunk *block, qint64 time) const
{
    return block ? timelineTimeOf(*block, time) : -1;
}

int QTLMediaSignEventFilter::indexOf(QMediaBlockChunk *block, qint64 time) const
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    for (int i = 0; controller && i < int(controller->signList()->size()); ++i) {
        if (controller->signList()->at(size_t(i))->time == time)
            return i;
    }
    return -1;
}

QTimeSignInfo *QTLMediaSignEventFilter::at(QMediaBlockChunk *block, int index) const
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    const bool exists = controller && index >= 0 && index < int(controller->signList()->size());
    return exists ? controller->signList()->at(size_t(index)) : nullptr;
}

QTimeSignInfo *QTLMediaSignEventFilter::findSign(QMediaBlockChunk *block,
                                                 const QTimeSignInfo &values) const
{
    for (int i = 0; QTimeSignInfo *sign = at(block, i); ++i) {
        if (*sign == values)
            return sign;
    }
    return at(block, indexOf(block, values.time));
}

bool QTLMediaSignEventFilter::holds(QMediaBlockChunk *block, const QTimeSignInfo *sign) const
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    return controller &&
           std::count(controller->signList()->begin(), controller->signList()->end(), sign) > 0;
}

QTimeSignInfo *QTLMediaSignEventFilter::addMediaSign(QMediaBlockChunk *block, qint64 time)
{
    QTimeSignInfo sign;
    sign.time = time;
    return addMediaSign(block, sign);
}

QTimeSignInfo *QTLMediaSignEventFilter::addMediaSign(QMediaBlockChunk *block,
                                                     const QTimeSignInfo &sign)
{
    if (!block || sign.time < 0)
        return nullptr;
    const UndoBracket bracket(undoManager(),
                              QStringLiteral("QTLMediaSignEventFilter::addMediaSign"));
    auto *added = new QTimeSignInfo(sign.unselected());
    block->getSignController()->signList()->push_back(added);
    pushCommand<VXTLAddMediaSignCommand>(undoManager(), timelineWgt(), block, added);
    repaint();
    return added;
}

bool QTLMediaSignEventFilter::removeMediaSign(QMediaBlockChunk *block, qint64 time)
{
    return removeMediaSign(block, at(block, indexOf(block, time)));
}

bool QTLMediaSignEventFilter::removeMediaSign(QMediaBlockChunk *block, QTimeSignInfo *sign)
{
    if (!holds(block, sign))
        return false;
    const UndoBracket bracket(undoManager(),
                              QStringLiteral("QTLMediaSignEventFilter::removeMediaSign"));
    if (sign == m_press.sign)
        forgetPress();
    pushCommand<VXTLRemoveMediaSignCommand>(undoManager(), timelineWgt(), block, sign);
    block->getSignController()->eraseSign(sign);
    delete sign;
    repaint();
    return true;
}

void QTLMediaSignEventFilter::changeMediaSignInfo(QMediaBlockChunk *block, QTimeSignInfo *sign,
                                                  const QTimeSignInfo &values)
{
    // Undo could not bring back a marker with a negative time once it is deleted.
    if (!holds(block, sign) || *sign == values || values.time < 0)
        return;
    const UndoBracket bracket(undoManager(),
                              QStringLiteral("QTLMediaSignEventFilter::changeSingInfo"));
    if (sign == m_press.sign)
        forgetPress();
    pushCommand<VXTLMediaSignChangeCommand>(undoManager(), timelineWgt(), block, *sign, values);
    *sign = values.unselected();
    repaint();
}

void QTLMediaSignEventFilter::clear()
{
    const UndoBracket bracket(undoManager(), QStringLiteral("QTLMediaSignEventFilter::clear"));
    releaseSign();
}

void QTLMediaSignEventFilter::releaseSign()
{
    forgetPress();
    visitMarkers(trackView(), [this](QMediaBlockChunk *block, QTLMediaSignController &controller) {
        for (const QTimeSignInfo *sign : *controller.signList())
            pushCommand<VXTLRemoveMediaSignCommand>(undoManager(), timelineWgt(), block, sign);
        controller.releaseAll();
    });
    repaint();
}

std::vector<QMediaBlockChunk *> QTLMediaSignEventFilter::selectedBlocksAt(qint64 playTime) const
{
    std::vector<QMediaBlockChunk *> blocks;
    for (const QTrackItemChunk *track : trackView()->tracksByRow()) {
        for (QMediaBlockChunk *block : track->timeIndex().blocksTouching(playTime, playTime)) {
            if (isSelected(*block) && playTime < endOf(*block))
                blocks.push_back(block);
        }
    }
    return blocks;
}

void QTLMediaSignEventFilter::addSignForPlayTime()
{
    finishOtherGesture();
    const qint64 playTime = timelineWgt()->playControl()->playTime();
    for (QMediaBlockChunk *block : selectedBlocksAt(playTime)) {
        const qint64 time = mediaTimeOf(*block, playTime);
        if (indexOf(block, time) < 0)
            addMediaSign(block, time);
    }
}

int QTLMediaSignEventFilter::addMediaSignOnPlayTime(QTimeSignInfo **sign)
{
    finishOtherGesture();
    const qint64 playTime = timelineWgt()->playControl()->playTime();
    const std::vector<QMediaBlockChunk *> blocks = selectedBlocksAt(playTime);
    if (blocks.size() != 1)
        return -1;
    QMediaBlockChunk *block = blocks.front();
    const qint64 time = mediaTimeOf(*block, playTime);
    QTimeSignInfo *existing = at(block, indexOf(block, time));
    *sign = existing ? existing : addMediaSign(block, time);
    return existing ? 0 : 1;
}

void QTLMediaSignEventFilter::getAllMediaNearSignPos(std::vector<qint64> &times,
                                                     QMediaBlockChunk *except) const
{
    visitMarkers(trackView(), [&](QMediaBlockChunk *block, QTLMediaSignController &) {
        if (block != except)
            getMediaValidSignTime(block, times);
    });
}

void QTLMediaSignEventFilter::getMediaValidSignTime(QMediaBlockChunk *block,
                                                    std::vector<qint64> &times)
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    if (!controller)
        return;
    for (const QTimeSignInfo *sign : *controller->signList()) {
        const qint64 offset = sign->time - block->getPlayTrimStartTime();
        if (offset > 0 && offset < block->getPlayDuration())
            times.push_back(block->getPlayStartTime() + offset);
    }
}
