#pragma once

#include "Plane.h"

#include <cmath>
#include <vector>

/// The way from a centre to each pixel, in fractions of the picture's width and height: on
/// a wide picture, equal distances make an ellipse.
class RadialGrid
{
public:
    RadialGrid(const Plane &plane, double centerX, double centerY)
        : m_height(plane.height)
        , m_centerY(centerY)
        , m_dx(plane.width)
    {
        for (int x = 0; x < plane.width; ++x)
            m_dx[x] = double(x) / plane.width - centerX;
    }

    /// One row. It is small, for loops to hold by value.
    struct Row
    {
        const double *dx;
        double dy;

        double distance(size_t x) const { return std::sqrt(dx[x] * dx[x] + dy * dy); }
    };

    Row row(int y) const { return {m_dx.data(), double(y) / m_height - m_centerY}; }

private:
    int m_height;
    double m_centerY;
    std::vector<double> m_dx;
};
