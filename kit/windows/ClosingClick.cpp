#include "ClosingClick.h"

#include <QApplication>
#include <QMouseEvent>

ClosingClick::ClosingClick(QObject *owner)
    : QObject(owner)
{
    qApp->installEventFilter(this);
}

/// The next click tells what this one was. A window gets the second of a double click twice: as a
/// press with a flag, then as what it is.
bool ClosingClick::eventFilter(QObject *object, QEvent *event)
{
    const bool isDouble = event->type() == QEvent::MouseButtonDblClick;
    if (!object->isWindowType() || (!isDouble && event->type() != QEvent::MouseButtonPress))
        return false;
    if (static_cast<QMouseEvent *>(event)->flags().testFlag(Qt::MouseEventCreatedDoubleClick))
        return true;
    qApp->removeEventFilter(this);
    deleteLater();
    return isDouble;
}
