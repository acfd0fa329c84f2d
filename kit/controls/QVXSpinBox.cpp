#include "QVXSpinBox.h"

#include <algorithm>

QVXSpinBox::QVXSpinBox(QWidget *parent)
    : DrawnSpinBox(parent)
{
}

void QVXSpinBox::setDrawTextMargins(int left, int top, int right, int bottom)
{
    QVXBaseRectImageDraw::setDrawTextMargins(left, top, right, bottom);
    setTextMargins(left, top, std::max(0, right - arrowMargin()), bottom);
}

void QVXSpinBox::setDrawTextMargins(const QMargins &margins)
{
    setDrawTextMargins(margins.left(), margins.top(), margins.right(), margins.bottom());
}
