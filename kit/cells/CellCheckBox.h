#pragma once

#include <QImage>
#include <QMargins>
#include <QPoint>
#include <QRect>

class QPainter;

/// The check box that a delegate draws into a cell, from three pictures at double density.
class CellCheckBox
{
public:
    /// An empty path leaves its state without a picture. The box takes the checked picture's size.
    void setImages(const QString &unchecked, const QString &partially, const QString &checked);
    /// For check state 0, 1 and anything else; null when there is none.
    const QImage *image(int checkState) const;

    /// x -1 is the usual place, y -1 centres the box vertically.
    void setPosition(const QPoint &position) { m_position = position; }
    QPoint position() const { return m_position; }
    QSize size() const { return m_size; }
    /// By how much the area that takes clicks is larger than the box.
    void setHitMargins(const QMargins &margins) { m_hitMargins = margins; }
    QMargins hitMargins() const { return m_hitMargins; }

    QRect rect(const QRect &cell) const;
    bool hit(const QRect &cell, const QPoint &point) const;
    void draw(QPainter *painter, const QRect &cell, int checkState) const;

private:
    QImage m_images[3];  // by check state
    QSize m_size{0, 0};
    QPoint m_position{5, -1};
    QMargins m_hitMargins;
};
