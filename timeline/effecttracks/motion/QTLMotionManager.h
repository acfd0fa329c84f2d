#pragma once

#include <QObject>
#include <QPointer>
#include <QVariant>

class QMediaBlockChunk;
class QMotionBlockChunk;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// Adds and removes the motions of blocks and carries them over to copies. Deletes the motions that
/// it removes; a new one belongs to the caller until it is inserted. GUI thread.
class QTLMotionManager : public QObject
{
    Q_OBJECT

public:
    explicit QTLMotionManager(QObject *parent = nullptr);

    void setUndoManager(QVXTLUndoManager *manager);
    QVXTLUndoManager *undoManager() const;
    void setTimelineWgt(QVXTimeLineWgt *timeline);

    QMotionBlockChunk *createMotionChunk();
    // Nothing happens when the block takes no motions.
    void addMotionChunk(QMediaBlockChunk *block, QMotionBlockChunk *motion);
    void insertMotion(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index);
    void removeMotionChunk(QMotionBlockChunk *motion);
    void releaseMediaMotion(QMediaBlockChunk *block);
    /// Without signals and undo records, for a block that is about to be deleted.
    static void releaseMediaAllMotion(QMediaBlockChunk *block);

    // These replace the motions of `target` by copies of those of `source`: for the clipboard,
    // for a pasted block, and for the right part of a block that was split.
    void copySelectBlockChunkMotion(QMediaBlockChunk *target, QMediaBlockChunk *source);
    void pasteBlockChunkAddMotion(QMediaBlockChunk *target, QMediaBlockChunk *source);
    void apartMediaChunkMotion(QMediaBlockChunk *target, QMediaBlockChunk *source);

    /// Records the motions that a new block already has.
    void synchrAddMotionUndoCommand(QMediaBlockChunk *block);

signals:
    /// Listeners may replace the data by a copy.
    void emitMotionCopyData(QMotionBlockChunk *motion, QVariant &va);
    void emitAddMotion(QMotionBlockChunk *motion);
    void emitAddMotionFinish(QMotionBlockChunk *motion);
    void emitRemoveMotion(QMotionBlockChunk *motion);
    void emitRemoveMotionFinish(QMotionBlockChunk *motion);

private:
    QMotionBlockChunk *copyWithData(QMotionBlockChunk *motion);

    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QVXTimeLineWgt> m_timeline;
};
