#pragma once

#include "DragStart.h"
#include "WheelSteps.h"

#include <QElapsedTimer>
#include <QWidget>

class QMouseEvent;
class QPainter;
class QScrollBar;
class QTimelinePrivate;
class QVXBaseButton;
class QVXTimeLineWgt;

/// The play head: owns the play time and its handle, and lies transparently over the time ruler.
/// Clicks and drags in its upper part move the play head; its lower part belongs to the ruler,
/// whose signals for moving and zooming it emits. The line through the tracks is drawn by the
/// overlay. Times in microseconds, never negative. GUI thread only.
class QTLPlayControl : public QWidget
{
    Q_OBJECT

public:
    explicit QTLPlayControl(QWidget *parent);
    ~QTLPlayControl() override;

    void setTimeLineView(QVXTimeLineWgt *timeline) { m_timeline = timeline; }
    QVXTimeLineWgt *getTimeLineView() const { return m_timeline; }

    qint64 playTime() const { return m_playTime; }
    /// Where the user looks: at the play head, or at the middle of the view once he has scrolled
    /// away from it.
    qint64 timeInSight() const;
    /// With `page`, the view turns to the page on which the play head is.
    void setCurrentTime(qint64 time, bool page);
    /// The film plays on to there. While the mouse holds nothing, the pages are turned, too, but
    /// once the user has scrolled away from the play head the view is his until he sees it again. A
    /// scroll bar that he drags brings it back when he lets go.
    void followPlayer(qint64 time);
    void setUserScrolled(bool scrolled) { m_userScrolled = scrolled; }
    /// Back to the start; told as an edit even when it is there already.
    void resetPlayTime();
    /// The user drags the play head to the x of this point. Close to an edge the view scrolls
    /// along.
    void PointToValue(QPoint p) { movePlayHeadTo(p.x(), true); }
    /// Where the last block ends.
    qint64 playValidDuration() const;
    /// The pixel of the timeline that stands at the right edge.
    int playValueMaxPosX() const;

    /// Without it there is neither a handle nor a line, and the mouse does not move the play head.
    void setPlaySliderEnable(bool enable);
    bool playEnable() const { return m_playEnabled; }
    /// While off, `setCurrentTime` never turns pages.
    void setPlayChangePageEnable(bool enable) { m_pagingEnabled = enable; }

    /// Strip of four cells. With `mask` the mouse only sees what the first cell draws.
    bool setPlayBtnImage(const QString &file, bool mask);
    void setSliderBtnTop(int top);
    int sliderBtnTop() const { return m_handleTop; }

    /// Whether the lower part belongs to the ruler, and where it begins; -1 for half the height.
    void setChangeTickScaleEnable(bool enable) { m_rulerGestures = enable; }
    void setAcceptTickGestureTop(int top) { m_gestureTop = top; }
    int validGestureTop() const;

    /// The line itself is the overlay's; here only its handle is placed.
    void drawPlayLine(QPainter *) { calcBtnPostion(); }
    void changeScrollbar(int) {}

public slots:
    void setCurrentTime(qint64 nTime) { setCurrentTime(nTime, true); }
    /// Places the handle; to be called when zoom or scroll position changed.
    void calcBtnPostion();

signals:
    /// The user moved the play head, or it was reset.
    void emitPlayTimeEdit(qlonglong time);
    /// It moved, whoever did it.
    void emitPlayTimeChange(qlonglong time);
    /// What follows the play head is to be drawn again.
    void emitUpdatePlayTime();
    // Of the upper part and of the handle.
    void sendPressEvent(QMouseEvent *e);
    void sendReleseEvent(QMouseEvent *e);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;

private slots:
    void btnMouseMove(QMouseEvent *e, int x);
    void btnMouseDown(QMouseEvent *e, int x);
    void btnMouseRelease(QMouseEvent *e, int x);

private:
    QTimelinePrivate *TimelineInfo() const;
    QScrollBar *scrollBar() const;
    int playScreenX() const;
    bool isInSight() const;
    void makeHandle(const QImage &strip, bool mask);
    void movePlayHeadTo(int x, bool scrollAtEdges);
    void changePlayTime(qint64 time);

    QVXTimeLineWgt *m_timeline = nullptr;  // outlives the play head
    QVXBaseButton *m_handle = nullptr;     // child
    int m_handleTop = 1;
    qint64 m_playTime = 0;
    bool m_playEnabled = true;
    bool m_pagingEnabled = true;
    bool m_userScrolled = false;  // since the player last found the play head in sight
    bool m_rulerGestures = true;
    int m_gestureTop = -1;
    WheelSteps m_wheel;  // over the ruler's part

    bool m_pressed = false;
    bool m_pressInPlayPart = false;
    int m_lastMouseX = 0;
    // A drag of the ruler.
    QElapsedTimer m_rulerPressTime;
    DragStart m_dragStart;
    bool m_rulerDragStarted = false;
    int m_rulerDragStartX = -1;
    int m_rulerDragPlayX = 0;  // of the play head on the screen
};
