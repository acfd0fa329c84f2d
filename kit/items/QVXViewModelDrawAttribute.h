#pragma once

#include <QBrush>
#include <QColor>
#include <QFont>
#include <QSize>

/// Colours, font and hover row with which a model paints its rows. Rows count from 0, so the first
/// row is an even one.
class QVXViewModelDrawAttribute
{
public:
    QVXViewModelDrawAttribute();

    /// -1: no row is under the mouse.
    void setHoverRow(int row) { m_hoverRow = row; }

    void setTextFont(QFont font) { m_textFont = font; }
    QFont textFont() const { return m_textFont; }

    void setHoverBgColor(QColor background, QColor text);
    void setItemBgColor(QColor evenRows, QColor oddRows);
    /// Mind the order: the first colour is that of the odd rows, unlike in `setItemBgColor`.
    void setItemTextColor(QColor oddRows, QColor evenRows);
    void setItemDeleteTextColor(QColor color) { m_deletedTextColor = color; }

    /// Kept for users of the model, which itself does not read it.
    void setItemSize(QSize size) { m_itemSize = size; }
    QSize itemSize() const { return m_itemSize; }

protected:
    QBrush rowBackground(int row) const;
    QBrush rowForeground(int row, bool deleted) const;

private:
    int m_hoverRow = -1;
    QColor m_hoverBgColor{51, 51, 51};
    QColor m_hoverTextColor{255, 255, 255};
    QColor m_evenBgColor{35, 35, 35};
    QColor m_oddBgColor{35, 35, 35};
    QColor m_oddTextColor{205, 196, 180};
    QColor m_evenTextColor{205, 196, 180};
    QColor m_deletedTextColor{255, 140, 71};
    QFont m_textFont{QStringLiteral("Tahoma")};
    QSize m_itemSize{50, 50};
};
