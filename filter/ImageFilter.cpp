#include "ImageFilter.h"

#include "FilterEffect.h"
#include "FrameHead.h"

#include <iterator>
#include <new>

namespace {

/// The formats that a filter asks for.
enum class Wants { Planar, Bgra, PlanarOrBgra, PlanarRgbOrBgra };

struct Filter
{
    const char *name;
    Wants wants;
    void (*apply)(AVFrame *dst, AVFrame *src, FilterParams *params, int firstRow, int rowCount);
};

template <class Params, void (*Apply)(AVFrame *, AVFrame *, Params *, int, int)>
constexpr Filter filter(Wants wants = Wants::PlanarRgbOrBgra)
{
    return {Params::kName, wants,
            [](AVFrame *dst, AVFrame *src, FilterParams *params, int firstRow, int rowCount) {
                Apply(dst, src, Params::from(params), firstRow, rowCount);
            }};
}

constexpr Filter kFilters[] = {
    filter<GroundGlassParams, GroundGlass>(),
    filter<SwirlParams, Swirl>(),
    filter<VignetteParams, Vignette>(),
    filter<EmbossParams, Emboss>(),
    filter<SketchParams, Sketch>(Wants::Planar),
    {"Comicbook", Wants::Bgra, Comicbook},
    filter<PinchParams, Pinch>(),
    filter<BulgeParams, Bulge>(),
    {"Stretch", Wants::PlanarOrBgra, nullptr},
    filter<ZoomBlurParams, ZoomBlur>(),
    filter<MotionBlurParams, MotionBlur>(),
    filter<RippleParams, Ripple>(),
    filter<FocusColorParams, FocusColor>(Wants::PlanarOrBgra),
    filter<MirrorMoveXParams, MirrorMoveX>(),
    filter<MirrorMoveYParams, MirrorMoveY>(),
    filter<TileScaleParams, TileScale>(),
};

const Filter *findFilter(const char *name)
{
    for (const Filter &filter : kFilters) {
        if (name && std::strcmp(filter.name, name) == 0)
            return &filter;
    }
    return nullptr;
}

}  // namespace

const char *const g_effects[] = {kFilters[0].name,
                                 kFilters[1].name,
                                 kFilters[2].name,
                                 kFilters[3].name,
                                 kFilters[4].name,
                                 kFilters[5].name,
                                 kFilters[6].name,
                                 kFilters[7].name,
                                 kFilters[8].name,
                                 kFilters[9].name,
                                 kFilters[10].name,
                                 kFilters[11].name,
                                 kFilters[12].name,
                                 kFilters[13].name,
                                 kFilters[14].name,
                                 kFilters[15].name,
                                 nullptr};

static_assert(std::size(g_effects) == std::size(kFilters) + 1);

const char *const *VFGetInfo()
{
    return g_effects;
}

int filter_check_format(const char *name, int format)
{
    const Filter *filter = findFilter(name);
    if (!filter)
        return -1;
    if (filter->wants == Wants::Planar || (format == PixelYuv420 && filter->wants != Wants::Bgra))
        return PixelYuv420;
    if (format == PixelRgb24 && filter->wants == Wants::PlanarRgbOrBgra)
        return PixelRgb24;
    return PixelBgra;
}

int filter_video_frame(AVFrame *dst, AVFrame *src, const char *name, FilterParams *params, void *,
                       int firstRow, int rowCount)
{
    const Filter *filter = findFilter(name);
    if (!filter || !filter->apply)
        return -1;
    try {
        filter->apply(dst, src, params, firstRow, rowCount);
        return 0;
    } catch (const std::bad_alloc &) {
        return -1;
    }
}
