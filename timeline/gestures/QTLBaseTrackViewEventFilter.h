#pragma once

#include "DragStart.h"
#include "EdgeScroller.h"
#include "HeldGesture.h"

#include <QModelIndex>
#include <QObject>
#include <QPoint>
#include <QRect>
#include <QString>

#include <functional>
#include <vector>

class QDragEnterEvent;
class QDragLeaveEvent;
class QDragMoveEvent;
class QDropEvent;
class QMediaBlockChunk;
class QMouseEvent;
class QTimelinePrivate;
class QTrackBlockDelegate;
class QTrackItemChunk;
class QTrackManager;
class QTrackView;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// Base of the filters on the track view's viewport, each of which handles the gestures of one kind
/// of effect. They see mouse and drag events before the view does, the one installed last first,
/// and keep what they use up. Children of the view. Points are those of the viewport.
///
/// A filter that takes hold of something calls `beginGesture` in `mousePress`. The gesture then
/// ends in one of three ways, and in each `forgetGesture` comes last:
///   - at the release: `mouseRelease`, which calls `finishGesture` and does what a click does;
///   - interrupted by a further press, a move without a button, a drag, a deactivated window, or
///     an edit or selection of another (`HeldGesture`): `finishGesture` alone;
///   - because the timeline is reset or a block goes unannounced: neither.
class QTLBaseTrackViewEventFilter : public QObject
{
    Q_OBJECT

public:
    /// A block and its rectangle in the viewport (`drawMediaRect`).
    struct BlockPlace
    {
        QMediaBlockChunk *block;
        QRect rect;
    };

    /// `trackView` is a `QTrackView`.
    explicit QTLBaseTrackViewEventFilter(QWidget *trackView);
    ~QTLBaseTrackViewEventFilter() override;

    /// Hands the events of the viewport to the handlers below.
    bool eventFilter(QObject *watched, QEvent *event) override;

    /// The timeline is built anew: forget everything. The blocks still live. Overrides call this
    /// one, which ends the gesture.
    virtual void reRefresh();
    /// MIME format of the drags that the filter takes.
    virtual void setDragAcceptFormat(const QString &format);
    virtual QString dragAcceptFormat() const;
    /// The block still lives; with `final` not for long. Overrides call this one, which ends the
    /// gesture.
    virtual void deletedBlockChunk(QMediaBlockChunk *block, bool final);
    virtual QVXTLUndoManager *undoManager() const;
    /// The area of a row in which blocks are drawn, and that of a block within it.
    virtual QRect drawTrackRect(const QModelIndex &index) const;
    virtual QRect drawMediaRect(const QRect &rowRect, const QMediaBlockChunk *block) const;
    virtual void showBlockTip(bool show, const QPoint &position, const QString &text);

    // True uses the event up. Moves do not come while the gesture of another is in progress; for
    // other presses elsewhere, the event's buttons tell.
    virtual bool mousePress(QMouseEvent *) { return false; }
    virtual bool mouseMove(QMouseEvent *) { return false; }
    virtual bool mouseRelease(QMouseEvent *) { return false; }
    /// The second press of two. Not used up it is a press like any other.
    virtual bool mouseDoubleClick(QMouseEvent *) { return false; }
    virtual bool dragEnterEvent(QDragEnterEvent *) { return false; }
    virtual bool dragMoveEvent(QDragMoveEvent *) { return false; }
    virtual bool dragLeaveEvent(QDragLeaveEvent *) { return false; }
    virtual bool dropEvent(QDropEvent *) { return false; }

    /// Ends the gesture where it is, because another window will get the release.
    void loseMouse() { m_gesture.loseMouse(); }

    void InstallEventFilter();
    QTrackView *trackView() const;
    QTimelinePrivate *TimelineInfo() const;

    /// The blocks in the pixel column of a point, on the track under it if that can be edited. The
    /// latest start comes first. Every hit test and every search for a drop's target begins here.
    std::vector<BlockPlace> blocksAt(const QPoint &position) const;
    /// The first row whose track is accepted: that under the point (else row 0), those above it,
    /// those below it. -1 when there is none.
    int nearestRow(const QPoint &position,
                   const std::function<bool(QTrackItemChunk *)> &accepts) const;
    /// The track can be edited and has an accepted block. May look at all of them.
    bool trackHasBlock(const QTrackItemChunk *track,
                       const std::function<bool(const QMediaBlockChunk *)> &accepts) const;

protected:
    /// Until it ends the view is operating, so undo is refused. Clears the current command.
    void beginGesture();
    /// Hides the tip, stops scrolling, unsets the cursor, clears the current command and calls
    /// `forgetGesture`. Follows `mouseRelease` by itself; does nothing without a gesture.
    void endGesture();
    bool isInGesture() const { return m_gesture.isHeld(); }
    /// Where the mouse takes what the gesture holds. Until it has gone five pixels that way, moves
    /// do not reach `mouseMove`.
    virtual Qt::Orientations dragDirections() const { return Qt::Horizontal; }
    /// Makes what the gesture has changed so far final and records it.
    virtual void finishGesture() {}
    /// The mouse has left the tracks and holds nothing: what it has lit goes out.
    virtual void mouseLeave() {}
    /// Drops the pointers and flags of the gesture, also those in painters and records. What was
    /// pressed still lives, unless the filter itself is deleting it.
    virtual void forgetGesture() {}
    /// Before an edit or a change of the selection.
    void finishOtherGesture() const;
    /// For each move of a gesture that goes on outside of the viewport: the tracks then scroll, and
    /// `mouseMove` is called for each step.
    void scrollAtEdges(const QPoint &position) { m_scroller.follow(position); }

    /// The cursor of the viewport. A filter only unsets one that it has set itself.
    void setCursor(Qt::CursorShape shape);
    void unsetCursor();
    /// Shows the tip of gestures with its top left corner there, but inside the viewport.
    void showTipAt(const QPoint &position, const QString &text);
    /// Of the viewport, with the next turn of the event loop.
    void repaint();

    QVXTimeLineWgt *timelineWgt() const;
    QTrackManager *trackManager() const;
    /// Has the painters of all effects; null while the timeline is being built.
    QTrackBlockDelegate *blockDelegate() const;
    /// From time 0, whatever is scrolled.
    int contentX(const QPoint &position) const;

private:
    bool handleEvent(QEvent *event);
    bool press(QMouseEvent *event);

    QTrackView *m_trackView;
    QString m_dragAcceptFormat;
    HeldGesture m_gesture;
    DragStart m_dragStart;
    EdgeScroller m_scroller;
    bool m_hasSetCursor = false;
};
