#pragma once

#include "WMMotionRecords.h"

#include <QByteArray>
#include <QPointF>

#include <functional>
#include <map>
#include <vector>

/// The mask writers the slow way: every pixel by itself, from the definition of its figure.
namespace PlainMasks {

/// What a writer does to one pixel.
struct Pixel
{
    enum Kind {
        Kept,
        Flat,        // painted by the first writer, blended by later ones
        Soft,        // the same, but 255 in the overlap
        SoftSingle,  // the same, blended in single precision
        Painted,     // by every writer
        Blended      // by every writer
    };

    Pixel(double level, Kind kind = Flat)
        : level(level)
        , kind(kind)
    {
    }

    double level;
    Kind kind;
};

struct Scene
{
    WM_MN::WMMotionChangeParam state;
    int w;
    int h;
    int a;  // the level that the transition brings
    int b;  // the one it begins with
    double p;
    double eased;
    double span;
};

using Rule = std::function<Pixel(const Scene &, int x, int y)>;

/// By the name of the row; the four of `UnlistedRows` too.
const std::map<QByteArray, Rule> &rules();

/// The overlap of two watermarks, asked pixel by pixel.
class Polygon
{
public:
    Polygon(const WM_MN::WMMotionChangeParam &state, const WM_MN::WMMotionChangeParam *next);

    bool contains(int x, int y, bool wholeCorners, bool strictBox) const;

private:
    std::vector<QPointF> m_corners;
};

}  // namespace PlainMasks
