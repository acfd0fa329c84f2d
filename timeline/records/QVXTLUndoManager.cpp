#include "QVXTLUndoManager.h"

#include "HeldGesture.h"
#include "VXTLBaseUndoCommand.h"

#include <QDebug>
#include <QLoggingCategory>

QVXTLUndoManager::QVXTLUndoManager(QObject *parent)
    : QObject(parent)
    , m_undoStack(new QUndoStack(this))
{
}

QVXTLUndoManager::~QVXTLUndoManager() = default;

void QVXTLUndoManager::setUndoStack(QUndoStack *stack)
{
    if (stack == m_undoStack)
        return;
    if (!m_externalStack)
        delete m_undoStack;
    m_undoStack = stack;
    m_externalStack = true;
}

QUndoStack *QVXTLUndoManager::undoStack() const
{
    return m_undoStack;
}

void QVXTLUndoManager::setUndoEnable(bool on)
{
    m_undoEnable = on;
}

bool QVXTLUndoManager::getUndoEable() const
{
    return m_undoEnable;
}

bool QVXTLUndoManager::isBeginUndoEvents() const
{
    return m_undoEnable && m_depth != 0;
}

void QVXTLUndoManager::beginUndoEvents(const QString &name)
{
    if (!m_eventName.isEmpty()) {
        qWarning("QVXTLUndoManager: beginUndoEvents mismatching, old name:%s,new:%s",
                 m_eventName.toLocal8Bit().constData(), name.toLocal8Bit().constData());
    }
    ++m_depth;
    m_eventName = name;
}

void QVXTLUndoManager::endUndoEvents()
{
    m_eventName.clear();
    if (m_depth > 0)
        --m_depth;
}

void QVXTLUndoManager::setCurrtCommand(QUndoCommand *command)
{
    m_currentCommand = command;
    const auto *ours = dynamic_cast<VXTLBaseUndoCommand *>(command);
    m_currentHasLife = ours != nullptr;
    m_currentLife = ours ? ours->life() : std::weak_ptr<const void>();
}

QUndoCommand *QVXTLUndoManager::currtCommand() const
{
    return m_currentHasLife && m_currentLife.expired() ? nullptr : m_currentCommand;
}

void QVXTLUndoManager::finishGesture()
{
    if (m_gesture)
        m_gesture->finish();
}

void PrintCommands(const QString &text)
{
    // Apart from the other debug lines, which the program switches off.
    static const QLoggingCategory s_category("commands");
    if (VXTLBaseUndoCommand::isLogcatEnabled())
        qCDebug(s_category).noquote() << text;
}
