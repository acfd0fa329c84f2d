#include "QTLHeadTailEventFilter.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaBlockEvent.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>
#include <QToolTip>

namespace {

constexpr int kScrollStepPx = 2;

}  // namespace

bool QTrackView::event(QEvent *event)
{
    if (event->type() == QEvent::WindowDeactivate)
        cancelDrag();
    if (event->type() == QEvent::WindowDeactivate || event->type() == QEvent::WindowBlocked) {
        m_blockEvent->loseMouse();
        for (QTLBaseTrackViewEventFilter *filter : filters())
            filter->loseMouse();
        endFrameSelect();
    }
    return QTableView::event(event);
}

void QTrackView::timerEvent(QTimerEvent *event)
{
    if (event->timerId() == m_toolTipTimer.timerId()) {
        m_toolTipTimer.stop();
        showToolTip();
    } else if (event->timerId() == m_dragGapTimer.timerId()) {
        cancelDrag();
    } else if (event->timerId() == m_scrollTimer.timerId()) {
        if (m_draggingBlocks)
            scrollDrag();
        else
            scrollFrameSelect();
    } else {
        QTableView::timerEvent(event);
    }
}

void QTrackView::mousePressEvent(QMouseEvent *event)
{
    m_pressOffset = viewGlobalPos(QPoint());
    QTableView::mousePressEvent(event);
    if (!m_blockEvent->mousePressEvent(event) && event->button() == Qt::LeftButton)
        mousePressFrameSelect(*event);
}

void QTrackView::mouseMoveEvent(QMouseEvent *event)
{
    QTableView::mouseMoveEvent(event);
    if (!event->buttons().testFlag(Qt::LeftButton))
        endFrameSelect();  // a menu has taken the release
    if (m_rubberBand.active)
        mouseFrameSelect(*event);
    else if (m_blockEvent->mouseMoveEvent(event))
        QToolTip::hideText();
    else if (!m_draggingBlocks)
        updateToolTipChunk(event->pos());
}

void QTrackView::mouseReleaseEvent(QMouseEvent *event)
{
    if (m_blockEvent->doubleClickedBlock()) {
        // A short way is a drag once the button was held for long, though the mouse rested since.
        QMouseEvent move(QEvent::MouseMove, event->localPos(), event->windowPos(),
                         event->screenPos(), Qt::NoButton, Qt::LeftButton, event->modifiers());
        move.setTimestamp(event->timestamp());
        m_blockEvent->mouseMoveEvent(&move);
    }
    QMediaBlockChunk *doubleClicked = m_blockEvent->doubleClickedBlock();
    QTableView::mouseReleaseEvent(event);
    if (!m_blockEvent->mouseReleaseEvent(event) && event->button() == Qt::LeftButton)
        endFrameSelect();
    m_operating = false;
    updataSplitBkState();
    if (doubleClicked)
        emit emitDoubleClickMediaChunk(doubleClicked);
    releaseShowContextMenu(*event);
}

/// The second press of two can begin a drag like any other, so the release tells what was meant.
void QTrackView::mouseDoubleClickEvent(QMouseEvent *event)
{
    // The first may have scrolled to the start of its line, and what lies below the mouse now was
    // not meant.
    if (viewGlobalPos(QPoint()) == m_pressOffset || m_blockEvent->isLastPressed(event->pos()))
        mousePressEvent(event);
}

void QTrackView::releaseShowContextMenu(const QMouseEvent &event)
{
    const QPoint position = event.pos();
    if (event.button() != Qt::RightButton || !rect().contains(position))
        return;
    if (m_contentMenu)
        timelineWgt()->showCustomContextMenu(position);
    else
        emit emitShowCustomContextMenu(position);
}

void QTrackView::showCustomTransitionMenu(const QPoint &position)
{
    if (m_contentMenu)
        timelineWgt()->showCustomTransitionMenu(position);
    else
        emit emitShowCustomContextMenu(position);
}

void QTrackView::showCustomSpeedMenu(const QPoint &position)
{
    if (m_contentMenu)
        timelineWgt()->showCustomSpeedMenu(position);
}

