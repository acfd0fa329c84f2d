#include "PopupKeys.h"

#include <QApplication>

PopupKeys::PopupKeys()
{
    qApp->installEventFilter(this);
}

/// Each key comes to a window twice: to ask whether somebody wants it more than the shortcuts, then
/// as a press. Qt's lists close at the question already, and where the window behind has kept the
/// keyboard, the press would be its. Menus pass on to their bar what they do not know, and there
/// the question is asked again.
bool PopupKeys::eventFilter(QObject *object, QEvent *event)
{
    const bool isOpen = QApplication::activePopupWidget();
    if (event->type() == QEvent::ShortcutOverride) {
        if (object->isWindowType())
            m_isPopupKey = isOpen;
        if (m_isPopupKey)
            event->accept();
    }
    return event->type() == QEvent::KeyPress && object->isWindowType() && m_isPopupKey && !isOpen;
}
