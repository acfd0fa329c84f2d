#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"
#include "RadialGrid.h"

#include <numeric>

namespace {

/// In fractions of the picture, as all positions here.
struct Circle
{
    double x;
    double y;
    double radius;
};

/// The position that each pixel of a row shows.
struct WarpedRow
{
    explicit WarpedRow(int width)
        : x(width)
        , y(width)
    {
    }

    std::vector<double> x;
    std::vector<double> y;
};

/// The places for row `y` of a plane that has one pixel for `Step` of the warped row. Outside the
/// circle they are the pixels' own, which the way through a fraction would not always give back.
template <size_t Step>
void toPlaces(Places &places, RadialGrid::Row inside, const WarpedRow &row, const Plane &plane,
              int y)
{
    const int width = plane.width;
    const int height = plane.height;
    const size_t begin = (inside.begin + Step - 1) / Step;
    const size_t end = (inside.end + Step - 1) / Step;
    for (const auto &[from, to] : {std::pair<size_t, size_t>(0, begin), {end, width}}) {
        std::iota(places.x.data() + from, places.x.data() + to, int(from));
        std::fill(places.y.data() + from, places.y.data() + to, y);
    }
    for (size_t x = begin; x < end; ++x) {
        places.x[x] = pixelAt(row.x[x * Step] * width, width);
        places.y[x] = pixelAt(row.y[x * Step] * height, height);
    }
}

/// `warp(ways, row)` fills the columns of a `WarpedRow` that lie inside the circle.
template <class Warp>
void warpCircle(const Band &band, Circle circle, Warp &&warp)
{
    const RadialGrid grid(band.pixels(), circle.x, circle.y);
    WarpedRow row(band.pixels().width);
    mapPixels(band, [&](int y, Places &pixels, Places *chroma) {
        const RadialGrid::Row inside = grid.rowWithin(y, circle.radius);
        warp(inside, row);
        toPlaces<1>(pixels, inside, row, band.pixels(), y);
        if (chroma)
            toPlaces<2>(*chroma, inside, row, band.chroma()[0], y / 2);
    });
}

/// A pixel shows what lies `factor(distance)` times as far from the centre.
template <class Params, class Factor>
void scaleCircle(AVFrame *dst, AVFrame *src, const Params *params, int firstRow, int rowCount,
                 Factor factor)
{
    if (!params || params->radius < kWeakest || params->amount < kWeakest)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    const Circle circle{params->centerX, params->centerY, params->radius};
    const double amount = params->amount;
    warpCircle(*band, circle, [=](RadialGrid::Row ways, WarpedRow &row) {
        for (size_t x = ways.begin; x < ways.end; ++x) {
            const double scale = factor(ways.distance(x), circle.radius, amount);
            row.x[x] = circle.x + ways.dx[x] * scale;
            row.y[x] = circle.y + ways.dy * scale;
        }
    });
}

struct Turn
{
    double sine;
    double cosine;
};

constexpr int kTableTurns = 1024;
constexpr double kTableStep = 2 * kPi / kTableTurns;

const std::array<Turn, kTableTurns> &turnTable()
{
    static const auto kTable = [] {
        std::array<Turn, kTableTurns> turns;
        for (int i = 0; i < kTableTurns; ++i)
            turns[i] = {std::sin(i * kTableStep), std::cos(i * kTableStep)};
        return turns;
    }();
    return kTable;
}

/// How far a position in pixels is from the nearest border between two.
double borderDistance(double position)
{
    constexpr double kRounder = 0x1.8p52;  // a sum with it has no bits for a fraction
    return std::abs(position - ((position + kRounder) - kRounder));
}

/// Turns the rows of a swirl. A sine and a cosine for each pixel would take most of the time, so
/// they are estimated, and computed only where the estimate might name another pixel.
class Swirler
{
public:
    Swirler(const Band &band, Circle circle, double centreAngle)
        : m_band(band)
        , m_circle(circle)
        , m_centreAngle(centreAngle)
        , m_angles(band.pixels().width)
        , m_margins(band.pixels().width)
    {
        const int side = std::max(band.pixels().width, band.pixels().height);
        m_canEstimate = centreAngle <= kLargestAngle && circle.radius >= kWeakest &&
                        circle.radius * side <= kLargestRadiusPx;
    }

