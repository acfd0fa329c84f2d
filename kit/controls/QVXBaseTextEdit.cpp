#include "QVXBaseTextEdit.h"

#include "FieldKeys.h"

#include <QKeyEvent>

QVXBaseTextEdit::QVXBaseTextEdit(QWidget *parent)
    : QTextEdit(parent)
{
}

bool QVXBaseTextEdit::event(QEvent *event)
{
    return (!isReadOnly() && FieldKeys::overrideShortcut(event, false)) || QTextEdit::event(event);
}

void QVXBaseTextEdit::keyPressEvent(QKeyEvent *event)
{
    if (FieldKeys::isRedo(*event) && !isReadOnly())
        redo();
    else
        QTextEdit::keyPressEvent(event);
}

void QVXBaseTextEdit::focusInEvent(QFocusEvent *event)
{
    QTextEdit::focusInEvent(event);
    emit emitStartEditing();
}

void QVXBaseTextEdit::focusOutEvent(QFocusEvent *event)
{
    QTextEdit::focusOutEvent(event);
    emit editingFinished();
}
