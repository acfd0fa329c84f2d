#include "QGestureEditWindow.h"

#include "LetterBox.h"
#include "QBaseGestureSubject.h"
#include "QVXGOGestureManager.h"
#include "QVXGOGestureWidget.h"

#include <QKeyEvent>
#include <QPainter>

#include <cmath>

namespace {

constexpr double kNoSize = 1e-5;  // of the picture

QVXGOGestureSetting settingOf(const GestureItem &item)
{
    QVXGOGestureSetting setting;
    setting.m_bSizeCheck = item.sizeCheck;
    setting.m_bKeyframe = item.keyframe;
    setting.m_rect = item.rect;
    setting.m_nAngle = item.angle;
    setting.m_bHalfTurn = item.halfTurn;
    setting.m_bMirror = item.mirror;
    setting.m_dScaleX = item.scaleX;
    setting.m_dScaleY = item.scaleY;
    setting.m_bEmptySize = item.sizeCheck && (std::abs(item.rect.height()) < kNoSize ||
                                              std::abs(item.rect.width()) < kNoSize);
    setting.m_bRotateEnable = item.rotateEnable;
    setting.m_bCornerOnly = item.cornerOnly;
    setting.m_id = reinterpret_cast<quintptr>(item.block);
    return setting;
}

GestureItem itemOf(const QVXGOGestureSetting &setting)
{
    GestureItem item;
    if (setting.m_id == 0)
        return item;
    item.rect = setting.m_rect;
    item.scaleX = setting.m_dScaleX;
    item.scaleY = setting.m_dScaleY;
    item.block = reinterpret_cast<QMediaBlockChunk *>(quintptr(setting.m_id));
    item.angle = setting.m_nAngle < 0 ? setting.m_nAngle + 360 : setting.m_nAngle % 360;
    item.mirror = setting.m_bMirror;
    item.sizeCheck = setting.m_bSizeCheck;
    item.halfTurn = setting.m_bHalfTurn;
    item.rotateEnable = setting.m_bRotateEnable;
    item.cornerOnly = setting.m_bCornerOnly;
    item.keyframe = setting.m_bKeyframe;
    return item;
}

QList<QVXGOGestureData> datasOf(const QList<GestureItem> &items)
{
    QList<QVXGOGestureData> datas;
    for (const GestureItem &item : items)
        datas << QVXGOGestureData(settingOf(item), QSize(0, 0));
    return datas;
}

}  // namespace

QGestureEditWindow::QGestureEditWindow(QWidget *parent)
    : QWidget(parent, Qt::FramelessWindowHint)
    , m_widget(new QVXGOGestureWidget(this))
    , m_manager(new QVXGOGestureManager(this))
{
    setMouseTracking(true);
    setAttribute(Qt::WA_TranslucentBackground);
    setAcceptDrops(true);
    m_manager->setMagnetEable(true);
    connectLayer();
}

void QGestureEditWindow::connectLayer()
{
    using Widget = QVXGOGestureWidget;
    using Manager = QVXGOGestureManager;
    connect(m_widget, &Widget::emitGestureMouseMovePoint, m_manager,
            &Manager::GestureMouseMovePoint);
    connect(m_widget, &Widget::emitGestureMousePressPoint, m_manager,
            &Manager::GestureMousePressPoint);
    connect(m_widget, &Widget::emitGestureMouseRelease, m_manager, &Manager::GestureMouseRelease);
    connect(m_widget, &Widget::emitGesturePaintEvent, m_manager, &Manager::GesturePaintEvent);
    connect(m_widget, &Widget::emitKeyPressEvent, m_manager, &Manager::GestureKeyPressEvent);
    connect(m_widget, &Widget::emitKeyReleaseEvent, m_manager, &Manager::GestureKeyReleaseEvent);
    connect(m_widget, &Widget::emitFocusOutEvent, m_manager, &Manager::GestureFocusOutEvent);
    connect(m_widget, &Widget::emitDeleteSeletedGestureData, this,
            &QGestureEditWindow::deleteSeleteGestureData);

    connect(m_manager, &Manager::emitUpdatePaint, m_widget, qOverload<>(&QWidget::update));
    connect(m_manager, &Manager::emitMousePressGetGestureDatas, this,
            &QGestureEditWindow::mousePressGetGestureDatas);
    connect(m_manager, &Manager::emitCurrentGestureDataChange, this,
            &QGestureEditWindow::gestureGestureDataChange);
    connect(m_manager, &Manager::emitUpdateGestureData, this,
            &QGestureEditWindow::updateGestureData);
    connect(m_manager, &Manager::emitPressSaveAllGestureDatas, this,
            &QGestureEditWindow::mousePressGetAllGestureDatas);
    connect(m_manager, &Manager::emitGestureOperateStart, this,
            &QGestureEditWindow::gestureOperateStart);
    connect(m_manager, &Manager::emitGestureOperateEnd, this,
            &QGestureEditWindow::gestureOperateEnd);
    connect(m_manager, &Manager::emitGestureReleased, this, &QGestureEditWindow::gestureOperateEnd);
}

