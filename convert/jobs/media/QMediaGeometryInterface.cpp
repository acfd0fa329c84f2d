#include "QMediaGeometryInterface.h"

#include "QVeAnyUtiliy.h"
#include "Truncated.h"

namespace {

constexpr double kTolerance = 0.000001;

bool isFrame(int width, int height)
{
    return width != 0 && height != 0;
}

bool isSize(double width, double height)
{
    return !QVeAnyUtiliy::equalDouble(width, 0) && !QVeAnyUtiliy::equalDouble(height, 0);
}

double oneForZero(double factor)
{
    return factor == 0 ? 1 : factor;
}

}  // namespace

void QMediaGeometryInterface::convertToSource(double x, double y, double w, double h,
                                              int frameWidth, int frameHeight, double &outX,
                                              double &outY)
{
    outX = outY = 0;
    if (isFrame(frameWidth, frameHeight))
        centerToLeftTop(x + 0.5, y + 0.5, w, h, outX, outY);
}

void QMediaGeometryInterface::convertToRelative(double x, double y, double w, double h,
                                                int frameWidth, int frameHeight, double &outX,
                                                double &outY)
{
    const bool hasFrame = isFrame(frameWidth, frameHeight);
    outX = hasFrame ? x + w / 2 - 0.5 : 0;
    outY = hasFrame ? y + h / 2 - 0.5 : 0;
}

void QMediaGeometryInterface::leftTopToCenter(double x, double y, double w, double h, double &cx,
                                              double &cy)
{
    cx = x + w / 2;
    cy = y + h / 2;
}

void QMediaGeometryInterface::centerToLeftTop(double cx, double cy, double w, double h, double &x,
                                              double &y)
{
    x = cx - w / 2;
    y = cy - h / 2;
}

void QMediaGeometryInterface::getResolutionSourcePos(double rx, double ry, int factor, int width,
                                                     int height, int &px, int &py)
{
    const bool hasFrame = isFrame(width, height);
    px = hasFrame ? truncated<int>(width * rx * oneForZero(factor)) : 0;
    py = hasFrame ? truncated<int>(height * ry * oneForZero(factor)) : 0;
}

void QMediaGeometryInterface::getResolutionRelativePos(int px, int py, int factor, int width,
                                                       int height, double &rx, double &ry)
{
    const bool hasFrame = isFrame(width, height);
    rx = hasFrame ? double(px) / width / oneForZero(factor) : 0;
    ry = hasFrame ? double(py) / height / oneForZero(factor) : 0;
}

double QMediaGeometryInterface::getMediaScale(double width, double height, double frameWidth,
                                              double frameHeight, double scaleX, double scaleY)
{
    if (!isSize(width, height) || frameWidth == 0 || frameHeight == 0 || scaleX == 0 || scaleY == 0)
        return 0;
    const bool widthBinds =
        width * scaleX * frameHeight + kTolerance > height * scaleY * frameWidth;
    return widthBinds ? width * scaleX / frameWidth * 100 : height * scaleY / frameHeight * 100;
}

void QMediaGeometryInterface::changeMediaScale(double x, double y, double oldScale, double newScale,
                                               int width, int height, double &outX, double &outY)
{
    const bool isScaled = isSize(x, y) && isFrame(width, height);
    outX = isScaled ? x * oneForZero(newScale) / oneForZero(oldScale) : x;
    outY = isScaled ? y * oneForZero(newScale) / oneForZero(oldScale) : y;
}
