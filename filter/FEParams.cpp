#include "FEParams.h"

#include "ImageFilter.h"

#include <algorithm>
#include <new>

namespace {

// How each filter follows the strength `t`, which is 1 at full level.

void follow(GroundGlassParams &params, double t)
{
    params.radius = 20 * t;
}

void follow(SwirlParams &params, double t)
{
    params.angle = 360 * t;
}

void follow(VignetteParams &params, double t)
{
    params.innerRadius = 0.4 - 0.4 * t;
    params.outerRadius = 1.8 - 1.8 * t;
}

void follow(EmbossParams &params, double t)
{
    params.strength = t;
}

void follow(SketchParams &params, double t)
{
    params.intensity = t;
}

void follow(PinchParams &params, double t)
{
    params.amount = t;
}

void follow(BulgeParams &params, double t)
{
    params.amount = t;
}

void follow(ZoomBlurParams &params, double t)
{
    params.strength = 4 * t;
}

void follow(MotionBlurParams &params, double t)
{
    params.length = 4 * t;
}

void follow(TileScaleParams &params, double t)
{
    params.scale = std::clamp(1 - 0.95 * t, 0.05, 1.0);
}

void follow(RippleParams &params, double t)
{
    params.centerX = params.centerY = 0.5;
    params.radius = 0.5 * t + 0.2;
    params.wave = 90;
    params.amplitude = 20;
    params.phase = 80 * t;
}

void follow(FocusColorParams &params, double t)
{
    params.centerX = params.centerY = 0.5;
    params.innerRadius = 0.25;
    params.feather = 0.5 * t + 0.25;
}

void follow(MirrorMoveXParams &params, double t)
{
    params.offset = t;
}

void follow(MirrorMoveYParams &params, double t)
{
    params.offset = t;
}

/// A class of blocks. `update` takes a block of that class or null, for which it makes one.
struct BlockClass
{
    const char *name;
    unsigned int size;
    FilterParams *(*update)(FilterParams *block, double t);
};

template <class Params, unsigned int Size>
constexpr BlockClass blockClass()
{
    static_assert(sizeof(Params) == Size, "callers know the layout");
    return {Params::kName, Size, [](FilterParams *block, double t) -> FilterParams * {
                Params *params = block ? static_cast<Params *>(block) : new (std::nothrow) Params;
                if (params)
                    follow(*params, t);
                return params;
            }};
}

constexpr BlockClass kBlockClasses[] = {
    blockClass<GroundGlassParams, 32>(), blockClass<SwirlParams, 56>(),
    blockClass<VignetteParams, 56>(),    blockClass<EmbossParams, 32>(),
    blockClass<SketchParams, 32>(),      blockClass<PinchParams, 56>(),
    blockClass<BulgeParams, 56>(),       blockClass<ZoomBlurParams, 48>(),
    blockClass<MotionBlurParams, 40>(),  blockClass<TileScaleParams, 32>(),
    blockClass<RippleParams, 120>(),     blockClass<FocusColorParams, 56>(),
    blockClass<MirrorMoveXParams, 32>(), blockClass<MirrorMoveYParams, 32>(),
};

std::unique_ptr<int32_t[]> copyOf(const std::unique_ptr<int32_t[]> &table, int32_t size)
{
    if (!table)
        return nullptr;
    std::unique_ptr<int32_t[]> copy(new int32_t[size]);
    std::copy_n(table.get(), size, copy.get());
    return copy;
}

}  // namespace

int FilterParams::Release()
{
    const int left = --refCount;
    if (left <= 0)
        delete this;
    return left;
}

RippleTables::RippleTables(const RippleTables &other)
    : waveTable(copyOf(other.waveTable, other.waveTableSize))
    , waveTableSize(other.waveTableSize)
    , distanceTable(copyOf(other.distanceTable, other.distanceTableSize))
    , distanceTableSize(other.distanceTableSize)
    , builtWave(other.builtWave)
    , builtAmplitude(other.builtAmplitude)
{
}

RippleParams::RippleParams(const RippleParams &other)
    : FilterParamsOf(other)
    , centerX(other.centerX)
    , centerY(other.centerY)
    , radius(other.radius)
    , wave(other.wave)
    , amplitude(other.amplitude)
    , phase(other.phase)
    , tableRecord(other.tableRecord)
{
}

double notNegative(double &field)
{
    double value;
    __atomic_load(&field, &value, __ATOMIC_RELAXED);
    if (value < 0) {
        value = 0;
        __atomic_store(&field, &value, __ATOMIC_RELAXED);
    }
    return value;
}

void GetParamBuffer(const char *name, int level, FilterParams **block, unsigned int *size)
{
    if (!name || !block || !size)
        return;
    if (*block && !(*block)->isFor(name)) {
        (*block)->Release();
        *block = nullptr;
    }
    for (const BlockClass &blockClass : kBlockClasses) {
        if (std::strcmp(blockClass.name, name) != 0)
            continue;
        *block = blockClass.update(*block, level / kFullLevel);
        if (*block)
            *size = blockClass.size;
        return;
    }
}

void ReleaseParamBuffer(FilterParams *block)
{
    if (block)
        block->Release();
}

FilterParams *ReferenceParamBuffer(FilterParams *block)
{
    if (block)
        block->AddRef();
    return block;
}

FilterParams *CloneParamBuffer(FilterParams *block)
{
    try {
        return block ? block->Clone() : nullptr;
    } catch (const std::bad_alloc &) {
        return nullptr;
    }
}
