#pragma once

#include "PlayClock.h"

#include <optional>

/// A series of seeks made by a hand, and how fast that hand moves.
class Drag
{
public:
    explicit Drag(int64_t tolerance);

    /// How far from the target a picture may be that stands in at once.
    int64_t tolerance() const { return m_tolerance; }

    void moveTo(int64_t time);

    /// As a multiple of playing; negative: backwards. 0 while the hand rests.
    double speed() const;

private:
    int64_t m_tolerance;
    std::optional<int64_t> m_time;  // of the latest seek
    PlayClock::Instant m_movedAt;
    double m_speed = 0;
};
