#include "QProgressDlg.h"

#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QProgressIndicator.h"
#include "QVXBaseButton.h"

#include <QLabel>

QProgressDlg::QProgressDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_spinner(new QProgressIndicator(this))
    , m_label(new QLabel(this))
    , m_fileName(new QLabel(this))
    , m_cancel(new QVXBaseButton(this))
{
    QInitCtrlStyle::InitBg1(this);
    setDlgTitle(tr("Open File"));
    setFixedSize(477, 177);
    initCtl();
}

void QProgressDlg::initCtl()
{
    QInitCtrlStyle::InitLabel(m_label, 13);
    m_label->setText(tr("Open file:"));
    QInitCtrlStyle::InitLabel(m_fileName, 13);
    m_spinner->setIndicatorPolicy(1);
    m_spinner->setDisplayedWhenStopped(false);
    m_spinner->setColor(ProductColors::kInk);
    m_spinner->startAnimation();
    QInitCtrlStyle::InitVXButton(m_cancel, 60, 25);
    m_cancel->setText(tr("Cancel"));
    connect(m_cancel, &QVXBaseButton::clicked, this, &QProgressDlg::OnCancel);
}

void QProgressDlg::OnCancel()
{
    close();
    emit emitStopOperat();
}

void QProgressDlg::setFileName(const QString &name)
{
    QInitCtrlStyle::InitLabelSize(m_fileName, width() / 2, name, Qt::ElideRight);
    resetControlLocation();
}

void QProgressDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    const auto topOf = [this](const QWidget *control) {
        return (height() - 74) / 2 - control->height() / 2 + 23;
    };
    m_label->adjustSize();
    m_fileName->adjustSize();
    m_label->move(21, topOf(m_label));
    m_fileName->move(m_label->x() + m_label->width() + 4, m_label->y());
    m_spinner->move(width() - 21 - m_spinner->width(), topOf(m_spinner));
    m_cancel->move(width() - 21 - m_cancel->width(), bandTop(m_cancel));
}
