#pragma once

#include "QVXStandardDialog.h"

class QLabel;
class QVXBaseProgress;

/// Progress of an export. Nothing the user does closes it: whoever shows it decides what giving up
/// means, and ends it with `accept`.
class QExportProgressDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QExportProgressDlg(QWidget *parent = nullptr);

    void resetControlLocation() override;

public slots:
    void OnProgressChange(int progress);
    void OnBtnCancel();
    void reject() override;

signals:
    void emitStopExport();

private:
    QVXBaseButton *m_cancel;
    QLabel *m_status;
    QLabel *m_percent;
    QVXBaseProgress *m_progress;
};
