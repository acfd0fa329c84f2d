#pragma once

#include "PressPoint.h"
#include "QTLBaseTrackViewEventFilter.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"

#include <memory>
#include <optional>

class QDragTransitionBridgeChunk;
class QFileTransitionBridgeChunk;
class QMimeData;
class QPaintEvent;
class QTLTransitionDelegate;
class QTLTransitionManager;

/// Selects, moves and resizes the transitions between blocks, takes those that are dropped, and
/// removes the ones whose blocks no longer touch. Owns the transition manager. Durations in
/// microseconds.
class QTLTransitionEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    /// What the mouse does with a transition.
    enum TansMoveState {
        MoveNone = 0,
        MoveBridge = 1,  // between its modes
        ResizeHead = 2,  // by the inner edge
        ResizeTail = 3,
    };

    explicit QTLTransitionEventFilter(QWidget *trackView);
    ~QTLTransitionEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    QTLTransitionManager *transitionManager() const;
    /// Null while the timeline is being built.
    QTLTransitionDelegate *transDelegate() const;
    /// The receiver of `emitDragAddTransition` describes the dragged transition in it.
    QDragTransitionBridgeChunk *dragBridgeChunk();
    void transCheckStateChanged();

    /// Room for a transition on that side of a block; 0 without a block.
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
    /// One step. False, and nothing happens, when the bridge has that mode already, when there is
    /// no neighbour, or when one of the blocks has no room.
    bool changeBrigdeMode(QTransitionBridgeChunk *bridge,
                          QTransitionBridgeChunk::TransitionMode mode);
    // Its two edits, which open no bracket. A bridge of the neighbour that is in the way goes.
    bool changeBrigdeOverlap(QTransitionBridgeChunk *bridge, bool fromPrefix);
    bool changeBrigdeModeReplace(QTransitionBridgeChunk *bridge, bool toPrefix);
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

    // Mouse (`..._mouse.cpp`).
    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    /// The transition under a point and what a press would do with it; null and none at a miss.
    bool fineOpearteChunk(const QPoint &position, QTransitionBlockChunk **transition,
                          TansMoveState &state) const;
    void getTransitionForPoint(const QPoint &position, QTransitionBlockChunk **transition) const;
    /// Only previews the mode, which the bridge gets at the release.
    bool mouseMoveTranEvent(QMouseEvent *event);
    bool mouseMoveResizeTranEvent(QMouseEvent *event);
    void updataMoveResizeCommands(QMouseEvent *event);
    bool releaseShowContextMenu(QMouseEvent *event);
    /// The duration of the bridge that is being resized, below the edge.
    void showTransitonInfo();
    void showTranBlockInfo(const QPoint &position, const QString &time);
    bool paintEvent(QPaintEvent *) { return false; }

    // Drags and descriptions of bridges (`..._drop.cpp`).
    bool dragEnterEvent(QDragEnterEvent *event) override;
    bool dragMoveEvent(QDragMoveEvent *event) override;
    bool dragLeaveEvent(QDragLeaveEvent *event) override;
    bool dropEvent(QDropEvent *event) override;
    /// The nearest row that can take a transition, or -1.
    int fineAcceptTrans(const QPoint &position) const;
    bool checkTrackAcceptTrans(const QTrackItemChunk *track) const;
    // These preview the drop; false when it would do nothing there.
    bool dragTransToTrack(const QPoint &position);
    bool dragTransToMediaChunk(QMediaBlockChunk *block, int x);
    /// Makes what is previewed, as one step.
    bool dropTransChange();
    /// For one end of a block, and unless `withNeighbour` is 0 for the block that touches it, too.
    /// Null when there is no room. The caller releases it.
    QFileTransitionBridgeChunk *createFileBridgeChunk(QMediaBlockChunk *block, bool head,
                                                      qint64 duration, qint64 withNeighbour);
    /// Makes the described bridge, as one step; null when none of its sides can be made.
    QTransitionBridgeChunk *addFileBridgeChunk(QFileTransitionBridgeChunk *description);
    bool releaseFileBridgeChunk(QFileTransitionBridgeChunk *description);

public slots:
    /// The bridge is about to be deleted.
    void deleteBridge(QTransitionBridgeChunk *bridge);

signals:
    void emitDragAddTransition(QMimeData *mineData);
    void emitBrigdeModeChanged(QTransitionBridgeChunk *bridgeChunk);

private:
    /// What a change of mode brings to the neighbour of a transition's block.
    struct Crossing
    {
        QMediaBlockChunk *neighbour;
        qint64 room;  // at its end that faces the bridge
    };
    /// The side is kept instead of the transition, which may go without a signal.
    struct Press
    {
        QTransitionBridgeChunk *bridge = nullptr;
        bool head = false;
        TansMoveState state = MoveNone;
        PressPoint point;
        QPersistentModelIndex row;
    };

    void finishGesture() override;
    void forgetGesture() override;

    bool hasBridges() const;
    bool finishGestureBeforeEditing(const QTransitionBridgeChunk *bridge);
    std::optional<Crossing> crossingFrom(QTransitionBlockChunk *transition) const;
    void addSide(QTransitionBridgeChunk *bridge, QMediaBlockChunk *block, bool head,
                 qint64 duration);
    void trimRecorded(QTransitionBlockChunk *transition, qint64 duration);
    qint64 fittingDuration(QTransitionBlockChunk *transition, qint64 wanted) const;

    QTransitionBlockChunk *pressedTransition() const;
    void prepareMovingPair();
    void previewMode(qint64 time);
    void showHiddenBridge();

    bool isDragging() const;
    void showAccepting(bool show);
    void withdrawPreview();
    void endDrag();
    void preview(QMediaBlockChunk *block, bool head, qint64 duration);
    bool previewAlone(QMediaBlockChunk *block, bool head);
    bool previewOverlap(QMediaBlockChunk *left, QMediaBlockChunk *right);
    QTransitionBridgeChunk *placeBridge(QTransitionBridgeChunk &description);

    QTLTransitionManager *m_manager;  // child of the filter
    std::unique_ptr<QDragTransitionBridgeChunk> m_dragBridge;

    Press m_press;
    int m_gestureId = 0;
    QTransitionBridgeChunk *m_hiddenBridge = nullptr;  // the neighbour's, in the way of a move
    QTransitionBlockChunk m_movingLeft;                // the preview of a move
    QTransitionBlockChunk m_movingRight;
};
