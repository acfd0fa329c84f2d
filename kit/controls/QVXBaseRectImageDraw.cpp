#include "QVXBaseRectImageDraw.h"

#include "KeyboardFocus.h"
#include "QBaseImageDraw.h"

#include <QEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QWidget>

QVXBaseRectImageDraw::QVXBaseRectImageDraw(QWidget *owner)
    : m_owner(owner)
{
}

QVXBaseRectImageDraw::~QVXBaseRectImageDraw() = default;

bool QVXBaseRectImageDraw::setBackgroundImage(const QString &file)
{
    const QImage strip = file.isEmpty() ? QImage() : QImage(file);
    for (int cell = 0; cell < 4; ++cell)
        m_cells[cell] = strip.isNull() ? QImage() : QBaseImageDraw::cellImage(strip, cell);
    repaintOwner();
    return !strip.isNull();
}

void QVXBaseRectImageDraw::paintEvent(QPaintEvent *)
{
    if (!m_owner || !isCustomDraw())
        return;
    QPainter painter(m_owner);
    drawBackgroundImage(painter);
    drawIcon(painter);
    drawRectText(painter);
}

void QVXBaseRectImageDraw::drawBackgroundImage(QPainter &painter)
{
    State cell = state();
    if (cell != Disabled)
        cell = m_checked ? Pressed : m_btnMode ? cell : Normal;
    QBaseImageDraw::drawBtnImageBg(painter, m_owner->rect(), m_cells[cell], true);
}

void QVXBaseRectImageDraw::drawIcon(QPainter &painter)
{
    if (m_icon.isNull())
        return;
    const QImage icon = m_iconBtnMode ? QBaseImageDraw::cellImage(m_icon, state()) : m_icon;
    QBaseImageDraw::drawBtnImageBg(painter, m_iconRect, icon, false);
}

void QVXBaseRectImageDraw::drawRectText(QPainter &painter)
{
    if (!m_textDrawable || m_text.isEmpty())
        return;
    State color = state();
    if (color != Disabled)
        color = !m_btnMode ? Normal : m_checked ? Pressed : color;
    const QRect place = m_owner->rect().marginsRemoved(m_textMargins);
    painter.setPen(m_textColors[color]);
    painter.setFont(m_owner->font());
    painter.drawText(place, int(m_alignment) | Qt::TextSingleLine,
                     m_owner->fontMetrics().elidedText(m_text, Qt::ElideRight, place.width()));
}

void QVXBaseRectImageDraw::setDrawText(const QString &text)
{
    if (m_text == text)
        return;
    m_text = text;
    repaintOwner();
}

void QVXBaseRectImageDraw::setAlignment(Qt::Alignment alignment)
{
    m_alignment = alignment;
    repaintOwner();
}

void QVXBaseRectImageDraw::setDrawTextMargins(int left, int top, int right, int bottom)
{
    setDrawTextMargins(QMargins(left, top, right, bottom));
}

void QVXBaseRectImageDraw::setDrawTextMargins(const QMargins &margins)
{
    m_textMargins = margins;
    repaintOwner();
}

void QVXBaseRectImageDraw::setTextColor(const QColor &normal, const QColor &hover,
                                        const QColor &pressed, const QColor &disabled)
{
    m_textColors = {normal, hover, pressed, disabled};
    repaintOwner();
}

void QVXBaseRectImageDraw::setRectIcon(const QImage &icon)
{
    m_icon = icon;
    m_icon.setDevicePixelRatio(1.0);
    repaintOwner();
}

void QVXBaseRectImageDraw::setCheckState(bool checked)
{
    m_checked = checked;
    repaintOwner();
}

QVXBaseRectImageDraw::State QVXBaseRectImageDraw::state() const
{
    if (!m_owner->isEnabled())
        return Disabled;
    return m_state == Normal && KeyboardFocus::isShown(*m_owner) ? Hover : m_state;
}

void QVXBaseRectImageDraw::setState(State state)
{
    m_state = state;
    repaintOwner();
}

void QVXBaseRectImageDraw::repaintOwner()
{
    if (m_owner)
        m_owner->update();
}

void QVXBaseRectImageDraw::mousePressEventDraw(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton)
        setState(Pressed);
}

void QVXBaseRectImageDraw::mouseReleaseEventDraw(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton && m_state == Pressed)
        setState(Normal);
}

void QVXBaseRectImageDraw::enterEventDraw(QEvent *)
{
    setState(Hover);
}

void QVXBaseRectImageDraw::leaveEventDraw(QEvent *)
{
    if (m_state == Hover)
        setState(Normal);
}

void QVXBaseRectImageDraw::changeEventDraw(QEvent *event)
{
    if (event->type() == QEvent::EnabledChange)
        setState(Normal);
}

void QVXBaseRectImageDraw::resetBtnState()
{
    setState(Normal);
}

void QVXBaseRectImageDraw::setWheelEnablePolicy(WheelPolicy policy)
{
    m_wheelPolicy = policy;
    if (policy == WheelWithFocus && m_owner && m_owner->focusPolicy() == Qt::WheelFocus)
        m_owner->setFocusPolicy(Qt::StrongFocus);
}

bool QVXBaseRectImageDraw::isWheelEnabled() const
{
    return m_wheelPolicy == WheelAlways ||
           (m_wheelPolicy == WheelWithFocus && m_owner && m_owner->hasFocus());
}
