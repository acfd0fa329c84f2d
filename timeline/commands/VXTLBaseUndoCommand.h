#pragma once

#include <QString>
#include <QUndoCommand>

#include <memory>

/// Base of every command on the undo stack. Whoever makes a change applies it first and records it
/// then, so the redo that the push runs must do nothing: each `redo` returns at once while
/// `canRedo()` is false. Commands keep rows, times and identities, never pointers to tracks or
/// blocks, which others delete and make again.
class VXTLBaseUndoCommand : public QUndoCommand
{
public:
    explicit VXTLBaseUndoCommand(QUndoCommand *parent = nullptr);
    ~VXTLBaseUndoCommand() override;

    /// Switches the lines that `PrintCommands` writes; off at start.
    static void commandsLogcatEnable(bool on);
    static bool isLogcatEnabled();

    /// False on the first call, true ever after.
    bool canRedo();
    /// For a command made as a child of one already pushed: its first redo is a real one.
    void setFirstHaveRedo();

    /// Time of the operation, in milliseconds, for commands that merge by time; -1 for none.
    void setTimeMsecId(qint64 time);
    qint64 getTimeMsecId() const;

    /// Only commands with equal texts merge.
    void setMergeWithType(const QString &type);
    QString mergeWithType() const;

    /// Expires when this command is destroyed.
    std::weak_ptr<const void> life() const;

private:
    bool m_firstRedoDone = false;
    QString m_mergeType;
    qint64 m_timeId = -1;
    std::shared_ptr<const void> m_life;
};
