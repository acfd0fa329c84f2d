#include "MainWindow.h"

#include "GeneralWidget.h"
#include "GnomeLogOut.h"
#include "QBaseSubtitleInfo.h"
#include "QCloseDlg.h"
#include "QDialogColseAnimation.h"
#include "QFolderPreferWgt.h"
#include "QInitCtrlStyle.h"
#include "QInitProject.h"
#include "QMainWidget.h"
#include "QMenuBarManager.h"
#include "QPreferencesDlg.h"
#include "QSubtitlePreferWgt.h"
#include "QUiAnyUtiliy.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"
#include "QVXSingleApplication.h"
#include "YesNoSetting.h"
#include "orv_global.h"

#include <QApplication>
#include <QCloseEvent>
#include <QIcon>
#include <QMenuBar>
#include <QScreen>
#include <QSessionManager>
#include <QThread>

namespace {

/// Qt lists three families even where no font is installed.
bool hasSystemFonts()
{
    QStringList families = QUiAnyUtiliy::familieNames(QFontDatabase::Any);
    for (const char *name : {"Monospace", "Sans Serif", "Serif"})
        families.removeAll(QLatin1String(name));
    return !families.isEmpty();
}

}  // namespace

MainWindow::MainWindow(QWidget *parent)
    : QVXInitMainWindow(parent)
{
    setupUi(this);
    setGlobalFunction();
    Init();
    InitMainWgt();
}

void MainWindow::setGlobalFunction()
{
    OrvSetThreadCount(QThread::idealThreadCount() == -1 ? -1 : 0);
    OrvInitialize(1, 1);
    OrvGlobalSetup();
    OrvSetGlobalOption(0);
    OrvSetDataFolder(QVXProjectPath::getAppDataPath(QString(), QString()).toUtf8().constData());
    const int32_t formats[] = {OrvPixelYuv420, OrvPixelBgra};  // those that the video view draws
    OrvSetOutputPixelFormats(formats, 2);
    QApplication::setAttribute(Qt::AA_DontCreateNativeWidgetSiblings);

    QString fontFile = QVXProjectPath::getResourcePath() + QLatin1String("/TDefault.dat");
    QVXProjectPath::formatPath(fontFile);
    QBaseSubtitleInfo::s_defaultFontFile = fontFile;
    if (!hasSystemFonts()) {
        QBaseSubtitleInfo::s_bHaveDefFont = false;
        QFontDatabase::addApplicationFont(fontFile);  // for the letters of the interface
    }
}

void MainWindow::InitProjectInfo()
{
    QInitProject::InitProject(this);
    QInitCtrlStyle::InitProjectStyle();
    QApplication::setWindowIcon(
        QIcon(QVXProjectPath::getResourcePath() + QLatin1String("/image/common/icon128x128.png")));
}

void MainWindow::InitMessageBox()
{
    QInitProject::InitMessageBox();
}

QMargins MainWindow::mainTransparentMargins() const
{
    return {1, 1, 1, 1};
}

void MainWindow::InitMainMenuStyle()
{
    QInitCtrlStyle::InitVxMenu(m_mainMenu);
}

void MainWindow::InitSize()
{
    constexpr int kPanelHeight = 48;
    QSize room = screen()->availableSize();
    if (QGuiApplication::screens().size() > 1)
        room.rheight() -= kPanelHeight;  // Qt only knows panels where there is one screen
    resize(QUiAnyUtiliy::kWindowSize.boundedTo(room));
}

void MainWindow::InitBtn()
{
    QVXInitMainWindow::InitBtn();
    m_closeBtn->setButtonImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/btn_close_main.png"), true);
}

void MainWindow::InitMenu()
{
    QVXInitMainWindow::InitMenu();
    menuBar()->hide();  // the menus in the title band have all of its entries
    m_menus = new QMenuBarManager(this);
    m_menus->setMainWindow(this);
}

void MainWindow::InitMainWgt()
{
    setTransparentW(0, 0, 0, 0);
    m_workspace = new QMainWidget(this);
    m_workspace->setMenuManager(m_menus);

    // Else a log-out would close all windows before it is certain.
    QGuiApplication::setFallbackSessionManagementEnabled(false);
    connect(qApp, &QGuiApplication::commitDataRequest, this, &MainWindow::OnLogOut);
    if (GnomeLogOut::isGnome())
        new GnomeLogOut([this] { return m_workspace->hasUnexportedWork(); }, this);
}

