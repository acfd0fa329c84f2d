#pragma once

#include "QTLBaseTrackViewEventFilter.h"

#include <memory>
#include <vector>

class QBaseKeyframeInfo;
class QKeyframeChunk;
class QMimeData;

/// Edits the key frames of blocks and keeps their selection in step with that of the blocks and
/// with the play head. Times of key frames are media times, in microseconds (`QKeyframeChunk`).
class QTLKeyframeEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLKeyframeEventFilter(QWidget *trackView);
    ~QTLKeyframeEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    /// One for each track, at the play head.
    void addKeyframeSelected(QBaseKeyframeInfo *info);
    /// Deletes one selected key frame of each block. False when none was selected.
    bool deleteSelectKeyframeChunk();
    /// Deselects all key frames; `notify` announces it if there were any.
    void resetKeyframeCheckState(bool notify);

    /// For the receiver of `emitDragAddKeyframe`: a key frame with a clone of `info`, `offset`
    /// behind the place of the drop.
    void addDragKeyframeChunk(qint64 offset, QBaseKeyframeInfo *info);

    // For undo commands. With `replace` a key frame less than a millisecond away is used again.
    QKeyframeChunk *dddKeyframeInfoToChunkRefresh(QMediaBlockChunk *block, qint64 time,
                                                  QBaseKeyframeInfo *info, bool replace);
    bool removeKeyframeInfo(QMediaBlockChunk *block, qint64 time);
    bool changeKeyframeTime(QMediaBlockChunk *block, qint64 from, qint64 to);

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

private:
    QKeyframeChunk *m_selectedKeyframe = nullptr;
    std::vector<std::unique_ptr<QKeyframeChunk>> m_droppedKeyframes;
};
