#include "BlockTimes.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

#include <QHeaderView>
#include <QScrollBar>

#include <algorithm>
#include <cmath>

namespace {

constexpr int kGrowMarginPx = 10;  // behind the last block, to drag it further

}  // namespace

void QTrackView::resizeMaxWidth()
{
    if (m_trackManager && m_trackManager->isInBatch()) {
        m_resizeWaits = true;
        return;
    }
    if (const qint64 length = fixedTimeLenght())
        horizontalResizeSection(
            QTimelinePrivate::visiblePixel(std::floor(TimelineInfo()->timeConvertPos(length))));
    else if (m_moveAutoResize)
        horizontalResizeSection(clacMaxBlackWidth() + kGrowMarginPx);
}

void QTrackView::timeScaleChange()
{
    const qint64 length = fixedTimeLenght();
    int width = length ? TimelineInfo()->timeConvertVisiblePos(length) : clacMaxBlackWidth();
    if (moveAutoResizeEnabled())
        width += kGrowMarginPx;
    horizontalResizeSection(width);
    updateFrameSelectLater();
    viewport()->update();
}

void QTrackView::horizontalResizeSection(int width)
{
    if (!m_hScrollBar)
        return;
    const int page = m_hScrollBar->pageStep();
    const int offset = timelineWgt()->timeTickView()->getFixedTimeOffset();
    m_hScrollBar->setMaximum(page >= width ? 0 : width + offset - page);
}

int QTrackView::horizontalSection() const
{
    return m_hScrollBar ? m_hScrollBar->maximum() + m_hScrollBar->pageStep() : 0;
}

int QTrackView::clacMaxBlackWidth() const
{
    int width = 0;
    for (const QTrackItemChunk *track : tracksByRow()) {
        if (const QMediaBlockChunk *last = track->getLastLocationNode())
            width = std::max(width, last->getVisibleStartX(TimelineInfo(), false) +
                                        last->getVisibleLength(TimelineInfo(), false));
    }
    return width;
}

qint64 QTrackView::playValidDuration() const
{
    qint64 end = 0;
    for (const QTrackItemChunk *track : tracksByRow()) {
        if (const QMediaBlockChunk *last = track->getLastLocationNode())
            end = std::max(end, endOf(*last));
    }
    return end;
}

void QTrackView::horizontalValueChange(int)
{
    updateFrameSelectLater();
    viewport()->update();
}

void QTrackView::sectionResizedItem(int logicalIndex, int, int newSize)
{
    if (QTrackItemChunk *track = trackAtRow(logicalIndex))
        track->setItemHeight(newSize);
    verticalHeader()->resizeSection(logicalIndex, newSize);
}

void QTrackView::showIndexValidLocation(int row)
{
    const QRect place = model() ? visualRect(model()->index(row, 0)) : QRect();
    if (!place.isValid())
        return;
    const int hidden = place.bottom() + 1 - height();
    if (hidden > 0)
        verticalScrollBar()->setValue(verticalScrollBar()->value() + hidden);
    else if (place.top() < 0)
        verticalScrollBar()->setValue(verticalScrollBar()->value() + place.top());
}
