#pragma once

#include "PressPoint.h"
#include "TimelineTypes.h"
#include "VXTLMediaTimeInfo.h"

#include <QBasicTimer>
#include <QColor>
#include <QFlags>
#include <QHash>
#include <QList>
#include <QPointer>
#include <QRegion>
#include <QStringList>
#include <QTableView>

#include <array>
#include <functional>
#include <optional>
#include <vector>

class QAuxiliaryLineDelegate;
class QBlockTipsWgt;
class QEffectHeadTailChunk;
class QMediaBlockChunk;
class QMimeData;
class QScrollBar;
class QTLAudioEventFilter;
class QTLBaseTrackViewEventFilter;
class QTLCutEventFilter;
class QTLHeadTailEventFilter;
class QTLHeadTailManager;
class QTLKeyframeEventFilter;
class QTLMediaBlockEvent;
class QTLMediaChunk;
class QTLMediaSignEventFilter;
class QTLMotionEventFilter;
class QTLMotionManager;
class QTLPlayControl;
class QTLSpeedRateEventFilter;
class QTLTransitionEventFilter;
class QTLTransitionManager;
class QTimeSignView;
class QTimelinePrivate;
class QTrackDelegate;
class QTrackHeaderView;
class QTrackItemChunk;
class QTrackManager;
class QTrackModel;
class QTrackSortModel;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// The tracks of the timeline with their blocks, one row for each track. It hands mouse, keys and
/// drags to the gesture filters and the block gestures, and offers every edit of blocks that is not
/// a gesture: each is one undo step.
///
/// Its parent is always the timeline widget, which owns what the setters take. A block is selected
/// while its check state is 2. Times are microseconds. Points are those of the viewport, where the
/// tracks are scrolled; content coordinates begin at time 0 and at the top of the first row. Rows
/// are sorted ones, as the user sees them, unless they are called source rows. GUI thread only.
class QTrackView : public QTableView
{
    Q_OBJECT

public:
    /// How blocks are dragged. With copies, the blocks stay in place until the mouse is released;
    /// meanwhile other edits are refused.
    enum BlockOperateMode {
        OperateBlocks = 0,
        OperateCopies = 1,
    };
    /// Whether hidden tracks can be edited. Locked ones never can.
    enum TrackOperateMode {
        EditVisibleTracks = 0,
        EditAllTracks = 1,
    };
    /// Kinds of selection.
    enum mediaTypeCheckMutex {
        CheckBlocks = 1,
        CheckHeadTails = 2,
        CheckTransitions = 4,
    };
    Q_DECLARE_FLAGS(MediaTypeChecks, mediaTypeCheckMutex)
    /// Gives a text for a block.
    using MediaTextCallback = QString (*)(QMediaBlockChunk *);

    explicit QTrackView(QWidget *parent);
    ~QTrackView() override;

    // Attachments, each made once by the timeline widget.
    void setTrackModel(QTrackModel *model);
    void setTrackSortModel(QTrackSortModel *model);
    void setTrackHeaderView(QTrackHeaderView *header);
    void setTrackDelegate(QTrackDelegate *delegate);
    void setNearLineDelegate(QAuxiliaryLineDelegate *overlay);
    void setPlayControl(QTLPlayControl *playControl);
    void setTimeSignView(QTimeSignView *signs);
    void setUndoManager(QVXTLUndoManager *manager);
    void setTrackManager(QTrackManager *manager);
    /// May be called again when another bar takes over.
    void setViewHScrollBar(QScrollBar *scrollBar);

    QVXTimeLineWgt *timelineWgt() const;
    QTrackHeaderView *trackHeaderView() const { return m_headerView; }
    QTrackDelegate *trackDelegate() const { return m_trackDelegate; }
    QVXTLUndoManager *undoManager() const;
    QTrackManager *trackManager() const;
    QTimelinePrivate *TimelineInfo() const;
    /// 0 when the timeline has no fixed length.
    qint64 fixedTimeLenght() const;
    QScrollBar *viewHScrollBar() const { return m_hScrollBar; }

