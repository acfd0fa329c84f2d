#include "FieldKeys.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QSignalBlocker>

bool FieldKeys::overrideShortcut(QEvent *event, bool oneLine)
{
    if (event->type() != QEvent::ShortcutOverride)
        return false;
    auto &key = *static_cast<QKeyEvent *>(event);
    ignoreAltGr(key);
    // With modifiers these keys are ordinary shortcuts, as Alt+Return for the full screen.
    const bool plain = (key.modifiers() & ~Qt::KeypadModifier) == Qt::NoModifier;
    if (!isRedo(key) && !(oneLine && plain && isReturn(key)))
        return false;
    event->accept();
    return true;
}

bool FieldKeys::isForeignUndo(const QEvent &event, const QLineEdit *edit)
{
    if (event.type() != QEvent::ShortcutOverride)
        return false;
    const auto &key = static_cast<const QKeyEvent &>(event);
    const bool isUndo = key.matches(QKeySequence::Undo);
    if (!isUndo && !isRedo(key))
        return false;
    return !edit || (!edit->isUndoAvailable() && (isUndo || !edit->isRedoAvailable()));
}

void FieldKeys::forgetTyping(QLineEdit &edit)
{
    const QSignalBlocker blocker(edit);
    const int cursor = edit.cursorPosition();
    const int start = edit.selectionStart();
    const int length = edit.selectionLength();
    edit.setText(edit.text());
    if (length > 0)
        edit.setSelection(start, length);
    else
        edit.setCursorPosition(cursor);
}

void FieldKeys::ignoreAltGr(QKeyEvent &event)
{
    event.setModifiers(event.modifiers() & ~Qt::GroupSwitchModifier);
}

bool FieldKeys::isTyping(const QKeyEvent &event)
{
    if (event.matches(QKeySequence::Paste))
        return true;
    return !(event.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier)) &&
           (event.key() < Qt::Key_Escape || event.key() == Qt::Key_Backspace ||
            event.key() == Qt::Key_Delete || isReturn(event));
}

bool FieldKeys::isReturn(const QKeyEvent &event)
{
    return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
}

bool FieldKeys::isRedo(const QKeyEvent &event)
{
    return event.key() == Qt::Key_Y &&
           (event.modifiers() & ~Qt::GroupSwitchModifier) == Qt::ControlModifier;
}
