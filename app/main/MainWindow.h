#pragma once

#include "QVXInitMainWindow.h"

class QMainWidget;
class QMenuBarManager;
class QSessionManager;

/// The program's window: title band with the menus, the workspace below it, and what happens when
/// it is closed.
class MainWindow : public QVXInitMainWindow
{
    Q_OBJECT

public:
    explicit MainWindow(QWidget *parent = nullptr);

    /// Sets up the media library and looks for the default font of subtitles.
    static void setGlobalFunction();

    void resetControlLocation() override;

public slots:
    void OnClose() override;
    void ActOnPreferDlg() override;
    /// Fades the window out and closes it, without a question.
    void OnCloseRelease();

protected:
    void InitProjectInfo() override;
    void InitMessageBox() override;
    QMargins mainTransparentMargins() const override;
    void InitMainMenuStyle() override;
    void InitSize() override;
    void InitBtn() override;
    void InitMenu() override;
    void moveEvent(QMoveEvent *event) override;
    void changeEvent(QEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void InitMainWgt();
    void OnLogOut(QSessionManager &session);
    void OnLogOutRefused();
    bool isLogOutConfirmed();

    QMenuBarManager *m_menus = nullptr;
    QMainWidget *m_workspace = nullptr;
};