    QTLAudioEventFilter *audioFilter() const { return m_audioFilter; }
    QTLTransitionEventFilter *transitionFilter() const { return m_transitionFilter; }
    QTLMotionEventFilter *motionFilter() const { return m_motionFilter; }
    QTLSpeedRateEventFilter *speedRateFilter() const { return m_speedRateFilter; }
    QTLMediaSignEventFilter *mediaSignFilter() const { return m_mediaSignFilter; }
    QTLKeyframeEventFilter *keyframeFilter() const { return m_keyframeFilter; }
    QTLHeadTailEventFilter *headTailFilter() const { return m_headTailFilter; }
    QTLCutEventFilter *cutFilter() const { return m_cutFilter; }
    QTLTransitionManager *transitionManager() const;
    QTLMotionManager *motionManager() const;
    QTLHeadTailManager *headTailManager() const;

    // Options
    void setBlockOperateMode(BlockOperateMode mode) { m_blockOperateMode = mode; }
    BlockOperateMode blockOperateMode() const { return m_blockOperateMode; }
    void setTrackOperateMode(TrackOperateMode mode);
    TrackOperateMode trackOperateMode() const { return m_trackOperateMode; }
    /// Blocks may be dragged to other tracks.
    void setMediaSwapTrackEnable(bool enable) { m_mediaSwapTrack = enable; }
    bool isMediaSwapTrackEnable() const { return m_mediaSwapTrack; }
    /// The width of the timeline follows its last block; only without a fixed length.
    void setMoveAutoResizeEnabled(bool enable) { m_moveAutoResize = enable; }
    bool moveAutoResizeEnabled() const;
    /// A block may be made longer than its media.
    void setRightAppendEnable(bool enable) { m_rightAppend = enable; }
    bool getRightAppendEnable() const { return m_rightAppend; }
    /// Without it a right click only emits `emitShowCustomContextMenu`.
    void setContentMenuEnable(bool enable) { m_contentMenu = enable; }
    bool getContentMenuEnabl() const { return m_contentMenu; }
    void setBackgroundColor(const QColor &color);
    QColor getBackgroundColor() const { return m_backgroundColor; }
    /// Colours of the rubber band.
    void setFrameSelectColor(const QColor &fill, const QColor &border);
    /// A gesture or drag is in progress: the application then refuses undo and redo.
    void setIsOperating(bool operating) { m_operating = operating; }
    bool getIsOperating() const;
    /// The mouse holds a line, an edge or a rubber band, which is to stay below it.
    bool isHeldByMouse() const;
    /// Dragged edges snap.
    void setBlockMagnetEable(bool enable) { m_blockMagnet = enable; }
    bool blockMagnetEable() const { return m_blockMagnet; }

    // Rows and places. -1 or null where there is none.
    bool trackIsEditEnable(const QTrackItemChunk *track) const;
    QTrackItemChunk *trackAtRow(int row) const;
    static QTrackItemChunk *trackAt(const QModelIndex &index);
    /// All of them, from the top row down.
    std::vector<QTrackItemChunk *> tracksByRow() const;
    int getTrackRow(const QPoint &position) const;
    int getTrackSourceRow(const QPoint &position) const;
    /// What lies under a point. Writes nothing for a point outside the view; the placeholder of the
    /// reverse layout is never given as a track. Left of the view only the track is looked for.
    void getInfoForPoint(const QPoint &position, QTrackItemChunk **track,
                         QMediaBlockChunk **block) const;
    /// The blocks of which something is drawn between two pixel columns, both included, in content
    /// coordinates. In the order of the track's children.
    std::vector<QMediaBlockChunk *> blocksBetween(const QTrackItemChunk &track, int left,
                                                  int right) const;
    /// Those of one column in the order in which the mouse finds them: the latest start first, and
    /// among equal starts the selected ones last.
    std::vector<QMediaBlockChunk *> blocksInColumn(const QTrackItemChunk &track, int x) const;
    /// From the viewport to content coordinates.
    QPoint viewGlobalPos(const QPoint &position) const;
    PressPoint pressPointAt(const QPoint &position) const;
    /// The cursor is over `widget`, a child of the timeline widget. The margins are added to the
    /// left, top, right and bottom edge of it.
    bool mouseInView(const QWidget *widget, const QMargins &margins) const;
    bool getIsReverse() const;
    /// The part of the viewport that the current paint event draws; empty outside of one. Painters
    /// leave out what lies beside it.
    const QRegion &paintRegion() const { return m_paintRegion; }

