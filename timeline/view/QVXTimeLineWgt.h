#pragma once

#include "QTrackModel.h"
#include "TimelineTypes.h"

#include <QWidget>

#include <memory>

class QMediaBlockChunk;
class QTimelinePrivate;
class QTrackItemChunk;
class QTrackManager;
class QTrackSortModel;
class QTrackView;
class QVXTLUndoManager;

/// Kind of a new track. There is only one so far.
enum TrackItemType : int {
    TrackItemAny = -1,
};

/// The timeline: builds all its parts, hands them out and offers the operations on tracks and
/// blocks. A sorted row is one that the user sees; a source row is the track's place in the track
/// manager's list. Undo commands call these operations back with recording switched off, so each
/// does the same work whether it records or not. Times in microseconds, GUI thread only.
class QVXTimeLineWgt : public QWidget
{
    Q_OBJECT

public:
    explicit QVXTimeLineWgt(int mode, QWidget *parent = nullptr);
    ~QVXTimeLineWgt() override;

    QTrackView *trackViewView() const;
    QVXTLUndoManager *undoManager() const;
    /// With `addReference` the caller must give the manager back with `release`.
    QTrackManager *trackManager(bool addReference) const;
    QTimelinePrivate *TimelineInfo() const;

    // Rows. -1, null or an invalid index where there is none.
    QTrackItemChunk *trackItemChunkAt(int sortedRow) const;
    int sourceToSortIndex(int sourceRow) const;
    int sortToSourceIndex(int sortedRow) const;
    QModelIndex indexForRow(int sortedRow) const;
    QTrackItemChunk *indexModel(const QModelIndex &index) const;
    int indexOf(const QTrackItemChunk *track) const;
    int trackItemCount() const;
    bool getIsReverse() const;
    bool isEmptyTrackHide() const;

    void refreshModel();
    void refreshRow(int sortedRow);
    void refreshTrackItem(QTrackItemChunk *track);

    // Tracks. Placeholders and the main track cannot be removed.
    QTrackItemChunk *addTrackItemChunk(TrackItemType type);
    /// `row` is a source row.
    QTrackItemChunk *insertTrackItemChunk(TrackItemType type, int row);
    void removeTrackItemChunk(int sortedRow);
    /// The layout with a placeholder row on top and the last track below it.
    void setReverse(bool reverse);
    void setEmptyTrackHide(bool hide);
    /// Keeps one spare track without blocks at the end, unless it is hidden. True when it made one.
    bool refreshEmptyTrack();

    // Blocks
    QMediaBlockChunk *creatMediaBlock(qint64 duration, blockMediaType type);
    bool addBlockChunkRefresh(QTrackItemChunk *track, QMediaBlockChunk *block, bool refresh);
    /// Does not delete the block.
    bool removeBlockChunkRefresh(QTrackItemChunk *track, QMediaBlockChunk *block, bool refresh);

public slots:
    void setTrackVisible(const QModelIndex &index, bool visible);
    void setTrackLocked(const QModelIndex &index, bool locked);
    void setTrackName(const QModelIndex &index, const QString &name);
    /// Both are sorted rows.
    void trackMoveTo(int oldRow, int newRow);
    QTrackItemChunk *getEmptyTrack() const;

private:
    void markEmptyTrack(QTrackItemChunk *track, bool empty);

    std::unique_ptr<QTimelinePrivate> m_timelineInfo;
    QTrackModel m_trackModel;
    QVXTLUndoManager *m_undoManager;  // child of the widget, as are view and sort model
    QTrackView *m_trackView;
    QTrackSortModel *m_sortModel;
    QTrackManager *m_trackManager;  // one reference is the widget's
    bool m_reverse = false;
    bool m_emptyTrackHidden = false;
};
