#include "QVXViewModelDrawAttribute.h"

QVXViewModelDrawAttribute::QVXViewModelDrawAttribute()
{
    m_textFont.setPixelSize(12);
    m_textFont.setWeight(QFont::Normal);
}

void QVXViewModelDrawAttribute::setHoverBgColor(QColor background, QColor text)
{
    m_hoverBgColor = background;
    m_hoverTextColor = text;
}

void QVXViewModelDrawAttribute::setItemBgColor(QColor evenRows, QColor oddRows)
{
    m_evenBgColor = evenRows;
    m_oddBgColor = oddRows;
}

void QVXViewModelDrawAttribute::setItemTextColor(QColor oddRows, QColor evenRows)
{
    m_oddTextColor = oddRows;
    m_evenTextColor = evenRows;
}

QBrush QVXViewModelDrawAttribute::rowBackground(int row) const
{
    if (row == m_hoverRow)
        return m_hoverBgColor;
    return row % 2 ? m_oddBgColor : m_evenBgColor;
}

QBrush QVXViewModelDrawAttribute::rowForeground(int row, bool deleted) const
{
    if (deleted)
        return m_deletedTextColor;
    if (row == m_hoverRow)
        return m_hoverTextColor;
    return row % 2 ? m_oddTextColor : m_evenTextColor;
}
