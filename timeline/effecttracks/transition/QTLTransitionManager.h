#pragma once

#include <QObject>
#include <QPointer>
#include <QSet>
#include <QVariant>

#include <memory>

class QMediaBlockChunk;
class QTransitionBlockChunk;
class QTransitionBridgeChunk;
class QTreeNode;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// Owns the bridges between blocks, with their transitions, and copies of them in a clipboard.
/// A bridge is selected while its check state is 2. Whatever is deleted leaves no link behind, and
/// no removal asks whether the block still takes transitions. GUI thread.
class QTLTransitionManager : public QObject
{
    Q_OBJECT

public:
    explicit QTLTransitionManager(QObject *parent = nullptr);
    ~QTLTransitionManager() override;

    void setUndoManager(QVXTLUndoManager *manager);
    QVXTLUndoManager *undoManager() const;
    void setTimelineWgt(QVXTimeLineWgt *timeline);

    /// Its children are the bridges; never null.
    QTreeNode *BridgeChunks() const;
    int getTransChunkSelectCount() const;
    /// The first selected bridge, or null.
    QTransitionBridgeChunk *getTransitionSelected() const;
    void transCheckStateChanged();

    // New pieces. Only `createBridge` lists its bridge; the others are the caller's until they are
    // linked and listed.
    QTransitionBridgeChunk *createTransBridge();
    QTransitionBridgeChunk *createBridge();
    QTransitionBlockChunk *createTransChunk();
    QTransitionBlockChunk *creatTransition(qint64 duration, qint64 bridgeDuration, bool head);
    /// Replaces the transition on that side; null when the block takes none.
    QTransitionBlockChunk *addTransitionToMedia(QMediaBlockChunk *block, qint64 duration,
                                                qint64 bridgeDuration, bool head);
    /// The same for one that the block had before, whatever it takes now. Null only without it.
    QTransitionBlockChunk *restoreTransition(QMediaBlockChunk *block, qint64 duration,
                                             qint64 bridgeDuration, bool head);

    /// Links the two; `addTransToBridge` also gives both sides one duration and announces it.
    void createBridgeTrans(QTransitionBridgeChunk *bridge, QTransitionBlockChunk *transition);
    bool addTransToBridge(QTransitionBridgeChunk *bridge, QTransitionBlockChunk *transition);
    /// Its bridge, else the listed one with its bridge id, else a new one, listed unrecorded.
    QTransitionBridgeChunk *addTransitionBridge(QTransitionBlockChunk *transition);
    /// Lists the bridge and records it.
    void addTransBridge(QTransitionBridgeChunk *bridge);
    QTransitionBridgeChunk *findBridgeForId(qint64 id) const;
    QTransitionBridgeChunk *findCopyBridgeForId(qint64 id) const;

    /// At least a millisecond. The partner follows.
    void changeTransDuration(QTransitionBlockChunk *transition, qint64 duration);
    /// Deletes the bridge and its transitions and records it. With `useFixedParent` undo expects
    /// the blocks where they touched before the bridge came apart.
    void deleteTransBridge(QTransitionBridgeChunk *bridge, bool useFixedParent);
    bool deleteTransition(QTransitionBlockChunk *transition, bool deleteEmptyBridge);
    bool removeTransChunk(QTransitionBlockChunk *transition, bool deleteEmptyBridge);
    bool removeTranstion(QMediaBlockChunk *block, bool head, bool deleteEmptyBridge);
    /// Its transitions stay on their blocks.
    bool deleteBridge(QTransitionBridgeChunk *bridge);
    /// The same, unless it has both sides.
    bool retrieveDeleteBridge(QTransitionBridgeChunk *bridge);
    void deleteSelectTransChunk();
    /// Deletes the bridges at both ends of the block and records that.
    void releaseMediaBridge(QMediaBlockChunk *block);
    /// `deleteBridge` for all.
    void releaseBridge();
    /// Without undo records. The blocks must still live.
    void releaseAllTransition();

    /// A copy for a copied block; null unless the blocks on both sides are selected.
    QTransitionBlockChunk *copySelectBlockChunkTrans(QTransitionBlockChunk *transition);
    /// Does not touch the copied blocks, which are gone by then.
    void clearTransitionClipboard();
    void resetCopyTransition() {}

signals:
    void emitTransSelectChange();
    /// Listeners may replace the data by a copy.
    void emitTransitionBridgeCopyData(QTransitionBridgeChunk *bridge, QVariant &va);
    void emitAddedBridge(QTransitionBridgeChunk *bridge);
    /// Once for each bridge, while it is still whole.
    void emitDeleteBridge(QTransitionBridgeChunk *bridge);
    void emitAddedTrans(QTransitionBlockChunk *trans);
    void emitDeleteTrans(QTransitionBlockChunk *trans);
    void emitBridgeDurtionChange(QTransitionBridgeChunk *bridge);
    void emitTransDurtionChange(QTransitionBlockChunk *trans);
    void emitAddTransBridgeDurtionChange(QTransitionBridgeChunk *bridge);

private:
    void destroyTransition(QTransitionBlockChunk *transition);
    void destroyBridge(QTransitionBridgeChunk *bridge, bool withTransitions);
    void destroyListedBridges(bool withTransitions);
    QTransitionBridgeChunk *clipboardBridgeFor(const QTransitionBlockChunk *transition);

    std::unique_ptr<QTreeNode> m_bridges;
    std::unique_ptr<QTreeNode> m_clipboard;
    QSet<QTransitionBlockChunk *> m_onBlocks;  // also those that have lost their bridge
    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QVXTimeLineWgt> m_timeline;
};
