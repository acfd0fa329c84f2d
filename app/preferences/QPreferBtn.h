#pragma once

#include "QVXBaseButton.h"

class QBasePreferWgt;

/// Shows one page of the preferences in place of the others.
class QPreferBtn : public QVXBaseButton
{
    Q_OBJECT

public:
    explicit QPreferBtn(QWidget *parent = nullptr);

    /// The page outlives the button. Its name becomes the button's text. The flag has no effect.
    void setPreferWgt(QBasePreferWgt *page, bool flag);
    QBasePreferWgt *preferWgt() const { return m_page; }

    virtual void retranslateUi();

private:
    QBasePreferWgt *m_page = nullptr;
};
