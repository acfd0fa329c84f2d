#include "QBasePlayControl.h"

QBasePlayControl::QBasePlayControl(QWidget *parent)
    : QWidget(parent)
{
}

void QBasePlayControl::playFinished()
{
    emit emitStop();
}
