#pragma once

/// Comparison of computed numbers.
class QVeAnyUtiliy
{
public:
    /// True when the values differ by less than 0.000001.
    static bool equalDouble(double a, double b);
};
