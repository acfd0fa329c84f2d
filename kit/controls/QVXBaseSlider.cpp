#include "QVXBaseSlider.h"

#include "QBaseImageDraw.h"

#include <QMouseEvent>
#include <QPainter>

#include <algorithm>

QVXBaseSlider::QVXBaseSlider(QWidget *parent)
    : QVXBaseProgress(parent)
{
    setMouseTracking(true);
    // A click ends the editing of a field, whose undo step must come before the slider's.
    setFocusPolicy(Qt::ClickFocus);
}

void QVXBaseSlider::setBtnImage(const QString &file)
{
    const QImage strip(file);
    if (strip.isNull())
        return;
    for (int cell = 0; cell < 4; ++cell)
        m_handle[cell] = QBaseImageDraw::cellImage(strip, cell);
    applyOffset();
}

void QVXBaseSlider::setOffset(int start, int end)
{
    m_startOffset = start;
    m_endOffset = end;
    applyOffset();
}

void QVXBaseSlider::applyOffset()
{
    const int half = (handleSize().width() + 1) / 2;
    setInsets(std::max(m_startOffset, half), std::max(m_endOffset, half));
}

QRect QVXBaseSlider::handleRect() const
{
    const QSize size = handleSize();
    return QRect(
        QPoint(qRound(valuePosition() - size.width() / 2.0), (height() - size.height()) / 2), size);
}

void QVXBaseSlider::paintEvent(QPaintEvent *event)
{
    QVXBaseProgress::paintEvent(event);
    if (m_handle[0].isNull())
        return;
    const int cell = !isEnabled() ? 3 : m_dragged ? 2 : m_hovered ? 1 : 0;
    QPainter painter(this);
    QBaseImageDraw::drawBtnImageBg(painter, handleRect(), m_handle[cell], false);
}

void QVXBaseSlider::mousePressEvent(QMouseEvent *event)
{
    const int half = handleSize().width() / 2;
    const bool inRange =
        event->x() >= startInset() - half && event->x() <= width() - endInset() + half;
    if (event->button() != Qt::LeftButton || !inRange) {
        QVXBaseProgress::mousePressEvent(event);
        return;
    }
    const QRect handle = handleRect();
    const bool onHandle = handle.contains(event->pos());
    m_dragged = true;
    m_mouseX = event->x();
    m_grip = onHandle ? event->x() - qRound(valuePosition()) : 0;
    update();
    emit sendPressEvent(event);
    if (!onHandle)
        moveHandle(event->x());
}

void QVXBaseSlider::mouseMoveEvent(QMouseEvent *event)
{
    // A slider that was disabled during the drag has not been told of its end.
    if (m_dragged && !(event->buttons() & Qt::LeftButton))
        endDrag(event);
    if (!m_dragged) {
        setHovered(handleRect().contains(event->pos()));
    } else if (event->x() != m_mouseX) {
        m_mouseX = event->x();
        moveHandle(m_mouseX - m_grip);
    }
}

void QVXBaseSlider::mouseReleaseEvent(QMouseEvent *event)
{
    if (!m_dragged || event->button() != Qt::LeftButton) {
        QVXBaseProgress::mouseReleaseEvent(event);
        return;
    }
    endDrag(event);
}

void QVXBaseSlider::endDrag(QMouseEvent *event)
{
    m_dragged = false;
    m_hovered = handleRect().contains(event->pos());
    update();
    emit sendReleseEvent(event);
}

void QVXBaseSlider::leaveEvent(QEvent *event)
{
    QVXBaseProgress::leaveEvent(event);
    setHovered(false);
}

void QVXBaseSlider::setHovered(bool hovered)
{
    if (m_hovered == hovered)
        return;
    m_hovered = hovered;
    update();
}

void QVXBaseSlider::moveHandle(int x)
{
    const int length = width() - startInset() - endInset();
    const double range = maximum() - minimum();
    if (length <= 0 || range <= 0)
        return;
    const double before = value();
    setValue(minimum() + range * (x - startInset()) / length);
    if (value() != before)
        emit sendProgressValue(value() / range);
}
