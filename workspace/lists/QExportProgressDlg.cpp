#include "QExportProgressDlg.h"

#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXBaseProgress.h"
#include "QVXProjectPath.h"

#include <QLabel>

namespace {

constexpr int kSide = 21;
constexpr int kLabelTop = 43;

}  // namespace

QExportProgressDlg::QExportProgressDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_cancel(new QVXBaseButton(this))
    , m_status(new QLabel(this))
    , m_percent(new QLabel(this))
    , m_progress(new QVXBaseProgress(this))
{
    QInitCtrlStyle::InitBg2(this);
    setDlgTitle(tr("Export files"));
    setFixedSize(477, 177);

    QInitCtrlStyle::InitLabel(m_status, 13);
    m_status->setText(tr("Exporting subtitles..."));
    QInitCtrlStyle::InitLabel(m_percent, 13);
    m_progress->setFormat(QString());
    m_progress->setRange(0, 100);
    m_progress->setTopImage(QVXProjectPath::getResourcePath("image/common/slider_top.png"));
    m_progress->setBottomImage(QVXProjectPath::getResourcePath("image/common/slider_bottom.png"));
    QInitCtrlStyle::InitVXButton(m_cancel, 60, 25);
    m_cancel->setText(tr("Cancel"));
    connect(m_cancel, &QVXBaseButton::clicked, this, &QExportProgressDlg::OnBtnCancel);
    OnProgressChange(0);
}

void QExportProgressDlg::OnProgressChange(int progress)
{
    m_progress->setValue(progress);
    m_percent->setText(tr("%1%").arg(progress));
    m_percent->adjustSize();
    m_percent->move(width() - kSide - m_percent->width(), kLabelTop);
}

void QExportProgressDlg::OnBtnCancel()
{
    emit emitStopExport();
}

void QExportProgressDlg::reject()
{
    OnBtnCancel();
}

void QExportProgressDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_status->adjustSize();
    m_status->move(kSide, kLabelTop);
    m_percent->move(width() - kSide - m_percent->width(), kLabelTop);
    m_progress->setGeometry(kSide, (height() - 74) / 2 + 23, width() - 2 * kSide, 20);
    m_cancel->move(width() - kSide - m_cancel->width(), bandTop(m_cancel));
}
