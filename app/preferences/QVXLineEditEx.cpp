#include "QVXLineEditEx.h"

#include "NewSubtitleShortcut.h"

#include <QKeyEvent>
#include <QKeySequenceEdit>

namespace {

/// Names a press as Qt triggers it: Shift and 1 are "!", Ctrl, Shift and 1 are Ctrl+Shift+1.
struct ShortcutReader : QKeySequenceEdit
{
    using QKeySequenceEdit::keyPressEvent;
};

/// As X11 tells it: with the keyboard layouts of Debian 13, Qt knows no AltGr.
bool hasAltGr(const QKeyEvent &event)
{
    constexpr quint32 kMod5 = 1 << 7;  // AltGr in all layouts
    return event.nativeModifiers() & kMod5;
}

}  // namespace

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

bool QVXLineEditEx::event(QEvent *event)
{
    if (event->type() != QEvent::ShortcutOverride)
        return QVXLineEdit::event(event);
    event->ignore();  // nothing is typed here, so shortcuts are told before keys
    return true;
}

void QVXLineEditEx::keyPressEvent(QKeyEvent *event)
{
    ShortcutReader reader;
    reader.keyPressEvent(event);
    const QKeySequence typed = reader.keySequence();
    // AltGr is there for typing, and dead keys have no name that could be shown.
    const bool isNamed = QKeySequence(typed.toString()) == typed;
    if (typed.isEmpty() || !isNamed || hasAltGr(*event))
        return;
    const auto key = static_cast<Qt::Key>(typed[0] & ~Qt::KeyboardModifierMask);
    const auto modifiers = Qt::KeyboardModifiers(typed[0] & Qt::KeyboardModifierMask);
    showShortcut(key, modifiers);
    emit emitShortcutChange(key, modifiers);
}
