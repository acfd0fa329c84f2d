#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"

namespace {

/// Lit from the lower right. `corner` is the weight of the two diagonal neighbours.
int16_t relief(Neighbours n, int corner)
{
    return int16_t(corner * (n.belowRight - n.aboveLeft) + n.below - n.above + n.right - n.left);
}

/// The relief is summed in whole numbers before it is scaled, so a flat picture stays as it is.
/// `Value` holds a result before it is limited.
template <class Value, int Corner, int Lowest, int Highest>
void embossAs(const Plane &plane, double strength, double rounding)
{
    kernel3x3(plane, 0, [=](Neighbours n) {
        const auto value = Value(int(n.centre + strength * relief(n, Corner) + rounding));
        return uint8_t(std::min<Value>(std::max<Value>(value, Lowest), Highest));
    });
}

template <int Corner, int Lowest, int Highest>
void emboss(const Plane &plane, double strength, double rounding)
{
    constexpr double kStrongestFor16Bits = 30;
    if (strength <= kStrongestFor16Bits)
        embossAs<int16_t, Corner, Lowest, Highest>(plane, strength, rounding);
    else
        embossAs<int, Corner, Lowest, Highest>(plane, strength, rounding);
}

/// The pixel against its diagonal neighbours. Above the band, its first row stands in.
template <int16_t Lowest, int16_t Highest>
void drawEdges(const Plane &plane, double lightness)
{
    // Beyond this every pixel is the lowest or the highest; within it the sums fit 16 bits.
    constexpr int kLargestBias = 4000;
    const auto bias =
        int16_t(std::clamp(truncInt(400 * lightness - 200), -kLargestBias, kLargestBias));
    kernel3x3(plane, plane.firstRow, [bias](Neighbours n) {
        const auto edge =
            int16_t(bias + 6 * n.centre - n.aboveLeft - n.aboveRight - n.belowLeft - n.belowRight);
        return uint8_t(std::min(std::max(edge, Lowest), Highest));
    });
}

/// The edges of the band's gray values, as if the band were the whole picture.
std::vector<uint8_t> grayEdges(const Band &band, double lightness)
{
    const Plane &pixels = band.pixels();
    const bool redFirst =
        band.format() == PixelRgb24 || band.format() == PixelRgba || band.format() == PixelRgb0;
    Plane plane;
    plane.srcStep = plane.dstStep = plane.width = pixels.width;
    plane.endRow = plane.height = pixels.endRow - pixels.firstRow;
    std::vector<uint8_t> gray(plane.rowBytes() * plane.height);
    std::vector<uint8_t> edges(gray.size());
    for (int y = 0; y < plane.height; ++y) {
        RGB2Gray(&gray[y * plane.rowBytes()], pixels.srcRow(pixels.firstRow + y), pixels.width, 1,
                 0, pixels.pixelBytes, redFirst ? RedFirst : BlueFirst);
    }
    plane.src = gray.data();
    plane.dst = edges.data();
    drawEdges<0, 255>(plane, lightness);
    return edges;
}

void sketchPacked(const Band &band, double intensity)
{
    const Plane &pixels = band.pixels();
    const double colour = 1 - intensity;
    const std::vector<uint8_t> edges = grayEdges(band, colour);
    for (int y = pixels.firstRow; y < pixels.endRow; ++y) {
        const uint8_t *edge = &edges[size_t(y - pixels.firstRow) * pixels.width];
        tonePixels(pixels, y, [edge, colour](size_t x, int value) {
            return uint8_t(int(limited((value - edge[x]) * colour + edge[x], 0, 255)));
        });
    }
}

}  // namespace

void Emboss(AVFrame *dst, AVFrame *src, EmbossParams *params, int firstRow, int rowCount)
{
    if (!params || params->strength < kWeakest)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    // At this strength the faintest relief already spans all values.
    const double strength = limited(params->strength, 0, 1024);
    if (!band->isPlanar())
        return emboss<2, 0, 255>(band->pixels(), strength, 0);
    band->copyAlphaPlane();
    emboss<2, kVideoBlack, kLumaWhite>(band->pixels(), strength, 0.5);
    for (const Plane &chroma : band->chroma())
        emboss<1, kVideoBlack, kChromaTop>(chroma, strength / 2, 0.5);
}

void Sketch(AVFrame *dst, AVFrame *src, SketchParams *params, int firstRow, int rowCount)
{
    if (!params)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const auto band = Band::of(dst, src, firstRow, rowCount, Band::kUsualLayouts | Band::kBgr24);
    if (!band)
        return;
    if (!band->isPlanar())
        return sketchPacked(*band, params->intensity);
    band->copyAlphaPlane();
    drawEdges<kVideoBlack, kLumaWhite>(band->pixels(), params->intensity);
    for (const Plane &chroma : band->chroma())
        chroma.fillRows(kNeutralChroma);
}
