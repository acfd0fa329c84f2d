#include "QVXDialog.h"

QVXDialog::QVXDialog(QWidget *parent)
    : QDialog(parent)
    , QBaseDrawWidget(this, DrawDialog)
{
}

int QVXDialog::exec()
{
    return QDialog::exec();
}

bool QVXDialog::event(QEvent *event)
{
    return eventDraw(event) || QDialog::event(event);
}

void QVXDialog::paintEvent(QPaintEvent *event)
{
    QDialog::paintEvent(event);
    QBaseDrawWidget::paintEvent(event);
}

void QVXDialog::showEvent(QShowEvent *event)
{
    QDialog::showEvent(event);
    QBaseDrawWidget::showEvent(event);
}

void QVXDialog::resizeEvent(QResizeEvent *event)
{
    QDialog::resizeEvent(event);
    QBaseDrawWidget::resizeEvent(event);
}

void QVXDialog::mousePressEvent(QMouseEvent *event)
{
    QDialog::mousePressEvent(event);
    QBaseDrawWidget::mousePressEvent(event);
}

void QVXDialog::mouseMoveEvent(QMouseEvent *event)
{
    QDialog::mouseMoveEvent(event);
    QBaseDrawWidget::mouseMoveEvent(event);
}

void QVXDialog::mouseReleaseEvent(QMouseEvent *event)
{
    QDialog::mouseReleaseEvent(event);
    QBaseDrawWidget::mouseReleaseEvent(event);
}
