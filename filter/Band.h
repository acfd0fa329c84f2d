#pragma once

#include "FrameHead.h"
#include "Plane.h"

#include <array>
#include <optional>

struct AVFrame;

/// The rows that one call writes, in frames that have been checked: whatever stays within the
/// planes' sizes and rows stays within the caller's memory.
class Band
{
public:
    /// The layouts that a filter handles.
    enum Layout {
        kPlanar = 1,
        kRgb24 = 2,
        kBgr24 = 4,
        kPacked32 = 8,
        kUsualLayouts = kPlanar | kRgb24 | kPacked32
    };

    /// The band, cut to the picture. None when nothing is left of it, when the frames do not go
    /// together, or when they have none of the `layouts`.
    static std::optional<Band> of(const AVFrame *dst, const AVFrame *src, int firstRow,
                                  int rowCount, int layouts = kUsualLayouts);

    PixelFormat format() const { return m_format; }
    bool isPlanar() const { return m_format == PixelYuv420 || m_format == PixelYuva420; }
    bool hasEqualHeights() const { return m_equalHeights; }

    /// The packed pixels, or the luma.
    const Plane &pixels() const { return m_pixels; }

    /// U and V; in a packed format they have no rows.
    const std::array<Plane, 2> &chroma() const { return m_chroma; }

    /// Copies the rows of the alpha plane, if there is one: no filter moves or changes it.
    void copyAlphaPlane() const { m_alpha.copyRows(); }

private:
    Band() = default;

    PixelFormat m_format = PixelYuv420;
    bool m_equalHeights = true;
    Plane m_pixels;
    std::array<Plane, 2> m_chroma;
    Plane m_alpha;
};

// The video range of planar formats.
constexpr int kVideoBlack = 16;
constexpr int kLumaWhite = 235;
constexpr int kChromaTop = 240;
constexpr int kNeutralChroma = 128;
