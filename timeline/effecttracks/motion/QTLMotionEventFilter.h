#pragma once

#include "QTLBaseTrackViewEventFilter.h"

#include <memory>

class QFileMotionBlockChunk;
class QMimeData;
class QMotionBlockChunk;
class QTLMotionManager;

/// Handles the motion button on blocks and motions that are dragged onto them. Owns the motion
/// manager.
class QTLMotionEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLMotionEventFilter(QWidget *trackView);
    ~QTLMotionEventFilter() override;

    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    QTLMotionManager *motionManager() const;
    /// The receiver of `emitDragAddMotion` describes the dragged motion in it.
    QMotionBlockChunk *dragMotionChunk();

    // Motions from outside; null when the block takes none.
    QFileMotionBlockChunk *createFileMotionChunk(QMediaBlockChunk *block);
    void releaseFileMotionChunk(QFileMotionBlockChunk *motion);
    QMotionBlockChunk *addFileMotionChunk(QFileMotionBlockChunk *motion);

    /// One undo step.
    void removeMotionSynchr(QMotionBlockChunk *motion);
    // The manager's operations, followed by a repaint, for undo commands.
    void removeMotionRefresh(QMotionBlockChunk *motion);
    void addMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion);
    void insetMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index);

signals:
    void emitDragAddMotion(QMimeData *mineData);
    void emitPressMotionCtrl(QMediaBlockChunk *mediaChunk);

private:
    void announceEdit();

    QTLMotionManager *m_manager;  // child of the filter
    std::unique_ptr<QMotionBlockChunk> m_dragMotion;
    QMediaBlockChunk *m_pressedBlock = nullptr;
};
