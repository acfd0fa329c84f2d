// The mouse on the speed band.
#include "QTLSpeedRateEventFilter.h"

#include "BlockTimes.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateDelegate.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "SpeedSection.h"

#include <QMouseEvent>

#include <algorithm>

namespace {

constexpr int kEdgePx = 2;          // the last columns of a section
constexpr QPoint kTipOffset(2, 3);  // from the pointer and from the bottom of the band

}  // namespace

void QTLSpeedRateEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    selectSection(nullptr, -1);
}

void QTLSpeedRateEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (final && block == m_selectedBlock)
        selectSection(nullptr, -1);
}

void QTLSpeedRateEventFilter::mediaBlockSelectChange()
{
    if (m_selectedBlock && !isSelected(*m_selectedBlock))
        selectSection(nullptr, -1);
}

QMediaBlockChunk *QTLSpeedRateEventFilter::fineOpearteMediaChunk(const QPoint &position) const
{
    const QTLSpeedRateDelegate *painter = speedRateDelegate();
    if (!painter)
        return nullptr;
    for (const auto &[block, rect] : blocksAt(position)) {
        if (painter->speedDrawRect(rect).contains(position))
            return painter->showSpeedDraw(block) ? block : nullptr;
    }
    return nullptr;
}

bool QTLSpeedRateEventFilter::getOpearteMediaSection(QMediaBlockChunk *block,
                                                     const QPoint &position, qint64 &start,
                                                     qint64 &sourceDuration, qint64 &playDuration,
                                                     bool &onEdge) const
{
    onEdge = false;
    const int x = contentX(position);
    for (const SpeedSection &section : SpeedSection::allOf(block)) {
        const int end = TimelineInfo()->timeConvertVisiblePos(
            std::min(timelineTimeOf(*block, section.end()), endOf(*block)));
        if (x >= end)
            continue;
        start = section.start;
        sourceDuration = section.sourceDuration;
        playDuration = section.playDuration;
        onEdge = end - x <= kEdgePx;
        return true;
    }
    return false;
}

bool QTLSpeedRateEventFilter::getMediaSpeedForPos(const QPoint &position, QMediaBlockChunk **block,
                                                  qint64 &start, qint64 &sourceDuration,
                                                  qint64 &playDuration) const
{
    QMediaBlockChunk *found = fineOpearteMediaChunk(position);
    bool onEdge = false;
    if (!getOpearteMediaSection(found, position, start, sourceDuration, playDuration, onEdge))
        return false;
    *block = found;
    return true;
}

bool QTLSpeedRateEventFilter::mousePress(QMouseEvent *event)
{
    if (event->button() == Qt::RightButton)
        return false;
    selectSection(nullptr, -1);
    const QPoint position = event->pos();
    QMediaBlockChunk *block = fineOpearteMediaChunk(position);
    if (!block)
        return false;
    trackView()->resetAllMediaCheckState();
    trackView()->changeBkChunkCheck(block, kCheckSelected);
    qint64 start = 0;
    qint64 source = 0;
    qint64 play = 0;
    bool onEdge = false;
    if (!getOpearteMediaSection(block, position, start, source, play, onEdge))
        return false;
    selectSection(block, start);

    const QModelIndex row = trackView()->indexAt(position);
    if (onEdge) {
        beginGesture();
        const qint64 visible = getMediaValidDuration(block, start, play, SectionVisible);
        m_drag = {block, row,     TLMediaMultiSpeed::of(*block),       start,
                  play,  visible, trackView()->pressPointAt(position), position.x()};
        showSpeedTipsInfo();
        return true;
    }
    const QTLSpeedRateDelegate *painter = speedRateDelegate();
    const QRect cell = painter->speedSectionRect(block, bandOf(block, row), start);
    if (painter->getResponseRect(cell, source, play).contains(position))
        trackView()->showCustomSpeedMenu(position);
    return true;
}

