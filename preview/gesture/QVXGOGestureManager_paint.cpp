// Frames, handles and guide lines.
#include "QVXGOGestureManager.h"

#include <QPainter>

#include <array>
#include <set>

namespace {

constexpr int kHandlePx = 11;

QPen penOf(const QColor &color, double width, Qt::PenStyle style = Qt::SolidLine)
{
    return {color, width, style, Qt::SquareCap, Qt::BevelJoin};
}

void drawFrame(QPainter &painter, const QVXGOGesturePaintData &box, const QPen &pen)
{
    painter.setPen(pen);
    for (const QVector<QPointF> &line : box.lines) {
        if (!line.isEmpty())
            painter.drawLine(line[0], line[1]);
    }
}

/// Many boxes may be selected, so a handle is drawn once and copied.
QImage handleImage(double pixelRatio, const QColor &color, const QColor &border, bool highlighted)
{
    constexpr QPointF kCentre(kHandlePx / 2.0, kHandlePx / 2.0);
    QImage image(QSize(kHandlePx, kHandlePx) * pixelRatio, QImage::Format_ARGB32_Premultiplied);
    image.setDevicePixelRatio(pixelRatio);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    if (highlighted) {
        painter.setBrush(color);
    } else {
        painter.setPen(penOf(color, 2));
        painter.drawEllipse(kCentre, 4, 4);
    }
    painter.setPen(penOf(border, 1));
    painter.drawEllipse(kCentre, 5, 5);
    return image;
}

/// Equal for boxes whose frames and handles cover each other, to the pixel.
std::array<int, 8> lookOf(const QVXGOGestureData &data, QSize size)
{
    const QRect place = data.getOrignalRect(size);
    const QVXGOGestureSetting setting = data.gestureSetting();
    return {place.x(),        place.y(),           place.width(),         place.height(),
            setting.m_nAngle, data.getMoveState(), setting.m_bCornerOnly, setting.m_bRotateEnable};
}

}  // namespace

void QVXGOGestureManager::GesturePaintEvent(QPainter *painter, QSize size)
{
    if (m_bProhibitOperation)
        return;
    painter->save();
    painter->setBrush(Qt::NoBrush);
    // Dashes take the place of the black below them, whatever lies under both.
    painter->setCompositionMode(QPainter::CompositionMode_Source);
    QList<QVXGOPaintPoint> handles;
    std::set<std::array<int, 8>> drawn;  // the lines of a whole film have few places
    for (const QVXGOGestureData &data : qAsConst(m_paintDatas)) {
        if (data.gestureSetting().m_bEmptySize)
            continue;  // there is no text to stand around
        if (!drawn.insert(lookOf(data, size)).second)
            continue;
        const QVXGOGesturePaintData box = data.getGesturePaintData(size);
        // Upright and level lines are sharper without.
        painter->setRenderHint(QPainter::Antialiasing, data.gestureSetting().m_nAngle % 90 != 0);
        drawFrame(*painter, box, penOf(Qt::black, 1));
        drawFrame(*painter, box, penOf(m_lineColor, 1, Qt::DashLine));
        handles << box.points;
    }
    painter->setCompositionMode(QPainter::CompositionMode_SourceOver);
    const double pixelRatio = painter->device()->devicePixelRatioF();
    const QImage images[] = {handleImage(pixelRatio, m_pointColor, m_pointBorderColor, false),
                             handleImage(pixelRatio, m_pointColor, m_pointBorderColor, true)};
    for (const QVXGOPaintPoint &handle : qAsConst(handles)) {
        painter->drawImage(handle.point - QPointF(kHandlePx, kHandlePx) / 2,
                           images[handle.bHighlight]);
    }
    painter->restore();
    drawNearLine(painter, size);
}

void QVXGOGestureManager::drawNearLine(QPainter *painter, QSize size)
{
    if (!m_bPressed || m_currentData.isNull() || !m_bOperated || !m_bMagnetEnable ||
        m_bMagnetPaused || m_operateState == MoveRotate)
        return;
    const QVXGOGestureSetting setting = m_currentData.gestureSetting();
    const QList<QPointF> own = QVXGOGestureData::getNearPointList(&setting, size, m_operateState);
    const auto pixels = [&own](const QList<double> &targets, bool xAxis, int length) {
        return findGestureNearPosList(targets, QVXGOGestureData::getNearPointAxis(own, xAxis),
                                      length);
    };
    const auto colorAt = [this](int place, int length) {
        return place == length / 2 ? m_nearCenterLineColor : m_nearLineColor;
    };
    painter->save();
    for (const int x : pixels(m_nearPosX, true, size.width())) {
        painter->setPen(colorAt(x, size.width()));
        const int visible = x == size.width() ? x - 1 : x;
        painter->drawLine(visible, 0, visible, size.height());
    }
    for (const int y : pixels(m_nearPosY, false, size.height())) {
        painter->setPen(colorAt(y, size.height()));
        const int visible = y == size.height() ? y - 1 : y;
        painter->drawLine(0, visible, size.width(), visible);
    }
    painter->restore();
}
