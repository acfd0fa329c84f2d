#pragma once

#include "PressPoint.h"
#include "QTLBaseTrackViewEventFilter.h"

#include <memory>
#include <vector>

class QBaseKeyframeInfo;
class QBaseMediaDataController;
class QKeyframeChunk;
class QMimeData;
class QTLKeyframeDelegate;

/// Edits the key frames of blocks: by call, by mouse, with any button, and by drop. Keeps their
/// selection in step with that of the blocks and with the play head.
///
/// Times of key frames are media times, in microseconds (`QKeyframeChunk`). An `info` is cloned and
/// may be null. Null blocks and those that take no key frames are refused: null or false.
class QTLKeyframeEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLKeyframeEventFilter(QWidget *trackView);
    ~QTLKeyframeEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;
    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    bool mouseDoubleClick(QMouseEvent *event) override;
    bool dragEnterEvent(QDragEnterEvent *event) override;
    bool dragMoveEvent(QDragMoveEvent *event) override;
    bool dragLeaveEvent(QDragLeaveEvent *event) override;
    bool dropEvent(QDropEvent *event) override;

    QTLKeyframeDelegate *keyframeDelegate() const;
    /// The key frame under a point and its block; null when there is none.
    QKeyframeChunk *findOpearteKeyframeChunk(const QPoint &position,
                                             QMediaBlockChunk **block) const;

    // One undo step for each key frame.
    /// Selects it and puts the play head on it. Refused within a millisecond of another one.
    QKeyframeChunk *addKeyframeInfo(QMediaBlockChunk *block, qint64 time, QBaseKeyframeInfo *info);
    /// One for each track with a selected block, as near to the play head as the block allows.
    void addKeyframeSelected(QBaseKeyframeInfo *info);
    /// Deletes it, if it is one of that block.
    bool removeKeyframeChunk(QMediaBlockChunk *block, QKeyframeChunk *keyframe);
    bool removeKeyframeInfo(QMediaBlockChunk *block, qint64 time);
    /// Deletes one selected key frame of each block. False when none was selected.
    bool deleteSelectKeyframeChunk();

    // Not recorded. With `replace` a key frame that is too near is used again; else it refuses.
    /// Announces nothing. A key frame exactly a millisecond later is too near.
    QKeyframeChunk *addKeyframeInfoToChunk(QMediaBlockChunk *block, qint64 time,
                                           QBaseKeyframeInfo *info, bool replace);
    /// Announces it. A key frame exactly a millisecond away, where a drag stops, is not too near.
    QKeyframeChunk *dddKeyframeInfoToChunkRefresh(QMediaBlockChunk *block, qint64 time,
                                                  QBaseKeyframeInfo *info, bool replace);
    /// The same with `replace` and all that `copy` has, for undo: whatever the block takes now.
    void restoreKeyframe(QMediaBlockChunk *block, const QKeyframeChunk &copy);
    /// True also when no key frame lies at `from`, if the block ever had one.
    bool changeKeyframeTime(QMediaBlockChunk *block, qint64 from, qint64 to);

    /// Deselects all key frames; `notify` announces it if there were any.
    void resetKeyframeCheckState(bool notify);
    void seekPlayToKeyframe(QMediaBlockChunk *block, QKeyframeChunk *keyframe);
    void pausePlay();

    // Drops
    /// The block under a point if it takes key frames, and the time there.
    QMediaBlockChunk *findAcceptKeyframeChunk(const QPoint &position, qint64 &time) const;
    /// The block on which a drop would land.
    QMediaBlockChunk *getDragAcceptMediaChunk() const { return m_dragTarget; }
    void setDragKeyframeMedia(QMediaBlockChunk *block);
    /// For the receiver of `emitDragAddKeyframe`: a key frame `offset` behind the place of the
    /// drop.
    void addDragKeyframeChunk(qint64 offset, QBaseKeyframeInfo *info);
    /// Puts those on the block, as one step. They replace key frames that are too near.
    void dropFinishRefresh();

public slots:
    bool changeKeyframeCheck(QKeyframeChunk *chunk, int check);
    void mediaBlockSelectChange();
    void setMediaKeyframeUnSelect(QMediaBlockChunk *bkChunk);
    void playTimeChanged(qint64 playTime);

signals:
    void emitKeyframeSelectChange();
    void emitAddedKeyframe(QMediaBlockChunk *bkChunk, QKeyframeChunk *keyfmtChunk);
    void emitPressKeyframe(QMediaBlockChunk *bkChunk, QKeyframeChunk *keyfmtChunk);
    void emitDragAddKeyframe(QMimeData *mineData);

protected:
    void finishGesture() override;
    void forgetGesture() override;

private:
    /// How far ahead a key frame is too near to a new one. Behind it is always less than 1 ms.
    enum class Reach { UpToMillisecond, BelowMillisecond };

    struct Press
    {
        QMediaBlockChunk *block = nullptr;
        QKeyframeChunk *keyframe = nullptr;
        PressPoint point;
        // The timeline times between which it may move.
        qint64 minTime = 0;
        qint64 maxTime = 0;
        bool moved = false;  // and not recorded yet
    };

    static QKeyframeChunk *findNear(const QMediaBlockChunk *block, qint64 time, Reach reach,
                                    const QKeyframeChunk *except = nullptr);
    QKeyframeChunk *keyframeFor(QMediaBlockChunk *block, qint64 time, Reach reach);
    QKeyframeChunk *placeKeyframe(QMediaBlockChunk *block, qint64 time,
                                  QBaseMediaDataController *values, bool replace, Reach reach);
    void announceAdded(QMediaBlockChunk *block, QKeyframeChunk *keyframe);
    void letGo();
    bool followDrag(const QPoint &position);
    void dropKeyframe(const QKeyframeChunk &dropped);
    void resetDrag();

    QKeyframeChunk *m_selectedKeyframe = nullptr;
    Press m_press;

    bool m_dragging = false;  // a drag of key frames is over the tracks
    QMediaBlockChunk *m_dragTarget = nullptr;
    std::unique_ptr<QKeyframeChunk> m_dragPreview;  // lent to the controller of the target
    std::vector<std::unique_ptr<QKeyframeChunk>> m_droppedKeyframes;
};
