#include "WheelSteps.h"

#include <QWheelEvent>

#include <cstdlib>

int WheelSteps::add(const QWheelEvent &event)
{
    constexpr int kStep = QWheelEvent::DefaultDeltasPerStep;
    if (isSideways(event))
        return 0;
    const int turned = event.angleDelta().y();
    // A whole step of a mouse does not depend on what a touchpad has left.
    m_turned = std::abs(turned) < kStep ? m_turned + turned : turned;
    const int steps = m_turned / kStep;
    m_turned %= kStep;
    return (steps > 0) - (steps < 0);
}

bool WheelSteps::isSideways(const QWheelEvent &event)
{
    const QPoint angle = event.angleDelta();
    return std::abs(angle.x()) > std::abs(angle.y());
}
