#include "QVXLineEdit.h"

#include "FieldKeys.h"

#include <QKeyEvent>

QVXLineEdit::QVXLineEdit(QWidget *parent)
    : QLineEdit(parent)
    , QVXBaseRectImageDraw(this)
{
    setTextDrawable(false);  // Qt draws it
}

void QVXLineEdit::setBackgroundImage(const QString &file)
{
    if (!QVXBaseRectImageDraw::setBackgroundImage(file))
        return;
    // Not by a style sheet: callers copy the palette, change a colour and set it back.
    QPalette palette = this->palette();
    palette.setBrush(QPalette::Base, Qt::transparent);
    QLineEdit::setPalette(palette);
    setFrame(false);
    setTextMargins(3, 0, 2, 0);
}

void QVXLineEdit::setPalette(const QPalette &palette)
{
    QPalette complete = palette;
    for (const auto group : {QPalette::Active, QPalette::Inactive, QPalette::Disabled})
        complete.setBrush(group, QPalette::PlaceholderText, palette.brush(group, QPalette::Text));
    QLineEdit::setPalette(complete);
}

void QVXLineEdit::setAlignment(Qt::Alignment alignment)
{
    QLineEdit::setAlignment(alignment);
    QVXBaseRectImageDraw::setAlignment(alignment);
}

bool QVXLineEdit::event(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride && isReadOnly()) {
        auto &key = *static_cast<QKeyEvent *>(event);
        FieldKeys::ignoreAltGr(key);
        // Who types here means this text, though it can't be changed.
        if (FieldKeys::isTyping(key)) {
            key.accept();
            return true;
        }
    }
    return (!isReadOnly() && FieldKeys::overrideShortcut(event, true)) || QLineEdit::event(event);
}

void QVXLineEdit::keyPressEvent(QKeyEvent *event)
{
    if (FieldKeys::isReturn(*event))
        FieldKeys::ignoreAltGr(*event);  // a dialog presses its button only for the bare key
    if (FieldKeys::isRedo(*event) && !isReadOnly())
        redo();
    else
        QLineEdit::keyPressEvent(event);
}

void QVXLineEdit::paintEvent(QPaintEvent *event)
{
    QVXBaseRectImageDraw::paintEvent(event);
    QLineEdit::paintEvent(event);
}

void QVXLineEdit::mousePressEvent(QMouseEvent *event)
{
    QLineEdit::mousePressEvent(event);
    mousePressEventDraw(event);
}

void QVXLineEdit::mouseReleaseEvent(QMouseEvent *event)
{
    QLineEdit::mouseReleaseEvent(event);
    mouseReleaseEventDraw(event);
}

void QVXLineEdit::enterEvent(QEvent *event)
{
    QLineEdit::enterEvent(event);
    enterEventDraw(event);
}

void QVXLineEdit::leaveEvent(QEvent *event)
{
    QLineEdit::leaveEvent(event);
    leaveEventDraw(event);
}

void QVXLineEdit::changeEvent(QEvent *event)
{
    QLineEdit::changeEvent(event);
    changeEventDraw(event);
}
