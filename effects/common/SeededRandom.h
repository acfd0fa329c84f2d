#pragma once

#include <array>
#include <cstdint>

/// The numbers that the GNU C library's `rand` gives after `srand(seed)`. The state is the object's
/// own, so an effect looks the same whatever other threads draw meanwhile, and disturbs nobody.
class SeededRandom
{
public:
    explicit SeededRandom(std::uint32_t seed);

    /// 0 to 2^31 - 1.
    int next();

private:
    static constexpr int kLongLag = 31;
    static constexpr int kShortLag = 3;

    std::array<std::uint32_t, kLongLag> m_ring{};
    int m_oldest = kShortLag;
};
