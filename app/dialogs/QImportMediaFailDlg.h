#pragma once

#include "QVXStandardDialog.h"

class QLabel;
class QVXTextEdit;
class QVXWidget;

/// Tells that a file could not be opened, with its path to copy.
class QImportMediaFailDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QImportMediaFailDlg(QWidget *parent = nullptr);

    void setFailedPath(const QString &path);

    void resetControlLocation() override;

private:
    void Init();
    void InitCtrl();

    QVXWidget *m_icon;
    QLabel *m_message;
    QVXBaseButton *m_ok;
    QVXTextEdit *m_path;
};
