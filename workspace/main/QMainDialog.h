#pragma once

#include "QSubrOutlineDialog.h"

class QMainWidget;

/// The workspace in a dialog, for programs that offer the subtitle editor beside other things. This
/// program's own main window holds the workspace itself.
class QMainDialog : public QSubrOutlineDialog
{
    Q_OBJECT

public:
    explicit QMainDialog(QWidget *parent = nullptr);

    void InitCtrl() override {}
    void resetControlLocation() override;
    void retranslateUi();
    /// `name` as in the program's list of languages; unknown ones count as English.
    void languageChange(const QString &name);
    bool setLanguge(const QString &) { return true; }

protected:
    void moveEvent(QMoveEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void Init();

    QMainWidget *m_workspace = nullptr;
};
