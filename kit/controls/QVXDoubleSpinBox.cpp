#include "QVXDoubleSpinBox.h"

QVXDoubleSpinBox::QVXDoubleSpinBox(QWidget *parent)
    : DrawnSpinBox(parent)
{
}

void QVXDoubleSpinBox::focusInEvent(QFocusEvent *event)
{
    DrawnSpinBox::focusInEvent(event);
    emit emitStartEditing();
}
