#pragma once

#include <QObject>
#include <QPointer>
#include <QVariant>

class QMediaBlockChunk;
class QMotionBlockChunk;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// Adds and removes the motions of blocks and carries them over to copies. Deletes the motions that
/// it removes; a new one belongs to the caller until it is inserted. Insertions and removals are
/// recorded while an undo bracket is open. GUI thread.
class QTLMotionManager : public QObject
{
    Q_OBJECT

public:
    explicit QTLMotionManager(QObject *parent = nullptr);

    void setUndoManager(QVXTLUndoManager *manager);
    QVXTLUndoManager *undoManager() const;
    void setTimelineWgt(QVXTimeLineWgt *timeline);

    QMotionBlockChunk *createMotionChunk();
    /// A new motion like this one, with the data that the application gives to copies.
    QMotionBlockChunk *copyWithData(QMotionBlockChunk *motion);
    // False when the block takes no motions, and for one that already lies on another block; the
    // motion stays whose it was then.
    bool addMotionChunk(QMediaBlockChunk *block, QMotionBlockChunk *motion);
    bool insertMotion(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index);
    /// Inserts one that the block had before, whatever it takes now.
    void restoreMotion(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index);
    /// The block that has the motion in its list, else null. Dragged and file motions only name
    /// one.
    static QMediaBlockChunk *blockOf(QMotionBlockChunk *motion);
    // Also from a block that takes no motions any more.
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
    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QVXTimeLineWgt> m_timeline;
};
