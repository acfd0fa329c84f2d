#pragma once

#include "QVXStandardDialog.h"
#include "SubtitleFileType.h"

class QLabel;
class QToolTipWgt;
class QVXComboBox;
class QVXLineEdit;

/// Asks for name and format before an export.
class QExportFileDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QExportFileDlg(QWidget *parent = nullptr);

    void setFileName(const QString &name);
    /// The name can be empty.
    void getExportFileInfo(QString &name, SubtitleFileType &type) const;

    void resetControlLocation() override;

public slots:
    void OnBtnExport();
    void OnSelectFileFormat(QString format);

private:
    void initControls();

    QLabel *m_nameLabel;
    QLabel *m_formatLabel;
    QVXLineEdit *m_name;
    QVXBaseButton *m_cancel;
    QVXBaseButton *m_export;
    QVXComboBox *m_format;  // each row holds a SubtitleFileType
    QToolTipWgt *m_srtNote;
};
