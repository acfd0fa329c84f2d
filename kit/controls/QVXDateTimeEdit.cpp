#include "QVXDateTimeEdit.h"

QVXDateTimeEdit::QVXDateTimeEdit(QWidget *parent)
    : DrawnSpinBox(parent)
{
}
