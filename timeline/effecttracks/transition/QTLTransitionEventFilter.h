#pragma once

#include "QTLBaseTrackViewEventFilter.h"
#include "QTransitionBridgeChunk.h"

#include <memory>

class QDragTransitionBridgeChunk;
class QMimeData;
class QTLTransitionManager;
class QTransitionBlockChunk;

/// Selects, moves and resizes the transitions between blocks, takes those that are dropped, and
/// removes the ones whose blocks no longer touch. Owns the transition manager.
class QTLTransitionEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLTransitionEventFilter(QWidget *trackView);
    ~QTLTransitionEventFilter() override;

    QTLTransitionManager *transitionManager() const;
    /// The receiver of `emitDragAddTransition` describes the dragged transition in it.
    QDragTransitionBridgeChunk *dragBridgeChunk();
    void transCheckStateChanged();

    /// Room for a transition on that side of a block, in microseconds; 0 without a block.
    qint64 getTransMaxRangeForMediaChunk(QMediaBlockChunk *block, bool head) const;
    qint64 getTransMaxRange(QTransitionBlockChunk *transition) const;
    /// The neighbour that touches the block on that side, if it takes transitions.
    QMediaBlockChunk *findBridgeChunkForLogic(QMediaBlockChunk *block, bool head) const;
    QMediaBlockChunk *findBridgeChunk(QTransitionBlockChunk *transition) const;
    bool transitionMoveEnable(QTransitionBlockChunk *transition) const;

    void resetTransCheckState();
    void deSelectAllBlock();
    void deleteSelectTransitionChunk();
    /// Deletes the bridges whose blocks came apart. With `useFixedParent` undo expects the blocks
    /// where they touched.
    void deleteDisconnectBridge(bool useFixedParent);

    bool changeBrigdeModeEnable(QTransitionBridgeChunk *bridge) const;
    bool changeBrigdeMode(QTransitionBridgeChunk *bridge,
                          QTransitionBridgeChunk::TransitionMode mode);
    /// Returns the duration that the bridge got.
    qint64 changeBridgeDuration(QTransitionBridgeChunk *bridge, qint64 total);

    // The manager's operations, followed by a repaint, for undo commands. With `signal` the
    // selection is announced as changed, too.
    void addTransBirdgeRefresh(QTransitionBridgeChunk *bridge, bool signal);
    void removeTransBirdgeRefresh(QTransitionBridgeChunk *bridge, bool signal);
    bool changeTransBirdgeCheck(QTransitionBridgeChunk *bridge, int state);
    void changeTransitionDurtion(QTransitionBlockChunk *transition, qint64 duration);
    bool removeTransitionChunk(QTransitionBlockChunk *transition, bool deleteEmptyBridge);
    bool addTransitionToBridge(QTransitionBridgeChunk *bridge, QTransitionBlockChunk *transition);
    bool deleteTransition(QTransitionBlockChunk *transition);

signals:
    void emitDragAddTransition(QMimeData *mineData);
    void emitBrigdeModeChanged(QTransitionBridgeChunk *bridgeChunk);

private:
    QTLTransitionManager *m_manager;  // child of the filter
    std::unique_ptr<QDragTransitionBridgeChunk> m_dragBridge;
};
