#include "QComboBoxEx.h"

#include "FieldKeys.h"

#include <QKeyEvent>
#include <QLineEdit>

QComboBoxEx::QComboBoxEx(QWidget *parent)
    : QVXSDComboBox(parent)
{
}

bool QComboBoxEx::isTextEditable() const
{
    return lineEdit() && !lineEdit()->isReadOnly();
}

bool QComboBoxEx::event(QEvent *event)
{
    if (FieldKeys::isForeignUndo(*event, lineEdit()))
        return false;
    return FieldKeys::overrideShortcut(event, true) || QVXSDComboBox::event(event);
}

void QComboBoxEx::keyPressEvent(QKeyEvent *event)
{
    if (isTextEditable() && FieldKeys::isRedo(*event)) {
        lineEdit()->redo();
        return;
    }
    QVXSDComboBox::keyPressEvent(event);
    // Qt passes these on, and a dialog would press its default button.
    if (FieldKeys::isReturn(*event))
        event->accept();
}
