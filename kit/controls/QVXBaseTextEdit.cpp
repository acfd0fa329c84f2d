#include "QVXBaseTextEdit.h"

#include "FieldKeys.h"

#include <QKeyEvent>
#include <QMimeData>

QVXBaseTextEdit::QVXBaseTextEdit(QWidget *parent)
    : QTextEdit(parent)
{
}

QString QVXBaseTextEdit::plainText(QString raw)
{
    raw.replace(QChar::ParagraphSeparator, QLatin1Char('\n'));
    raw.replace(QChar::LineSeparator, QLatin1Char('\n'));
    return raw;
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

QMimeData *QVXBaseTextEdit::createMimeDataFromSelection() const
{
    auto *data = new QMimeData;
    data->setText(plainText(textCursor().selectedText()));
    return data;
}
