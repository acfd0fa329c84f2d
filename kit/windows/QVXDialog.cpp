#include "QVXDialog.h"

QVXDialog::QVXDialog(QWidget *parent)
    : DrawnWindow(parent, DrawDialog)
{
}

int QVXDialog::exec()
{
    return QDialog::exec();
}

int QVXDialog::bandTop(const QWidget *control, int bandHeight) const
{
    return height() - bandHeight - 1 + (bandHeight - control->height()) / 2;
}
