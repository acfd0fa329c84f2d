#pragma once

#include "ProjectLifetime.h"
#include "QVXMainWindow.h"
#include "Ui_MainWindow.h"

#include <QSystemTrayIcon>

#include <memory>

class QAction;
class QMenu;
class QTranslator;
class QVXBaseButton;

/// Frame of the program's main window: background, title, title buttons and what the Help menu
/// offers. A subclass calls `setupUi` and `Init` once, from its constructor, and fills in the steps
/// that are about its product.
class QVXInitMainWindow : public QVXMainWindow,
                          protected Ui::MainWindow,
                          protected virtual ProjectLifetime
{
    Q_OBJECT

public:
    explicit QVXInitMainWindow(QWidget *parent = nullptr);
    ~QVXInitMainWindow() override;

    /// Installed by the next `LangugeChangeSet`.
    void setTranslator(QTranslator *translator);
    /// The window keeps its size from now on.
    void setWindowsFixed();
    /// Shows that one of the maximise and restore buttons that has something to do.
    void resizeShow();

    // The program has neither a tray icon nor an update service to set up.

    void InitSystemTray() {}
    void setIsInitUpdateFramework(bool init) { m_initUpdateFramework = init; }
    virtual void InitUpdateFramework() {}
    /// Loads nothing: the choice of a language is only stored.
    virtual bool setLanguge(QString /*qmFile*/) { return true; }

    void resetControlLocation() override;

public slots:
    void LangugeChangeSet(bool bChange);

    virtual void OnClose();
    virtual void OnMenu();
    virtual void OnMaxSize();
    virtual void OnRestoreSize();
    void OnBtnMax() override;
    virtual void iconActivated(QSystemTrayIcon::ActivationReason reason);

    virtual void ActOnHome();
    virtual void ActOnHelp();
    virtual void ActOnAbout();
    virtual void ActOnPreferDlg() {}
    virtual void ActOnUpdates();
    virtual void ActShowLog();
    virtual void setAutoUpdate(bool bUpdate);

protected:
    virtual void Init();

    // The steps of `Init`, in this order.

    virtual void InitProjectInfo() = 0;
    virtual void InitMessageBox() = 0;
    virtual void InitSize() {}
    virtual QMargins mainTransparentMargins() const = 0;
    virtual void InitLogInfo();
    virtual void InitBtn();
    virtual void InitMenu();
    virtual void InitLanguge() {}
    virtual void retranslateUi();

    /// For a subclass that gives the menu button a menu.
    virtual void InitMainMenuStyle() = 0;

    /// Height of the band by which the window is dragged; the workspace begins below it.
    static int titleBandHeight();

    void changeEvent(QEvent *event) override;

    // Children of the window; null until `InitBtn`.
    QVXBaseButton *m_menuBtn = nullptr;
    QVXBaseButton *m_closeBtn = nullptr;
    QVXBaseButton *m_minBtn = nullptr;
    QVXBaseButton *m_maxBtn = nullptr;
    QVXBaseButton *m_restoreBtn = nullptr;

    QMenu *m_mainMenu = nullptr;  // child of the window; what the menu button opens

private:
    QVXBaseButton *addTitleButton(const char *image);

    std::unique_ptr<QTranslator> m_translator;
    bool m_initUpdateFramework = true;
    QMenu *m_helpMenu = nullptr;
    QAction *m_help = nullptr;
    QAction *m_home = nullptr;
    QAction *m_updates = nullptr;
};
