#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"

#include <cstdlib>

namespace {

/// `difference` x `value` / 256, at most 255. Spread like this it is the upper half of a product
/// of 16-bit numbers, which one instruction gives for eight pixels.
uint8_t comicProduct(int16_t difference, uint8_t value)
{
    const auto size = uint16_t(std::max(difference, int16_t(-difference)) << 6);
    const auto product = int16_t((uint32_t(size) * uint16_t(value << 2)) >> 16);
    return uint8_t(std::min<int16_t>(product, 255));
}

/// The random numbers of one band, from a scrambled counter. Only the seed comes from `rand`, at
/// whose lock the bands would queue.
class Scatter
{
public:
    static constexpr int kBits = 31;
    static constexpr uint64_t kLargest = (uint64_t(1) << kBits) - 1;

    /// Two numbers from 0 to `kLargest`.
    std::pair<uint64_t, uint64_t> draw()
    {
        m_state += 0x9E3779B97F4A7C15;
        const __uint128_t product = __uint128_t(m_state) * (m_state ^ 0xBF58476D1CE4E5B9);
        const uint64_t bits = uint64_t(product >> 64) ^ uint64_t(product);
        return {bits & kLargest, bits >> (64 - kBits)};
    }

private:
    uint64_t m_state = uint64_t(std::rand());
};

void scatterRow(Scatter &scatter, int64_t radius, const Plane &plane, int y, Places &places)
{
    const int width = plane.width;
    const int height = plane.height;
    const auto offset = [radius](uint64_t number) {
        return int64_t((number * (2 * radius)) >> Scatter::kBits) - radius;
    };
    for (int x = 0; x < width; ++x) {
        const auto [across, down] = scatter.draw();
        places.x[x] = nearestPixel(x + offset(across), width);
        places.y[x] = nearestPixel(y + offset(down), height);
    }
}

void scatterPixels(const Band &band, int radius)
{
    Scatter scatter;
    mapPixels(band, [&](int y, Places &places, Places *) {
        scatterRow(scatter, radius, band.pixels(), y, places);
    });
}

/// Moves blocks of 2 x 2 pixels by even offsets, so that they keep their chroma.
void scatterBlocks(const Band &band, int radius)
{
    const Plane &luma = band.pixels();
    const auto offset = [radius](uint64_t number) {
        return int64_t((2.0 * int(number) / Scatter::kLargest - 1) * radius) & ~int64_t(1);
    };
    Scatter scatter;
    Places blocks(band.chroma()[0].width);
    mapPixels(band, [&](int y, Places &pixels, Places *chroma) {
        if (y % 2 == 0 || y == luma.firstRow) {
            for (int i = 0; i < int(blocks.x.size()); ++i) {
                const auto [across, down] = scatter.draw();
                blocks.x[i] = nearestPixel(2 * i + offset(across), luma.width - 1);
                blocks.y[i] = nearestPixel(y - y % 2 + offset(down), luma.height - 1);
            }
        }
        for (int x = 0, width = luma.width; x < width; ++x) {
            pixels.x[x] = blocks.x[x / 2] + x % 2;
            pixels.y[x] = blocks.y[x / 2] + y % 2;
        }
        if (chroma)
            chroma->halve(pixels);
    });
}

}  // namespace

void Comicbook(AVFrame *dst, AVFrame *src, FilterParams *, int firstRow, int rowCount)
{
    const auto band = Band::of(dst, src, firstRow, rowCount, Band::kPacked32);
    if (!band)
        return;
    const Plane &pixels = band->pixels();
    for (int y = pixels.firstRow; y < pixels.endRow; ++y) {
        toneColours(pixels, y, [](size_t, Colour c) {
            const auto first = int16_t(2 * c[0] - c[1] + c[2]);
            const auto second = int16_t(c[2] - c[0] + 2 * c[1]);
            return Colour{comicProduct(first, c[1]), comicProduct(first, c[2]),
                          comicProduct(second, c[2])};
        });
    }
}

void GroundGlass(AVFrame *dst, AVFrame *src, GroundGlassParams *params, int firstRow, int rowCount)
{
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    const int radius = params ? truncInt(params->radius) : 0;
    if (radius < 1 || radius >= std::min(band->pixels().width, band->pixels().height) / 2)
        return CopyFrameData(dst, src, firstRow, rowCount);
    if (band->isPlanar())
        scatterBlocks(*band, radius);
    else
        scatterPixels(*band, radius);
}
