#pragma once

class QEvent;
class QKeyEvent;
class QLineEdit;

/// Keys that belong to a text field while it is edited, though the application has shortcuts for
/// them and Qt does not keep them back. For the `event` and `keyPressEvent` of fields.
namespace FieldKeys {

/// Keeps Return and Enter (in a field of one line) and the key for redo from the shortcuts. True
/// when `event` is used up; else Qt's own field decides, which then sees no AltGr.
bool overrideShortcut(QEvent *event, bool oneLine);

/// Whether the key is for undo or redo, but `edit` (null: none) has no typing for it. Then it is
/// the application's.
bool isForeignUndo(const QEvent &event, const QLineEdit *edit);

/// For typing that has been applied and is a step of the application: `edit` would take it back,
/// too.
void forgetTyping(QLineEdit &edit);

/// For the key after a letter that needs AltGr, which is often still down. Qt would take it for
/// another key.
void ignoreAltGr(QKeyEvent &event);

/// Whether the key would change the text of a field. Without AltGr.
bool isTyping(const QKeyEvent &event);

/// With any modifiers; the keypad has one, too.
bool isReturn(const QKeyEvent &event);

/// Ctrl+Y, which is no redo key under X11.
bool isRedo(const QKeyEvent &event);

}  // namespace FieldKeys
