#pragma once

#include "QTrackModel.h"
#include "TimelineTypes.h"

#include <QWidget>

#include <functional>
#include <memory>

class QAuxiliaryLineDelegate;
class QMediaBlockChunk;
class QScrollBar;
class QTLMenuManager;
class QTLPlayControl;
class QTimeSignView;
class QTimeTickView;
class QTimelinePrivate;
class QTrackDelegate;
class QTrackHeaderView;
class QTrackItemChunk;
class QTrackManager;
class QTrackSortModel;
class QTrackView;
class QVXTLUndoManager;

/// Kind of a new track. There is only one so far.
enum TrackItemType : int {
    TrackItemAny = -1,
};

/// The timeline: builds all its parts, places them, hands them out and offers the operations on
/// tracks and blocks. A sorted row is one that the user sees; a source row is the track's place in
/// the track manager's list. Undo commands call these operations back with recording switched off,
/// so each does the same work whether it records or not. Times in microseconds, GUI thread only.
class QVXTimeLineWgt : public QWidget
{
    Q_OBJECT

public:
    /// Mode 0 has ordinary tracks only; any other begins with a main track, which stays.
    explicit QVXTimeLineWgt(int mode, QWidget *parent = nullptr);
    ~QVXTimeLineWgt() override;

    // Parts. They live as long as the widget, except for adopted scroll bars and tool areas that
    // take the place of others.
    QTimeTickView *timeTickView() const { return m_ruler; }
    QTrackView *trackViewView() const { return m_trackView; }
    QTLPlayControl *playControl() const { return m_playControl; }
    QTimeSignView *timeSignView() const { return m_timeSigns; }
    QAuxiliaryLineDelegate *auxiliaryLineDelegate() const { return m_overlay; }
    QTLMenuManager *menuManager() const { return m_menuManager.get(); }
    QVXTLUndoManager *undoManager() const { return m_undoManager; }
    /// With `addReference` the caller must give the manager back with `release`.
    QTrackManager *trackManager(bool addReference) const;
    QTimelinePrivate *TimelineInfo() const { return m_timelineInfo.get(); }
    QWidget *toolAreaWidget() const { return m_toolArea; }
    QScrollBar *horizontalScrollBar() const { return m_hScrollBar; }
    QScrollBar *verticalScrollBar() const;

    // These take the place of the widget's own; null is refused.
    void setToolAreaWidget(QWidget *widget);
    void setHorizontalScrollBar(QScrollBar *scrollBar);
    void setVerticalScrollBar(QScrollBar *scrollBar);

    void setTickViewHeight(int height);
    void setHeaderWidth(int width);
    void resizeRowSection(int row, int size);
    /// Whether the widget and its track view react to Ctrl+A, C, V, X and Delete.
    void setTLShortcutEnabled(bool enable) { m_shortcutsEnabled = enable; }
    bool getTLShortcutEnabled() const { return m_shortcutsEnabled; }
    void setHeadViewClickSelectMedia(bool enable) { m_headerClickSelects = enable; }
    /// Both give the timeline a length that does not follow its blocks; 0 takes it away.
    bool setTimelineFixedMode(qint64 length);
    void setFixedTimeLeght(qint64 length);

    // Context menus, at a point of the track view or, for the second, of the track header.
    void showCustomContextMenu(const QPoint &point);
    void showCustomHeaderMenu(const QPoint &point);
    void showCustomTransitionMenu(const QPoint &point);
    void showCustomSpeedMenu(const QPoint &point);

    // Rows. -1, null or an invalid index where there is none.
    QTrackItemChunk *trackItemChunkAt(int sortedRow) const;
    int sourceToSortIndex(int sourceRow) const;
    int sortToSourceIndex(int sortedRow) const;
    QModelIndex indexForRow(int sortedRow) const;
    QTrackItemChunk *indexModel(const QModelIndex &index) const;
    int indexOf(const QTrackItemChunk *track) const;
    int trackItemCount() const;
    bool getIsReverse() const { return m_reverse; }
    bool isEmptyTrackHide() const { return m_emptyTrackHidden; }
    /// False for a row without a track; the flag then stays as it was.
    bool getRowTrackVisible(int sortedRow, bool &visible) const;
    bool getRowTrackLocked(int sortedRow, bool &locked) const;

    void refreshModel();
    void refreshRow(int sortedRow);
    void refreshTrackItem(QTrackItemChunk *track);
    void refreshLastRow();

    // Tracks. Placeholders and the main track cannot be removed.
    QTrackItemChunk *addTrackItemChunk(TrackItemType type);
    /// `row` is a source row.
    QTrackItemChunk *insertTrackItemChunk(TrackItemType type, int row);
    void removeTrackItemChunk(int sortedRow);
    /// Removes the tracks without blocks, but leaves one.
    void delectEmptyTrack();
    void setRowTrackVisible(int sortedRow, bool visible);
    void setRowTrackLocked(int sortedRow, bool locked);
    /// The layout with a placeholder row on top and the last track below it.
    void setReverse(bool reverse);
    /// The same, also when the layout stays: brings placeholder, ids and order up to date.
    void refreshReverseTrack(bool reverse);
    void setEmptyTrackHide(bool hide);
    /// Keeps one spare track without blocks at the end, unless it is hidden. True when it made one.
    bool refreshEmptyTrack();
    /// Back to an empty timeline, without undo.
    void recreateRefresh();

