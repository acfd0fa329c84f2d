#pragma once

#include "MaskPainter.h"
#include "Saturation.h"

#include <cmath>

/// A disc whose rim runs from the level outside to the level inside.
struct MaskDisc
{
    int centreX;
    int centreY;
    int radius;
    int rimWidth;
    bool includesCircle;  // whether the pixels at exactly `radius` belong to the rim

    /// `rootOf(square)` is a pixel's distance from the centre.
    template <class RootOf>
    void paint(const MaskPainter &mask, int inside, int outside, RootOf rootOf) const
    {
        const double outerSquare = double(radius) * radius + (includesCircle ? 1 : 0);
        const double innerRadius = std::max(radius - rimWidth, 0);
        // The rim of width 0 is the circle alone, which gets the level outside.
        const float width = float(std::max(rimWidth, 1));
        mask.eachRow([&](MaskRow &row, int y) {
            const double dySquare = double(y - centreY) * (y - centreY);
            const auto rim = [=, disc = *this](int x) {
                const double dx = x - disc.centreX;
                const int depth = disc.radius - int(rootOf(dx * dx + dySquare));
                // Far from the centre a root in single precision can miss the rim.
                const float share = std::min(std::max(float(depth) / width, 0.0f), 1.0f);
                return share * float(inside - outside) + float(outside);
            };
            const int outer = reach(outerSquare - dySquare);
            const int inner = reach(innerRadius * innerRadius - dySquare);
            row.runTo(centreX - outer + 1, outside);
            if (inner > 0)
                row.rampTo(centreX - inner + 1, rim).runTo(centreX + inner, inside);
            row.rampTo(centreX + outer, rim).finish(outside);
        });
    }

private:
    /// The number of distances 0, 1, 2 ... whose square is below `square`.
    static int reach(double square)
    {
        return truncInt(std::ceil(std::sqrt(std::max(square, 0.0))));
    }
};
