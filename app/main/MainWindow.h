#pragma once

#include "QVXInitMainWindow.h"

class QMainWidget;
class QMenuBarManager;

/// The program's window: title band with the menus, the workspace below it, and what happens when
/// it is closed.
class MainWindow : public QVXInitMainWindow
{
    Q_OBJECT

public:
    explicit MainWindow(QWidget *parent = nullptr);

    void resetControlLocation() override;

public slots:
    void OnClose() override;
    void ActOnPreferDlg() override;

protected:
    void InitProjectInfo() override;
    void InitMessageBox() override;
    QMargins mainTransparentMargins() const override;
    void InitMainMenuStyle() override;
    void InitSize() override;
    void InitBtn() override;
    void InitMenu() override;

private:
    /// Sets up the media library and looks for the default font of subtitles.
    static void setGlobalFunction();
    void InitMainWgt();

    QMenuBarManager *m_menus = nullptr;
    QMainWidget *m_workspace = nullptr;
};
