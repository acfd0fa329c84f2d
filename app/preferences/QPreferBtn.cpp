#include "QPreferBtn.h"

#include "QBasePreferWgt.h"

QPreferBtn::QPreferBtn(QWidget *parent)
    : QVXBaseButton(parent)
{
}

void QPreferBtn::setPreferWgt(QBasePreferWgt *page, bool)
{
    m_page = page;
    retranslateUi();
}

void QPreferBtn::retranslateUi()
{
    if (!m_page)
        return;
    setText(m_page->getTagName());
    m_page->retranslateUi();
}
