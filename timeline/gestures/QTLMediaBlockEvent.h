#pragma once

#include "BlockTrim.h"
#include "DragStart.h"
#include "EdgeScroller.h"
#include "HeldGesture.h"
#include "MoveSolver.h"
#include "PressPoint.h"
#include "TimelineTypes.h"

#include <QBasicTimer>
#include <QObject>
#include <QPersistentModelIndex>
#include <QPoint>
#include <QPointer>
#include <QString>

#include <optional>
#include <vector>

class QAbstractItemModel;
class QBlockTipsWgt;
class QCursor;
class QDragEnterEvent;
class QDragLeaveEvent;
class QDragMoveEvent;
class QDropEvent;
class QEffectHeadTailChunk;
class QFocusEvent;
class QKeyEvent;
class QMediaBlockChunk;
class QModelIndex;
class QMouseEvent;
class QRect;
class QScrollBar;
class QTimelinePrivate;
class QTrackItemChunk;
class QTrackManager;
class QTrackView;
class QVXTLUndoManager;
class QWidget;
class UndoBracket;

/// Selects, moves and trims blocks with the mouse. The track view owns it and hands it its events;
/// an answer of true says that the event was used up.
///
/// A gesture begins with a press of the left button on a block and acts on all selected blocks.
/// Every move computes them anew from the times that they had at the press, and records them for
/// undo; these records merge, so one gesture is one step. Other parts of the program hear of the
/// blocks at most every 100 ms. An edit or selection of another ends it (`HeldGesture`).
///
/// Points are those of the viewport, content coordinates begin at time 0 and at the top of the
/// first row. Times in microseconds, GUI thread only.
class QTLMediaBlockEvent : public QObject
{
    Q_OBJECT

public:
    /// Where a block was hit, and so what a drag does. Receivers of
    /// `QTrackManager::emitBlockOperatedChange` get the number.
    enum Zone : int {
        ZoneNone = 0,
        ZoneLeftEdge = 1,
        ZoneRightEdge = 2,
        ZoneBody = 3,
        ZoneHeadEdge = 4,  // inner edge of a head effect
        ZoneTailEdge = 5,
    };
    enum MouseBlockOperate : int {
        OperateMove = 0,
        OperateTrimStart = 1,
        OperateTrimEnd = 2,
    };

    explicit QTLMediaBlockEvent(QTrackView *view);
    ~QTLMediaBlockEvent() override;

    void setTrackManager(QTrackManager *manager);
    /// The timeline is built anew: forgets every block and ends the gesture in progress.
    void reRefresh();

    bool mousePressEvent(QMouseEvent *event);
    bool mouseMoveEvent(QMouseEvent *event);
    bool mouseReleaseEvent(QMouseEvent *event);
    bool keyPressEvent(QKeyEvent *event);
    bool keyReleaseEvent(QKeyEvent *event);
    bool focusOutEvent(QFocusEvent *event);
    bool changeEvent(QEvent *event);
    /// Ends the gesture where it is, because another window will get the release.
    void loseMouse();
    void viewportLeaveEvent(QEvent *event);
    bool dragLeaveEvent(QDragLeaveEvent *event);
    // These mean nothing to blocks.
    bool enterEvent(QEvent *) { return false; }
    bool leaveEvent(QEvent *) { return false; }
    bool dragEnterEvent(QDragEnterEvent *) { return false; }
    bool dragMoveEvent(QDragMoveEvent *) { return false; }
    bool dropEvent(QDropEvent *) { return false; }

    // Blocks that are dragged in from outside lie on a track as the selected ones and move like
    // those of a gesture that began at `position`.
    void initBlockPressOperate(const QPoint &position);
    bool dragMoveBlockEvent(QMouseEvent *event);
    bool dropBlockEvent(QDropEvent *event);
    /// Such a drag is in progress: nothing is recorded for undo.
    void setDragFile(bool drag) { m_dragFile = drag; }

