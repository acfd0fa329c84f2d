#include "QChunkControl.h"

void QChunkControl::addControl(QWidget *widget, controlType type)
{
    if (!widget)
        return;
    QChunkControlAttribute &attribute = m_controls[widget];
    attribute = QChunkControlAttribute();
    attribute.type = type;
}

QChunkControlAttribute *QChunkControl::getControlAttribute(QWidget *widget)
{
    const auto found = m_controls.find(widget);
    return found == m_controls.end() ? nullptr : &found->second;
}
