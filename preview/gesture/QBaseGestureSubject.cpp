#include "QBaseGestureSubject.h"

QBaseGestureSubject::QBaseGestureSubject(QObject *parent)
    : QObject(parent)
{
}
