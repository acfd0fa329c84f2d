// Frames, handles and guide lines.
#include "QVXGOGestureManager.h"

#include <QPainter>

namespace {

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

void drawCircle(QPainter &painter, const QPointF &centre, double radius, const QPen &pen)
{
    painter.setPen(pen);
    painter.drawEllipse(centre, radius, radius);
}

}  // namespace

void QVXGOGestureManager::GesturePaintEvent(QPainter *painter, QSize size)
{
    if (m_bProhibitOperation)
        return;
    QList<QVXGOGesturePaintData> boxes;
    for (const QVXGOGestureData &data : qAsConst(m_paintDatas))
        boxes << data.getGesturePaintData(size);

    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setBrush(Qt::NoBrush);
    // Dashes take the place of the black below them, whatever lies under both.
    painter->setCompositionMode(QPainter::CompositionMode_Source);
    for (const QVXGOGesturePaintData &box : qAsConst(boxes)) {
        drawFrame(*painter, box, penOf(Qt::black, 1));
        drawFrame(*painter, box, penOf(m_lineColor, 1, Qt::DashLine));
    }
    painter->setCompositionMode(QPainter::CompositionMode_SourceOver);
    for (const QVXGOGesturePaintData &box : qAsConst(boxes)) {
        for (const QVXGOPaintPoint &handle : box.points) {
            painter->setBrush(handle.bHighlight ? QBrush(m_pointColor) : QBrush(Qt::NoBrush));
            if (!handle.bHighlight)
                drawCircle(*painter, handle.point, 4, penOf(m_pointColor, 2));
            drawCircle(*painter, handle.point, 5, penOf(m_pointBorderColor, 1));
        }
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
