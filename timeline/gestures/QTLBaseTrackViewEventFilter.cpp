#include "QTLBaseTrackViewEventFilter.h"

#include "QBlockTipsWgt.h"
#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "TreeRange.h"

#include <QMimeData>
#include <QMouseEvent>
#include <QScrollBar>

#include <algorithm>
#include <utility>

namespace {

constexpr int kTipMarginPx = 2;                 // at the bottom of the viewport
constexpr char kCursorOwner[] = "cursorOwner";  // property of the viewport

bool isMouseOrDrag(QEvent::Type type)
{
    return (type >= QEvent::MouseButtonPress && type <= QEvent::MouseMove) ||
           (type >= QEvent::DragEnter && type <= QEvent::Drop);
}

/// The event cannot belong to a gesture that began before it.
bool interruptsGestures(const QEvent &event)
{
    if (event.type() == QEvent::MouseMove)
        return static_cast<const QMouseEvent &>(event).buttons() == Qt::NoButton;
    return event.type() != QEvent::MouseButtonRelease;
}

}  // namespace

QTLBaseTrackViewEventFilter::QTLBaseTrackViewEventFilter(QWidget *trackView)
    : QObject(trackView)
    , m_trackView(static_cast<QTrackView *>(trackView))
    , m_gesture([this] {
        finishGesture();
        endGesture();
    })
    , m_scroller(m_trackView, [this](QMouseEvent *move) { handleEvent(move); })
{
}

QTLBaseTrackViewEventFilter::~QTLBaseTrackViewEventFilter() = default;

bool QTLBaseTrackViewEventFilter::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Leave && !isInGesture())
        mouseLeave();
    // The type first: other events also arrive while the view is being destroyed.
    if (!isMouseOrDrag(event->type()) || watched != m_trackView->viewport())
        return false;
    if (QVXTLUndoManager *undo = undoManager(); undo && undo->hasGesture()) {
        if (interruptsGestures(*event))
            undo->finishGesture();
        else if (event->type() == QEvent::MouseMove && !isInGesture())
            return false;
    }
    return handleEvent(event);
}

bool QTLBaseTrackViewEventFilter::handleEvent(QEvent *event)
{
    const HeldGesture::Turn turn(m_gesture);
    switch (event->type()) {
    case QEvent::MouseButtonPress:
        return press(static_cast<QMouseEvent *>(event));
    case QEvent::MouseMove: {
        auto *move = static_cast<QMouseEvent *>(event);
        return (isInGesture() && !m_dragStart.isReached(*move, dragDirections())) ||
               mouseMove(move);
    }
    case QEvent::MouseButtonRelease: {
        const bool used = mouseRelease(static_cast<QMouseEvent *>(event));
        endGesture();
        return used;
    }
    case QEvent::MouseButtonDblClick:
        return mouseDoubleClick(static_cast<QMouseEvent *>(event)) ||
               press(static_cast<QMouseEvent *>(event));
    case QEvent::DragEnter: {
        auto *enter = static_cast<QDragEnterEvent *>(event);
        // The view holds a drag that comes from the header, and would end it after it began here.
        if (enter->mimeData()->hasFormat(m_dragAcceptFormat))
            m_trackView->cancelDrag();
        return dragEnterEvent(enter);
    }
    case QEvent::DragMove:
        return dragMoveEvent(static_cast<QDragMoveEvent *>(event));
    case QEvent::DragLeave:
        return dragLeaveEvent(static_cast<QDragLeaveEvent *>(event));
    case QEvent::Drop:
        return dropEvent(static_cast<QDropEvent *>(event));
    default:
        return false;
    }
}

bool QTLBaseTrackViewEventFilter::press(QMouseEvent *event)
{
    m_dragStart = DragStart(*event);
    return mousePress(event);
}

void QTLBaseTrackViewEventFilter::reRefresh()
{
    endGesture();
    unsetCursor();
}

void QTLBaseTrackViewEventFilter::setDragAcceptFormat(const QString &format)
{
    m_dragAcceptFormat = format;
}

QString QTLBaseTrackViewEventFilter::dragAcceptFormat() const
{
    return m_dragAcceptFormat;
}

void QTLBaseTrackViewEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    if (block && final)
        endGesture();
}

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

