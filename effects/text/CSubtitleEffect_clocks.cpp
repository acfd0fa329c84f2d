// Effects that show a running clock in place of the text, one event for each second.

#include "CSubtitleEffect.h"

#include <algorithm>

namespace {

constexpr std::uint64_t kSecond = 1000;
constexpr std::uint64_t kMinute = 60 * kSecond;
constexpr std::uint64_t kHour = 60 * kMinute;
constexpr std::uint64_t kDay = 24 * kHour;

}  // namespace

struct CSubtitleEffect::Clock
{
    enum Face { Seconds, Minutes, Hours };

    Face face = Seconds;

    /// The most that the face shows, in milliseconds.
    std::uint64_t limit() const { return face == Minutes ? kHour : kDay; }

    /// Counting up, the last value stays for as long as the line lasts beyond this. Where that
    /// outlasts the line, the caller ends it with the line.
    std::uint64_t holdsAfter() const
    {
        return face == Seconds ? kMinute : face == Minutes ? 6 * kMinute : kDay;
    }
};

void CSubtitleEffect::writeTiming(const Clock &clock)
{
    if (m_duration == 0)
        return;
    m_output.emplace();
    const std::uint64_t last = std::min(m_duration, clock.limit()) / kSecond;
    for (std::uint64_t second = 0; second < last; ++second) {
        writeClockEvent(clock, second * kSecond, kSecond, second);
        m_output->append("\n");
    }
    const std::uint64_t held =
        m_duration < clock.holdsAfter() ? kSecond : m_duration - clock.holdsAfter();
    writeClockEvent(clock, last * kSecond, held, last);
}

void CSubtitleEffect::writeCountDown(const Clock &clock)
{
    if (m_duration == 0)
        return;
    m_output.emplace();
    const std::uint64_t first = std::min(m_duration, clock.limit()) / kSecond;
    std::uint64_t start = 0;
    std::uint64_t length = m_duration - first * kSecond + kSecond;
    for (std::uint64_t passed = 0; passed <= first; ++passed) {
        writeClockEvent(clock, start, length, first - passed);
        m_output->append("\n");
        start += length;
        length = kSecond;
    }
}

void CSubtitleEffect::writeClockEvent(const Clock &clock, std::uint64_t start, std::uint64_t length,
                                      std::uint64_t seconds)
{
    m_output->format(R"({\sts(%llu,%llu)})", start, length).append(anchorBlock().str());
    if (clock.face == Clock::Seconds)
        m_output->format("%d", seconds);
    else if (clock.face == Clock::Minutes)
        m_output->format("%02d:%02d", seconds / 60, seconds % 60);
    else
        m_output->format("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void CSubtitleEffect::Timing1Effect(const char *)
{
    writeTiming({Clock::Seconds});
}

void CSubtitleEffect::Timing2Effect(const char *)
{
    writeTiming({Clock::Minutes});
}

void CSubtitleEffect::Timing3Effect(const char *)
{
    writeTiming({Clock::Hours});
}

void CSubtitleEffect::CountDown1Effect(const char *)
{
    writeCountDown({Clock::Seconds});
}

void CSubtitleEffect::CountDown2Effect(const char *)
{
    writeCountDown({Clock::Minutes});
}

void CSubtitleEffect::CountDown3Effect(const char *)
{
    writeCountDown({Clock::Hours});
}
