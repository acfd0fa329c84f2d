#include "AskMessageDlg.h"

#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "YesNoSetting.h"

#include <QWindow>

AskMessageDlg::AskMessageDlg(QWidget *parent)
    : QVXMessageBox(parent)
    , m_check(new QVXCheckBox(this))
    , m_ok(new QVXBaseButton(this))
    , m_cancel(new QVXBaseButton(this))
{
    Init();
    InitCtrl();
}

bool AskMessageDlg::isConfirmed(QWidget *parent, const QString &question, const YesNoSetting &asks,
                                const QWidget *asker)
{
    if (!asks.isOn())
        return true;
    AskMessageDlg dialog(parent);
    dialog.setMessage(question);
    dialog.setMessageIcon(HelpIcon);
    dialog.setStrCheck(tr("Don't remind me again."));
    if (asker) {
        dialog.winId();
        dialog.windowHandle()->setTransientParent(asker->windowHandle());
    }
    const bool isConfirmed = dialog.exec() == Accepted;
    if (isConfirmed && dialog.getChecked())
        asks.store(false);
    return isConfirmed;
}

void AskMessageDlg::Init()
{
    QInitCtrlStyle::InitBg2(this);
    setFixedSize(455, 163);
}

void AskMessageDlg::InitCtrl()
{
    QInitCtrlStyle::InitVXButton(m_ok, 66, 25);
    m_ok->setText(tr("OK"));
    m_ok->setDefault(true);
    connect(m_ok, &QVXBaseButton::clicked, this, &QDialog::accept);
    QInitCtrlStyle::InitVXButton(m_cancel, 66, 25);
    m_cancel->setText(tr("Cancel"));
    m_cancel->setAutoDefault(true);
    connect(m_cancel, &QVXBaseButton::clicked, this, &QWidget::close);

    QInitCtrlStyle::InitCheckBox(m_check);
    QInitCtrlStyle::InitFont(m_check, 11);
    m_check->setText(tr("Don't show this message again"));
    m_check->resize(220, 40);
    connect(m_check, &QVXCheckBox::toggled, this, &AskMessageDlg::OnBtnChecked);
}

void AskMessageDlg::setChecked(bool checked)
{
    m_check->setChecked(checked);
}

void AskMessageDlg::setStrCheck(const QString &text)
{
    m_checkText = text;
    m_check->setText(text);
    m_check->resize(270, 40);
    const bool isLong = m_check->fontMetrics().horizontalAdvance(text) > 180;
    m_check->setToolTip(isLong ? text : QString());
}

void AskMessageDlg::resetControlLocation()
{
    QVXMessageBox::resetControlLocation();
    m_check->move(21, bandTop(m_check));
    m_cancel->move(width() - 21 - m_cancel->width(), bandTop(m_cancel));
    m_ok->move(m_cancel->x() - 10 - m_ok->width(), m_cancel->y());
}
