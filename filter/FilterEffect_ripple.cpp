#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"

#include <cmath>
#include <mutex>

namespace {

/// The picture's larger side as a table distance; also the wave table's rows and columns.
constexpr int kTableSide = 1024;
constexpr int kFractionBits = 10;

/// Guards the tables of all blocks, whose fixed layout has no room for a lock.
std::mutex s_tablesMutex;

/// In columns of the wave table.
double periodOf(const RippleParams &params)
{
    return kTableSide / (101 - params.wave);
}

/// A band's own copy of what it needs of the tables, which another band may build anew.
struct Waves
{
    std::vector<int32_t> distances;                 // table distances, by distance in pixels
    std::array<int32_t, kTableSide> displacements;  // by table distance, at the block's phase
};

Waves wavesFor(RippleParams &params, int side)
{
    const int period = std::clamp(truncInt(periodOf(params)), 1, kTableSide);
    const int shift = period - truncInt(period * params.phase / 20) % period;

    const std::lock_guard lock(s_tablesMutex);
    const RippleTables &tables = *params.tables;
    if (!tables.waveTable || tables.builtWave != truncInt(params.wave) ||
        tables.builtAmplitude != truncInt(params.amplitude))
        InitRippleTable1(&params);
    if (!tables.distanceTable || tables.distanceTableSize != side)
        InitRippleTable2(&params, side);

    Waves waves;
    waves.distances.assign(tables.distanceTable.get(), tables.distanceTable.get() + side);
    for (int distance = 0; distance < kTableSide; ++distance) {
        waves.displacements[distance] =
            tables.waveTable[distance * kTableSide + (distance + shift) % period];
    }
    return waves;
}

/// One Newton step from the longer leg toward the hypotenuse.
int roughDistance(int x, int y)
{
    const int longer = std::max(x, y);
    return longer == 0 ? 0 : ((x * x + y * y) / longer + longer) / 2;
}

void rippleRow(const Waves &waves, const Plane &plane, int y, Places &places)
{
    const int width = plane.width;
    const int height = plane.height;
    const int centreX = width / 2;
    const int fromCentreY = y - height / 2;
    const int tableY = waves.distances[std::abs(fromCentreY)];

    // No pixel is more than half the larger side from the centre.
    std::array<int64_t, kTableSide / 2 + 1> byTableX;
    for (int tableX = 0; tableX <= waves.distances[centreX]; ++tableX)
        byTableX[tableX] = waves.displacements[roughDistance(tableX, tableY)];

    // The pixels at the same distance to the left and to the right share a displacement.
    for (int away = 0; away <= centreX; ++away) {
        const int64_t displacement = byTableX[waves.distances[away]];
        const int row = nearestPixel(y + ((displacement * fromCentreY) >> kFractionBits), height);
        for (const int fromCentreX : {-away, away}) {
            const int x = centreX + fromCentreX;
            if (x == width)
                break;
            places.x[x] = nearestPixel(x + ((displacement * fromCentreX) >> kFractionBits), width);
            places.y[x] = row;
        }
    }
}

}  // namespace

void InitRippleTable1(RippleParams *params)
{
    RippleTables &tables = *params->tables;
    if (!tables.waveTable)
        tables.waveTable.reset(new int32_t[kTableSide * kTableSide]);

    const double height = params->amplitude * 1.024 * kTableSide;
    const double radiansPerColumn = 2 * kPi / periodOf(*params);
    std::array<double, kTableSide> wave;
    for (int column = 0; column < kTableSide; ++column)
        wave[column] = std::sin(column * radiansPerColumn) * height;

    int32_t *entry = tables.waveTable.get();
    for (int distance = 0; distance < kTableSide; ++distance) {
        const double damping = distance == 0 ? 0 : 1.0 / distance - 1.0 / kTableSide;
        for (const double value : wave)
            *entry++ = truncInt(value * damping);
    }
    tables.waveTableSize = kTableSide * kTableSide;
    tables.builtWave = truncInt(params->wave);
    tables.builtAmplitude = truncInt(params->amplitude);
}

void InitRippleTable2(RippleParams *params, int size)
{
    RippleTables &tables = *params->tables;
    tables.distanceTable.reset(new int32_t[size]);
    for (int pixels = 0; pixels < size; ++pixels)
        tables.distanceTable[pixels] = int32_t(pixels * double(kTableSide) / size);
    tables.distanceTableSize = size;
}

void Ripple(AVFrame *dst, AVFrame *src, RippleParams *params, int firstRow, int rowCount)
{
    if (!params)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    const Plane &plane = band->pixels();
    const Waves waves = wavesFor(*params, std::max(plane.width, plane.height));
    mapPixels(*band, [&](int y, Places &pixels, Places *chroma) {
        rippleRow(waves, plane, y, pixels);
        if (chroma)
            chroma->halve(pixels);
    });
}