    // The main track. A fixed one takes no further blocks.
    void setMainTrackObstinate(bool fixed);
    /// The one block of a fixed main track, which also gives the timeline its length.
    QMediaBlockChunk *addMainFixedBlockChunk(qint64 duration, blockMediaType type);

    // Blocks
    /// New and on no track; null for a duration below 1.
    QMediaBlockChunk *creatMediaBlock(qint64 duration, blockMediaType type);
    QMediaBlockChunk *copyCreateBlockChunk(QMediaBlockChunk *block);
    void initMediaChunkTrimInfo(QMediaBlockChunk *block, qint64 trimLeft, qint64 trimRight);
    /// A new block on a track; a negative `start` stands for the end of the track.
    QMediaBlockChunk *addTrackBlockChunk(QTrackItemChunk *track, qint64 duration, qint64 start,
                                         blockMediaType type, qint64 trimLeft = 0,
                                         qint64 trimRight = 0);
    // With `refresh`, length, width and selection of the timeline follow at once.
    bool addBlockChunkRefresh(QTrackItemChunk *track, QMediaBlockChunk *block, bool refresh);
    /// Does not delete the block.
    bool removeBlockChunkRefresh(QTrackItemChunk *track, QMediaBlockChunk *block, bool refresh);
    void refreshBlockData(QMediaBlockChunk *block);
    // As in the track view.
    bool addBlockChunkToPlayTime(QMediaBlockChunk *block, bool aboveOthers, int row);
    bool addBlockChunkToPlayTime(QList<QMediaBlockChunk *> &blocks, bool aboveOthers, int row);
    QMediaBlockChunk *addDragFileBlockChunk(qint64 duration, blockMediaType type);
    void dropFinishRefresh();

    // Combined blocks
    /// The combined block whose tracks are shown, if any.
    QMediaBlockChunk *getCombinedMediaChunk() const;
    /// Shows the tracks inside `block` from now on. False when it is no combined block.
    bool setCombinedMediaEdit(QMediaBlockChunk *block);
    /// Puts `block` on a new track inside the combined block that is shown.
    bool addMediaToCombined(QMediaBlockChunk *block);

public slots:
    void setTrackVisible(const QModelIndex &index, bool visible);
    void setTrackLocked(const QModelIndex &index, bool locked);
    void setTrackName(const QModelIndex &index, const QString &name);
    void trackExchange(int, int) {}
    /// Both are sorted rows. The placeholders keep their places.
    void trackMoveTo(int oldRow, int newRow);
    QTrackItemChunk *getEmptyTrack() const;

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

protected slots:
    void onDisableTrack(const QModelIndex &index);
    void onUndisableTrack(const QModelIndex &index);
    void onLockedTrack(const QModelIndex &index);
    void onUnLockedTrack(const QModelIndex &index);
    void timeTickScaleChange();
    void timeTickFixedChange();
    void barRangeChange(int min, int max);
    void trackClicked(int row);
    void HScrollBarPressed();
    void HScrollBarReleased();

private:
    void InitView();
    void InitHeaderView();
    void InitAuxiliaryLine();
    void InitPlayControl();
    void InitTimeSignView();
    void InitMenu();
    void InitUndo();
    void InitTimelinePrivate();
    void InitTracks();
    void connectScrollBar();
    void connectVScrollBar();
    void resetControlLocation();
    void fitReverseRow();

    void initMainTrack();
    void finishGestures();
    void changeRows(const std::function<void()> &change);
    void initHeaderOfTrack(QTrackItemChunk *track);
    void refreshHeaderButtons(QTrackItemChunk *track);
    void changeTrack(const QModelIndex &index, const QString &undoName,
                     void (QVXTimeLineWgt::*change)(const QModelIndex &, bool), bool on);
    void forgetBlocks();
    void restart(qint64 length);
    void markEmptyTrack(QTrackItemChunk *track, bool empty);

    int m_mode;
    std::unique_ptr<QTimelinePrivate> m_timelineInfo;
    QTrackModel m_trackModel;
    QTrackManager *m_trackManager;  // one reference is the widget's
    // Children of the widget, the markers of the play head and the sort model of the track view.
    QVXTLUndoManager *m_undoManager = nullptr;
    QWidget *m_toolArea = nullptr;
    QTimeTickView *m_ruler = nullptr;
    QTrackHeaderView *m_header = nullptr;
    QTrackView *m_trackView = nullptr;
    QTrackSortModel *m_sortModel = nullptr;
    QTrackDelegate *m_trackDelegate = nullptr;
    QScrollBar *m_hScrollBar = nullptr;
    int m_wheelRest = 0;  // 120ths of a pixel, which the next turn completes
    QAuxiliaryLineDelegate *m_overlay = nullptr;
    QTLPlayControl *m_playControl = nullptr;
    QTimeSignView *m_timeSigns = nullptr;
    std::unique_ptr<QTLMenuManager> m_menuManager;

    int m_rulerHeight = 40;
    int m_headerWidth = 100;
    bool m_shortcutsEnabled = true;
    bool m_headerClickSelects = false;
    bool m_reverse = true;
    bool m_emptyTrackHidden = false;
    QTrackItemChunk *m_mainTrack = nullptr;  // the track manager's
};
