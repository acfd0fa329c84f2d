#pragma once

/// Decides, for as long as it lives, what happens when this thread is woken on a processor that is
/// in use. Threads that are started meanwhile keep the setting for good.
///
/// The system usually lets a woken thread run at once, often on the processor of the one that woke
/// it: a call that only hands over work would then stand still for some milliseconds of that work.
/// The share of processor time is the same either way.
class WakePolicy
{
public:
    enum class Woken { RunsAtOnce, WaitsItsTurn };

    explicit WakePolicy(Woken woken);
    ~WakePolicy();
    WakePolicy(const WakePolicy &) = delete;
    WakePolicy &operator=(const WakePolicy &) = delete;

private:
    const int m_before;
};
