#pragma once

#include <QObject>
#include <QPointer>
#include <QString>
#include <QUndoStack>

#include <memory>

class HeldGesture;

/// Decides whether changes of the timeline are recorded, and on which stack. Something is recorded
/// only between `beginUndoEvents` and `endUndoEvents` (open them with an `UndoBracket`) and while
/// recording is switched on; commands switch it off while they replay (`UndoPause`). GUI thread.
class QVXTLUndoManager : public QObject
{
    Q_OBJECT

public:
    explicit QVXTLUndoManager(QObject *parent = nullptr);
    ~QVXTLUndoManager() override;

    /// From now on `stack` is used; its owner keeps it. The manager's own stack is deleted.
    void setUndoStack(QUndoStack *stack);
    QUndoStack *undoStack() const;

    void setUndoEnable(bool on);
    bool getUndoEable() const;

    /// Recording is on and a bracket is open.
    bool isBeginUndoEvents() const;
    void beginUndoEvents(const QString &name);
    void endUndoEvents();

    /// The command of the gesture in progress: what is recorded meanwhile becomes its child. Null
    /// once the stack has deleted it (only a `VXTLBaseUndoCommand` can tell; whoever sets another
    /// command resets it before the command dies). A push that merges deletes the pushed command:
    /// take the command from the stack.
    void setCurrtCommand(QUndoCommand *command);
    QUndoCommand *currtCommand() const;

    /// A mouse button holds something (`HeldGesture`).
    bool hasGesture() const { return m_gesture != nullptr; }
    /// To be called before an edit or a change of the selection. Ends the gesture in progress,
    /// unless it is the one that calls.
    void finishGesture();

private:
    friend class HeldGesture;

    HeldGesture *m_gesture = nullptr;
    QPointer<QUndoStack> m_undoStack;
    bool m_externalStack = false;
    QString m_eventName;
    bool m_undoEnable = true;
    int m_depth = 0;
    QUndoCommand *m_currentCommand = nullptr;
    std::weak_ptr<const void> m_currentLife;
    bool m_currentHasLife = false;
};

/// Writes `text` to the debug output while `VXTLBaseUndoCommand::commandsLogcatEnable` is on.
void PrintCommands(const QString &text);
