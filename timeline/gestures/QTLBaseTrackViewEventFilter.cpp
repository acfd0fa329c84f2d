#include "QTLBaseTrackViewEventFilter.h"

#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"

#include <QScrollBar>

QTLBaseTrackViewEventFilter::QTLBaseTrackViewEventFilter(QWidget *trackView)
    : QObject(trackView)
    , m_trackView(static_cast<QTrackView *>(trackView))
{
}

QTLBaseTrackViewEventFilter::~QTLBaseTrackViewEventFilter() = default;

void QTLBaseTrackViewEventFilter::reRefresh() {}

void QTLBaseTrackViewEventFilter::setDragAcceptFormat(const QString &format)
{
    m_dragAcceptFormat = format;
}

QString QTLBaseTrackViewEventFilter::dragAcceptFormat() const
{
    return m_dragAcceptFormat;
}

void QTLBaseTrackViewEventFilter::deletedBlockChunk(QMediaBlockChunk *, bool) {}

QVXTLUndoManager *QTLBaseTrackViewEventFilter::undoManager() const
{
    return m_trackView ? m_trackView->undoManager() : nullptr;
}

QRect QTLBaseTrackViewEventFilter::drawTrackRect(const QModelIndex &index) const
{
    QRect rect = m_trackView->visualRect(index);
    const int height = rect.height() - 1;
    if (m_trackView->getIsReverse())
        rect.moveTop(rect.top() + 1);
    rect.setHeight(height);
    return rect;
}

QRect QTLBaseTrackViewEventFilter::drawMediaRect(const QRect &rowRect,
                                                 const QMediaBlockChunk *block) const
{
    if (!block)
        return {};
    const QTimelinePrivate *scale = TimelineInfo();
    const QScrollBar *scrollBar = scale ? scale->getViewHScorllBar() : nullptr;
    const int left = rowRect.left() - (scrollBar ? scrollBar->value() : 0) +
                     block->getVisibleStartX(scale, false);
    return QRect(left, rowRect.top(), block->getVisibleLength(scale, false), rowRect.height());
}

void QTLBaseTrackViewEventFilter::showBlockTip(bool show, const QPoint &position,
                                               const QString &text)
{
    if (m_trackView)
        m_trackView->showBlockTip(show, position, text);
}

void QTLBaseTrackViewEventFilter::InstallEventFilter()
{
    if (m_trackView)
        m_trackView->viewport()->installEventFilter(this);
}

QTrackView *QTLBaseTrackViewEventFilter::trackView() const
{
    return m_trackView;
}

QTimelinePrivate *QTLBaseTrackViewEventFilter::TimelineInfo() const
{
    return m_trackView ? m_trackView->TimelineInfo() : nullptr;
}
