#include "QVXGOGestureManager.h"

#include "DragStart.h"
#include "QVXProjectPath.h"

#include <QCursor>
#include <QKeyEvent>
#include <QPixmap>
#include <QWidget>

#include <algorithm>
#include <cmath>

namespace {

/// More than an arrow key moves a box.
constexpr double kSamePlacePx = 1.25;

const QVXGOGestureData *findBox(const QList<QVXGOGestureData> &boxes, quint64 id)
{
    const auto box = std::find_if(boxes.begin(), boxes.end(), [id](const QVXGOGestureData &data) {
        return data.gestureSetting().m_id == id;
    });
    return box != boxes.end() ? &*box : nullptr;
}

QPoint arrowStep(int key)
{
    switch (key) {
    case Qt::Key_Left:
        return {-1, 0};
    case Qt::Key_Up:
        return {0, -1};
    case Qt::Key_Right:
        return {1, 0};
    case Qt::Key_Down:
        return {0, 1};
    default:
        return {};
    }
}

}  // namespace

QVXGOGestureManager::QVXGOGestureManager(QObject *parent)
    : QObject(parent)
{
}

// ---- Boxes and settings

void QVXGOGestureManager::setGestureDatas(const QList<QVXGOGestureData> &list)
{
    m_gestureDatas = list;
    for (QVXGOGestureData &data : m_gestureDatas)
        data.setRotatePtType(m_rotatePtType);
}

void QVXGOGestureManager::setPaintDatas(const QList<QVXGOGestureData> &list)
{
    m_paintDatas = list;
    for (QVXGOGestureData &data : m_paintDatas)
        data.setRotatePtType(m_rotatePtType);
    // What is not selected any more may be deleted by now; keys and drags must not reach it.
    if (!findBox(m_paintDatas, m_currentData.gestureSetting().m_id)) {
        m_currentData.reset();
        m_pressData.reset();
        m_operateState = MoveNone;
    }
    emit emitUpdatePaint();
}

void QVXGOGestureManager::setAllGestureDatas(const QList<QVXGOGestureData> &list)
{
    m_allGestureDatas = list;
}

void QVXGOGestureManager::setGestureSettingToPaints(const QVXGOGestureSetting &setting)
{
    applyToSelected(setting);
    emit emitUpdatePaint();
}

/// The current box, too, or the next arrow key would take the change back.
void QVXGOGestureManager::applyToSelected(const QVXGOGestureSetting &setting)
{
    for (QVXGOGestureData &data : m_paintDatas) {
        if (data.gestureSetting().m_id == setting.m_id)
            data.setGestureSetting(setting);
    }
    if (m_currentData.gestureSetting().m_id == setting.m_id)
        m_currentData.setGestureSetting(setting);
}

void QVXGOGestureManager::setLineColor(const QColor &color)
{
    m_lineColor = color;
    emit emitUpdatePaint();
}

void QVXGOGestureManager::setPointColor(const QColor &point, const QColor &border)
{
    m_pointColor = point;
    m_pointBorderColor = border;
    emit emitUpdatePaint();
}

void QVXGOGestureManager::setNearLineColor(const QColor &line, const QColor &centreLine)
{
    m_nearLineColor = line;
    m_nearCenterLineColor = centreLine;
}

void QVXGOGestureManager::setRotatePtType(QVXGOGestureData::RotatePtType type)
{
    m_rotatePtType = type;
}

void QVXGOGestureManager::setResolution(const QSize &size)
{
    if (!size.isEmpty())
        m_resolution = size;
}

void QVXGOGestureManager::setBProhibitOperation(bool prohibit)
{
    m_bProhibitOperation = prohibit;
    emit emitUpdatePaint();
}

// ---- The mouse

QVXGOGestureManager::Hit QVXGOGestureManager::hitOf(const QList<QVXGOGestureData> &boxes,
                                                    QPoint point, QSize size)
{
    for (const QVXGOGestureData &data : boxes) {
        const QVXGOMoveState state = data.getMoveStateFromMouseMovePoint(point, size, false);
        if (state != MoveNone)
            return {data, state};
    }
    return {};
}

/// Boxes may cover each other. What shows now goes before selected boxes that don't, and a handle
/// of the only selected box before everything.
QVXGOGestureManager::Hit QVXGOGestureManager::pressedBox(QPoint point, QSize size) const
{
    const Hit selected = hitOf(m_paintDatas, point, size);
    const Hit shown = hitOf(m_gestureDatas, point, size);
    if (selected.state == MoveNone)
        return shown;
    const bool isOnHandle =
        selected.data.getMoveStateFromMouseMovePoint(point, size, true) != MoveNone;
    const bool isShown = findBox(m_gestureDatas, selected.data.gestureSetting().m_id);
    if (shown.state == MoveNone || !isShown || (m_paintDatas.size() == 1 && isOnHandle))
        return selected;
    return shown;
}

