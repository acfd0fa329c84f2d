// What the mouse does in the track header.
#include "QTrackHeaderView.h"

#include "QChunkControl.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "QVXStyleButton.h"
#include "QVXTimeLineWgt.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QScrollBar>
#include <QToolTip>

#include <algorithm>

namespace {

// Edges of a section that resize it. Beyond the lower one begins the upper one of the next.
constexpr int kTopEdge = 4;
constexpr int kBottomEdge = 3;

}  // namespace

void QTrackHeaderView::mousePressEvent(QMouseEvent *event)
{
    if (event->button() == Qt::RightButton)
        return;
    if (event->button() == Qt::LeftButton && sendToButtons(event))
        return;
    m_click = Click::Pressed;
    const int y = event->pos().y();
    const int row = logicalIndexAt(y);
    if (startRowDrag(row, y))
        return;
    if (isResizeZone(row, y))
        startResizing(row, y);
    else
        QHeaderView::mousePressEvent(event);
}

void QTrackHeaderView::mouseMoveEvent(QMouseEvent *event)
{
    if (m_click == Click::Pressed)
        m_click = Click::Moved;
    const int y = event->pos().y();
    if (m_rowDrag.row.isValid()) {
        moveRowDrag(y);
        return;
    }
    if (m_resizing.row.isValid()) {
        resizeToMouse(y);
        return;
    }
    const int row = logicalIndexAt(y);
    if (sendToButtons(event))
        m_nameTipArmed = true;
    else
        showNameTip(*event, row);
    if (!m_resizeEnabled)
        return;
    if (!m_reverse)
        QHeaderView::mouseMoveEvent(event);
    else if (!isResizeZone(row, y))
        unsetCursor();
    else if (!testAttribute(Qt::WA_SetCursor) && sectionResizeMode(row) == Interactive)
        setCursor(Qt::SplitVCursor);
}

void QTrackHeaderView::mouseReleaseEvent(QMouseEvent *event)
{
    const bool clicked = m_click == Click::Pressed;
    m_click = Click::None;
    if (clicked)
        emit emitTrackClicked(logicalIndexAt(event->pos().y()));
    if (m_rowDrag.row.isValid()) {
        endRowDrag(event->pos().y());
        return;
    }
    const int resized = m_resizing.row.row();
    m_resizing = {};
    if (resized == -1 && event->button() == Qt::LeftButton && sendToButtons(event))
        return;
    QHeaderView::mouseReleaseEvent(event);
    if (resized != -1 && m_autoMoveSlider && sectionViewportPosition(resized) < 0)
        m_trackView->verticalScrollBar()->setValue(sectionPosition(resized));
    if (event->button() == Qt::RightButton)
        m_trackView->timelineWgt()->showCustomHeaderMenu(event->pos());
}

void QTrackHeaderView::mouseDoubleClickEvent(QMouseEvent *event)
{
    // For a button this is its second press.
    if (event->button() == Qt::LeftButton && sendToButtons(event))
        return;
    QHeaderView::mouseDoubleClickEvent(event);
    const int row = logicalIndexAt(event->pos().y());
    if (row != -1 && logicalTextRect(row).contains(event->pos()))
        editTrackName(row);
    else
        mousePressEvent(event);
}

void QTrackHeaderView::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        event->ignore();
    else
        QAbstractItemView::keyPressEvent(event);
}

bool QTrackHeaderView::viewportEvent(QEvent *event)
{
    if (event->type() == QEvent::Wheel)
        return QCoreApplication::sendEvent(m_trackView->viewport(), event);
    if (event->type() == QEvent::Leave)
        forgetMouse();
    return QHeaderView::viewportEvent(event);
}

void QTrackHeaderView::dragEnterEvent(QDragEnterEvent *event)
{
    m_trackView->dragEnterHeadViewEvent(event);
}

void QTrackHeaderView::dragMoveEvent(QDragMoveEvent *event)
{
    m_trackView->dragMoveHeadViewEvent(event);
}

void QTrackHeaderView::dragLeaveEvent(QDragLeaveEvent *event)
{
    m_trackView->dragLeaveHeadViewEvent(event);
}

void QTrackHeaderView::dropEvent(QDropEvent *event)
{
    m_trackView->dropHeadViewEvent(event);
}

bool QTrackHeaderView::sendToButtons(QMouseEvent *event)
{
    const int row = logicalIndexAt(event->pos().y());
    if (row != m_mouseRow) {
        QToolTip::hideText();
        updateLogical(m_mouseRow);
        m_mouseRow = row;
    }
    return row != -1 && editorControlEvent(event, contentRect(sectionRect(row)), row);
}

