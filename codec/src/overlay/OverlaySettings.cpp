#include "OverlaySettings.h"

#include <algorithm>
#include <cmath>
#include <tuple>

double bounded(double value)
{
    return std::isfinite(value) ? std::clamp(value, -1000.0, 1000.0) : 0.0;
}

double TextLayout::lineHeight() const
{
    if (baseSize <= 0 || scaleX <= 0 || scaleY <= 0 || scaleUnit <= 0)
        return 0.0;
    return baseSize * (double(scaleY) / double(scaleUnit)) / 576.0;
}

bool TextLayout::operator==(const TextLayout &other) const
{
    const auto values = [](const TextLayout &l) {
        return std::tie(l.text, l.family, l.fontFile, l.bold, l.italic, l.underline, l.beginsAtLeft,
                        l.baseSize, l.scaleX, l.scaleY, l.scaleUnit, l.sideMargin, l.column);
    };
    return values(*this) == values(other);
}

bool TextPlacement::operator==(const TextPlacement &other) const
{
    const auto values = [](const TextPlacement &p) {
        return std::tie(p.byAlignment, p.anchor, p.edgeMargin, p.x, p.y, p.degrees);
    };
    return values(*this) == values(other);
}

void OverlaySettings::align(int code)
{
    const int row = code & 0x10 ? 2 : code & 0x20 ? 1 : 0;
    layout.column = code & 1 ? 0 : code & 2 ? 2 : 1;
    placement.byAlignment = true;
    placement.anchor = 1 + row * 3 + layout.column;
    placement.x = placement.y = 0.0;
}

bool OverlaySettings::operator==(const OverlaySettings &other) const
{
    const auto values = [](const OverlaySettings &s) {
        return std::tie(s.start, s.duration, s.layer, s.hidden, s.layout, s.placement, s.color,
                        s.outlineColor, s.outline, s.backImage, s.backX, s.backY, s.backWidth,
                        s.backHeight);
    };
    return values(*this) == values(other);
}
