#include "ArcTangent.h"

const std::array<double, ArcTangent::kSteps + 1> ArcTangent::s_angles = [] {
    std::array<double, kSteps + 1> angles{};
    for (int step = 0; step <= kSteps; ++step)
        angles[step] = std::atan(double(step) / kSteps);
    return angles;
}();