    /// Finds what lies under a point and returns the zone. Writes only what it finds; blocks are
    /// looked for on tracks that can be edited.
    int mouseBlockDown(const QPoint &position, QTrackItemChunk **track, QMediaBlockChunk **block,
                       QEffectHeadTailChunk **effect) const;
    /// The block under a point, whether it can be edited or not.
    QMediaBlockChunk *findMediaBlock(const QPoint &position) const;
    /// Whether that is the one that was released last.
    bool isLastPressed(const QPoint &position) const;
    /// The zone of the gesture in progress.
    int getBlockMoveState() const { return m_zone; }
    /// The mouse has moved since the press.
    bool isMouseOperating() const { return m_mouseOperating; }
    /// The block on which a release would end a double click; null once it is dragged.
    QMediaBlockChunk *doubleClickedBlock() const
    {
        return m_secondPress && !m_mouseOperating ? m_pressedBlock : nullptr;
    }

    /// The tip that shows the times of a trimmed block.
    void setResizeTipEnable(bool enable) { m_resizeTip = enable; }
    bool getResizeTipEnable() const { return m_resizeTip; }
    QBlockTipsWgt *blockResizeTipsWgt() const { return m_tip; }
    void showBlockTip(bool show, const QPoint &position, const QString &text);
    static QString getTypeString(blockMediaType type);

    /// Appends the edges of the selected or of the other blocks that can snap in `operate`; clears
    /// the list when one of the blocks cannot be trimmed further.
    void getBlockTimeList(std::vector<qint64> &times, bool selected,
                          MouseBlockOperate operate) const;
    /// From a time in `first` to the one in `second` that is nearest to it, over all of them. Among
    /// equally near ones the first counts. 0 when a list is empty.
    static qint64 fineBlockNearOffest(const std::vector<qint64> &first,
                                      const std::vector<qint64> &second);

    /// Lays the blocks of packed main tracks end to end. Then all have their places, so bridges
    /// between blocks that came apart go. Recorded as a part of the edit in progress, else a step.
    void allMainTrackSort();

    // With `QTrackView::OperateCopies`, copies follow the mouse.
    std::vector<QMediaBlockChunk *> &getMoveFakeBlockChunks() { return m_copies; }
    /// Deletes the copies, on tracks or not.
    void releaseMoveChunk();
    /// Puts the blocks where their copies are and moves others aside. `newBlocks`: they were
    /// dragged in from outside.
    void endMoveChunkSet(bool newBlocks);

    // Shortcuts to the view.
    QWidget *viewport() const;
    QScrollBar *viewHScrollBar() const;
    QScrollBar *verticalScrollBar() const;
    QAbstractItemModel *model() const;
    QModelIndex indexAt(const QPoint &position) const;
    QRect visualRect(const QModelIndex &index) const;
    QTimelinePrivate *TimelineInfo() const;
    QVXTLUndoManager *undoManager() const;
    qint64 fixedTimeLenght() const;
    bool isActiveWindow() const;
    void setCursor(const QCursor &cursor);
    void update();
    void resetBlockCheckState();
    /// Also forgets the effect that was pressed.
    void resetEffectCheckState();

public slots:
    /// A block is about to be deleted, which ends the gesture in progress.
    void mediaDeleted(QMediaBlockChunk *bkChunk);
    void headTailMediaDeleted(QEffectHeadTailChunk *headTail);

protected:
    void timerEvent(QTimerEvent *event) override;

private:
    // Hit test and press
    static bool isMultiKey(const QMouseEvent &event);
    QTrackItemChunk *trackAt(const QPoint &position) const;
    int contentX(const QPoint &position) const;
    QMediaBlockChunk *blockAt(const QTrackItemChunk &track, int contentX) const;
    QEffectHeadTailChunk *effectAt(const QMediaBlockChunk &block, int contentX) const;
    Zone zoneAt(const QMediaBlockChunk &block, const QEffectHeadTailChunk *effect,
                int contentX) const;
    Zone pressZone(const QMouseEvent &event, QTrackItemChunk **track, QMediaBlockChunk **block,
                   QEffectHeadTailChunk **effect) const;
    void updateCursor(const QMouseEvent &move);
    bool mouseBlockDownOperate(const QMouseEvent &event);
    void mousePressBlockCheckChange(bool multiKey, QMediaBlockChunk *block);
    void selectEffect(bool multiKey);
    void collectBlocks();
    void forgetBlocks();
    void endGesture();
    void showBlockInfo();