void QGestureEditWindow::setGestureSubject(QBaseGestureSubject *subject)
{
    m_subject = subject;
    if (!subject)
        return;
    using Subject = QBaseGestureSubject;
    connect(subject, &Subject::emitItemSelectChanged, this, &QGestureEditWindow::itemSelectChanged);
    connect(subject, &Subject::emitUptateItemGeometry, this,
            &QGestureEditWindow::uptateItemGeometry);
    connect(subject, &Subject::emitPlayState, this, &QGestureEditWindow::prohibitOperation);
    connect(subject, &Subject::emitResolutionChange, this, &QGestureEditWindow::resolutionChange);
    connect(subject, &Subject::emitUptateItemRotate, this, &QGestureEditWindow::uptateItemRotate);
    connect(subject, &Subject::emitGestureInterrupted, m_manager, &QVXGOGestureManager::endGesture);
    resolutionChange();

    using Widget = QVXGOGestureWidget;
    connect(m_widget, &Widget::emitDragEnterEvent, subject, &Subject::emitGestureDragEnterEvent);
    connect(m_widget, &Widget::emitDragLeaveEvent, subject, &Subject::emitGestureDragLeaveEvent);
    connect(m_widget, &Widget::emitDragMoveEvent, subject, &Subject::emitGestureDragMoveEvent);
    connect(m_widget, &Widget::emitDropEvent, subject, &Subject::emitGestureDropEvent);
}

void QGestureEditWindow::setVideoElementSize(int width, int height)
{
    if (width > 0 && height > 0)
        m_widget->setGeometry(letterBox({width, height}, size()));
}

// ---- From the subject

void QGestureEditWindow::resolutionChange()
{
    if (!m_subject)
        return;
    const QSize resolution(m_subject->getVideoWidth(), m_subject->getVideoHeight());
    setVideoElementSize(resolution.width(), resolution.height());
    m_manager->setResolution(resolution);
}

void QGestureEditWindow::itemSelectChanged(QList<GestureItem> list)
{
    const QList<QVXGOGestureData> datas = datasOf(list);
    m_manager->setGestureDatas(datas);
    m_manager->setPaintDatas(datas);
}

void QGestureEditWindow::uptateItemGeometry(GestureItem item)
{
    if (item.block)
        m_manager->setGestureSettingToPaints(settingOf(item));
}

void QGestureEditWindow::uptateItemRotate(GestureItem item)
{
    uptateItemGeometry(item);
}

void QGestureEditWindow::prohibitOperation(bool bProhibit)
{
    m_manager->setBProhibitOperation(bProhibit);
}

// ---- From the gesture manager

void QGestureEditWindow::mousePressGetGestureDatas()
{
    QList<GestureItem> items;
    if (m_subject)
        m_subject->getPlayTimeItem(items);
    m_manager->setGestureDatas(datasOf(items));
}

void QGestureEditWindow::mousePressGetAllGestureDatas()
{
    QList<GestureItem> items;
    if (m_subject)
        m_subject->getAllItem(items);
    if (!items.isEmpty())
        m_manager->setAllGestureDatas(datasOf(items));
}

void QGestureEditWindow::gestureGestureDataChange(QVXGOGestureSetting gestureSetting)
{
    if (m_subject)
        m_subject->setSelectItem(itemOf(gestureSetting));
}

void QGestureEditWindow::updateGestureData(QVXGOGestureSetting gestureSetting)
{
    if (m_subject && gestureSetting.m_id != 0)
        m_subject->updateItem(itemOf(gestureSetting));
}

void QGestureEditWindow::gestureOperateStart()
{
    if (m_subject)
        m_subject->endUpdataItem();
}

void QGestureEditWindow::gestureOperateEnd()
{
    if (m_subject)
        m_subject->endUpdataItem();
}

void QGestureEditWindow::deleteSeleteGestureData()
{
    if (m_subject)
        m_subject->deleteSelected();
}

// ---- Events

void QGestureEditWindow::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        return;  // nobody behind the picture gets it
    if (event->modifiers() == Qt::ControlModifier && event->key() == Qt::Key_Z)
        emit emitUndo();
    if (event->modifiers() == Qt::ControlModifier && event->key() == Qt::Key_Y)
        emit emitRedo();
    QWidget::keyPressEvent(event);
}

/// Looks transparent, but is not empty: on some systems the mouse would go through.
void QGestureEditWindow::paintEvent(QPaintEvent *)
{
    QPainter(this).fillRect(rect(), QColor(0, 0, 0, 1));
}

void QGestureEditWindow::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    resolutionChange();
}