    // Width of the content, in pixels.
    void resizeMaxWidth();
    void horizontalResizeSection(int width);
    int clacMaxBlackWidth() const;
    int horizontalSection() const;
    /// Where the last block ends.
    qint64 playValidDuration() const;
    void showIndexValidLocation(int row);

    void refreshEmptyTrack();
    void refreshMaxPlayTime();
    /// The timeline is built anew: forgets every block and ends whatever gesture is in progress.
    void reRefresh();
    void showCustomTransitionMenu(const QPoint &position);
    void showCustomSpeedMenu(const QPoint &position);

    // Selection. A change is announced once, and only if there was one.
    void selectBlock(QMediaBlockChunk *block, bool select);
    void selectAllBlock();
    void deSelectAllBlock();
    void setlectTrackAllBlockChunk(int row);
    void resetBlockCheckState();
    void resetEffectCheckState();
    void resetAllMediaCheckState();
    void resetOtherMediaCheckState(MediaTypeChecks kinds);
    bool changeBkChunkCheck(QMediaBlockChunk *block, int state);
    /// A selected block lies under the play head.
    bool checkIsSelectInPlayhead() const;
    void getCheckList(QList<QMediaBlockChunk *> &list) const;
    /// Whether other blocks are selected now than those in `list`.
    bool changedCheckState(const QList<QMediaBlockChunk *> &list) const;
    void updataSplitBkState();

    /// Deletes, copies, pastes or selects as a key of the timeline tells. False for any other key.
    bool runShortcut(int key, bool ctrl);

    // Clipboard and deletion
    void copyBlockChunk();
    void shearBlockChunk();
    void deleteAllSelectBlock();
    /// Closes the gaps that the deleted blocks leave.
    void rippleDeleteAllSelectBlock();
    bool clipboardIsEmpty() const;
    void clearClipboard();
    void pasteBlockChunk();
    void pasteBlockChunkForPoint(const QPoint &position);
    /// Without an undo step of its own, as are the other operations for a time.
    void pasteBlockChunkForTime(qint64 time, int row);
    /// The first source row from which on the clipboard fits at `time`.
    int findCanPasteStartRow(qint64 time, int row) const;

    // Insertion, one block after the other, on the first track from source row `row` on that has
    // room. With `aboveOthers` the search begins at the last track that has a block at that time.
    // When false is returned, the blocks that are on no track still belong to the caller.
    bool addBlockChunkToPlayTime(QList<QMediaBlockChunk *> &blocks, bool aboveOthers, int row);
    bool addBlockChunkForTime(qint64 time, QList<QMediaBlockChunk *> *blocks, bool aboveOthers,
                              int row);
    int findCanAddStartRow(qint64 time, qint64 duration, int row, bool aboveOthers) const;
    /// Shortens a block that reaches past the fixed length. False when it does not fit at all.
    bool correctBlockChunk(QMediaBlockChunk *block) const;
    /// For a block whose length was changed without telling anyone, as before it is on a track:
    /// effects keep their lengths, and the blocks in a combined block their shares.
    static void fitContents(QMediaBlockChunk *block);

