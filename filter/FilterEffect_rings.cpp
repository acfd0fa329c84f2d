#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"
#include "RadialGrid.h"

namespace {

/// What the vignette leaves of each pixel of a row, from 1 to 0.
void findBrightness(std::vector<double> &factors, RadialGrid::Row ways, double inner, double outer,
                    bool squared)
{
    const double width = outer - inner;
    if (!(width > 0) || std::isinf(width)) {
        for (size_t x = ways.begin; x < ways.end; ++x)
            factors[x] = ways.distance(x) >= inner && ways.distance(x) > outer ? 0 : 1;
        return;
    }
    for (size_t x = ways.begin; x < ways.end; ++x) {
        const double ramp = limited(ways.distance(x) - inner, 0, width) / width;
        factors[x] = 1 - (squared ? ramp * ramp : ramp);
    }
}

/// Two Newton steps from the longer side toward the diagonal, halved.
int64_t halfDiagonal(int64_t width, int64_t height)
{
    const int64_t squared = width * width + height * height;
    const int64_t longer = std::max(width, height);
    const int64_t guess = (squared / longer + longer) / 2;
    return (squared / guess + guess) / 4;
}

/// How gray each pixel of a plane turns, from 0 in a disc around the centre to 1 outside a ring.
class FocusRing
{
public:
    FocusRing(const Plane &plane, const FocusColorParams &params, double feather)
        : m_centreY(truncInt(plane.height * params.centerY))
        , m_shares(plane.width)
    {
        const double reach = double(halfDiagonal(plane.width, plane.height));
        m_inner = truncInt(params.innerRadius * reach);
        m_ringWidth = std::max(truncInt(feather * reach), 1);
        const int centreX = truncInt(plane.width * params.centerX);
        m_nearestX = nearestPixel(centreX, plane.width);
        m_legs.resize(std::max(m_nearestX + 1, plane.width - m_nearestX));
        m_halfRow.resize(m_legs.size());
        for (size_t i = 0; i < m_legs.size(); ++i)
            m_legs[i] = leg(std::abs(centreX - m_nearestX) + double(i));
    }

    /// Valid until the next call.
    const double *row(int y)
    {
        const double legY = leg(y - m_centreY);
        const double inner = m_inner;
        const double ringWidth = m_ringWidth;
        for (size_t i = 0; i < m_legs.size(); ++i)
            m_halfRow[i] = limited((distance(m_legs[i], legY) - inner) / ringWidth, 0, 1);
        const auto half = m_halfRow.begin();
        std::reverse_copy(half, half + m_nearestX + 1, m_shares.begin());
        std::copy_n(half, m_shares.size() - m_nearestX, m_shares.begin() + m_nearestX);
        return m_shares.data();
    }

private:
    /// Short enough for the sums of `distance` to fit an int.
    static double leg(double difference) { return std::min(std::abs(difference), 0x1p29); }

    /// Two Newton steps in whole numbers. Doubles divide them as exactly, and several at a time.
    static int distance(double x, double y)
    {
        const double squared = x * x + y * y;
        const double longer = std::max(std::max(x, y), 1.0);
        const int guess = int(squared / longer + longer) >> 1;
        return (int(squared / limited(guess, 1, 0x1p31)) + guess) >> 1;
    }

    double m_centreY;
    double m_inner = 0;  // pixels, as the width of the ring
    double m_ringWidth = 1;
    int m_nearestX = 0;          // the column nearest to the centre; a row is symmetric around it
    std::vector<double> m_legs;  // horizontal distances from the centre, from that column outward
    std::vector<double> m_halfRow;
    std::vector<double> m_shares;
};

uint8_t blend(int value, int target, double share)
{
    return uint8_t(int((target - value) * share + value));
}

void focusPacked(const Plane &plane, FocusRing ring)
{
    std::vector<uint8_t> grayRow(plane.width);
    for (int y = plane.firstRow; y < plane.endRow; ++y) {
        // The first byte weighs as blue in every format.
        RGB2Gray(grayRow.data(), plane.srcRow(y), plane.width, 1, 0, plane.pixelBytes, BlueFirst);
        tonePixels(plane, y, [gray = grayRow.data(), shares = ring.row(y)](size_t x, int value) {
            return blend(value, gray[x], shares[x]);
        });
    }
}

void focusChroma(const std::array<Plane, 2> &planes, FocusRing ring)
{
    for (int y = planes[0].firstRow; y < planes[0].endRow; ++y) {
        const double *shares = ring.row(y);
        for (const Plane &plane : planes) {
            tonePixels(plane, y, [shares](size_t x, int value) {
                return blend(value, kNeutralChroma, shares[x]);
            });
        }
    }
}

}  // namespace

void Vignette(AVFrame *dst, AVFrame *src, VignetteParams *params, int firstRow, int rowCount)
{
    if (!params)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    const Plane &pixels = band->pixels();
    const RadialGrid grid(pixels, params->centerX, params->centerY);
    std::vector<double> row(pixels.width);
    const double *factors = row.data();
    band->copyAlphaPlane();
    for (int y = pixels.firstRow; y < pixels.endRow; ++y) {
        findBrightness(row, grid.row(y), params->innerRadius, params->outerRadius,
                       pixels.pixelBytes == 4);
        tonePixels(pixels, y,
                   [factors](size_t x, int value) { return uint8_t(int(value * factors[x])); });
        if (!band->isPlanar() || y % 2 != 0)
            continue;
        for (const Plane &chroma : band->chroma()) {
            tonePixels(chroma, y / 2, [factors](size_t x, int value) {
                return blend(kNeutralChroma, value, factors[2 * x]);
            });
        }
    }
}

void FocusColor(AVFrame *dst, AVFrame *src, FocusColorParams *params, int firstRow, int rowCount)
{
    if (!params)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const double feather = notNegative(params->feather);
    const auto band = Band::of(dst, src, firstRow, rowCount, Band::kPlanar | Band::kPacked32);
    if (!band)
        return;
    if (!band->isPlanar())
        return focusPacked(band->pixels(), FocusRing(band->pixels(), *params, feather));
    band->copyAlphaPlane();
    band->pixels().copyRows();
    focusChroma(band->chroma(), FocusRing(band->chroma()[0], *params, feather));
}
