#include "orv_global.h"

#include "Library.h"
#include "TextRenderer.h"

#include <algorithm>
#include <cmath>

namespace {

/// Limited-range colour of one matrix, whose luma weights are those of red and blue.
struct Weights
{
    double red;
    double blue;
};

uint32_t limited(double value, double range)
{
    return uint32_t(std::clamp(std::lround(value * range), 0L, 255L));
}

}  // namespace

void OrvSetThreadCount(int count)
{
    Library::instance().decoderThreads = std::clamp(count, 0, 64);
}

int OrvInitialize(int, int)
{
    Library::instance();
    return 1;
}

void OrvGlobalSetup(void)
{
    prepareFonts();
}

void OrvSetGlobalOption(int) {}

void OrvSetDataFolder(const char *) {}

void OrvSetOutputPixelFormats(const int32_t *formats, int count)
{
    bool planar = false;
    bool packed = false;
    for (int i = 0; formats && i < count; ++i) {
        planar = planar || formats[i] == OrvPixelYuv420;
        packed = packed || formats[i] == OrvPixelBgra;
    }
    Library &library = Library::instance();
    library.deliversPlanar = planar || !packed;
    library.deliversPacked = packed || !planar;
}

// Texts are sized by the picture alone.
void OrvSetScriptResolution(int, int) {}

uint32_t OrvColorFromRgba(uint32_t argb, int matrix, int)
{
    const Weights weights =
        matrix == OrvMatrixBt601 ? Weights{0.299, 0.114} : Weights{0.2126, 0.0722};
    const double red = (argb >> 16 & 255) / 255.0;
    const double green = (argb >> 8 & 255) / 255.0;
    const double blue = (argb & 255) / 255.0;
    const double luma =
        weights.red * red + (1 - weights.red - weights.blue) * green + weights.blue * blue;
    const uint32_t y = 16 + limited(luma, 219);
    const uint32_t u = limited((blue - luma) / (2 * (1 - weights.blue)) + 128 / 224.0, 224);
    const uint32_t v = limited((red - luma) / (2 * (1 - weights.red)) + 128 / 224.0, 224);
    return (argb & 0xFF000000) | y << 16 | u << 8 | v;
}

uint8_t OrvColorGetY(uint32_t color)
{
    return uint8_t(color >> 16);
}

uint8_t OrvColorGetU(uint32_t color)
{
    return uint8_t(color >> 8);
}

uint8_t OrvColorGetV(uint32_t color)
{
    return uint8_t(color);
}
