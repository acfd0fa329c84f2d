#pragma once

#include "QVXStandardDialog.h"

class QLabel;
class QProgressIndicator;

/// Shows which file is being opened and lets the user give it up.
class QProgressDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QProgressDlg(QWidget *parent = nullptr);

    void setFileName(const QString &name);

    void resetControlLocation() override;

public slots:
    void OnCancel();

signals:
    void emitStopOperat();

private:
    void initCtl();

    QProgressIndicator *m_spinner;
    QLabel *m_label;
    QLabel *m_fileName;
    QVXBaseButton *m_cancel;
};
