#pragma once

class QWheelEvent;

/// Counts the steps of a mouse wheel. Touchpads send many small events instead, each with a part in
/// the other direction, and no single one is a step.
class WheelSteps
{
public:
    /// 1 or -1 when `event` completes a step away from the user or towards him, else 0.
    int add(const QWheelEvent &event);

    /// A finger never moves quite straight.
    static bool isSideways(const QWheelEvent &event);

private:
    int m_turned = 0;  // of the next step, in the units of the events
};
