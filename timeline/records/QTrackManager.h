#pragma once

#include "TimelineTypes.h"

#include <QList>
#include <QObject>
#include <QPointer>
#include <QVariant>

#include <memory>
#include <optional>
#include <vector>

class IBaseChunk;
class QMediaBlockChunk;
class QMediaDataRefresh;
class QTLMotionManager;
class QTLTransitionManager;
class QTrackItemChunk;
class QVXTimeLineWgt;
class QVXTLUndoManager;
struct VXTLMediaTimeInfo;

/// Owns the tracks and blocks of a timeline and announces every change of them. Only this class
/// deletes them; a block that was removed belongs to whoever removed it. Times in microseconds,
/// GUI thread only.
///
/// Undo commands are recorded while the undo manager is inside events. A selection is changed with
/// `SetCheck` on the blocks, followed by one `checkStateChanged`.
class QTrackManager : public QObject
{
    Q_OBJECT

public:
    explicit QTrackManager(QObject *parent = nullptr);
    ~QTrackManager() override;

    /// The manager begins with one reference and deletes itself with the last.
    void addRef();
    void release();

    void setUndoManager(QVXTLUndoManager *manager);
    QVXTLUndoManager *undoManager() const;
    void setTimelineWgt(QVXTimeLineWgt *timeline);
    void setTransitionMgr(QTLTransitionManager *manager);
    void setMotionMgr(QTLMotionManager *manager);
    QMediaDataRefresh *mediaDataRefreshObject() const;

    // Tracks and blocks

    /// The root: its children are the tracks, in the order of their rows.
    QTrackItemChunk *trackChunks() const { return m_root; }
    int getTrackCount() const;
    bool IsValid(int row) const;
    /// -1 for a track that is not in the list.
    int indexOf(const QTrackItemChunk *track) const;
    int getBlockChunkCount() const;
    /// Appends the blocks of exactly this type.
    void getBlockChunkListForType(QList<QMediaBlockChunk *> &list, blockMediaType type) const;
    /// The track above; null above the first one and above the reverse placeholder.
    QTrackItemChunk *getPreviousForTrack(const QTrackItemChunk *track) const;

    /// New and on no track; the caller's until it is added.
    QTrackItemChunk *creatTrackItem() const;
    /// Null for a duration below 1.
    QMediaBlockChunk *creatBlockChunk(qint64 duration, blockMediaType type) const;
    /// Makes a block and adds it. A negative `start` stands for the end of the track.
    QMediaBlockChunk *creatAddBlockChunk(QTrackItemChunk *track, qint64 duration, qint64 start,
                                         blockMediaType type, qint64 trimLeft, qint64 trimRight);
    /// Takes over `block` as the last child of `track`. Does not change the length of the timeline.
    void addTrackBlockChunk(QTrackItemChunk *track, QMediaBlockChunk *block);
    /// Takes `block` off its track without deleting it. `release` tells receivers that it is final.
    void removeBlockChunk(QTrackItemChunk *track, QMediaBlockChunk *block, bool release);
    void insertBlockChunkToList(int, QMediaBlockChunk *) {}  // blocks join through their track

    void insertTrack(QTrackItemChunk *track, int row);
    void deleteTrack(QTrackItemChunk *track);
    /// Deletes all blocks of `track`.
    void releaseTrackBlockChunk(QTrackItemChunk *track);
    /// The tracks without blocks, apart from main track and placeholders; and their deletion.
    std::vector<QTrackItemChunk *> emptyTracks() const;
    void delectEmptyTrack();
    /// The placeholder of the reverse layout, on row 0. False when nothing changed.
    bool addReverseTrack();
    bool removeReverseTrack();
    void refreshTrackID();
    /// Deletes everything, without undo and without telling of single blocks.
    void releaseDatas();

    /// The two tracks change places. False when one of them is none of the manager's.
    Q_INVOKABLE bool swapTrackItem(QTrackItemChunk *track1, QTrackItemChunk *track2);
    /// Moves `track1` to the row of `track2`.
    Q_INVOKABLE bool trackMoveInstallToTrack(QTrackItemChunk *track1, QTrackItemChunk *track2);

    // Length of the timeline

    qint64 getPlayDuration() const;
    /// Below 1: the length is taken from the blocks. No effect while a fixed length is set.
    void updateMaxTime(qint64 time);
    /// 0 gives the length back to the blocks.
    void setFixedPlayTime(qint64 time);
    /// 1, 0 or -1: `time` is later than the last block's end, equal or earlier (also below 1).
    int blockChunkCompareMaxTime(qint64 time) const;

    // Selection

    int getBlockChunkSelectCount() const;
    /// Appends the selected blocks and notes its row with each (`setTempRow`). `skipFixed` leaves
    /// out fixed main tracks.
    void getBlockChunkSelectList(QList<QMediaBlockChunk *> &list, bool skipFixed) const;
    void deleteSelectBlockChunk();
    /// Deletes the selected blocks and closes the gaps that they leave on their tracks.
    void rippleDeleteSelectBlockChunk();
    void setTrackVisible(QTrackItemChunk *track, bool visible);
    void setTrackLocked(QTrackItemChunk *track, bool locked);
    /// Tracks that are hidden can still be edited, so hiding them keeps their selection.
    void setHiddenTracksEditable(bool editable) { m_hiddenTracksEditable = editable; }
    // Select or deselect the effects and transitions that lie on blocks; no signal.
    void setTrackEffectCheck(QTrackItemChunk *track, bool checked);
    void setTrackTransCheck(QTrackItemChunk *track, bool checked);
    void setEffectBlockCheck(bool checked);

