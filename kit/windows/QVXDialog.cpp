#include "QVXDialog.h"

QVXDialog::QVXDialog(QWidget *parent)
    : DrawnWindow(parent, DrawDialog)
{
}

int QVXDialog::exec()
{
    return QDialog::exec();
}