    // Split, trim, duration and speed
    void cutApartSelectChunk();
    void cutApartSelectChunkForTime(qint64 time);
    /// Splits the first block that can be split there. `moving` is the copy of a dragged block that
    /// makes room for itself.
    bool cutApartTrackForTime(QTrackItemChunk *track, qint64 time, bool selectedOnly,
                              QMediaBlockChunk *moving);
    void trimBlockChunkToPlayhead(bool start);
    void trimBlockChunkToTime(bool start, qint64 time);
    /// Moves one edge of a block as far as neighbours, media and limits allow. Returns where it is
    /// now, -1 without a block.
    qint64 trimBkChunk(QMediaBlockChunk *block, qint64 time, bool left);
    /// The blocks that follow on the track move along.
    void changeBkChunkDuration(QMediaBlockChunk *block, qint64 duration);
    /// `speed` in thousandths; it comes back as the one that the block got. Not recorded for undo,
    /// only that others of a packed main track move up.
    bool changeBkChunkSpeed(QMediaBlockChunk *block, unsigned int &speed);
    void setMediaReverse(QMediaBlockChunk *block, bool reverse);
    // All times of a block at once, for undo. `operate` says what changed (`BlockOperate`).
    void getMediaTimeInfo(VXTLMediaTimeInfo *info, const QMediaBlockChunk *block) const;
    void refreshMediaTimeInfo(const VXTLMediaTimeInfo *info, QMediaBlockChunk *block, int operate);

    // The play head jumps from the start of one block to that of another.
    bool canSeekToMedia(bool next) const;
    void seekToMedia(bool next);

    // Drops. The receiver of `emitDropFiles` makes a block for each file with
    // `addDragFileBlockChunk` and places them with `dropFinishRefresh(true)`; that of
    // `emitDropAddChunk` only makes them.
    /// Suffixes with their dots, of files that may be dropped; empty for all.
    void setDragFileFormat(const QString &suffixes) { m_dragFileFormat = suffixes; }
    void setdragDirEnable(bool enable) { m_dragDirEnable = enable; }
    bool dragDirEnable() const { return m_dragDirEnable; }
    void setDragAcceptFormat(const QString &format) { m_blockDragFormat = format; }
    QString dragAcceptFormat() const { return m_blockDragFormat; }
    void setDragAcceptEffectFormat(const QString &format) { m_effectDragFormat = format; }
    QString dragAcceptEffectFormat() const { return m_effectDragFormat; }
    void setDropPoint(const QPoint &position) { m_dropPoint = position; }
    QPoint dropPoint() const { return m_dropPoint; }
    QMediaBlockChunk *addDragFileBlockChunk(qint64 duration, blockMediaType type);
    void dropFinishRefresh(bool finish);
    QTrackItemChunk *findAcceptDropTrack(const QPoint &position, qint64 duration, int &row,
                                         bool finish) const;
    void setBlockDragState(bool dragging);
    void allMainTrackSort();
    // The track header passes on the drags over it.
    virtual void dragEnterHeadViewEvent(QDragEnterEvent *event);
    virtual void dragLeaveHeadViewEvent(QDragLeaveEvent *event);
    virtual void dragMoveHeadViewEvent(QDragMoveEvent *event);
    virtual void dropHeadViewEvent(QDropEvent *event);
    /// A drag that the view or its header holds ends as if it had left.
    void cancelDrag();
    /// The same if it has brought blocks. Before tracks go: they lie on one, or are its copies.
    void takeBackDragBlocks();

    // Tips
    void setShowToolTip(bool show) { m_showToolTip = show; }
    void setUiTipMediaTypeString(MediaTextCallback callback) { m_mediaTypeText = callback; }
    MediaTextCallback getUiTipMediaTypeString() const { return m_mediaTypeText; }
    /// Replaces the whole text of the tool tip.
    void setUiToolTipMediaStringCb(MediaTextCallback callback) { m_toolTipText = callback; }
    MediaTextCallback getToolTipMediaStringCb() const { return m_toolTipText; }
    /// The block or effect whose tool tip is shown after a moment; null hides it.
    void setToolTipChunk(QTLMediaChunk *chunk);
    void updateToolTipChunk(const QPoint &position);
    // The tip of a gesture, which shows the times that it changes.
    void showBlockTip(bool show, const QPoint &position, const QString &text);
    void setResizeTipEnable(bool enable);
    bool getResizeTipEnable() const;
    QBlockTipsWgt *blockResizeTipsWgt() const;

