#pragma once

#include "QVXStandardDialog.h"

class QLabel;

/// The box in which a `QToolTipWgt` shows its text. It never takes the keyboard focus.
class ToolTipDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit ToolTipDlg(QWidget *parent = nullptr);

    /// The box takes the size of the text.
    void setText(const QString &text);
    void resetDlg();

private:
    QLabel *m_label;
};
