#include "QVXCheckBox.h"

QVXCheckBox::QVXCheckBox(QWidget *parent)
    : PicturedButton(parent)
{
}

void QVXCheckBox::setCheckImage(const QString &checked, const QString &unchecked,
                                const QString &partiallyChecked, bool twoCell)
{
    m_pictures.load(unchecked, partiallyChecked, checked, twoCell);
}
