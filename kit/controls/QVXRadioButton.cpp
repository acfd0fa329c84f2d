#include "QVXRadioButton.h"

#include <QEvent>

QVXRadioButton::QVXRadioButton(QWidget *parent)
    : QRadioButton(parent)
    , m_pictures(this, [this] { return QRadioButton::sizeHint(); })
{
}

void QVXRadioButton::setCheckImage(const QString &checked, const QString &unchecked,
                                   bool /*buttonMode*/, bool twoCell)
{
    m_pictures.load(unchecked, QString(), checked, twoCell);
}

void QVXRadioButton::setText(const QString &text)
{
    QRadioButton::setText(text);
    m_pictures.fitOwner();
}

QSize QVXRadioButton::sizeHint() const
{
    return m_pictures.sizeHint();
}

QSize QVXRadioButton::minimumSizeHint() const
{
    return m_pictures.isLoaded() ? m_pictures.sizeHint() : QRadioButton::minimumSizeHint();
}

bool QVXRadioButton::hitButton(const QPoint &position) const
{
    return m_pictures.isLoaded() ? m_pictures.contains(position)
                                 : QRadioButton::hitButton(position);
}

void QVXRadioButton::paintEvent(QPaintEvent *event)
{
    if (m_pictures.isLoaded())
        m_pictures.paint(isChecked() ? Qt::Checked : Qt::Unchecked);
    else
        QRadioButton::paintEvent(event);
}

void QVXRadioButton::changeEvent(QEvent *event)
{
    QRadioButton::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        m_pictures.fitOwner();
}
