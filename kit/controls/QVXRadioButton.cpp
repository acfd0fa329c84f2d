#include "QVXRadioButton.h"

QVXRadioButton::QVXRadioButton(QWidget *parent)
    : PicturedButton(parent)
{
}

void QVXRadioButton::setCheckImage(const QString &checked, const QString &unchecked,
                                   bool /*buttonMode*/, bool twoCell)
{
    m_pictures.load(unchecked, QString(), checked, twoCell);
}
