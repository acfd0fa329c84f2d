#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"
#include "RadialGrid.h"

namespace {

/// In fractions of the picture, as all positions here.
struct Circle
{
    double x;
    double y;
    double radius;
};

/// For each pixel of a row, its distance from the centre and the position that it shows.
struct WarpedRow
{
    explicit WarpedRow(int width)
        : distance(width)
        , x(width)
        , y(width)
    {
    }

    std::vector<double> distance;
    std::vector<double> x;
    std::vector<double> y;
};

/// The places for row `y` of a plane that has one pixel for `Step` of the warped row. Outside the
/// circle they are the pixels' own, which the way through a fraction would not always give back.
template <int Step>
void toPlaces(Places &places, const WarpedRow &row, double radius, const Plane &plane, int y)
{
    const int width = plane.width;
    const int height = plane.height;
    for (int x = 0; x < width; ++x) {
        const size_t at = size_t(x) * Step;
        const double column = row.x[at] * width;
        const double line = row.y[at] * height;
        const bool inside = row.distance[at] < radius;
        places.x[x] = pixelAt(inside ? column : x, width);
        places.y[x] = pixelAt(inside ? line : y, height);
    }
}

/// `warp(ways, row)` fills a `WarpedRow`; its positions count only inside the circle.
template <class Warp>
void warpCircle(const Band &band, Circle circle, Warp &&warp)
{
    const RadialGrid grid(band.pixels(), circle.x, circle.y);
    WarpedRow row(band.pixels().width);
    mapPixels(band, [&](int y, Places &pixels, Places *chroma) {
        warp(grid.row(y), row);
        toPlaces<1>(pixels, row, circle.radius, band.pixels(), y);
        if (chroma)
            toPlaces<2>(*chroma, row, circle.radius, band.chroma()[0], y / 2);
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
        for (size_t x = 0; x < row.x.size(); ++x) {
            const double distance = ways.distance(x);
            const double scale = factor(distance, circle.radius, amount);
            row.distance[x] = distance;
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
    static const auto table = [] {
        std::array<Turn, kTableTurns> turns;
        for (int i = 0; i < kTableTurns; ++i)
            turns[i] = {std::sin(i * kTableStep), std::cos(i * kTableStep)};
        return turns;
    }();
    return table;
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
        , m_steps(band.pixels().width)
        , m_margins(band.pixels().width)
    {
        const int side = std::max(band.pixels().width, band.pixels().height);
        m_canEstimate = centreAngle <= kLargestAngle && circle.radius * side <= kLargestRadiusPx;
    }

    void operator()(RadialGrid::Row ways, WarpedRow &row)
    {
        findAngles(ways, row);
        if (m_canEstimate)
            estimate(ways, row);
        for (size_t x = 0; x < m_angles.size(); ++x) {
            if (m_margins[x] < kSafeMarginPx && row.distance[x] < m_circle.radius)
                place(m_circle, ways, row, x, {std::sin(m_angles[x]), std::cos(m_angles[x])});
        }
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

    void findAngles(RadialGrid::Row ways, WarpedRow &row)
    {
        const double radius = m_circle.radius;
        const double centreAngle = m_centreAngle;
#pragma GCC ivdep
        for (size_t x = 0; x < m_angles.size(); ++x) {
            row.distance[x] = ways.distance(x);
            const double depth = (radius - row.distance[x]) / radius;
            m_angles[x] = centreAngle * (depth * depth);
            m_steps[x] = int(limited(m_angles[x], 0, kLargestAngle) * (1 / kTableStep) + 0.5);
        }
    }

    /// The nearest turn of the table, turned on by the first terms of the series for the rest.
    void estimate(RadialGrid::Row ways, WarpedRow &row)
    {
        const Turn *table = turnTable().data();
        const Circle circle = m_circle;
        const double width = m_band.pixels().width;
        const double height = m_band.pixels().height;
#pragma GCC ivdep
        for (size_t x = 0; x < m_angles.size(); ++x) {
            const double rest = m_angles[x] - m_steps[x] * kTableStep;
            const double squared = rest * rest;
            const double sine = rest - rest * squared * (1.0 / 6);
            const double cosine = 1 - squared * (0.5 - squared * (1.0 / 24));
            const Turn &near = table[m_steps[x] & (kTableTurns - 1)];
            place(
                circle, ways, row, x,
                {near.sine * cosine + near.cosine * sine, near.cosine * cosine - near.sine * sine});
            m_margins[x] =
                std::min(borderDistance(row.x[x] * width), borderDistance(row.y[x] * height));
        }
        if (m_band.isPlanar())
            addChromaMargins(row);
    }

    /// At odd sizes the borders of chroma are none of luma.
    void addChromaMargins(const WarpedRow &row)
    {
        const Plane &chroma = m_band.chroma()[0];
        if (m_band.pixels().width % 2 == 0 && m_band.pixels().height % 2 == 0)
            return;
        for (size_t x = 0; x < m_margins.size(); x += 2) {
            m_margins[x] = std::min({m_margins[x], borderDistance(row.x[x] * chroma.width),
                                     borderDistance(row.y[x] * chroma.height)});
        }
    }

    const Band &m_band;
    Circle m_circle;
    double m_centreAngle;  // radians, as the angles below
    bool m_canEstimate = false;
    std::vector<double> m_angles;
    std::vector<int> m_steps;       // the angles in steps of the table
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