bool QTLSpeedRateEventFilter::mouseMove(QMouseEvent *event)
{
    if (!isInGesture())
        return event->buttons() == Qt::NoButton && hover(event->pos());
    scrollAtEdges(event->pos());
    dragEdge(event->pos());
    showSpeedTipsInfo();
    return true;
}

bool QTLSpeedRateEventFilter::mouseRelease(QMouseEvent *)
{
    if (!isInGesture())
        return false;
    finishGesture();
    return true;
}

bool QTLSpeedRateEventFilter::hover(const QPoint &position)
{
    qint64 start = 0;
    qint64 source = 0;
    qint64 play = 0;
    bool onEdge = false;
    if (QMediaBlockChunk *block = fineOpearteMediaChunk(position))
        getOpearteMediaSection(block, position, start, source, play, onEdge);
    if (onEdge)
        setCursor(Qt::SplitHCursor);
    else
        unsetCursor();
    return onEdge;
}

/// The visible part of the section follows the mouse, its hidden parts in proportion.
void QTLSpeedRateEventFilter::dragEdge(const QPoint &position)
{
    m_drag.pointerX = position.x();
    if (m_drag.sectionVisible <= 0)
        return;
    const qint64 way = m_drag.press.timeTo(contentX(position));
    const double stretch = double(m_drag.sectionVisible + way) / double(m_drag.sectionVisible);
    changeChunkSpeedInfo(
        m_drag.block, m_drag.sectionStart,
        qint64(std::clamp(stretch * double(m_drag.sectionPlay), 0.0, kLongestPlay)));
}

void QTLSpeedRateEventFilter::showSpeedTipsInfo()
{
    const auto section = SpeedSection::at(m_drag.block, m_drag.sectionStart);
    if (!section || !m_drag.row.isValid())
        return;
    const QString text =
        section->isFreezeFrame()
            ? QStringLiteral("%1%2").arg(tr("Duration: "),
                                         QTimelinePrivate::timeConvertSting(section->playDuration))
            : speedRateDelegate()->getSpeedText(section->sourceDuration, section->playDuration);
    showTipAt(QPoint(m_drag.pointerX, bandOf(m_drag.block, m_drag.row).bottom()) + kTipOffset,
              text);
}

void QTLSpeedRateEventFilter::mouseOperateRelaseUndo()
{
    if (!m_drag.block)
        return;
    const TLMediaMultiSpeed before = m_drag.record;
    const TLMediaMultiSpeed after = TLMediaMultiSpeed::of(*m_drag.block);
    if (after.sections != before.sections &&
        after.timeInfo.mediaLength() != before.timeInfo.mediaLength()) {
        m_drag.record = after;
        takeSpeedCommands(m_drag.block, before, after, QStringLiteral("mouse Operate Relase Undo"));
    } else if (after.sections != before.sections || after.timeInfo != before.timeInfo) {
        // Every move has rounded, and earlier commands find the block by its exact times.
        refreshMediaMultiSpeedInfo(m_drag.block, &before);
    }
}

void QTLSpeedRateEventFilter::finishGesture()
{
    mouseOperateRelaseUndo();
    trackView()->resizeMaxWidth();
}

void QTLSpeedRateEventFilter::forgetGesture()
{
    m_drag = Drag();
}

/// There is one selected section in the timeline; null selects none.
void QTLSpeedRateEventFilter::selectSection(QMediaBlockChunk *block, qint64 start)
{
    if (!block && !m_selectedBlock)
        return;
    if (m_selectedBlock)
        m_selectedBlock->speedRateControllerIfAny()->setSelectSection(-1);
    m_selectedBlock = block;
    if (block)
        block->speedRateControllerIfAny()->setSelectSection(start);
    repaint();
}

QRect QTLSpeedRateEventFilter::bandOf(const QMediaBlockChunk *block, const QModelIndex &row) const
{
    return speedRateDelegate()->speedDrawRect(drawMediaRect(drawTrackRect(row), block));
}
