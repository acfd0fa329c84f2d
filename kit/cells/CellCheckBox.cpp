#include "CellCheckBox.h"

#include "QBaseImageDraw.h"

#include <QPainter>

void CellCheckBox::setImages(const QString &unchecked, const QString &partially,
                             const QString &checked)
{
    const QString *paths[] = {&unchecked, &partially, &checked};
    for (int state = 0; state < 3; ++state) {
        m_images[state] = paths[state]->isEmpty() ? QImage() : QImage(*paths[state]);
        m_images[state].setDevicePixelRatio(2.0);
    }
    if (!checked.isEmpty())
        m_size = m_images[2].size() / 2;
}

const QImage *CellCheckBox::image(int checkState) const
{
    const QImage &image = m_images[checkState == 0 || checkState == 1 ? checkState : 2];
    return image.isNull() ? nullptr : &image;
}

QRect CellCheckBox::rect(const QRect &cell) const
{
    const int x = m_position.x() == -1 ? 5 : m_position.x();
    const int y = m_position.y() == -1 ? (cell.height() - m_size.height()) / 2 : m_position.y();
    return QRect(cell.topLeft() + QPoint(x, y), m_size);
}

bool CellCheckBox::hit(const QRect &cell, const QPoint &point) const
{
    return rect(cell).marginsAdded(m_hitMargins).contains(point);
}

void CellCheckBox::draw(QPainter *painter, const QRect &cell, int checkState) const
{
    if (const QImage *picture = image(checkState))
        QBaseImageDraw::drawImage(*painter, rect(cell), QRect(QPoint(), picture->size() / 2),
                                  *picture);
}