std::vector<QTLBaseTrackViewEventFilter::BlockPlace>
QTLBaseTrackViewEventFilter::blocksAt(const QPoint &position) const
{
    std::vector<BlockPlace> places;
    const QModelIndex index = m_trackView->indexAt(position);
    const QTrackItemChunk *track = QTrackView::trackAt(index);
    if (!m_trackView->trackIsEditEnable(track))
        return places;
    for (QMediaBlockChunk *block : m_trackView->blocksInColumn(*track, contentX(position)))
        places.push_back({block, drawMediaRect(drawTrackRect(index), block)});
    return places;
}

int QTLBaseTrackViewEventFilter::nearestRow(
    const QPoint &position, const std::function<bool(QTrackItemChunk *)> &accepts) const
{
    const auto acceptsRow = [&](int row) {
        QTrackItemChunk *track = m_trackView->trackAtRow(row);
        return track && accepts(track);
    };
    const int start = std::max(m_trackView->getTrackRow(position), 0);
    for (int row = start; row >= 0; --row) {
        if (acceptsRow(row))
            return row;
    }
    for (int row = start + 1; row < m_trackView->model()->rowCount(); ++row) {
        if (acceptsRow(row))
            return row;
    }
    return -1;
}

bool QTLBaseTrackViewEventFilter::trackHasBlock(
    const QTrackItemChunk *track,
    const std::function<bool(const QMediaBlockChunk *)> &accepts) const
{
    if (!m_trackView->trackIsEditEnable(track))
        return false;
    for (const QMediaBlockChunk *block : blocksOf(*track)) {
        if (accepts(block))
            return true;
    }
    return false;
}

void QTLBaseTrackViewEventFilter::beginGesture()
{
    m_gesture.begin(undoManager());
}

void QTLBaseTrackViewEventFilter::endGesture()
{
    if (!isInGesture())
        return;
    m_gesture.end();
    m_scroller.stop();
    showBlockTip(false, QPoint(), QString());
    unsetCursor();
    forgetGesture();
    repaint();
}

void QTLBaseTrackViewEventFilter::finishOtherGesture() const
{
    if (QVXTLUndoManager *undo = undoManager())
        undo->finishGesture();
}

void QTLBaseTrackViewEventFilter::setCursor(Qt::CursorShape shape)
{
    QWidget *viewport = m_trackView->viewport();
    if (!viewport->testAttribute(Qt::WA_SetCursor) || viewport->cursor().shape() != shape)
        viewport->setCursor(shape);
    m_hasSetCursor = true;
    viewport->setProperty(kCursorOwner, QVariant::fromValue<QObject *>(this));
}

void QTLBaseTrackViewEventFilter::unsetCursor()
{
    if (!std::exchange(m_hasSetCursor, false))
        return;
    // Another filter may have set its own since.
    QWidget *viewport = m_trackView->viewport();
    if (viewport->property(kCursorOwner).value<QObject *>() == this)
        viewport->unsetCursor();
}

void QTLBaseTrackViewEventFilter::showTipAt(const QPoint &position, const QString &text)
{
    QBlockTipsWgt *tip = m_trackView->blockResizeTipsWgt();
    tip->setText(text);  // gives the tip its size
    const int right = m_trackView->viewport()->width() - tip->width();
    const int bottom = m_trackView->viewport()->height() - tip->height();
    const int top = std::max(position.y(), 0);
    showBlockTip(
        true,
        {std::min(std::max(position.x(), 0), right), top > bottom ? bottom - kTipMarginPx : top},
        text);
}

void QTLBaseTrackViewEventFilter::repaint()
{
    m_trackView->viewport()->update();
}

QVXTimeLineWgt *QTLBaseTrackViewEventFilter::timelineWgt() const
{
    return m_trackView->timelineWgt();
}

QTrackManager *QTLBaseTrackViewEventFilter::trackManager() const
{
    return m_trackView->trackManager();
}

QTrackBlockDelegate *QTLBaseTrackViewEventFilter::blockDelegate() const
{
    const QTrackDelegate *rows = m_trackView->trackDelegate();
    return rows ? rows->trackBlockDelegate() : nullptr;
}

int QTLBaseTrackViewEventFilter::contentX(const QPoint &position) const
{
    return m_trackView->viewGlobalPos(position).x();
}
