#pragma once

#include "QVXStandardDialog.h"

class QLabel;
class QVXCheckBox;
class QVXLineEdit;

/// Asks for a text to find. Each click of a find button is one request; the dialog stays open.
class QSearchSubtitleDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QSearchSubtitleDlg(QWidget *parent = nullptr);

    void resetControlLocation() override;

public slots:
    void OnTextChange(QString text);
    /// In the direction of the button that sent the signal.
    void OnBtnSearch();
    /// Enables both find buttons.
    void OnChkNote();

signals:
    /// `bIgnore`: letters match regardless of their case. `bNext`: forward, else backward.
    void emitSearchSubtitle(QString context, bool bIgnore, bool bNext);

private:
    void initControls();

    QLabel *m_label;
    QVXLineEdit *m_text;
    QVXBaseButton *m_cancel;
    QVXBaseButton *m_next;
    QVXBaseButton *m_previous;
    QVXCheckBox *m_ignoreCase;
};
