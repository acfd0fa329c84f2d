// What mouse and keys do with the markers on blocks.
#include "QTLMediaSignEventFilter.h"

#include "BlockTimes.h"
#include "QAuxiliaryLineDelegate.h"
#include "QTLMediaSignDelegate.h"
#include "QTLMenuManager.h"
#include "QTLPlayControl.h"
#include "QTimeSignInfo.h"
#include "QTimeSignView.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLMediaSignChangeCommand.h"

#include <QKeyEvent>

#include <algorithm>
#include <utility>

namespace {

constexpr int kSnapPx = 4;
constexpr int kDragLineWidth = 1;
constexpr int kTipGapPx = 5;  // below the marker

}  // namespace

void QTLMediaSignEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    forgetPress();
}

void QTLMediaSignEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (block == m_press.block)
        forgetPress();
}

bool QTLMediaSignEventFilter::keyPress(QKeyEvent *event)
{
    if (event->modifiers() == Qt::ControlModifier)
        m_ctrlHeld = true;
    return false;
}

bool QTLMediaSignEventFilter::keyRelease(QKeyEvent *event)
{
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        m_ctrlHeld = false;
    return false;
}

QTimeSignInfo *QTLMediaSignEventFilter::fineOpearteSign(const QPoint &position,
                                                        QMediaBlockChunk **block) const
{
    *block = nullptr;
    const QTLMediaSignDelegate *painter = signDeleagte();
    if (!painter)
        return nullptr;
    for (const BlockPlace &place : blocksAt(position)) {
        for (int i = 0; QTimeSignInfo *sign = at(place.block, i); ++i) {
            const QRect tag = painter->signRect(place.rect, *place.block, *sign);
            if ((tag & place.rect).contains(position)) {
                *block = place.block;
                return sign;
            }
        }
    }
    return nullptr;
}

bool QTLMediaSignEventFilter::mousePress(QMouseEvent *event)
{
    forgetPress();
    m_press.sign = fineOpearteSign(event->pos(), &m_press.block);
    if (!m_press.sign)
        return false;
    m_press.row = trackView()->indexAt(event->pos());
    m_press.point = trackView()->pressPointAt(event->pos());
    m_press.sign->pressTime = m_press.sign->time;
    if (event->button() != Qt::LeftButton) {
        timelineWgt()->menuManager()->showCustomMediaSignMenu(event->pos());
        return true;
    }
    beginGesture();
    m_press.sign->selected = true;
    QAuxiliaryLineDelegate *overlay = timelineWgt()->auxiliaryLineDelegate();
    m_savedLineWidth = overlay->getDrawLineWidth();
    overlay->setDrawLineWidth(kDragLineWidth);
    saveNearPressPos();
    showSignTipsInfo();
    repaint();
    return true;
}

bool QTLMediaSignEventFilter::mouseMove(QMouseEvent *event)
{
    if (!isInGesture())
        return false;
    if (event->modifiers() == Qt::ControlModifier)
        m_ctrlHeld = true;
    const QMediaBlockChunk &block = *m_press.block;
    const qint64 start = block.getPlayStartTime();
    const qint64 time = snap(timelineTimeOf(block, m_press.sign->pressTime) +
                             m_press.point.timeTo(contentX(event->pos())));
    m_press.sign->time =
        mediaTimeOf(block, std::clamp(time, start, start + block.getPlayDuration()));
    m_press.moved = true;
    showSignTipsInfo();
    repaint();
    return true;
}

/// Where the dragged marker lands when the mouse puts it at that time.
qint64 QTLMediaSignEventFilter::snap(qint64 timelineTime)
{
    m_press.snapped = false;
    if (!trackView()->blockMagnetEable() || m_ctrlHeld)
        return timelineTime;
    std::vector<qint64> dragged{timelineTime};
    const qint64 offset = trackView()->fineBlockNearOffest(m_press.nearTimes, dragged);
    m_press.snapped = offset != 0 && TimelineInfo()->timeConvertVisiblePos(qAbs(offset)) <= kSnapPx;
    return m_press.snapped ? timelineTime - offset : timelineTime;
}

bool QTLMediaSignEventFilter::mouseRelease(QMouseEvent *)
{
    m_ctrlHeld = false;
    if (!m_press.sign)
        return false;
    const qint64 time = convertMediaTime(m_press.block, m_press.sign->time);
    finishGesture();
    forgetPress();
    QTLPlayControl *playHead = timelineWgt()->playControl();
    playHead->setCurrentTime(time, false);
    emit playHead->emitPlayTimeEdit(time);
    return true;
}

bool QTLMediaSignEventFilter::mouseDoubleClick(QMouseEvent *event)
{
    if (event->button() == Qt::RightButton)
        return false;
    QMediaBlockChunk *block = nullptr;
    QTimeSignInfo *sign = fineOpearteSign(event->pos(), &block);
    if (sign)
        emit emitEditSign(block, sign);
    return sign != nullptr;
}

void QTLMediaSignEventFilter::finishGesture()
{
    if (!std::exchange(m_press.moved, false) || m_press.sign->time == m_press.sign->pressTime)
        return;
    QTimeSignInfo old = *m_press.sign;
    old.time = old.pressTime;
    const UndoBracket bracket(undoManager(),
                              QStringLiteral("QTLMediaSignEventFilter::mouseReleaseEvent"));
    pushCommand<VXTLMediaSignChangeCommand>(undoManager(), timelineWgt(), m_press.block, old,
                                            *m_press.sign);
}

void QTLMediaSignEventFilter::forgetGesture()
{
    // Left where it is without a record, earlier commands would not find the marker.
    if (m_press.moved)
        m_press.sign->time = m_press.sign->pressTime;
    m_press.sign->selected = false;
    m_press = Press();
    m_ctrlHeld = false;
    timelineWgt()->auxiliaryLineDelegate()->setDrawLineWidth(m_savedLineWidth);
}

void QTLMediaSignEventFilter::forgetPress()
{
    endGesture();
    m_press = Press();
}

void QTLMediaSignEventFilter::saveNearPressPos()
{
    std::vector<qint64> &times = m_press.nearTimes;
    times.clear();
    trackView()->getAllMediaTimeList(times);
    if (const QTLPlayControl *playHead = timelineWgt()->playControl(); playHead->playEnable())
        times.push_back(playHead->playTime());
    timelineWgt()->timeSignView()->getAllNearSignPos(times);
    getAllMediaNearSignPos(times, m_press.block);
}

void QTLMediaSignEventFilter::updateNearLine(QAuxiliaryLineDelegate *overlay)
{
    if (overlay && m_press.snapped && !m_ctrlHeld)
        overlay->addNearLine(TimelineInfo()->timeConvertVisiblePos(
            convertMediaTime(m_press.block, m_press.sign->time)));
}

void QTLMediaSignEventFilter::showSignTipsInfo()
{
    if (!m_press.sign || !m_press.row.isValid())
        return;
    QTLMediaSignDelegate *painter = signDeleagte();
    const int x = painter->viewX(convertMediaTime(m_press.block, m_press.sign->time));
    const int y = trackView()->visualRect(m_press.row).top() +
                  painter->signDrawAttribute()->topOffset + painter->signButtonHeight() + kTipGapPx;
    showTipAt({x, y}, m_press.sign->tipText(trackView()->font()));
}
