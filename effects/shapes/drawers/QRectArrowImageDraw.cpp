#include "QRectArrowImageDraw.h"

#include "ShapeGeometry.h"

#include <cmath>

using namespace shape;

QRectF QRectArrowImageDraw::calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth)
{
    m_text = rect.toRect();
    m_image = pathAround(m_text, lineWidth).boundingRect();
    const double moreRight = (m_image.right() - m_text.right()) - (m_text.x() - m_image.x());
    if (moreRight > 0)
        m_image.adjust(-moreRight, 0, 0, 0);
    return m_image;
}

QPainterPath QRectArrowImageDraw::creatRectArrowPath(QRectF text, int allowance, double headScale,
                                                     double backAngle, double tipAngle)
{
    const QRectF box = padded(text);
    const double innerWidth = cut(box.width());
    const double innerHeight = cut(box.height());
    const QRectF body(cut(box.x()) - allowance, cut(box.y()) - allowance,
                      cut(innerWidth - allowance / std::tan(backAngle)),
                      innerHeight + 2.0 * allowance);
    const double headLength = cut(std::abs(body.width() - (innerWidth + allowance)) +
                                  innerHeight * headScale + allowance / std::sin(tipAngle));
    const double middle = half(innerHeight) + cut(box.y());
    const QPointF tip(body.right() + headLength, middle);

    const QLineF back(body.topRight(),
                      {body.right() + half(body.height()) / std::tan(backAngle), middle});
    const QLineF flank({body.right(), middle - std::tan(tipAngle) * headLength}, tip);
    QPointF barb = body.topRight();
    back.intersects(flank, &barb);
    const auto mirrored = [axis = body.top() + half(body.height())](const QPointF &point) {
        return QPointF(point.x(), 2 * axis - point.y());
    };
    QPainterPath path;
    path.addRect(body);
    return path.united(
        closedPolygon({body.topRight(), barb, tip, mirrored(barb), mirrored(body.topRight())}));
}

QPainterPath QRectArrowImageDraw::pathAround(const QRectF &text, int allowance)
{
    return creatRectArrowPath(text, allowance, 1.5, kSixtyDegrees, kThirtyDegrees);
}
