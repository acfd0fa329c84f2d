#pragma once

#include <cstdint>
#include <cstring>
#include <memory>

// Callers keep the blocks and know their layout: fields stay in their order. Centres and radii are
// fractions of the picture's width and height.

/// The settings of one filter, counted by reference. The count is not synchronised.
class FilterParams
{
public:
    virtual ~FilterParams() = default;

    /// A copy with one reference.
    virtual FilterParams *Clone() const = 0;

    void AddRef() { ++refCount; }

    /// Returns the references that are left; the block goes with the last one.
    int Release();

    const char *GetFilterName() const { return filterName; }
    bool isFor(const char *name) const { return filterName && std::strcmp(filterName, name) == 0; }

    FilterParams &operator=(const FilterParams &) = delete;

protected:
    explicit FilterParams(const char *name = nullptr)
        : filterName(name)
    {
    }
    FilterParams(const FilterParams &other)
        : filterName(other.filterName)
    {
    }

private:
    int32_t refCount = 1;
    const char *filterName;
};

/// Gives the block class `Params` its name, `Params::kName`, and its copies.
template <class Params>
class FilterParamsOf : public FilterParams
{
public:
    FilterParams *Clone() const override { return new Params(static_cast<const Params &>(*this)); }

    /// `block` as one of this class; null when it is another filter's.
    static Params *from(FilterParams *block)
    {
        return block && block->isFor(Params::kName) ? static_cast<Params *>(block) : nullptr;
    }

protected:
    FilterParamsOf()
        : FilterParams(Params::kName)
    {
    }
};

struct GroundGlassParams final : FilterParamsOf<GroundGlassParams>
{
    static constexpr char kName[] = "Ground Glass";
    double radius = 0;  // pixels
};

struct SwirlParams final : FilterParamsOf<SwirlParams>
{
    static constexpr char kName[] = "Swirl";
    double centerX = 0.5;
    double centerY = 0.5;
    double radius = 1.0;
    double angle = 180;  // 360 turns the centre by 8 radians
};

struct VignetteParams final : FilterParamsOf<VignetteParams>
{
    static constexpr char kName[] = "Vignette";
    double centerX = 0.5;
    double centerY = 0.5;
    double innerRadius = 0.3;
    double outerRadius = 0.75;
};

struct PinchParams final : FilterParamsOf<PinchParams>
{
    static constexpr char kName[] = "Pinch";
    double centerX = 0.5;
    double centerY = 0.5;
    double radius = 1.0;
    double amount = 0.5;
};

struct BulgeParams final : FilterParamsOf<BulgeParams>
{
    static constexpr char kName[] = "Bulge";
    double centerX = 0.5;
    double centerY = 0.5;
    double radius = 0.5;
    double amount = 0.5;
};

struct ZoomBlurParams final : FilterParamsOf<ZoomBlurParams>
{
    static constexpr char kName[] = "Zoom Blur";
    double centerX = 0.5;
    double centerY = 0.5;
    double strength = 1.0;  // from sample to sample, in hundredths of the way to the centre
};

struct MotionBlurParams final : FilterParamsOf<MotionBlurParams>
{
    static constexpr char kName[] = "Motion Blur";
    double length = 1.0;  // pixels from sample to sample
    double angle = 0;     // degrees
};

/// What the ripple looks up instead of computing it, and what that was built for.
struct RippleTables
{
    RippleTables() = default;
    RippleTables(const RippleTables &other);

    std::unique_ptr<int32_t[]> waveTable;  // by table distance, then wave position; in 1024ths
    int32_t waveTableSize = 0;
    std::unique_ptr<int32_t[]> distanceTable;  // the table distance for a distance in pixels
    int32_t distanceTableSize = 0;             // the picture's larger side
    int32_t builtWave = 0;
    int32_t builtAmplitude = 0;
};

struct RippleParams final : FilterParamsOf<RippleParams>
{
    static constexpr char kName[] = "Ripple";

    RippleParams() = default;
    RippleParams(const RippleParams &other);

    double centerX = 0.5;  // the filter reads neither centre nor radius
    double centerY = 0.5;
    double radius = 0.5;
    double wave = 10;  // the picture's larger side holds 101 - `wave` periods
    double amplitude = 1.0;
    double phase = 0;  // 20 is one period
    RippleTables tableRecord;
    RippleTables *const tables = &tableRecord;
};

struct EmbossParams final : FilterParamsOf<EmbossParams>
{
    static constexpr char kName[] = "Emboss";
    double strength = 0;
};

struct SketchParams final : FilterParamsOf<SketchParams>
{
    static constexpr char kName[] = "Sketch";
    double intensity = 0;
};

struct FocusColorParams final : FilterParamsOf<FocusColorParams>
{
    static constexpr char kName[] = "Focus Color";
    double centerX = 0.5;
    double centerY = 0.5;
    double innerRadius = 0.3;  // of the half diagonal
    double feather = 0.2;      // of the half diagonal
};

struct MirrorMoveXParams final : FilterParamsOf<MirrorMoveXParams>
{
    static constexpr char kName[] = "Mirror Move X";
    double offset = 0;  // picture widths
};

struct MirrorMoveYParams final : FilterParamsOf<MirrorMoveYParams>
{
    static constexpr char kName[] = "Mirror Move Y";
    double offset = 0;  // picture heights
};

struct TileScaleParams final : FilterParamsOf<TileScaleParams>
{
    static constexpr char kName[] = "Tile Scale";
    double scale = 1.0;
};

/// The level of a filter or a group at full strength.
constexpr double kFullLevel = 10000;

/// The value of a field that must not be negative, corrected in the block too. The bands that
/// share the block may do this at the same time.
double notNegative(double &field);
