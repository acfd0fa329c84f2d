#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "QRotatedRectF.h"
#include "Saturation.h"

#include <memory>

namespace {

std::vector<QPointF> cornersOfOverlap(const WM_MN::WMMotionerParam &param, bool enters)
{
    if (enters || !param.nextParam)
        return {};
    const double w = param.result.maskWidth;
    const double h = param.result.maskHeight;
    const auto inPixels = [w, h](const WM_MN::WMMotionChangeParam &state) {
        return QRotatedRectF(state.left * w, state.top * h, state.width * w, state.height * h,
                             state.angle);
    };
    return inPixels(param.result).Intersection(inPixels(*param.nextParam));
}

template <class Coordinate>
void handOut(const std::vector<QPointF> &corners, int &count, Coordinate **xs, Coordinate **ys,
             int &minX, int &maxX, int &minY, int &maxY)
{
    count = int(corners.size());
    if (corners.empty())
        return;
    auto newXs = std::make_unique<Coordinate[]>(corners.size());
    auto newYs = std::make_unique<Coordinate[]>(corners.size());
    minX = maxX = truncInt(corners[0].x());
    minY = maxY = truncInt(corners[0].y());
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const int x = truncInt(corners[i].x());
        const int y = truncInt(corners[i].y());
        newXs[i] = std::is_integral_v<Coordinate> ? Coordinate(x) : Coordinate(corners[i].x());
        newYs[i] = std::is_integral_v<Coordinate> ? Coordinate(y) : Coordinate(corners[i].y());
        minX = std::min(minX, x);
        maxX = std::max(maxX, x);
        minY = std::min(minY, y);
        maxY = std::max(maxY, y);
    }
    *xs = newXs.release();
    *ys = newYs.release();
}

/// The pixel nearest to `offset` from `centre` after a turn about that.
QPoint turned(const QPointF &offset, const QPointF &centre, double radians)
{
    const double cosine = std::cos(radians);
    const double sine = std::sin(radians);
    return {truncInt(offset.x() * cosine - offset.y() * sine + centre.x() + 0.5),
            truncInt(offset.y() * cosine + offset.x() * sine + centre.y() + 0.5)};
}

}  // namespace

void CWatermarkMotioner::GetIntersection(int &count, int **xs, int **ys, int &minX, int &maxX,
                                         int &minY, int &maxY) const
{
    handOut(cornersOfOverlap(m_work, enters()), count, xs, ys, minX, maxX, minY, maxY);
}

void CWatermarkMotioner::GetIntersection(int &count, double **xs, double **ys, int &minX, int &maxX,
                                         int &minY, int &maxY) const
{
    handOut(cornersOfOverlap(m_work, enters()), count, xs, ys, minX, maxX, minY, maxY);
}

template <class Coordinate>
Overlap CWatermarkMotioner::overlap(Overlap::Border border) const
{
    int count = 0;
    Coordinate *xs = nullptr;
    Coordinate *ys = nullptr;
    MaskBox box;
    GetIntersection(count, &xs, &ys, box.left, box.right, box.top, box.bottom);
    const std::unique_ptr<Coordinate[]> ownedXs(xs);
    const std::unique_ptr<Coordinate[]> ownedYs(ys);
    return {count, xs, ys, {box.left, box.top, box.right + 1, box.bottom + 1}, border};
}

template Overlap CWatermarkMotioner::overlap<int>(Overlap::Border) const;
template Overlap CWatermarkMotioner::overlap<double>(Overlap::Border) const;

void CWatermarkMotioner::GetRotatedOutRect(int x, int y, int w, int h, int angle, int &outX,
                                           int &outY, int &outW, int &outH)
{
    const QPointF half(w / 2, h / 2);
    MaskBox box{kLargestInt, kLargestInt, -kLargestInt, -kLargestInt};
    for (const QPointF &corner : {QPointF(0, 0), QPointF(w, 0), QPointF(0, h), QPointF(w, h)}) {
        const QPoint point = turned(corner - half, QPointF(x, y) + half, radiansOf(angle));
        box = {std::min(box.left, point.x()), std::min(box.top, point.y()),
               std::max(box.right, point.x()), std::max(box.bottom, point.y())};
    }
    outX = box.left;
    outY = box.top;
    outW = box.right - box.left;
    outH = box.bottom - box.top;
}

void CWatermarkMotioner::Rotate(int *outX, int *outY, int x, int y, int cx, int cy, double radians)
{
    const QPointF centre(cx, cy);
    const QPoint point = turned(QPointF(x, y) - centre, centre, radians);
    *outX = point.x();
    *outY = point.y();
}
