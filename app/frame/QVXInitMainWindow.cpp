#include "QVXInitMainWindow.h"

#include "ProductInfo.h"
#include "QDialogColseAnimation.h"
#include "QInitProject.h"
#include "QProjectConfig.h"
#include "QUiAnyUtiliy.h"
#include "QUiCommonInterface.h"
#include "QVXAboutDlg.h"
#include "QVXBaseButton.h"
#include "QVXInitStyleManager.h"
#include "QVXProductSetting.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"

#include <QAction>
#include <QCoreApplication>
#include <QCursor>
#include <QDesktopServices>
#include <QEvent>
#include <QMenuBar>
#include <QTranslator>

namespace {

constexpr int kTitleFontSize = 14;

void openProductPage(const QString &pageType)
{
    const QString site = ProductInfo::homeAddress();
    if (!site.isEmpty())
        QDesktopServices::openUrl(ProductInfo::pageAddress(site, pageType));
}

}  // namespace

QVXInitMainWindow::QVXInitMainWindow(QWidget *parent)
    : QVXMainWindow(parent)
{
}

QVXInitMainWindow::~QVXInitMainWindow() = default;

void QVXInitMainWindow::Init()
{
    InitProjectInfo();
    InitMessageBox();

    setWindowFlags(Qt::FramelessWindowHint | Qt::WindowSystemMenuHint |
                   Qt::WindowMinimizeButtonHint);
    setMouseTracking(true);
    if (QWidget *central = QMainWindow::centralWidget())
        central->setMouseTracking(true);  // else the edges below it would not see the mouse
    // The picture is small: one of the window's size would take a good part of the start to read.
    setBackgroundImage(QVXProjectPath::getResourcePath() + QLatin1String("/image/background.png"),
                       true);
    setMinimumSize(QUiAnyUtiliy::kLeastWindowSize);
    InitSize();
    setMoveTopHeight(titleBandHeight());

    const QProjectConfig *config = QProjectConfig::getProjectConfig();
    const QMargins margins = mainTransparentMargins();
    setWindowTitle(config->projectName());
    setTransparentW(margins.left(), margins.top(), margins.right(), margins.bottom());
    setDlgTitle(config->projectName());
    setTitleRect(QRect(margins.left() + 50, margins.top(), 0, 0));
    setAlignment(Qt::AlignCenter);

    QPalette colors = palette();
    colors.setColor(QPalette::WindowText,
                    QVXInitStyleManager::getInstance()->projectPalette().text);
    setPalette(colors);
    QFont titleFont = config->font();
    titleFont.setPixelSize(kTitleFontSize);
    setFont(titleFont);

    InitLogInfo();
    InitBtn();
    InitMenu();
    InitLanguge();
    retranslateUi();
}

int QVXInitMainWindow::titleBandHeight()
{
    const QProjectConfig *config = QProjectConfig::getProjectConfig();
    return config->dlgTop() + config->getTransparentMargins().top();
}

void QVXInitMainWindow::InitLogInfo()
{
    QVXProjectSetting::setLogFilePath(QVXProjectPath::getLogFilePath(QString(), QString()) +
                                      QLatin1String("/log.txt"));
}

