#include "QPreferencesDlg.h"

#include "ProductColors.h"
#include "QBasePreferWgt.h"
#include "QInitCtrlStyle.h"
#include "QPreferBtn.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXScrollBar.h"

#include <QBoxLayout>
#include <QPainter>
#include <QScrollArea>

QPreferencesDlg::QPreferencesDlg(QWidget *parent)
    : QVXStandardDialog(parent)
{
    setupUi(this);
    Init();
    InitPages();
    InitBtn();
    retranslateUi();
}

void QPreferencesDlg::Init()
{
    QInitCtrlStyle::InitBg1(this);
    const rectSize corner{65, 65};
    setGridViewInfo(corner, corner, corner, corner);
    setFixedSize(488, 481);
    addClosingBtn();
}

void QPreferencesDlg::InitPages()
{
    layout()->setContentsMargins(1, 23, 1, 51);
    layout()->setSpacing(1);

    m_scrollArea->setFrameShape(QFrame::NoFrame);
    m_scrollArea->setFocusPolicy(Qt::NoFocus);
    auto *bar = new QVXScrollBar;
    QInitCtrlStyle::InitVxScrollBar(bar, 2);
    m_scrollArea->setVerticalScrollBar(bar);

    QWidget *contents = m_scrollArea->widget();
    QPalette white = contents->palette();
    white.setColor(QPalette::Window, ProductColors::kWhite);
    contents->setPalette(white);
}

void QPreferencesDlg::InitBtn()
{
    m_reset = new QVXBaseButton(this);
    m_reset->setButtonImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/Menu/btn_left.png"), true);
    m_reset->setTextColor(ProductColors::kInk, ProductColors::kInk, ProductColors::kInk,
                          ProductColors::kGrey);
    m_reset->resize(128, 24);
    QInitCtrlStyle::InitFont(m_reset, 12);

    QInitCtrlStyle::InitVXButton1(m_ok, 75, 24);
    m_ok->setDefault(true);
    QInitCtrlStyle::InitVXButton(m_cancel, 75, 24);
    for (QVXBaseButton *button : {m_reset, m_cancel})
        button->setAutoDefault(true);  // Return presses the one that has the focus

    connect(m_cancel, &QVXBaseButton::clicked, this, &QWidget::close);
    connect(m_ok, &QVXBaseButton::clicked, this, &QPreferencesDlg::OnBtnOk);
    connect(m_reset, &QVXBaseButton::clicked, this, &QPreferencesDlg::OnBtnResetAll);
}

void QPreferencesDlg::retranslateUi()
{
    for (QBasePreferWgt *page : qAsConst(m_pages))
        page->retranslateUi();
    m_cancel->setText(tr("Cancel"));
    m_ok->setText(tr("OK"));
    m_reset->setText(tr("Reset All to Default"));
}

void QPreferencesDlg::addPreferWgt(QBasePreferWgt *page, bool)
{
    if (!page)
        return;
    page->setMinimumSize(width() - 88, page->getWgtHeight());
    m_pageLayout->addWidget(page);
    m_pages.append(page);
    for (QPushButton *button :
         page->findChildren<QPushButton *>(QString(), Qt::FindDirectChildrenOnly))
        button->setAutoDefault(true);

    // The page came last in the order of the tab key; the buttons go behind it again.
    QWidget *last = previousInFocusChain();
    while (last->focusPolicy() == Qt::NoFocus)
        last = last->previousInFocusChain();
    for (QWidget *button : {m_cancel, m_ok, m_reset})
        setTabOrder(last, button);
}

void QPreferencesDlg::addPreferBtn(QPreferBtn *button)
{
    button->setCheckable(true);
    m_buttonRow->addWidget(button);
    m_pageButtons.append(button);
    connect(button, &QPreferBtn::clicked, this, &QPreferencesDlg::OnPreferBtn);
    if (m_pageButtons.size() == 1)
        OnSelectBtn(0);
    else
        button->preferWgt()->hide();
}

void QPreferencesDlg::OnPreferBtn()
{
    OnSelectBtn(m_pageButtons.indexOf(qobject_cast<QPreferBtn *>(sender())));
}

void QPreferencesDlg::OnSelectBtn(int nIndex)
{
    if (nIndex < 0 || nIndex >= m_pageButtons.size())
        return;
    const auto select = [](QPreferBtn *button, bool selected) {
        button->setChecked(selected);
        button->setEnabled(!selected);
        button->preferWgt()->setVisible(selected);
    };
    if (m_currentButton)
        select(m_currentButton, false);
    m_currentButton = m_pageButtons[nIndex];
    select(m_currentButton, true);
}

void QPreferencesDlg::OnBtnOk()
{
    for (QBasePreferWgt *page : qAsConst(m_pages))
        page->saveSetting();
    accept();
}

void QPreferencesDlg::OnBtnResetAll()
{
    const int answer = QVXMessageBox::ShowMessage(
        this, tr("Are you sure to reset all the settings to default?"), QString(),
        QVXMessageBox::HelpIcon, QVXMessageBox::YesNoButtons | QVXMessageBox::FirstIsDefault);
    m_resetAll = answer == QVXMessageBox::YesResult;
    if (!m_resetAll)
        return;
    for (QBasePreferWgt *page : qAsConst(m_pages))
        page->resetDefault();
}

void QPreferencesDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_cancel->move(width() - 21 - m_cancel->width(), bandTop(m_cancel));
    m_ok->move(width() - 37 - m_ok->width() - m_cancel->width(), bandTop(m_ok));
    m_reset->move(20, m_ok->y());
}

void QPreferencesDlg::paintEvent(QPaintEvent *event)
{
    QVXStandardDialog::paintEvent(event);
    QPainter(this).fillRect(QRect(21, m_reset->y() - 14, width() - 42, 2),
                            ProductColors::kDialogRule);
}
