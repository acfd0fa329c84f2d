#include "Drag.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

using Microseconds = std::chrono::duration<double, std::micro>;

constexpr Microseconds kSmoothing = 30ms;  // a mouse moves by whole pixels, and at no steady rate
constexpr Microseconds kRest = 60ms;

}  // namespace

Drag::Drag(int64_t tolerance)
    : m_tolerance(std::max<int64_t>(tolerance, 0))
{
}

void Drag::moveTo(int64_t time)
{
    const PlayClock::Instant now = std::chrono::steady_clock::now();
    // The first seek is a leap to where the button was pressed.
    if (m_time) {
        const double way = speed() * kSmoothing.count() + double(time - *m_time);
        m_speed = way / Microseconds(kSmoothing + (now - m_movedAt)).count();
    }
    m_time = time;
    m_movedAt = now;
}

double Drag::speed() const
{
    return std::chrono::steady_clock::now() - m_movedAt < kRest ? m_speed : 0;
}