void QVXGOGestureManager::GestureMousePressPoint(QPoint pressPoint, QSize size)
{
    if (m_bPressed)
        return;
    m_bPressed = true;
    m_bOperated = false;
    emit emitGestureOperateStart();
    m_pressPoint = pressPoint;
    emit emitMousePressGetGestureDatas();

    Hit hit = pressedBox(pressPoint, size);
    hit.data.setMoveState(hit.state);
    m_currentData.reset();
    m_pressData.reset();
    m_operateState = MoveNone;
    m_paintDatas.clear();
    if (hit.state == MoveNone) {
        repaintSender();
        emit emitCurrentGestureDataChange(QVXGOGestureSetting());
        return;
    }

    m_paintDatas << hit.data;
    emit emitCurrentGestureDataChange(hit.data.gestureSetting());
    // Selecting the box may have brought its place up to date.
    if (const QVXGOGestureData *selected = findBox(m_paintDatas, hit.data.gestureSetting().m_id))
        hit.data.setGestureSetting(selected->gestureSetting());
    const QVXGOGestureSetting setting = hit.data.gestureSetting();
    m_currentData = hit.data;
    m_pressData = hit.data;
    saveAllNearPos(size);
    m_operateState = setting.m_bEmptySize ? MoveNone : hit.state;
    highlight(setting.m_id, hit.state);
    setSenderCursor(getCursorFromMouseMoveState(hit.state, setting.m_nAngle));
    repaintSender();
}

/// One handle, and none of the other boxes.
void QVXGOGestureManager::highlight(quint64 id, QVXGOMoveState state)
{
    bool isChanged = false;
    for (QVXGOGestureData &data : m_paintDatas) {
        const QVXGOMoveState own = data.gestureSetting().m_id == id ? state : MoveNone;
        isChanged |= data.getMoveState() != own;
        data.setMoveState(own);
    }
    if (isChanged)
        repaintSender();
}

void QVXGOGestureManager::GestureMouseMovePoint(QMouseEvent *event, QSize size)
{
    if (!m_bPressed) {
        hover(event->pos(), size);
        return;
    }
    QVXGOGestureSetting setting = m_currentData.gestureSetting();
    if (setting.m_bEmptySize)
        return;

    if (m_operateState == MoveBody) {
        const QPoint way = event->pos() - m_pressPoint;
        setting.m_rect.moveTopLeft(
            m_pressData.gestureSetting().m_rect.topLeft() +
            QPointF(double(way.x()) / size.width(), double(way.y()) / size.height()));
        gestureNearOperate(&setting, event, size, MoveBody, false);
    } else if (m_operateState == MoveRotate) {
        QVXGOGestureData rotated = m_pressData;
        rotated.RotateGestureSettingAngle(m_pressPoint, event->pos(), size);
        setting = rotated.gestureSetting();
    } else if (m_operateState != MoveNone) {
        bool crossed = false;
        resizeBox(setting, event->pos(), size, crossed);
        gestureNearPointOperate(&setting, event, size, m_operateState, crossed);
        const QVXGOGestureSetting before = m_pressData.gestureSetting();
        if (before.m_bSizeCheck) {
            setting.m_dScaleX = setting.m_rect.width() * before.m_dScaleX / before.m_rect.width();
            setting.m_dScaleY = setting.m_rect.height() * before.m_dScaleY / before.m_rect.height();
        }
    }
    m_bOperated = m_bOperated || isDragBegun(setting, event, size);
    if (m_bOperated)
        publish(setting);
}

/// The least move takes a text from its alignment, so a hand that slips while it clicks must not
/// move anything: on one axis the mouse has to go some pixels, and to take the box along. Lines
/// that attract the box may bring it back to its place, or half a pixel beside it, since texts are
/// measured in whole pixels of the film.
bool QVXGOGestureManager::isDragBegun(const QVXGOGestureSetting &setting, const QMouseEvent *event,
                                      QSize size)
{
    const QPointF way = event->localPos() - m_pressPoint;
    const QPointF moved = setting.m_rect.topLeft() - m_pressData.gestureSetting().m_rect.topLeft();
    const bool isAttracted = m_operateState == MoveBody && isSnapping(event);
    const auto isFar = [isAttracted](double wayPx, double moved, int shownPx, int filmPx) {
        return std::abs(wayPx) >= DragStart::kDistancePx &&
               (!isAttracted || std::abs(moved) * std::min(shownPx, filmPx) > kSamePlacePx);
    };
    return isFar(way.x(), moved.x(), size.width(), m_resolution.width()) ||
           isFar(way.y(), moved.y(), size.height(), m_resolution.height());
}

