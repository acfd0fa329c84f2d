#include "QSubrOutlineDialog.h"

#include <QKeyEvent>

QSubrOutlineDialog::QSubrOutlineDialog(QWidget *parent)
    : QVXStandardDialog(parent)
{
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint);
}

void QSubrOutlineDialog::keyPressEvent(QKeyEvent *event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QVXStandardDialog::keyPressEvent(event);
}