void QTrackView::keyPressEvent(QKeyEvent *event)
{
    // The table would put the title of the track on the clipboard.
    if (!event->matches(QKeySequence::Copy))
        QTableView::keyPressEvent(event);
    event->ignore();
    if (m_blockEvent->keyPressEvent(event))
        return;
    m_mediaSignFilter->keyPress(event);
    const bool ctrl = event->modifiers() == Qt::ControlModifier;
    if (ctrl)
        m_ctrlHeld = true;
    if (timelineWgt()->getTLShortcutEnabled() && runShortcut(event->key(), ctrl))
        event->accept();
}

bool QTrackView::runShortcut(int key, bool ctrl)
{
    if (key == Qt::Key_Delete) {
        if (m_keyframeFilter->deleteSelectKeyframeChunk())
            return true;
        deleteAllSelectBlock();
        m_transitionFilter->deleteSelectTransitionChunk();
        m_headTailFilter->deleteSelectHeadTailChunk();
        return true;
    }
    if (!ctrl)
        return false;
    switch (key) {
    case Qt::Key_A:
        selectAllBlock();
        return true;
    case Qt::Key_C:
        copyBlockChunk();
        return true;
    case Qt::Key_V:
        pasteBlockChunk();
        return true;
    case Qt::Key_X:
        shearBlockChunk();
        return true;
    default:
        return false;
    }
}

/// The table takes its rows for texts that can be edited. An input method would keep the keys to
/// itself, but here they are commands.
QVariant QTrackView::inputMethodQuery(Qt::InputMethodQuery query) const
{
    return query == Qt::ImEnabled ? QVariant(false) : QTableView::inputMethodQuery(query);
}

void QTrackView::keyReleaseEvent(QKeyEvent *event)
{
    QTableView::keyReleaseEvent(event);
    if (m_blockEvent->keyReleaseEvent(event))
        return;
    m_mediaSignFilter->keyRelease(event);
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        m_ctrlHeld = false;
}

void QTrackView::focusOutEvent(QFocusEvent *event)
{
    QTableView::focusOutEvent(event);
    m_ctrlHeld = false;
    m_blockEvent->focusOutEvent(event);
}

bool QTrackView::viewportEvent(QEvent *event)
{
    // Qt would ask the row for a tip, find none and hide that of the block before it can be read.
    if (event->type() == QEvent::ToolTip && m_toolTipChunk)
        return true;
    if (event->type() == QEvent::Leave) {
        m_blockEvent->viewportLeaveEvent(event);
        // A tip that is already shown stays until its time is over.
        m_toolTipTimer.stop();
        m_toolTipChunk = nullptr;
    }
    return QTableView::viewportEvent(event);
}

void QTrackView::changeEvent(QEvent *event)
{
    QTableView::changeEvent(event);
    if (!m_blockEvent->changeEvent(event) && event->type() == QEvent::ActivationChange &&
        !isActiveWindow())
        m_scrollTimer.stop();
}

void QTrackView::showEvent(QShowEvent *event)
{
    QTableView::showEvent(event);
    resizeMaxWidth();
}

void QTrackView::updateGeometries()
{
    QTableView::updateGeometries();
    if (verticalScrollMode() == QAbstractItemView::ScrollPerPixel)
        verticalScrollBar()->setSingleStep(kScrollStepPx);
}

void QTrackView::scrollContentsBy(int dx, int dy)
{
    QTableView::scrollContentsBy(dx, dy);
    updateFrameSelectLater();
}

void QTrackView::paintEvent(QPaintEvent *event)
{
    m_paintRegion = event->region();
    QTableView::paintEvent(event);
    m_paintRegion = QRegion();
    if (m_rubberBand.active && !m_rubberBand.rect.isNull()) {
        QPainter painter(viewport());
        painter.setPen(QPen(m_frameBorderColor, 1.0, Qt::DotLine, Qt::FlatCap, Qt::BevelJoin));
        painter.setBrush(m_frameFillColor);
        painter.drawRect(m_rubberBand.rect);
    }
    drawBlockNearLine();
}
