#pragma once

/// Opacity as the panel shows it, 0 to 100 per cent, and as colours hold it, 0 to 255.
namespace OpacityPercent {

inline int fromAlpha(int alpha)
{
    return (alpha * 100 + 128) / 255;
}

inline int toAlpha(double percent)
{
    return (int(percent + 0.5) * 255 + 50) / 100;
}

}  // namespace OpacityPercent
