#pragma once

#include <QObject>

/// While it lives, the keys of an open list or menu are its own: no shortcut sees them, nor does
/// the window behind when such a key has closed the popup. One object serves the whole application.
class PopupKeys : public QObject
{
    Q_OBJECT

public:
    PopupKeys();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    bool m_isPopupKey = false;  // of the key that was pressed last
};
