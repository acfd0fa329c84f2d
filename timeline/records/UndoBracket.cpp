#include "UndoBracket.h"

#include "QVXTLUndoManager.h"

namespace {

/// A stack offers neither undo nor redo while a macro is open. An empty one does neither, too:
/// `clear()` ends the open macros.
bool hasOpenMacro(const QUndoStack &stack)
{
    return stack.count() > 0 && !stack.canUndo() && !stack.canRedo();
}

}  // namespace

UndoBracket::UndoBracket(QVXTLUndoManager *manager, const QString &name, bool withMacro)
{
    if (!manager || !manager->getUndoEable())
        return;
    manager->finishGesture();
    if (!manager->isBeginUndoEvents()) {
        m_manager = manager;
        manager->beginUndoEvents(name);
    }
    if (withMacro && manager->undoStack()) {
        m_stack = manager->undoStack();
        m_stack->beginMacro(name);
    }
}

UndoBracket::~UndoBracket()
{
    close();
}

void UndoBracket::close()
{
    if (m_stack && hasOpenMacro(*m_stack))
        m_stack->endMacro();
    m_stack.clear();
    if (m_manager)
        m_manager->endUndoEvents();
    m_manager.clear();
}