bool QTrackHeaderView::editorControlEvent(QMouseEvent *event, const QRect &rect, int logical)
{
    setMousePoint(event->pos());
    int state = QVXStyleButton::Normal;
    QVXStyleButton *clicked = nullptr;
    for (const QDelegateControl::PlacedWidget &placed : placeButtons(rect, logical)) {
        auto *button = static_cast<QVXStyleButton *>(placed.widget);
        if (!placed.rect.contains(m_mousePoint)) {
            button->setBtnState(QVXStyleButton::Normal);
            continue;
        }
        if (event->type() == QEvent::MouseButtonPress ||
            event->type() == QEvent::MouseButtonDblClick) {
            m_pressedButton = button;
            m_pressedRow = model()->index(logical, 0);
        }
        const bool pressed = m_pressedButton == button && m_pressedRow.row() == logical;
        if (event->type() == QEvent::MouseButtonRelease) {
            const bool enabled =
                trackAt(logical)->getChunkControl()->getControlAttribute(button)->enabled;
            if (pressed && enabled)
                clicked = button;
            button->setBtnState(QVXStyleButton::Hover);
        } else {
            button->setBtnState(pressed ? QVXStyleButton::Pressed : QVXStyleButton::Hover);
        }
        state = button->getBtnState();
        if (event->type() == QEvent::MouseMove && !button->toolTip().isEmpty())
            QToolTip::showText(event->globalPos(), button->toolTip(), this);
    }
    if (event->type() == QEvent::MouseButtonRelease)
        m_pressedButton = nullptr;
    const bool changed = state != QVXStyleButton::Normal || state != m_mouseState;
    setMouseState(state);
    if (changed)
        updateLogical(logical);
    if (clicked)
        clicked->clickWidgt(model()->index(logical, 0));
    return changed;
}

/// No button stays lit after the mouse has left.
void QTrackHeaderView::forgetMouse()
{
    for (const std::unique_ptr<QVXStyleButton> &button : m_buttons)
        button->setBtnState(QVXStyleButton::Normal);
    setMousePoint(QPoint(-1, -1));
    setMouseState(QVXStyleButton::Normal);
    updateLogical(m_mouseRow);
    m_mouseRow = -1;
}

/// Once each time the mouse comes over a name.
void QTrackHeaderView::showNameTip(const QMouseEvent &event, int row)
{
    const bool isOver = m_nameShown && row != -1 && logicalTextRect(row).contains(event.pos());
    if (isOver && m_nameTipArmed)
        QToolTip::showText(event.globalPos(), trackName(row), this);
    m_nameTipArmed = !isOver;
}

/// In the reverse layout. In the other one Qt resizes sections at their lower edge.
bool QTrackHeaderView::isResizeZone(int row, int y) const
{
    return m_reverse && m_resizeEnabled && row != -1 && y - sectionViewportPosition(row) < kTopEdge;
}

void QTrackHeaderView::startResizing(int row, int y)
{
    const QScrollBar *bar = m_trackView->verticalScrollBar();
    m_resizing = {model()->index(row, 0), sectionSize(row), y, bar->value(), bar->maximum()};
}

void QTrackHeaderView::resizeToMouse(int y)
{
    resizeSection(m_resizing.row.row(), std::clamp(m_resizing.startSize + m_resizing.startY - y,
                                                   m_minimumHeight, m_maximumHeight));
}

void QTrackHeaderView::barRangeChange(int, int max)
{
    auto *bar = qobject_cast<QScrollBar *>(sender());
    if (bar && m_resizing.row.isValid())
        bar->setValue(max - m_resizing.scrollMaximum + m_resizing.scrollValue);
}

/// The first and the last row to which one can be dragged. Placeholders stand before or after all
/// other rows and stay there.
std::pair<int, int> QTrackHeaderView::findValidSection() const
{
    int first = 0;
    int last = count() - 1;
    while (first < last && !ordinaryTrackAt(first))
        ++first;
    while (last > first && !ordinaryTrackAt(last))
        --last;
    return {first, last};
}

bool QTrackHeaderView::startRowDrag(int row, int y)
{
    if (!m_rowDragEnabled || !ordinaryTrackAt(row))
        return false;
    const int bottom = sectionViewportPosition(row) + sectionSize(row);
    if (m_resizeEnabled && (y >= bottom - kBottomEdge || isResizeZone(row, y)))
        return false;
    m_rowDrag = {model()->index(row, 0), -1, y, true};
    return true;
}

void QTrackHeaderView::moveRowDrag(int y)
{
    const auto [first, last] = findValidSection();
    int row = logicalIndexAt(y);
    if (row == -1)
        row = y < 0 ? first : last;
    updateLogical(m_rowDrag.dropRow);
    m_rowDrag.upward = y <= m_rowDrag.pressY;
    m_rowDrag.dropRow = std::clamp(row, first, last);
    updateLogical(m_rowDrag.dropRow);
}

void QTrackHeaderView::endRowDrag(int y)
{
    if (m_rowDrag.dropRow != -1)
        moveRowDrag(y);  // other rows may lie there than at the last move
    const RowDrag drag = std::exchange(m_rowDrag, {});
    updateLogical(drag.dropRow);
    if (drag.dropRow != -1)
        emit emitTrackMovoTo(drag.row.row(), drag.dropRow);
}