void QVXGOGestureManager::hover(QPoint point, QSize size)
{
    const Hit hit = hitOf(m_paintDatas, point, size);
    const QVXGOGestureSetting setting = hit.data.gestureSetting();
    setSenderCursor(getCursorFromMouseMoveState(hit.state, setting.m_nAngle));
    highlight(setting.m_id, hit.state);
}

/// Last of all comes the signal: its receiver may correct the box.
void QVXGOGestureManager::publish(const QVXGOGestureSetting &setting)
{
    applyToSelected(setting);
    emit emitUpdatePaint();
    emit emitUpdateGestureData(setting);
}

void QVXGOGestureManager::GestureMouseRelease(QSize)
{
    endGesture();
    repaintSender();
}

void QVXGOGestureManager::endGesture()
{
    m_bPressed = false;
    m_operateState = MoveNone;
    if (m_bOperated) {
        m_bOperated = false;
        emit emitGestureOperateEnd();
    }
    emit emitGestureReleased();
    highlight(0, MoveNone);
}

// ---- The keyboard

void QVXGOGestureManager::GestureKeyPressEvent(QKeyEvent *event)
{
    const QPoint step = arrowStep(event->key());
    if (!step.isNull())
        nudge(step);
    if (event->modifiers() == Qt::ControlModifier)
        m_bMagnetPaused = true;
    repaintSender();
}

/// One pixel of the video. The box need not have been pressed if it is the only selected one.
void QVXGOGestureManager::nudge(QPoint step)
{
    if (m_currentData.isNull() && m_paintDatas.size() == 1)
        m_currentData = m_paintDatas.first();
    QVXGOGestureSetting setting = m_currentData.gestureSetting();
    if (setting.m_bEmptySize)
        return;
    setting.m_rect.translate(double(step.x()) / m_resolution.width(),
                             double(step.y()) / m_resolution.height());
    // During a drag it belongs to the drag.
    if (!m_bPressed)
        emit emitGestureOperateStart();
    publish(setting);
    if (!m_bPressed)
        emit emitGestureOperateEnd();
}

void QVXGOGestureManager::GestureKeyReleaseEvent(QKeyEvent *event)
{
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        m_bMagnetPaused = false;
}

void QVXGOGestureManager::GestureFocusOutEvent(QFocusEvent *event)
{
    m_bMagnetPaused = false;
    // A dialog that opens during a drag keeps the release to itself.
    if (m_bPressed && event->reason() == Qt::ActiveWindowFocusReason)
        endGesture();
}

// ---- The widget that called

void QVXGOGestureManager::repaintSender() const
{
    if (auto *widget = qobject_cast<QWidget *>(sender()))
        widget->update();
}

void QVXGOGestureManager::setSenderCursor(const QCursor &cursor) const
{
    if (auto *widget = qobject_cast<QWidget *>(sender()))
        widget->setCursor(cursor);
}

QCursor QVXGOGestureManager::getCursorFromMouseMoveState(QVXGOMoveState state, int angle)
{
    int direction = 0;
    switch (state) {
    case MoveBody:
        return Qt::SizeAllCursor;
    case MoveRotate: {
        const QPixmap image(QVXProjectPath::getResourcePath() +
                            QStringLiteral("/image/library/rotate.png"));
        return image.isNull() ? QCursor(Qt::ArrowCursor)
                              : QCursor(image, image.width() / 2, image.height() / 2);
    }
    case MoveLeftTop:
    case MoveRightBottom:
        direction = 0;
        break;
    case MoveTop:
    case MoveBottom:
        direction = 1;
        break;
    case MoveRightTop:
    case MoveLeftBottom:
        direction = 2;
        break;
    case MoveLeft:
    case MoveRight:
        direction = 3;
        break;
    default:
        return Qt::ArrowCursor;
    }
    // The cursor turns with the box, in eighths.
    static constexpr Qt::CursorShape kClockwise[] = {Qt::SizeFDiagCursor, Qt::SizeVerCursor,
                                                     Qt::SizeBDiagCursor, Qt::SizeHorCursor};
    const int halfTurn = (angle % 180 + 180) % 180;
    return kClockwise[(direction + (halfTurn + 22) / 45) % 4];
}
