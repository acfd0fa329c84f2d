#include "WheelSteps.h"

#include <QWheelEvent>

#include <cstdlib>

int WheelSteps::add(const QWheelEvent &event)
{
    constexpr int kStep = QWheelEvent::DefaultDeltasPerStep;
    const QPoint angle = event.angleDelta();
    if (std::abs(angle.x()) > std::abs(angle.y()))
        return 0;
    // A whole step of a mouse does not depend on what a touchpad has left.
    m_turned = std::abs(angle.y()) < kStep ? m_turned + angle.y() : angle.y();
    const int steps = m_turned / kStep;
    m_turned %= kStep;
    return (steps > 0) - (steps < 0);
}
