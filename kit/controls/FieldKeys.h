#pragma once

class QEvent;
class QKeyEvent;

/// Keys that belong to a text field while it is edited, though the application has shortcuts for
/// them and Qt does not keep them back. For the `event` and `keyPressEvent` of fields.
namespace FieldKeys {

/// Keeps Return and Enter (in a field of one line) and the key for redo from the shortcuts. True
/// when `event` is used up.
bool overrideShortcut(QEvent *event, bool oneLine);

/// Ctrl+Y, which is no redo key under X11.
bool isRedo(const QKeyEvent &event);

}  // namespace FieldKeys
