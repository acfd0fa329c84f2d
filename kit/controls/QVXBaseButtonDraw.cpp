#include "QVXBaseButtonDraw.h"

#include "KeyboardFocus.h"
#include "QBaseImageDraw.h"

#include <QAbstractButton>
#include <QPainter>

QVXBaseButtonDraw::QVXBaseButtonDraw(QAbstractButton *owner)
    : m_owner(owner)
{
}

QVXBaseButtonDraw::~QVXBaseButtonDraw() = default;

bool QVXBaseButtonDraw::setButtonImage(const QString &file, bool nineGrid)
{
    return setButtonImage(QImage(file), nineGrid);
}

bool QVXBaseButtonDraw::setButtonImage(const QImage &strip, bool nineGrid)
{
    if (strip.isNull())
        return false;
    for (int cell = 0; cell < 4; ++cell)
        m_cells[cell] = QBaseImageDraw::cellImage(strip, cell);
    m_nineGrid = nineGrid;
    m_textRect = QRect();
    m_owner->resize(strip.width() / 8, strip.height() / 2);
    m_owner->update();
    return true;
}

void QVXBaseButtonDraw::setTextColor(const QColor &normal, const QColor &hover,
                                     const QColor &pressed, const QColor &disabled)
{
    m_textColors = {normal, hover, pressed, disabled};
    m_owner->update();
}

void QVXBaseButtonDraw::setAlignment(Qt::Alignment alignment)
{
    m_alignment = alignment;
    m_owner->update();
}

void QVXBaseButtonDraw::setTextRect(const QRect &rect)
{
    m_textRect = rect;
    m_owner->update();
}

int QVXBaseButtonDraw::state() const
{
    if (!m_owner->isEnabled())
        return 3;
    if (m_owner->isDown() || m_owner->isChecked())
        return 2;
    return m_owner->underMouse() || KeyboardFocus::isShown(*m_owner) ? 1 : 0;
}

void QVXBaseButtonDraw::drawButton(QPainter &painter) const
{
    const int cell = state();
    QBaseImageDraw::drawBtnImageBg(painter, m_owner->rect(), m_cells[cell], m_nineGrid);
    if (m_owner->text().isEmpty())
        return;
    QRect place = m_textRect;
    if (place.width() == 0)
        place.setRight(m_owner->width() - 1);
    if (place.height() == 0)
        place.setHeight(m_owner->height());
    painter.setPen(m_textColors[cell]);
    painter.setFont(m_owner->font());
    painter.drawText(place, int(m_alignment) | Qt::TextSingleLine | Qt::TextShowMnemonic,
                     m_owner->fontMetrics().elidedText(m_owner->text(), Qt::ElideRight,
                                                       place.width(), Qt::TextShowMnemonic));
}

void QVXBaseButtonDraw::enterButton()
{
    if (m_enterIsChangeMouse)
        m_owner->setCursor(Qt::ArrowCursor);
}
