#include "HeldGesture.h"

#include "QVXTLUndoManager.h"

#include <utility>

HeldGesture::Turn::Turn(HeldGesture &gesture)
    : m_gesture(gesture)
{
    ++m_gesture.m_turns;
}

HeldGesture::Turn::~Turn()
{
    if (--m_gesture.m_turns == 0 && std::exchange(m_gesture.m_mouseLost, false))
        m_gesture.finish();
}

HeldGesture::HeldGesture(std::function<void()> finish)
    : m_finish(std::move(finish))
{
}

HeldGesture::~HeldGesture()
{
    end();
}

void HeldGesture::begin(QVXTLUndoManager *manager)
{
    if (m_held)
        return;
    m_held = true;
    m_manager = manager;
    if (!manager)
        return;
    manager->finishGesture();
    manager->m_gesture = this;
    manager->setCurrtCommand(nullptr);
}

void HeldGesture::end()
{
    if (!std::exchange(m_held, false) || !m_manager || m_manager->m_gesture != this)
        return;
    m_manager->m_gesture = nullptr;
    m_manager->setCurrtCommand(nullptr);
}

void HeldGesture::finish()
{
    if (!m_held || m_turns > 0)
        return;
    const Turn turn(*this);
    m_finish();
    end();
}

void HeldGesture::loseMouse()
{
    m_mouseLost = m_turns > 0;
    finish();
}
