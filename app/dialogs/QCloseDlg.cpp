#include "QCloseDlg.h"

#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXRadioButton.h"

QCloseDlg::QCloseDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_minimise(new QVXRadioButton(this))
    , m_exit(new QVXRadioButton(this))
    , m_noReminder(new QVXCheckBox(this))
    , m_ok(new QVXBaseButton(this))
{
    Init();
    InitCtrl();
}

void QCloseDlg::Init()
{
    QInitCtrlStyle::InitBg2(this);
    setFixedSize(322, 172);
}

void QCloseDlg::InitCtrl()
{
    addClosingBtn();
    QInitCtrlStyle::InitRadio(m_minimise);
    m_minimise->setText(tr("Minimize to Tray"));
    QInitCtrlStyle::InitRadio(m_exit);
    m_exit->setText(tr("Exit"));
    for (QVXRadioButton *choice : {m_minimise, m_exit})
        connect(choice, &QVXRadioButton::clicked, this, &QCloseDlg::OnClickRadio);

    QInitCtrlStyle::InitVXButton(m_ok, 80, 25);
    m_ok->setText(tr("OK"));
    m_ok->setDefault(true);
    connect(m_ok, &QVXBaseButton::clicked, this, &QDialog::accept);

    QInitCtrlStyle::InitCheckBox(m_noReminder);
    QInitCtrlStyle::InitFont(m_noReminder, 12);
    m_noReminder->setText(tr("Don't show this message again"));
    m_noReminder->resize(190, 40);
}

void QCloseDlg::setSelectCloseRadio(bool exit)
{
    QVXRadioButton *choice = exit ? m_exit : m_minimise;
    choice->setChecked(true);
    choice->setFocus();  // for the arrow keys
}

void QCloseDlg::OnClickRadio()
{
    setSelectCloseRadio(sender() == m_exit);
}

bool QCloseDlg::isCloseDlg() const
{
    return m_exit->isChecked();
}

bool QCloseDlg::isNoShowThisDlg() const
{
    return m_noReminder->isChecked();
}

void QCloseDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_minimise->move(37, (height() - 84 - m_minimise->height() - m_exit->height()) / 2 + 23);
    m_exit->move(m_minimise->x(), m_minimise->geometry().bottom() + 10);
    m_noReminder->move(21, bandTop(m_noReminder));
    m_ok->move(width() - 21 - m_ok->width(), bandTop(m_ok));
}
