#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"

#include <cmath>

namespace {

constexpr int kTaps = 9;
constexpr int kOwnTap = 4;  // the sample at the pixel's own place

/// The weights add up to 1 << `shift`, at most 256, so that a sum fits 16 bits.
struct Kernel
{
    std::array<uint16_t, kTaps> weights;
    int shift;
    uint8_t lowest;
    uint8_t highest;
};

constexpr Kernel kPackedKernel{{19, 15, 11, 6, 26, 19, 15, 11, 6}, 7, 0, 255};
constexpr Kernel kLumaKernel{kPackedKernel.weights, 7, kVideoBlack, kLumaWhite};
constexpr Kernel kChromaKernel{{19, 30, 11, 12, 102, 38, 15, 23, 6}, 8, kVideoBlack, kChromaTop};

using TapRows = std::array<const uint8_t *, kTaps>;

template <const Kernel &K>
void weighRows(uint8_t *__restrict to, TapRows rows, size_t bytes)
{
    for (size_t at = 0; at < bytes; ++at) {
        uint16_t sum = 0;
        for (int tap = 0; tap < kTaps; ++tap)
            sum += K.weights[tap] * rows[tap][at];
        to[at] = std::min(std::max(uint8_t(sum >> K.shift), K.lowest), K.highest);
    }
}

/// `taps.samples(tap, y, room)` gives that sample of all pixels of row `y`, in `room` or elsewhere.
template <const Kernel &K, class Taps>
void nineTaps(const Plane &plane, const Taps &taps)
{
    const size_t bytes = plane.rowBytes();
    std::vector<uint8_t> room(kTaps * bytes);
    for (int y = plane.firstRow; y < plane.endRow; ++y) {
        TapRows rows;
        for (int tap = 0; tap < kTaps; ++tap)
            rows[tap] = tap == kOwnTap ? plane.srcRow(y) : taps.samples(tap, y, &room[tap * bytes]);
        weighRows<K>(plane.dstRow(y), rows, bytes);
        plane.restoreFourthBytes(y);
    }
}

template <class Taps, class Params>
void blur(const std::optional<Band> &band, const Params &params)
{
    if (!band)
        return;
    const Plane &pixels = band->pixels();
    if (!band->isPlanar())
        return nineTaps<kPackedKernel>(pixels, Taps(pixels, params));
    band->copyAlphaPlane();
    nineTaps<kLumaKernel>(pixels, Taps(pixels, params));
    for (const Plane &chroma : band->chroma())
        nineTaps<kChromaKernel>(chroma, Taps(chroma, params));
}

/// Samples on the line to a centre, the further apart the further away it is.
class ZoomTaps
{
public:
    ZoomTaps(const Plane &plane, const ZoomBlurParams &params)
        : m_plane(plane)
        , m_strength(params.strength)
        , m_centreY(truncInt(plane.height * params.centerY))
    {
        const int centreX = truncInt(plane.width * params.centerX);
        for (int tap = 0; tap < kTaps; ++tap) {
            m_columns[tap].resize(plane.width);
            for (int x = 0; x < plane.width; ++x)
                m_columns[tap][x] = pixelAt(position(tap, x, centreX), plane.width);
        }
    }

    const uint8_t *samples(int tap, int y, uint8_t *room) const
    {
        const int row = pixelAt(position(tap, y, m_centreY), m_plane.height);
        pickColumns(room, m_plane, row, m_columns[tap]);
        return room;
    }

private:
    double position(int tap, double own, double centre) const
    {
        return own + (tap - kOwnTap) * (centre - own) * m_strength / 100;
    }

    const Plane &m_plane;
    double m_strength;
    int m_centreY;
    std::array<std::vector<int>, kTaps> m_columns;
};

/// Samples at the same offsets from every pixel.
class MotionTaps
{
public:
    MotionTaps(const Plane &plane, const MotionBlurParams &params)
        : m_plane(plane)
    {
        // Offsets are cut to whole pixels, so the pictures depend on exactly this decimal.
        const double angle = params.angle * 3.141592653 / 180;
        for (int tap = 0; tap < kTaps; ++tap) {
            const double length = (tap - kOwnTap) * params.length;
            m_right[tap] = std::clamp(whole(length * std::cos(angle)), -plane.width, plane.width);
            m_down[tap] = whole(length * std::sin(angle));
        }
    }

    const uint8_t *samples(int tap, int y, uint8_t *room) const
    {
        const uint8_t *row = m_plane.srcRow(nearestPixel(int64_t(y) + m_down[tap], m_plane.height));
        const int right = m_right[tap];
        if (right == 0)
            return row;
        withPixelBytes(m_plane, [=](auto bytes) {
            const size_t outside = std::abs(right) * bytes;
            const size_t inside = m_plane.rowBytes() - outside;
            if (right > 0) {
                std::memcpy(room, row + outside, inside);
                repeat<bytes>(room + inside, row + inside + outside - bytes, outside);
            } else {
                repeat<bytes>(room, row, outside);
                std::memcpy(room + outside, row, inside);
            }
        });
        return room;
    }

private:
    /// Rounds down, but not what only just misses a whole number: the cosine of a right angle is
    /// not quite 0, and a vertical blur would stray into the next column.
    static int whole(double offset) { return truncInt(std::floor(offset + 1e-6)); }

    template <size_t Bytes>
    static void repeat(uint8_t *__restrict to, const uint8_t *__restrict pixel, size_t bytes)
    {
        for (size_t at = 0; at < bytes; at += Bytes)
            std::memcpy(to + at, pixel, Bytes);
    }

    const Plane &m_plane;
    std::array<int, kTaps> m_right;
    std::array<int, kTaps> m_down;
};

}  // namespace

void ZoomBlur(AVFrame *dst, AVFrame *src, ZoomBlurParams *params, int firstRow, int rowCount)
{
    if (!params || params->strength < kWeakest)
        return CopyFrameData(dst, src, firstRow, rowCount);
    blur<ZoomTaps>(Band::of(dst, src, firstRow, rowCount), *params);
}

void MotionBlur(AVFrame *dst, AVFrame *src, MotionBlurParams *params, int firstRow, int rowCount)
{
    if (!params || params->length < kWeakest)
        return CopyFrameData(dst, src, firstRow, rowCount);
    blur<MotionTaps>(Band::of(dst, src, firstRow, rowCount), *params);
}
