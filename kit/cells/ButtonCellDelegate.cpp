#include "ButtonCellDelegate.h"

#include "QDelegateControl.h"

bool ButtonCellDelegate::addButtonWidget(QDelegateControl *control)
{
    if (!control)
        return false;
    m_controls.insert(control->column(), control);
    return true;
}

void ButtonCellDelegate::setCheckboxImage(QString unchecked, QString partially, QString checked)
{
    m_checkBox.setImages(unchecked, partially, checked);
}

void ButtonCellDelegate::setCheckboxOffest(int all)
{
    setCheckboxOffest(all, all, all, all);
}

void ButtonCellDelegate::setCheckboxOffest(int left, int top, int right, int bottom)
{
    m_checkBox.setHitMargins({left, top, right, bottom});
}

void ButtonCellDelegate::getCheckboxOffest(int &left, int &top, int &right, int &bottom) const
{
    const QMargins margins = m_checkBox.hitMargins();
    left = margins.left();
    top = margins.top();
    right = margins.right();
    bottom = margins.bottom();
}
