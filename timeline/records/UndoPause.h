#pragma once

#include "QVXTLUndoManager.h"

/// Switches recording off for its lifetime and then back to what it was: for undo and redo, which
/// change the timeline through the operations that record.
class UndoPause
{
public:
    explicit UndoPause(QVXTLUndoManager *manager)
        : m_manager(manager)
        , m_wasEnabled(manager && manager->getUndoEable())
    {
        if (m_manager)
            m_manager->setUndoEnable(false);
    }

    ~UndoPause()
    {
        if (m_manager)
            m_manager->setUndoEnable(m_wasEnabled);
    }

private:
    Q_DISABLE_COPY(UndoPause)

    QPointer<QVXTLUndoManager> m_manager;
    bool m_wasEnabled;
};