    void operator()(RadialGrid::Row ways, WarpedRow &row)
    {
        if (m_canEstimate)
            estimate(ways, row);
        const auto unsafe = [](double margin) {
            return margin < kSafeMarginPx;
        };
        const double *margins = m_margins.data();
        const double *end = margins + ways.end;
        for (const double *at = std::find_if(margins + ways.begin, end, unsafe); at != end;
             at = std::find_if(at + 1, end, unsafe))
            compute(ways, row, at - margins);
    }

private:
    // Within the first two limits an estimate is wrong by less than the third.
    static constexpr double kLargestAngle = 1000;
    static constexpr double kLargestRadiusPx = 100000;
    static constexpr double kSafeMarginPx = 1e-6;

    static void place(Circle circle, RadialGrid::Row ways, WarpedRow &row, size_t x, Turn turn)
    {
        row.x[x] = circle.x + ways.dx[x] * turn.cosine + ways.dy * turn.sine;
        row.y[x] = circle.y + ways.dy * turn.cosine - ways.dx[x] * turn.sine;
    }

    void compute(RadialGrid::Row ways, WarpedRow &row, size_t x) const
    {
        const double depth = (m_circle.radius - ways.distance(x)) / m_circle.radius;
        const double angle = m_centreAngle * (depth * depth);
        place(m_circle, ways, row, x, {std::sin(angle), std::cos(angle)});
    }

    void estimateAngles(RadialGrid::Row ways)
    {
        const double radius = m_circle.radius;
        const double stepsPerSquare = m_centreAngle / kTableStep / (radius * radius);
        for (size_t x = ways.begin; x < ways.end; ++x) {
            const double depth = radius - ways.distance(x);
            m_angles[x] = stepsPerSquare * (depth * depth);
        }
    }

    /// The nearest turn of the table, turned on by the first terms of the series for the rest.
    void estimate(RadialGrid::Row ways, WarpedRow &row)
    {
        estimateAngles(ways);
        const Turn *table = turnTable().data();
        const Circle circle = m_circle;
        const double width = m_band.pixels().width;
        const double height = m_band.pixels().height;
#pragma GCC ivdep
        for (size_t x = ways.begin; x < ways.end; ++x) {
            const int steps = int(m_angles[x] + 0.5);
            const double rest = (m_angles[x] - steps) * kTableStep;
            const double squared = rest * rest;
            const double sine = rest - rest * squared * (1.0 / 6);
            const double cosine = 1 - squared * (0.5 - squared * (1.0 / 24));
            const Turn &near = table[steps & (kTableTurns - 1)];
            place(
                circle, ways, row, x,
                {near.sine * cosine + near.cosine * sine, near.cosine * cosine - near.sine * sine});
            m_margins[x] =
                std::min(borderDistance(row.x[x] * width), borderDistance(row.y[x] * height));
        }
        if (m_band.isPlanar())
            addChromaMargins(ways, row);
    }

    /// At odd sizes the borders of chroma are none of luma.
    void addChromaMargins(RadialGrid::Row ways, const WarpedRow &row)
    {
        const Plane &chroma = m_band.chroma()[0];
        if (m_band.pixels().width % 2 == 0 && m_band.pixels().height % 2 == 0)
            return;
        for (size_t x = ways.begin + ways.begin % 2; x < ways.end; x += 2) {
            m_margins[x] = std::min({m_margins[x], borderDistance(row.x[x] * chroma.width),
                                     borderDistance(row.y[x] * chroma.height)});
        }
    }

    const Band &m_band;
    Circle m_circle;
    double m_centreAngle;  // radians
    bool m_canEstimate = false;
    std::vector<double> m_angles;   // estimated, in steps of the table
    std::vector<double> m_margins;  // of the estimates, in pixels; 0 without one
};

}  // namespace

void Swirl(AVFrame *dst, AVFrame *src, SwirlParams *params, int firstRow, int rowCount)
{
    if (!params || params->angle < kWeakest)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const Circle circle{params->centerX, params->centerY, params->radius};
    if (const auto band = Band::of(dst, src, firstRow, rowCount))
        warpCircle(*band, circle, Swirler(*band, circle, 8 * (params->angle / 360)));
}

void Pinch(AVFrame *dst, AVFrame *src, PinchParams *params, int firstRow, int rowCount)
{
    // Whatever the radius, it is the pixels at half a picture from the centre that stay.
    scaleCircle(dst, src, params, firstRow, rowCount, [](double distance, double, double amount) {
        return 1 + 2 * amount * (0.5 - distance);
    });
}

void Bulge(AVFrame *dst, AVFrame *src, BulgeParams *params, int firstRow, int rowCount)
{
    scaleCircle(dst, src, params, firstRow, rowCount,
                [](double distance, double radius, double amount) {
                    const double root = 1 - amount * (radius - distance) / radius;
                    return root * root;
                });
}
