#include "QVXLineEditEx.h"

#include "NewSubtitleShortcut.h"

#include <QKeyEvent>

QVXLineEditEx::QVXLineEditEx(QWidget *parent)
    : QVXLineEdit(parent)
{
    setFocusPolicy(Qt::ClickFocus);
    setAttribute(Qt::WA_InputMethodEnabled, false);
    // The mouse can still paste and drop.
    connect(this, &QLineEdit::textEdited, this, [this] { setText(m_shown); });
}

void QVXLineEditEx::showShortcut(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    m_shown = NewSubtitleShortcut{key, modifiers}.text();
    setText(m_shown);
}

void QVXLineEditEx::keyPressEvent(QKeyEvent *event)
{
    switch (event->key()) {
    case Qt::Key_Shift:
    case Qt::Key_Control:
    case Qt::Key_Meta:
    case Qt::Key_Alt:
    case Qt::Key_unknown:
        return;
    default:
        break;
    }
    const auto key = static_cast<Qt::Key>(event->key());
    showShortcut(key, event->modifiers());
    emit emitShortcutChange(key, event->modifiers());
}
