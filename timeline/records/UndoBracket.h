#pragma once

#include <QPointer>
#include <QString>
#include <QUndoStack>

class QVXTLUndoManager;

/// Undo events around one action of the user, as a rule with a macro, so that everything recorded
/// meanwhile is one step. Actions consist of others that can be one by themselves: inside an open
/// bracket a further one belongs to its events and only adds its macro.
///
/// Closes exactly what it opened, whatever happened to the recording switch or the stack in
/// between: a macro left open would make the stack refuse undo for good.
class UndoBracket
{
public:
    /// `manager` may be null. Nothing is opened while recording is switched off. Else the gesture
    /// of another is finished first (`HeldGesture`).
    UndoBracket(QVXTLUndoManager *manager, const QString &name, bool withMacro = true);
    ~UndoBracket();

    /// Ends the bracket early; the destructor then does nothing.
    void close();

private:
    Q_DISABLE_COPY(UndoBracket)

    QPointer<QVXTLUndoManager> m_manager;  // null when it opened no events
    QPointer<QUndoStack> m_stack;          // null when it opened no macro
};
