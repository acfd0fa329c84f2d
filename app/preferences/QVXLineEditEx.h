#pragma once

#include "QVXLineEdit.h"

/// A field that shows the key pressed in it with its modifiers, in place of a text.
class QVXLineEditEx : public QVXLineEdit
{
    Q_OBJECT

public:
    explicit QVXLineEditEx(QWidget *parent = nullptr);

    void showShortcut(Qt::Key key, Qt::KeyboardModifiers modifiers);

signals:
    void emitShortcutChange(Qt::Key key, Qt::KeyboardModifiers modifiers);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    QString m_shown;
};
