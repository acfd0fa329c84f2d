#pragma once

#include <array>
#include <cmath>

/// `std::atan(y / x)` to its last digit or two, faster, for the loops that need the
/// direction of every pixel.
class ArcTangent
{
public:
    /// `x` and `y` are not both 0.
    static double of(double y, double x)
    {
        const bool isSteep = std::abs(y) > std::abs(x);
        const double ratio = isSteep ? std::abs(x / y) : std::abs(y / x);
        const int step = int(ratio * kSteps + 0.5);
        const double known = step * (1.0 / kSteps);
        // The tangent of what lies beyond the known angle; so small that three terms are enough.
        const double rest = (ratio - known) / (1 + ratio * known);
        const double square = rest * rest;
        const double angle = s_angles[step] + (rest - rest * square * (1.0 / 3 - square * 0.2));
        return std::copysign(isSteep ? M_PI_2 - angle : angle, y * x);
    }

private:
    static constexpr int kSteps = 256;
    static const std::array<double, kSteps + 1> s_angles;  // of the ratios 0 to 1
};
