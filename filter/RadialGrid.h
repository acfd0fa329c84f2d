#pragma once

#include "Plane.h"

#include <algorithm>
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

    /// Some columns of a row. It is small, for loops to hold by value.
    struct Row
    {
        const double *dx;  // by column
        double dy;
        size_t begin;
        size_t end;

        double length(double across) const { return std::sqrt(across * across + dy * dy); }
        double distance(size_t x) const { return length(dx[x]); }
    };

    Row row(int y) const { return {m_dx.data(), double(y) / m_height - m_centerY, 0, m_dx.size()}; }

    /// The columns of row `y` that are nearer than `radius`.
    Row rowWithin(int y, double radius) const
    {
        Row part = row(y);
        const auto inside = [&](double dx) {
            return part.length(dx) < radius;
        };
        const auto first = std::partition_point(m_dx.begin(), m_dx.end(),
                                                [&](double dx) { return dx < 0 && !inside(dx); });
        part.begin = first - m_dx.begin();
        part.end = std::partition_point(first, m_dx.end(), inside) - m_dx.begin();
        return part;
    }

private:
    int m_height;
    double m_centerY;
    std::vector<double> m_dx;
};