void MainWindow::moveEvent(QMoveEvent *event)
{
    QVXInitMainWindow::moveEvent(event);
    if (m_workspace)
        m_workspace->updateGestureOperatingPos();
}

void MainWindow::changeEvent(QEvent *event)
{
    QVXInitMainWindow::changeEvent(event);
    if (m_workspace)
        m_workspace->updateGestureOperatingPos();
}

void MainWindow::resetControlLocation()
{
    QVXInitMainWindow::resetControlLocation();
    if (m_menus) {
        m_menus->move(200, (22 - m_menus->height()) / 2 + 1);
        setTitleRect(QRect(m_menus->geometry().right() + 1, mainTransparentMargins().top(), 0, 0));
    }
    if (m_workspace)
        m_workspace->setGeometry(
            QRect(QPoint(1, titleBandHeight()), QPoint(width() - 2, height() - 2)));
}

/// The taskbar, the overview and Alt+F4 get what the close button does. That closes the window once
/// all is said.
void MainWindow::closeEvent(QCloseEvent *event)
{
    if (event->spontaneous()) {
        event->ignore();
        QMetaObject::invokeMethod(this, &MainWindow::OnClose, Qt::QueuedConnection);
    }
}

void MainWindow::OnClose()
{
    // Requests can come faster than the question that answers them.
    if (QApplication::activeModalWidget() || QDialogColseAnimation::isRunning(*this))
        return;
    // Else the picture would go on hiding this window, which has the keyboard after a question.
    m_workspace->playExitFullScreen();
    // A minimised window is closed from the taskbar, where minimising it would do nothing.
    bool exit = YesNoSettings::kExitOnClose.isOn() || isMinimized();
    if (YesNoSettings::kAskOnClose.isOn()) {
        QCloseDlg dialog(this);
        dialog.setSelectCloseRadio(exit);
        CenterDlg(dialog);
        if (dialog.exec() != QDialog::Accepted)
            return;
        if (dialog.isNoShowThisDlg())
            YesNoSettings::kAskOnClose.store(false);
        exit = dialog.isCloseDlg();
        YesNoSettings::kExitOnClose.store(exit);
    }
    if (!exit)
        showMinimized();
    else if (m_workspace->isClosingConfirmed())
        OnCloseRelease();
}

/// The window stays open: the user or another program may still cancel the log-out. Otherwise the
/// application gets `QEvent::Quit`.
void MainWindow::OnLogOut(QSessionManager &session)
{
    if (!m_workspace->hasUnexportedWork() || !session.allowsInteraction())
        return;
    // GNOME covers the question with its own, and once that is answered the session ends whatever
    // the programs say. It only heeds one that refuses at once.
    if (GnomeLogOut::isGnome()) {
        session.cancel();
        QMetaObject::invokeMethod(this, &MainWindow::OnLogOutRefused, Qt::QueuedConnection);
    } else if (!isLogOutConfirmed()) {
        session.cancel();
    }
}

/// With the edits given up, the next log-out goes through.
void MainWindow::OnLogOutRefused()
{
    if (isLogOutConfirmed())
        QCoreApplication::quit();
}

bool MainWindow::isLogOutConfirmed()
{
    // Else the picture would hide the question.
    m_workspace->playExitFullScreen();
    QVXSingleApplication::bringToFront(*this);
    return m_workspace->isClosingConfirmed();
}

void MainWindow::OnCloseRelease()
{
    QVXInitMainWindow::OnClose();
}

void MainWindow::ActOnPreferDlg()
{
    QPreferencesDlg dialog(this);
    CenterDlg(dialog);
    auto *general = new GeneralWidget;
    auto *subtitle = new QSubtitlePreferWgt;
    auto *folder = new QFolderPreferWgt;
    dialog.addPreferWgt(general, true);
    dialog.addPreferWgt(subtitle, true);
    dialog.addPreferWgt(folder, true);
    connect(general, &GeneralWidget::sendUpdate, this, &MainWindow::setAutoUpdate);
    connect(general, &GeneralWidget::sendLanguageName, &dialog, &QPreferencesDlg::setLanguge);
    connect(general, &GeneralWidget::emitLangugeChangeSet, this, &MainWindow::LangugeChangeSet);
    connect(subtitle, &QSubtitlePreferWgt::eimtShortcutChange, m_menus,
            &QMenuBarManager::shortcutChange);
    connect(folder, &QFolderPreferWgt::emitPathChange, m_workspace, &QMainWidget::refreshOutPath);
    if (dialog.exec() == QDialog::Accepted)
        LangugeChangeSet(general->getChangeLanguage());
}
