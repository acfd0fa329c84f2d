#include "FieldKeys.h"

#include <QKeyEvent>

bool FieldKeys::overrideShortcut(QEvent *event, bool oneLine)
{
    if (event->type() != QEvent::ShortcutOverride)
        return false;
    const auto &key = *static_cast<QKeyEvent *>(event);
    // With modifiers these keys are ordinary shortcuts, as Alt+Return for the full screen.
    const bool plain = (key.modifiers() & ~Qt::KeypadModifier) == Qt::NoModifier;
    const bool isReturn = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    if (!isRedo(key) && !(oneLine && plain && isReturn))
        return false;
    event->accept();
    return true;
}

bool FieldKeys::isRedo(const QKeyEvent &event)
{
    return event.key() == Qt::Key_Y && event.modifiers() == Qt::ControlModifier;
}