    // Clipboard: copies of blocks that the manager owns

    /// False when nothing is selected; the clipboard then stays as it was.
    bool copySelectBlockChunk();
    void clearBkChunkClipboard();
    QList<QMediaBlockChunk *> &getClipboardList() { return m_clipboard; }
    /// Earliest start and lowest row of the copied blocks; -1 before the first copy.
    qint64 getCopyMinimum() const { return m_copyMinimum; }
    int getCopyMinRow() const { return m_copyMinRow; }
    bool copyMediaBlockData(QMediaBlockChunk *target, QMediaBlockChunk *source) const;
    /// Lets the application replace `variant` by a copy of its data for `block`.
    void copyBlockChunkData(QMediaBlockChunk *block, QVariant &variant);

    // Combined blocks

    /// The combined block whose tracks are shown, if any.
    QMediaBlockChunk *getCombinedMediaChunk() const { return m_combinedMedia; }
    /// Shows the tracks inside `block` from now on. False when it is no combined block.
    bool setCombinedMediaData(QMediaBlockChunk *block);
    /// Fits the blocks inside a combined block to its times and announces them.
    void refreshOperatedCombinerTime(QMediaBlockChunk *block, int operate);

    // Announcements

    /// To be called after `block` was changed; `operate` is a `BlockOperate` or a gesture's zone.
    void blockMoveOperated(QMediaBlockChunk *block, int operate);
    void refreshBKChunk(QMediaBlockChunk *block);
    /// An edit begins: playing stops, and so does the gesture of another (`HeldGesture`).
    void trackOpeateChange();
    void checkStateChanged();
    /// A `TimelineBatch` is alive: what costs much per call waits for `emitBatchFinished`.
    bool isInBatch() const { return m_batchDepth > 0; }

signals:
    void emitDeleteAllTrack();
    void emitAddedTrack(QTrackItemChunk *track);
    void emitRefreshTrack(QTrackItemChunk *track);
    void emitDeletedTrack(QTrackItemChunk *track);  // may come twice for one track
    void emitAddedBlock(QMediaBlockChunk *bkChunk);
    /// Before the block leaves its track. `bDelWater` is false when it only changes its row.
    void emitDeletedBlock(QMediaBlockChunk *bkChunk, bool bDelWater);
    void emitTrackVisible(QTrackItemChunk *track, bool bVisible);
    void emitTrackLocked(QTrackItemChunk *track, bool bLocked);
    void emitPlayDurationChange(qint64 time);
    void emitTrackOpeateChange();
    void emitRefreshBlock(QMediaBlockChunk *bkChunk);
    void emitBlockOperatedChange(QMediaBlockChunk *bkChunk, int operate);
    void emitBlockSelectChange();
    /// The receiver may put a copy of the application's data into the variant.
    void emitBlockChunkCopyData(QMediaBlockChunk *bkChunk, QVariant &variant);
    void emitBlockChunkCopyAudioData(QMediaBlockChunk *bkChunk, QVariant &variant);
    void emitBlockRefreshMediaData(QMediaBlockChunk *bkChunk);
    void emitSpeedRateChange(QMediaBlockChunk *bkChunk);
    void emitSpeedMultiChange(QMediaBlockChunk *bkChunk);
    void emitKeyframeChange(QMediaBlockChunk *bkChunk);
    void emitCombinedMediaChanged();
    void emitBatchFinished();

private:
    friend class TimelineBatch;
    void beginBatch();
    void endBatch();

    QTrackItemChunk *reverseTrack() const;
    void deleteBlock(QTrackItemChunk *track, QMediaBlockChunk *block);
    void closeGaps(QTrackItemChunk *track, std::vector<VXTLMediaTimeInfo> gaps);
    qint64 endOfLastBlocks() const;
    qint64 maxTime() const;
    void setMaxTime(qint64 time);
    void announcePlayDuration(qint64 time);
    void shortenAfterDeletion(qint64 largestEnd);
    void deselectTrack(QTrackItemChunk *track);
    QMediaBlockChunk *copyForClipboard(QMediaBlockChunk *block);

    QMediaBlockChunk *m_combinedMedia = nullptr;    // when set, it owns m_root
    std::unique_ptr<QMediaBlockChunk> m_keptMedia;  // a combined block from one of the old tracks
    QTrackItemChunk *m_root;                        // owned, with all tracks and blocks
    qint64 m_maxTime = 0;                           // as the blocks had it at the last look
    qint64 m_fixedPlayTime = 0;
    QList<QMediaBlockChunk *> m_clipboard;  // owned
    qint64 m_copyMinimum = -1;
    int m_copyMinRow = -1;
    int m_references = 1;
    bool m_hiddenTracksEditable = false;
    int m_batchDepth = 0;
    // What a batch holds back.
    bool m_selectChangeWaits = false;
    bool m_maxTimeWaits = false;
    std::optional<qint64> m_waitingDuration;
    std::unique_ptr<QMediaDataRefresh> m_mediaDataRefresh;
    // The timeline widget owns these; a manager may outlive it.
    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QVXTimeLineWgt> m_timelineWgt;
    QPointer<QTLTransitionManager> m_transitionMgr;
    QPointer<QTLMotionManager> m_motionMgr;
};

/// Whether the first block starts before the second, for sorting.
bool sortBkChunkUpper(const IBaseChunk *a, const IBaseChunk *b);

// For use in a debugger: a track is known by the name of its first block.
void outputDebugTrackMediaName(const QTrackItemChunk *track);
void outputDebugId(const std::vector<IBaseChunk *> &tracks);