QVXBaseButton *QVXInitMainWindow::addTitleButton(const char *image)
{
    auto *button = new QVXBaseButton(this);
    button->setButtonImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/") + QLatin1String(image), true);
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

void QVXInitMainWindow::InitBtn()
{
    m_menuBtn = addTitleButton("btn_menu.png");
    m_closeBtn = addTitleButton("btn_close.png");
    m_minBtn = addTitleButton("btn_min.png");
    m_maxBtn = addTitleButton("btn_max.png");
    m_restoreBtn = addTitleButton("btn_restore.png");
    connect(m_menuBtn, &QVXBaseButton::clicked, this, &QVXInitMainWindow::OnMenu);
    connect(m_closeBtn, &QVXBaseButton::clicked, this, &QVXInitMainWindow::OnClose);
    connect(m_minBtn, &QVXBaseButton::clicked, this, &QWidget::showMinimized);
    connect(m_maxBtn, &QVXBaseButton::clicked, this, &QVXInitMainWindow::OnMaxSize);
    connect(m_restoreBtn, &QVXBaseButton::clicked, this, &QVXInitMainWindow::OnRestoreSize);
    resizeShow();
}

void QVXInitMainWindow::resetControlLocation()
{
    QVXMainWindow::resetControlLocation();
    if (!m_closeBtn)
        return;
    const QMargins margins = mainTransparentMargins();
    const int y = margins.top() + 5;
    m_closeBtn->move(margins.left() + 5, y);
    m_minBtn->move(margins.left() + 25, y);
    m_maxBtn->move(margins.left() + 45, y);
    m_restoreBtn->move(m_maxBtn->pos());
    m_menuBtn->move(margins.left() + 80, y);
    m_menuBtn->hide();
}

void QVXInitMainWindow::resizeShow()
{
    m_maxBtn->setVisible(!isMaxSize());
    m_restoreBtn->setVisible(isMaxSize());
}

void QVXInitMainWindow::InitMenu()
{
    auto *preferences = new QAction(QStringLiteral("Preferences"), this);
    auto *about = new QAction(QStringLiteral("About"), this);
    m_help = new QAction(this);
    m_home = new QAction(this);
    m_updates = new QAction(this);
    connect(preferences, &QAction::triggered, this, &QVXInitMainWindow::ActOnPreferDlg);
    connect(about, &QAction::triggered, this, &QVXInitMainWindow::ActOnAbout);
    connect(m_help, &QAction::triggered, this, &QVXInitMainWindow::ActOnHelp);
    connect(m_home, &QAction::triggered, this, &QVXInitMainWindow::ActOnHome);
    connect(m_updates, &QAction::triggered, this, &QVXInitMainWindow::ActOnUpdates);

    for (QAction *action : {m_help, m_home})
        action->setEnabled(!ProductInfo::homeAddress().isEmpty());
    m_helpMenu = menuBar()->addMenu(QString());
    m_helpMenu->addActions({preferences, about, m_help, m_home});
    m_helpMenu->addSeparator();
    m_helpMenu->addAction(m_updates);
}

void QVXInitMainWindow::retranslateUi()
{
    m_helpMenu->setTitle(tr("Help"));
    m_help->setText(tr("Help"));
    m_home->setText(tr("Home"));
    m_updates->setText(tr("Check for Updates"));

    m_menuBtn->setToolTip(tr("Menu"));
    m_closeBtn->setToolTip(tr("Close"));
    m_minBtn->setToolTip(tr("Minimize"));
    m_maxBtn->setToolTip(tr("Maximize"));
    m_restoreBtn->setToolTip(tr("Restore"));
}

void QVXInitMainWindow::setTranslator(QTranslator *translator)
{
    m_translator.reset(translator);
}

void QVXInitMainWindow::LangugeChangeSet(bool bChange)
{
    if (m_translator) {
        QCoreApplication::removeTranslator(m_translator.get());  // each installation would count
        QCoreApplication::installTranslator(m_translator.get());
    }
    if (bChange)
        InitLanguge();
}

void QVXInitMainWindow::setWindowsFixed()
{
    setStretchPolicy(0);
    m_maxBtn->setEnabled(false);
    m_restoreBtn->setEnabled(false);
}

void QVXInitMainWindow::changeEvent(QEvent *event)
{
    QVXMainWindow::changeEvent(event);
    // The window manager maximises and restores, too.
    if (event->type() == QEvent::WindowStateChange && m_maxBtn)
        resizeShow();
}

void QVXInitMainWindow::OnClose()
{
    QDialogColseAnimation::ColseTransparentAnimation(*this);
}

void QVXInitMainWindow::OnMenu()
{
    constexpr int kLeftOfMouse = 50;
    if (m_mainMenu)
        m_mainMenu->popup(QCursor::pos() - QPoint(kLeftOfMouse, 0));
}

void QVXInitMainWindow::OnMaxSize()
{
    OnBtnMax();
}

void QVXInitMainWindow::OnRestoreSize()
{
    OnBtnMax();
}

void QVXInitMainWindow::OnBtnMax()
{
    QVXMainWindow::OnBtnMax();
    resizeShow();
}

void QVXInitMainWindow::iconActivated(QSystemTrayIcon::ActivationReason reason)
{
    if (reason == QSystemTrayIcon::DoubleClick || reason == QSystemTrayIcon::Trigger)
        showNormal();
}

void QVXInitMainWindow::ActOnHome()
{
    openProductPage(QStringLiteral("home"));
}

void QVXInitMainWindow::ActOnHelp()
{
    openProductPage(QStringLiteral("help"));
}

void QVXInitMainWindow::ActOnAbout()
{
    QVXAboutDlg dialog(this);
    CenterDlg(dialog);
    dialog.exec();
}

void QVXInitMainWindow::ActOnUpdates()
{
    QVXProductSetting::checkForUpdate();
}

void QVXInitMainWindow::ActShowLog()
{
    QUiCommonInterface::showFileInFolder(QVXProjectSetting::getLogFilePath().toStdString());
}

void QVXInitMainWindow::setAutoUpdate(bool bUpdate)
{
    QVXProductSetting::setAutoCheckUpdate(bUpdate);
}
