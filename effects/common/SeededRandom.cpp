#include "SeededRandom.h"

namespace {

// The ring is filled by the "minimal standard" generator and then stirred.
constexpr std::int64_t kMultiplier = 16807;
constexpr std::int64_t kModulus = 2147483647;
constexpr int kStirringRounds = 10;

}  // namespace

SeededRandom::SeededRandom(std::uint32_t seed)
{
    std::int64_t word = std::int32_t(seed == 0 ? 1 : seed);
    for (std::uint32_t &entry : m_ring) {
        entry = std::uint32_t(word);
        word = word * kMultiplier % kModulus;
        if (word < 0)
            word += kModulus;
    }
    for (int i = 0; i < kStirringRounds * kLongLag; ++i)
        next();
}

int SeededRandom::next()
{
    std::uint32_t &entry = m_ring[m_oldest];
    entry += m_ring[(m_oldest + kLongLag - kShortLag) % kLongLag];
    m_oldest = (m_oldest + 1) % kLongLag;
    return int(entry >> 1);
}
