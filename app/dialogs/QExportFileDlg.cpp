#include "QExportFileDlg.h"

#include "PlaceBeside.h"
#include "QInitCtrlStyle.h"
#include "QToolTipWgt.h"
#include "QVXBaseButton.h"
#include "QVXComboBox.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"

#include <QLabel>

#include <algorithm>

namespace {

const QString kSrt = QStringLiteral("SRT");

}  // namespace

QExportFileDlg::QExportFileDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_nameLabel(new QLabel(this))
    , m_formatLabel(new QLabel(this))
    , m_name(new QVXLineEdit(this))
    , m_cancel(new QVXBaseButton(this))
    , m_export(new QVXBaseButton(this))
    , m_format(new QVXComboBox(this))
    , m_srtNote(new QToolTipWgt(this))
{
    QInitCtrlStyle::InitBg2(this);
    addClosingBtn();
    initControls();

    connect(m_cancel, &QVXBaseButton::clicked, this, &QWidget::close);
    connect(m_export, &QVXBaseButton::clicked, this, &QExportFileDlg::OnBtnExport);
    connect(m_format, &QComboBox::currentTextChanged, this, &QExportFileDlg::OnSelectFileFormat);

    setDlgTitle(tr("Export"));
    setFixedSize(437, 179);
}

void QExportFileDlg::initControls()
{
    QInitCtrlStyle::InitLabel(m_nameLabel, 13);
    QInitCtrlStyle::InitLabel(m_formatLabel, 13);
    QInitCtrlStyle::InitVXCombox1(m_format, 80, 22);
    QInitCtrlStyle::InitLineEdit(m_name, 253, 22);
    QInitCtrlStyle::InitVXButton(m_cancel, 75, 24);
    QInitCtrlStyle::InitVXButton1(m_export, 75, 24);

    m_nameLabel->setText(tr("File Name:"));
    m_formatLabel->setText(tr("Subtitle Format:"));
    m_cancel->setText(tr("Cancel"));
    m_export->setText(tr("Export"));
    m_format->addItem(kSrt, SUBTITLE_SRT);
    m_format->addItem(QStringLiteral("ASS"), SUBTITLE_ASS);
    m_format->setCurrentIndex(0);

    m_srtNote->setBackgroundImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/Toolbar/tip_export.png"), true);
    m_srtNote->setToolTipText(tr("SRT subtitles don't\nretain text styles."));

    m_export->setDefault(true);
    m_cancel->setAutoDefault(true);
    setTabOrder(m_name, m_format);
    setTabOrder(m_format, m_export);
    setTabOrder(m_export, m_cancel);
}

void QExportFileDlg::setFileName(const QString &name)
{
    m_name->setText(name);
    m_name->selectAll();
}

void QExportFileDlg::getExportFileInfo(QString &name, SubtitleFileType &type) const
{
    name = m_name->text().trimmed();
    type = static_cast<SubtitleFileType>(m_format->currentData().toInt());
}

void QExportFileDlg::OnBtnExport()
{
    accept();
}

void QExportFileDlg::OnSelectFileFormat(QString format)
{
    m_srtNote->setVisible(format == kSrt);
}

void QExportFileDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_cancel->move(width() - 20 - m_cancel->width(), bandTop(m_cancel));
    m_export->move(m_cancel->x() - 10 - m_export->width(), m_cancel->y());

    m_nameLabel->adjustSize();
    m_formatLabel->adjustSize();
    m_nameLabel->move(31, 43);
    m_formatLabel->move(31, m_nameLabel->geometry().bottom() + 20);

    const int left =
        std::max(m_nameLabel->geometry().right(), m_formatLabel->geometry().right()) + 10;
    placeBeside(m_nameLabel, m_name, left);
    placeBeside(m_formatLabel, m_format, left);
    placeBeside(m_format, m_srtNote, m_format->geometry().right() + 5);
}
