#include "QVXTextEdit.h"

#include <QEvent>

QVXTextEdit::QVXTextEdit(QWidget *parent)
    : QWidget(parent)
    , QVXBaseRectImageDraw(this)
    , m_edit(new QVXBaseTextEdit(this))
{
    setFocusProxy(m_edit);
    connect(m_edit, &QTextEdit::textChanged, this,
            [this] { emit textChanged(m_edit->toPlainText()); });
}

void QVXTextEdit::setBackgroundImage(const QString &file)
{
    if (!QVXBaseRectImageDraw::setBackgroundImage(file))
        return;
    m_edit->setFrameShape(QFrame::NoFrame);
    m_edit->setCornerWidget(new QWidget);  // else a grey square between the scroll bars
    // Only this colour is the edit's own: all others still come from the frame.
    QPalette palette;
    palette.setBrush(QPalette::Base, Qt::transparent);
    m_edit->setPalette(palette);
}

void QVXTextEdit::setEditMargins(int left, int top, int right, int bottom)
{
    m_editMargins = QMargins(left, top, right, bottom);
    placeEdit();
}

void QVXTextEdit::placeEdit()
{
    m_edit->setGeometry(rect().marginsRemoved(m_editMargins));
}

void QVXTextEdit::paintEvent(QPaintEvent *event)
{
    QWidget::paintEvent(event);
    QVXBaseRectImageDraw::paintEvent(event);
}

void QVXTextEdit::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    placeEdit();
}

void QVXTextEdit::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    changeEventDraw(event);
}
