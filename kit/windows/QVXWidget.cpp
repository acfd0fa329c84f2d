#include "QVXWidget.h"

QVXWidget::QVXWidget(QWidget *parent)
    : QVXWidget(parent, DrawChild)
{
}

QVXWidget::QVXWidget(QWidget *parent, dlgType type)
    : DrawnWindow(parent, type)
{
}
