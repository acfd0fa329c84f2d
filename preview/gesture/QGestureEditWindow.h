#pragma once

#include "GestureItem.h"
#include "QVXGOGestureData.h"

#include <QPointer>
#include <QWidget>

class QBaseGestureSubject;
class QVXGOGestureManager;
class QVXGOGestureWidget;

/// The layer over the player in which boxes are edited. It keeps the gesture widget exactly over
/// the letter-boxed picture and translates between the gesture manager and the subject.
class QGestureEditWindow : public QWidget
{
    Q_OBJECT

public:
    explicit QGestureEditWindow(QWidget *parent = nullptr);

    /// Not owned. Once; null takes it away.
    void setGestureSubject(QBaseGestureSubject *subject);
    /// Size of the picture, of which only the proportions count.
    void setVideoElementSize(int width, int height);
    QVXGOGestureManager *getGestureManager() const { return m_manager; }

public slots:
    void resolutionChange();
    void itemSelectChanged(QList<GestureItem> list);
    void uptateItemGeometry(GestureItem item);
    void uptateItemRotate(GestureItem item);
    void prohibitOperation(bool bProhibit);

    void mousePressGetGestureDatas();
    void mousePressGetAllGestureDatas();
    void gestureGestureDataChange(QVXGOGestureSetting gestureSetting);
    void updateGestureData(QVXGOGestureSetting gestureSetting);
    void gestureOperateStart();
    void gestureOperateEnd();
    void deleteSeleteGestureData();

signals:
    void emitUndo();
    void emitRedo();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void connectLayer();

    QPointer<QBaseGestureSubject> m_subject;
    QVXGOGestureWidget *m_widget;    // child
    QVXGOGestureManager *m_manager;  // child
};
