#pragma once

#include <QObject>
#include <QPointer>
#include <QVariant>

#include <memory>

class QMediaBlockChunk;
class QTransitionBlockChunk;
class QTransitionBridgeChunk;
class QTreeNode;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// Owns the bridges between blocks, with their transitions, and copies of them in a clipboard.
/// A bridge is selected while its check state is 2. GUI thread.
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

    // New pieces. Only `createBridge` lists its bridge.
    QTransitionBridgeChunk *createTransBridge();
    QTransitionBridgeChunk *createBridge();
    QTransitionBlockChunk *createTransChunk();
    QTransitionBlockChunk *creatTransition(qint64 duration, qint64 bridgeDuration, bool head);
    /// Replaces the transition on that side; null when the block takes none.
    QTransitionBlockChunk *addTransitionToMedia(QMediaBlockChunk *block, qint64 duration,
                                                qint64 bridgeDuration, bool head);

    /// Links the two; `addTransToBridge` also gives both sides one duration and announces it.
    void createBridgeTrans(QTransitionBridgeChunk *bridge, QTransitionBlockChunk *transition);
    bool addTransToBridge(QTransitionBridgeChunk *bridge, QTransitionBlockChunk *transition);
    QTransitionBridgeChunk *addTransitionBridge(QTransitionBlockChunk *transition);
    /// Lists the bridge and records it.
    void addTransBridge(QTransitionBridgeChunk *bridge);
    QTransitionBridgeChunk *findBridgeForId(qint64 id) const;
    QTransitionBridgeChunk *findCopyBridgeForId(qint64 id) const;

    void changeTransDuration(QTransitionBlockChunk *transition, qint64 duration);
    /// Deletes the bridge and its transitions and records it. With `useFixedParent` undo expects
    /// the blocks where they touched before the bridge came apart.
    void deleteTransBridge(QTransitionBridgeChunk *bridge, bool useFixedParent);
    bool deleteTransition(QTransitionBlockChunk *transition, bool deleteEmptyBridge);
    bool removeTransChunk(QTransitionBlockChunk *transition, bool deleteEmptyBridge);
    bool removeTranstion(QMediaBlockChunk *block, bool head, bool deleteEmptyBridge);
    bool deleteBridge(QTransitionBridgeChunk *bridge);
    bool retrieveDeleteBridge(QTransitionBridgeChunk *bridge);
    void deleteSelectTransChunk();
    void releaseMediaBridge(QMediaBlockChunk *block);
    void releaseBridge();
    /// Without undo records; the blocks must go, too.
    void releaseAllTransition();

    /// A copy for a copied block; null unless the blocks on both sides are selected.
    QTransitionBlockChunk *copySelectBlockChunkTrans(QTransitionBlockChunk *transition);
    void clearTransitionClipboard();

signals:
    void emitTransSelectChange();
    /// Listeners may replace the data by a copy.
    void emitTransitionBridgeCopyData(QTransitionBridgeChunk *bridge, QVariant &va);
    void emitAddedBridge(QTransitionBridgeChunk *bridge);
    void emitDeleteBridge(QTransitionBridgeChunk *bridge);
    void emitAddedTrans(QTransitionBlockChunk *trans);
    void emitDeleteTrans(QTransitionBlockChunk *trans);
    void emitBridgeDurtionChange(QTransitionBridgeChunk *bridge);
    void emitTransDurtionChange(QTransitionBlockChunk *trans);
    void emitAddTransBridgeDurtionChange(QTransitionBridgeChunk *bridge);

private:
    std::unique_ptr<QTreeNode> m_bridges;
    std::unique_ptr<QTreeNode> m_clipboard;
    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QVXTimeLineWgt> m_timeline;
};
