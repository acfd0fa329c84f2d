#include "QRectCloudImageDraw.h"

#include "ShapeGeometry.h"

#include <algorithm>

using namespace shape;

namespace {

constexpr double kLeastWidth = 10;

/// Twice as wide as high, and centred on the text.
QRectF cloudAround(const QRectF &text)
{
    const double width = std::max({text.width(), 2 * text.height(), kLeastWidth});
    return {text.center().x() - width / 2, text.center().y() - width / 4, width, width / 2};
}

}  // namespace

QRectF QRectCloudImageDraw::calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth)
{
    m_text = rect.toRect();
    m_image = creatRectCloudPath(cloudAround(m_text), 2.0 * lineWidth, true).boundingRect();
    const double height =
        m_image.height() + (m_text.y() - m_image.y()) - (m_image.bottom() - m_text.bottom());
    return {m_image.x(), m_image.y(), m_image.width(), height};
}

QRectF QRectCloudImageDraw::getCloudRect() const
{
    return cloudAround(textInImage());
}

QPainterPath QRectCloudImageDraw::creatRectCloudPath(QRectF cloud, double allowance, bool fast)
{
    const double x = cloud.x();
    const double y = cloud.y();
    const double width = cloud.width();
    const double height = cloud.height();
    const double grow = cut(allowance);
    const double shift = half(grow + 1);

    const QRectF leftBump(x - 0.45 * height - shift, y - 1 - shift, height * 9 / 10 + grow,
                          height + grow);
    const double puffSide = (width + width) / 3 + grow;
    const QRectF leftPuff(x - shift, y - 1 - shift - width / 3, puffSide, puffSide);
    const double bumpSide = height * 5 / 6;
    const QRectF rightBump(x + width - 1 - bumpSide / 2 - shift, y + height - 1 - bumpSide - shift,
                           bumpSide + grow, bumpSide + grow);
    const double baseLeft = leftBump.center().x();
    const double baseRight = rightBump.center().x();
    const QRectF rightPuff(baseRight - width / 2 - shift, y - width / 6 - shift, width / 2 + grow,
                           width / 2 + allowance);

    QPainterPath path;
    if (!fast)
        path.setFillRule(Qt::WindingFill);
    path.addRect(baseLeft, rightBump.y() - 1, baseRight - baseLeft, bumpSide + grow);
    for (const QRectF &round : {leftBump, leftPuff, rightPuff, rightBump}) {
        if (fast)
            path.addEllipse(round);
        else
            path = path.united(getRoundPath(round));
    }
    return path;
}

QPainterPath QRectCloudImageDraw::pathAround(const QRectF &text, int allowance)
{
    return creatRectCloudPath(cloudAround(text), allowance, false);
}
