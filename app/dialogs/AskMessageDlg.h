#pragma once

#include "QVXMessageBox.h"

class QVXCheckBox;
struct YesNoSetting;

/// Question before something is deleted, with a box to be asked no more. `exec` gives 1 for OK and
/// 0 for everything else.
class AskMessageDlg : public QVXMessageBox
{
    Q_OBJECT

public:
    explicit AskMessageDlg(QWidget *parent = nullptr);

    /// Asks, unless the user has switched the question off, and lets it be switched off. It stands
    /// over `parent`, but belongs to the window `asker` if there is one.
    static bool isConfirmed(QWidget *parent, const QString &question, const YesNoSetting &asks,
                            const QWidget *asker = nullptr);

    /// Background and size.
    void Init();

    bool getChecked() const { return m_checked; }
    void setChecked(bool checked);

    QString strCheck() const { return m_checkText; }
    void setStrCheck(const QString &text);

    void resetControlLocation() override;

public slots:
    void OnBtnChecked(bool bCheck) { m_checked = bCheck; }

protected:
    int closeResult() const override { return 0; }

private:
    void InitCtrl();

    QVXCheckBox *m_check;
    QVXBaseButton *m_ok;
    QVXBaseButton *m_cancel;
    QString m_checkText;
    bool m_checked = false;
};
