#include "QVXCheckBox.h"

#include <QEvent>

QVXCheckBox::QVXCheckBox(QWidget *parent)
    : QCheckBox(parent)
    , m_pictures(this, [this] { return QCheckBox::sizeHint(); })
{
}

void QVXCheckBox::setCheckImage(const QString &checked, const QString &unchecked,
                                const QString &partiallyChecked, bool twoCell)
{
    m_pictures.load(unchecked, partiallyChecked, checked, twoCell);
}

void QVXCheckBox::setText(const QString &text)
{
    QCheckBox::setText(text);
    m_pictures.fitOwner();
}

QSize QVXCheckBox::sizeHint() const
{
    return m_pictures.sizeHint();
}

QSize QVXCheckBox::minimumSizeHint() const
{
    return m_pictures.isLoaded() ? m_pictures.sizeHint() : QCheckBox::minimumSizeHint();
}

bool QVXCheckBox::hitButton(const QPoint &position) const
{
    return m_pictures.isLoaded() ? m_pictures.contains(position) : QCheckBox::hitButton(position);
}

void QVXCheckBox::paintEvent(QPaintEvent *event)
{
    if (m_pictures.isLoaded())
        m_pictures.paint(checkState());
    else
        QCheckBox::paintEvent(event);
}

void QVXCheckBox::changeEvent(QEvent *event)
{
    QCheckBox::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        m_pictures.fitOwner();
}
