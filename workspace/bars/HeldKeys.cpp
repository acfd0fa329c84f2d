#include "HeldKeys.h"

#include <QApplication>
#include <QKeyEvent>

HeldKeys::HeldKeys()
{
    qApp->installEventFilter(this);
}

/// Before each shortcut Qt asks whether somebody wants the key more.
bool HeldKeys::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() == QEvent::KeyRelease) {
        const auto *key = static_cast<QKeyEvent *>(event);
        m_releasedKey = key->key();
        m_releaseTime = key->timestamp();
    } else if (event->type() == QEvent::ShortcutOverride) {
        const auto *key = static_cast<QKeyEvent *>(event);
        m_isRepeat = key->timestamp() != 0 && key->timestamp() == m_releaseTime &&
                     key->key() == m_releasedKey;
    }
    return event->type() == QEvent::Shortcut && m_isRepeat &&
           !object->property("autoRepeat").toBool();
}
