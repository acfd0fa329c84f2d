#pragma once

#include <cstdint>
#include <limits>
#include <random>

/// Numbers that a careless caller might hand in, among ordinary ones; the same in every run.
class OddNumbers
{
public:
    /// One in four is odd; the others lie between 0 and `usual`.
    double real(double usual)
    {
        using Limits = std::numeric_limits<double>;
        return isOdd() ? pick({0.0, -1.0, -usual, 1e-300, 2e5, 9e8, -9e8, 5e9, 1e19, -1e19, 1e300,
                               Limits::infinity(), -Limits::infinity(), Limits::quiet_NaN()})
                       : std::uniform_real_distribution(0.0, usual)(m_random);
    }

    template <class Integer>
    Integer whole(Integer usual)
    {
        using Limits = std::numeric_limits<Integer>;
        return isOdd() ? pick<Integer>({0, 1, 2, Integer(-1), Limits::min(), Limits::max() / 2 + 1,
                                        Limits::max()})
                       : Integer(m_random() % (usual + 1));
    }

    template <class Value>
    Value pick(std::initializer_list<Value> values)
    {
        return values.begin()[m_random() % values.size()];
    }

private:
    bool isOdd() { return m_random() % 4 == 0; }

    std::mt19937 m_random{7};
};
