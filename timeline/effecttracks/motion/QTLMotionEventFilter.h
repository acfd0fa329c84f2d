#pragma once

#include "QTLBaseTrackViewEventFilter.h"

#include <memory>

class QFileMotionBlockChunk;
class QMimeData;
class QMotionBlockChunk;
class QTLMotionDelegate;
class QTLMotionManager;

/// Handles the motion button on blocks and motions that are dragged onto them. Owns the motion
/// manager.
class QTLMotionEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLMotionEventFilter(QWidget *trackView);
    ~QTLMotionEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    QTLMotionManager *motionManager() const;
    /// Null while the timeline is being built.
    QTLMotionDelegate *motionDelegate() const;

    /// A motion from outside for the caller to describe, add and release; null when the block takes
    /// none.
    QFileMotionBlockChunk *createFileMotionChunk(QMediaBlockChunk *block);
    void releaseFileMotionChunk(QFileMotionBlockChunk *motion);
    /// Puts a copy on its block, as one undo step, and returns that; null when the block refuses.
    QMotionBlockChunk *addFileMotionChunk(QFileMotionBlockChunk *motion);
    /// One undo step.
    void removeMotionSynchr(QMotionBlockChunk *motion);

    // The manager's operations, followed by a repaint, for undo commands.
    void removeMotionRefresh(QMotionBlockChunk *motion);
    bool addMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion);
    bool insetMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index);
    void restoreMotion(QMediaBlockChunk *block, const QMotionBlockChunk &copy, int index);

    // The button: QTLMotionEventFilter_button.cpp.
    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    /// The block whose button lies under the point.
    QMediaBlockChunk *fineOpearteMediaChunk(const QPoint &position) const;

    // Drags: QTLMotionEventFilter_drop.cpp.
    bool dragEnterEvent(QDragEnterEvent *event) override;
    bool dragMoveEvent(QDragMoveEvent *event) override;
    bool dragLeaveEvent(QDragLeaveEvent *event) override;
    bool dropEvent(QDropEvent *event) override;
    /// The receiver of `emitDragAddMotion` describes the dragged motion in it and sets its
    /// start-drag flag. Its parent is the block that a drop would go to.
    QMotionBlockChunk *dragMotionChunk();
    /// The nearest row with a block that accepts the dragged motion; -1 for none.
    int fineAcceptMedia(const QPoint &position);
    bool checkTrackAcceptMedia(const QTrackItemChunk *track, const QMotionBlockChunk *motion) const;
    // These make the block there the target of the drag, if it accepts the motion.
    bool dragMotionToTrack(const QPoint &position);
    bool dragMotionToMediaChunk(QMediaBlockChunk *block, int x);

signals:
    void emitDragAddMotion(QMimeData *mineData);
    /// The button of the block was clicked. The gesture is over by then.
    void emitPressMotionCtrl(QMediaBlockChunk *mediaChunk);

private:
    void announceEdit();
    QMotionBlockChunk *addCopy(QMediaBlockChunk *block, const QMotionBlockChunk &motion);

    void mouseLeave() override;
    void forgetGesture() override;
    void showButtonState(QMediaBlockChunk *block, int state);

    bool isDragPrepared() const;
    QMediaBlockChunk *dragTarget() const;
    void setDragTarget(QMediaBlockChunk *block);
    void addDraggedMotion(QMediaBlockChunk *block);
    void resetDrag();

    QTLMotionManager *m_manager;  // child of the filter
    QMediaBlockChunk *m_pressedBlock = nullptr;
    QMediaBlockChunk *m_operatedBlock = nullptr;  // its button is hovered or pressed
    std::unique_ptr<QMotionBlockChunk> m_dragMotion;
    bool m_dragEntered = false;
};