    // Snapping
    /// Notes the times of the selected blocks and the positions to which dragged edges snap. With
    /// `saveUndo` also what undo will bring back.
    void saveBlockPressPos(bool saveUndo);
    std::vector<qint64> &getNearPosList() { return m_nearPositions; }
    /// Appends both ends of the selected blocks, then of the others.
    void getAllMediaTimeList(std::vector<qint64> &times) const;
    qint64 fineBlockNearOffest(std::vector<qint64> &from, std::vector<qint64> &to) const;

public slots:
    void checkSplitEnable(qint64 time);
    void timeScaleChange();
    void horizontalValueChange(int value);
    void sectionResizedItem(int logicalIndex, int oldSize, int newSize);
    void OnToolTipTimer() {}
    void blockChunkDeleted(QMediaBlockChunk *block, bool bDelete);
    void headTailChunkDeleted(QEffectHeadTailChunk *chunk);

signals:
    void emitDropFiles(QStringList files);
    void emitDropAddChunk(QMimeData *mineData);
    void emitDropAddEffect(QMimeData *mineData);
    void emitShowCustomContextMenu(const QPoint &position);
    void emitCopyBlockChange();
    void emitDragEnter();
    void emitDragLeave();
    void emitFinishDrop();
    // From the block gestures, while an edge is dragged and at its release.
    void emitStartResize();
    void emitEndResize();
    void emitIsCanSplit(bool bSplit);
    void emitDoubleClickMediaChunk(QMediaBlockChunk *bkChunk);

protected:
    bool event(QEvent *event) override;
    void timerEvent(QTimerEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void changeEvent(QEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void updateGeometries() override;
    void scrollContentsBy(int dx, int dy) override;

private:
    struct RubberBand
    {
        bool active = false;
        PressPoint start;
        std::optional<QPoint> mouse;  // on the viewport; none before the first move
        QRect rect;                   // likewise
        bool updateWaits = false;
        /// The blocks that it touches, with the check state that each had before.
        QHash<QMediaBlockChunk *, int> touched;
    };

    void InitView();
    void InitFilters();
    std::array<QTLBaseTrackViewEventFilter *, 8> filters() const;
    void finishGesture();
    QTrackItemChunk *sourceTrack(int row) const;
    int hScrollValue() const;
    qint64 playTime() const;
    void finishBatch();

    void releaseShowContextMenu(const QMouseEvent &event);

    bool isEditRefused() const;
    bool isAnySelectedAt(qint64 time,
                         const std::function<bool(const QMediaBlockChunk &)> &test) const;
    void clearSelection();
    void mousePressFrameSelect(const QMouseEvent &event);
    void mouseFrameSelect(const QMouseEvent &event);
    void updateFrameSelect();
    void updateFrameSelectLater();
    QRect getSelectRect(const QPoint &start, const QPoint &end) const;
    std::vector<QMediaBlockChunk *> blocksInRubberBand() const;
    void endFrameSelect();
    void scrollFrameSelect();

    void paste(const QString &undoName, qint64 time, int row);
    QMediaBlockChunk *copyForPaste(QMediaBlockChunk *copy, qint64 shift) const;
    qint64 insertTime(qint64 time, const QMediaBlockChunk &first) const;
    bool hasRoom(const QTrackItemChunk *track, qint64 from, qint64 to) const;
    QTrackItemChunk *trackForInsert(QTrackItemChunk *track);
    void finishInsert(const QList<QMediaBlockChunk *> &added);

    void cutApart(QTrackItemChunk *track, QMediaBlockChunk *left, qint64 time, bool moveSelection,
                  const QMediaBlockChunk *moving);
    void applyTimes(QMediaBlockChunk *block, const VXTLMediaTimeInfo &times, int operate);
    void changeTimes(QMediaBlockChunk *block, const VXTLMediaTimeInfo &times, int operate);
    bool trimTo(QMediaBlockChunk *block, qint64 time, bool start);

    bool acceptDragEnterEvent(QDragEnterEvent *event);
    bool acceptDragMoveEvent(QDragMoveEvent *event);
    void acceptDragLeaveEvent(QDragLeaveEvent *event);
    bool acceptDropEvent(QDropEvent *event);
    void leaveFor(const QWidget *neighbour, QDragLeaveEvent *event);
    bool collectFiles(const QList<QUrl> &urls);
    bool IsSupportSuffix(const QString &suffix) const;
    qint64 placeDragBlocks(QTrackItemChunk *track, qint64 start, bool finish);
    void moveDragBlocks();
    void scrollDrag();
    void recordDrop();
    void recordFinishedDrop();
    void dragLeaveRemoveTempBlock();
    void endDrag();
    void forgetDrag();

    void showToolTip();
    QString toolTipText(QTLMediaChunk &chunk) const;
    static void saveEffectPressValues(const QMediaBlockChunk &block);
    void drawBlockNearLine();
    void findDrawBearLine(int row, int left, int right);

    // The timeline widget owns these. Undo and track manager may go before the view.
    QTrackModel *m_trackModel = nullptr;
    QTrackSortModel *m_sortModel = nullptr;
    QTrackHeaderView *m_headerView = nullptr;
    QTrackDelegate *m_trackDelegate = nullptr;
    QAuxiliaryLineDelegate *m_nearLines = nullptr;
    QTLPlayControl *m_playControl = nullptr;
    QTimeSignView *m_timeSigns = nullptr;
    QScrollBar *m_hScrollBar = nullptr;
    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QTrackManager> m_trackManager;

    // Children of the view.
    QTLMediaBlockEvent *m_blockEvent = nullptr;
    QTLHeadTailEventFilter *m_headTailFilter = nullptr;
    QTLSpeedRateEventFilter *m_speedRateFilter = nullptr;
    QTLAudioEventFilter *m_audioFilter = nullptr;
    QTLMotionEventFilter *m_motionFilter = nullptr;
    QTLKeyframeEventFilter *m_keyframeFilter = nullptr;
    QTLTransitionEventFilter *m_transitionFilter = nullptr;
    QTLMediaSignEventFilter *m_mediaSignFilter = nullptr;
    QTLCutEventFilter *m_cutFilter = nullptr;

    BlockOperateMode m_blockOperateMode = OperateBlocks;
    TrackOperateMode m_trackOperateMode = EditVisibleTracks;
    bool m_mediaSwapTrack = true;
    bool m_moveAutoResize = true;
    bool m_rightAppend = false;
    bool m_contentMenu = true;
    bool m_blockMagnet = true;
    QColor m_backgroundColor;
    QColor m_frameFillColor{0, 0, 255, 10};
    QColor m_frameBorderColor{Qt::yellow};

    bool m_operating = false;
    bool m_ctrlHeld = false;     // alone; suspends snapping, and the rubber band toggles blocks
    bool m_resizeWaits = false;  // for the end of a batch
    QRegion m_paintRegion;
    QBasicTimer m_scrollTimer;  // of the rubber band or of a drag, while the mouse is outside
    RubberBand m_rubberBand;
    QPoint m_pressOffset;                 // how far the tracks were scrolled at the last press
    std::vector<qint64> m_nearPositions;  // times to which dragged edges snap

    QBasicTimer m_toolTipTimer;
    QTLMediaChunk *m_toolTipChunk = nullptr;
    bool m_showToolTip = true;
    MediaTextCallback m_mediaTypeText = nullptr;
    MediaTextCallback m_toolTipText = nullptr;

    // Drags from outside
    QString m_dragFileFormat;
    QString m_blockDragFormat = QStringLiteral("image/x-timeLine-block");
    QString m_effectDragFormat = QStringLiteral("image/x-timeLine-effect");
    bool m_dragDirEnable = true;
    bool m_dropsAccepted = true;
    bool m_dragInView = false;
    bool m_dragInHeader = false;
    QBasicTimer m_dragGapTimer;  // between the leave from one of the two and the entry in the other
    bool m_draggingBlocks = false;  // blocks that came from outside follow the mouse
    QStringList m_droppedFiles;
    QPoint m_dropPoint{-1, -1};
    QPoint m_dragEnterPoint{-1, -1};
    QPoint m_dragPosition;
    int m_dragScrollStep = 0;
    std::vector<QMediaBlockChunk *> m_dragBlocks;  // owned while they are on no track
    QTrackItemChunk *m_dragTrack = nullptr;        // made for the drag; goes if it leaves
};

Q_DECLARE_OPERATORS_FOR_FLAGS(QTrackView::MediaTypeChecks)