    // Moves
    qint64 timeOffset(const QPoint &position) const;
    int rowsFromPress(const QPoint &position) const;
    void moveGesture(const QMouseEvent *event);
    void moveSelection(const QMouseEvent *event);
    void startTrim();
    void mouseGlobalMoveLeftBlockEvent(const QMouseEvent *event);
    void mouseGlobalMoveRightBlockEvent(const QMouseEvent *event);
    void mouseGlobalMoveBlockEvent(const QMouseEvent *event);
    bool isCanGlobalVerticalMove(int rows, const QMouseEvent *event);
    void vertiacalMoveToRow(int rows);
    void globalhorizontalMove(const QMouseEvent *event);
    MoveSolver solverFor(int rows) const;
    void mouseGlobalMoveResizeTranEvent(const QMouseEvent *event);
    void updatePlayMaxTime();

    // Snapping and reports
    void blockNearOperate(const QMouseEvent *event, MouseBlockOperate operate);
    void blockOffestToTime(qint64 offset, MouseBlockOperate operate);
    bool startRefreshTimer();
    void stopRefreshTimer();
    void updateOperateBlock();

    // Release
    bool release(const QMouseEvent *event);
    void finishGesture();
    bool mouseBlockUpOperate(const QMouseEvent *event);
    void clickBlock(const QMouseEvent &event);
    void clickEffect(const QMouseEvent &event);
    bool hasAnyFollowed() const;
    void updataMoveCommands();
    void saveUndoOperate();
    bool packMainTracks(bool follow, std::optional<UndoBracket> &bracket);
    void mainTrackResort(QTrackItemChunk &track, bool follow, std::optional<UndoBracket> &bracket);
    void recordPacking(QMediaBlockChunk *block, qint64 start, std::optional<UndoBracket> &bracket);

    // Copies
    bool movesCopies() const;
    void startMoveChunkInit();
    void beginPlacementStep();
    void makeRoomForCopies(QTrackItemChunk &track);
    void placeRealBlocks();
    void recordPlacement(bool newBlocks);

    QTrackView *m_view;
    QPointer<QTrackManager> m_trackManager;
    QBlockTipsWgt *m_tip;  // child of the view
    bool m_resizeTip = true;
    bool m_ctrlHeld = false;  // suspends snapping

    Zone m_zone = ZoneNone;
    bool m_leftPressed = false;
    bool m_secondPress = false;  // of two on the same block; without a drag it selects nothing
    quint64 m_lastPressed = 0;   // identity of the block that was released last
    bool m_mouseOperating = false;
    bool m_dragFile = false;
    int m_gestureId = 0;
    QMediaBlockChunk *m_pressedBlock = nullptr;
    QEffectHeadTailChunk *m_pressedEffect = nullptr;
    QPersistentModelIndex m_pressIndex;  // the row, also after the blocks changed it
    DragStart m_dragStart;
    PressPoint m_pressPoint;
    QPoint m_mouse;      // of the last move
    QPoint m_lastPoint;  // of the last report, in content coordinates

    // What the gesture moves: the blocks that were selected at the press. Empty without one.
    std::vector<QMediaBlockChunk *> m_blocks;
    std::vector<BlockTrim> m_trims;      // of these blocks, from the first move on that trims
    std::optional<MoveSolver> m_solver;  // likewise from the first move along the tracks
    qint64 m_othersEnd = 0;              // where the last one of all other blocks ends
    /// The same blocks on other tracks, `rows` further down, over which the mouse is held.
    struct OtherRows
    {
        int rows;
        MoveSolver solver;
    };
    std::optional<OtherRows> m_otherRows;

    HeldGesture m_gesture;
    EdgeScroller m_scroller;
    QBasicTimer m_refreshTimer;  // for the reports
    std::vector<QMediaBlockChunk *> m_copies;
};
