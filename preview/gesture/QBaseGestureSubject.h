#pragma once

#include "GestureItem.h"

#include <QList>
#include <QObject>

class QDragEnterEvent;
class QDragLeaveEvent;
class QDragMoveEvent;
class QDropEvent;

/// What the boxes on the picture stand for. The gesture layer asks it for boxes, tells it every
/// edit and hears from it what changed elsewhere; more it does not know of the application.
/// Positions are fractions of the picture.
class QBaseGestureSubject : public QObject
{
    Q_OBJECT

public:
    explicit QBaseGestureSubject(QObject *parent = nullptr);

    /// Size of the picture in pixels, 0 while there is none.
    virtual int getVideoWidth() = 0;
    virtual int getVideoHeight() = 0;
    // Both append to the list: the boxes of what shows now, and of all that can be edited.
    virtual bool getPlayTimeItem(QList<GestureItem> &list) = 0;
    virtual bool getAllItem(QList<GestureItem> &list) = 0;

    /// The user pressed on this box: it becomes the only selected one, and a gesture begins.
    virtual bool setSelectItem(GestureItem item) = 0;
    virtual bool setAllItemUnselect() = 0;
    /// The box has a new place, size or angle. Without a gesture in progress this begins one.
    virtual bool updateItem(GestureItem item) = 0;
    virtual bool deleteSelected() = 0;
    /// The gesture is over; the next one is another undo step.
    virtual bool endUpdataItem() = 0;

signals:
    /// An edit of a box begins to be applied.
    void emitOpeareteChange();
    void emitPlayState(bool bPlaying);
    void emitResolutionChange();
    /// Something else is edited or selected: the mouse must let go of its box.
    void emitGestureInterrupted();

    // Changes from elsewhere
    void emitItemSelectChanged(QList<GestureItem> list);
    void emitUptateItemGeometry(GestureItem item);
    void emitUptateItemRotate(GestureItem item);

    // From the widget over the picture
    void emitGestureDragEnterEvent(QDragEnterEvent *event, QPointF pos);
    void emitGestureDragLeaveEvent(QDragLeaveEvent *event);
    void emitGestureDragMoveEvent(QDragMoveEvent *event, QPointF pos);
    void emitGestureDropEvent(QDropEvent *event, QPointF pos);
};
