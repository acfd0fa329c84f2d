#include "QMenuBarManager.h"

#include "NewSubtitleShortcut.h"
#include "ProductColors.h"
#include "ProductInfo.h"
#include "QInitCtrlStyle.h"
#include "QVXInitMainWindow.h"
#include "QVXMenu.h"
#include "WorkspaceCommands.h"

#include <QAction>
#include <QCursor>
#include <QMenuBar>
#include <QShortcut>

/// Those of the bar first, in its order.
enum QMenuBarManager::Menu : int {
    FileMenu,
    EditMenu,
    ViewMenu,
    ExportMenu,
    HelpMenu,
    ZoomMenu,
    GoToMenu,
    MenuCount,
    NoMenu
};

enum QMenuBarManager::Item : int {
    OpenFile,
    Preferences,
    Undo,
    Redo,
    Copy,
    Paste,
    Delete,
    NewSubtitle,
    PreviousSubtitle,
    NextSubtitle,
    Split,
    SelectAll,
    DeselectAll,
    FindSubtitle,
    PlayPause,
    FullScreen,
    ZoomIn,
    ZoomOut,
    ZoomToFit,
    ProjectBeginning,
    ProjectEnd,
    ExportFile,
    Help,
    Home,
    Updates,
    About,
    ShowLogs,
    ItemCount,
    Separator
};

struct QMenuBarManager::Entry
{
    Menu menu;
    Item item;
    const char *text = nullptr;
    const char *shortcut = nullptr;
    /// The receiver is the workspace or the main window.
    void (WorkspaceCommands::*command)() = nullptr;
    void (QVXInitMainWindow::*windowCommand)() = nullptr;
    /// Application-wide shortcuts also work in the player's own window, the full screen.
    Qt::ShortcutContext context = Qt::WindowShortcut;
};

namespace {

const char *const kTitles[] = {
    QT_TRANSLATE_NOOP("QMenuBarManager", "File"),
    QT_TRANSLATE_NOOP("QMenuBarManager", "Edit"),
    QT_TRANSLATE_NOOP("QMenuBarManager", "View"),
    QT_TRANSLATE_NOOP("QMenuBarManager", "Export"),
    QT_TRANSLATE_NOOP("QMenuBarManager", "Help"),
    QT_TRANSLATE_NOOP("QMenuBarManager", "Zoom Timeline"),
    QT_TRANSLATE_NOOP("QMenuBarManager", "Go to"),
};

}  // namespace

// clang-format off
const std::vector<QMenuBarManager::Entry> QMenuBarManager::s_entries = {
    {FileMenu, OpenFile, QT_TR_NOOP("Open File"), "Ctrl+O", &WorkspaceCommands::OnActImportMediaFile, nullptr, Qt::ApplicationShortcut},
    {FileMenu, Preferences, QT_TR_NOOP("Preferences"), "Ctrl+Shift+,", nullptr, &QVXInitMainWindow::ActOnPreferDlg, Qt::ApplicationShortcut},

    {EditMenu, Undo, QT_TR_NOOP("Undo"), "Ctrl+Z", &WorkspaceCommands::OnBtnUndo},
    {EditMenu, Redo, QT_TR_NOOP("Redo"), "Ctrl+Y", &WorkspaceCommands::OnbtnRedo},
    {EditMenu, Separator},
    {EditMenu, Copy, QT_TR_NOOP("Copy"), "Ctrl+C", &WorkspaceCommands::OnActCpoyBkChunk},
    {EditMenu, Paste, QT_TR_NOOP("Paste"), "Ctrl+V", &WorkspaceCommands::OnActPasteBkChunk},
    {EditMenu, Separator},
    {EditMenu, Delete, QT_TR_NOOP("Delete"), "Del", &WorkspaceCommands::QnActDeleteBkChunk},
    {EditMenu, Separator},
    {EditMenu, NewSubtitle, QT_TR_NOOP("Create New Subtitle"), nullptr, &WorkspaceCommands::OnActionNewSubtitle},
    {EditMenu, Separator},
    {EditMenu, PreviousSubtitle, QT_TR_NOOP("Previous Subtitle"), "Ctrl+Left", &WorkspaceCommands::OnActionPreSubtitle},
    {EditMenu, NextSubtitle, QT_TR_NOOP("Next Subtitle"), "Ctrl+Right", &WorkspaceCommands::OnActionNextSubtitle},
    {EditMenu, Separator},
    {EditMenu, Split, QT_TR_NOOP("Split"), "Ctrl+B", &WorkspaceCommands::OnActionSplite},
    {EditMenu, Separator},
    {EditMenu, SelectAll, QT_TR_NOOP("Select All"), "Ctrl+A", &WorkspaceCommands::OnActSelectAllBkChunk},
    {EditMenu, DeselectAll, QT_TR_NOOP("Deselect All"), nullptr, &WorkspaceCommands::OnActionDeSelectAll},
    {EditMenu, Separator},
    {EditMenu, FindSubtitle, QT_TR_NOOP("Find Subtitle Blocks"), "Ctrl+F", &WorkspaceCommands::OnActionSearch},

    {ViewMenu, PlayPause, QT_TR_NOOP("Play/Pause"), "Space", &WorkspaceCommands::OnActPlayOrPause, nullptr, Qt::ApplicationShortcut},
    {ViewMenu, FullScreen, QT_TR_NOOP("Full Screen/Restore"), "Alt+Return", &WorkspaceCommands::OnActFullOrRestore, nullptr, Qt::ApplicationShortcut},

    {ZoomMenu, ZoomIn, QT_TR_NOOP("Zoom In"), "Ctrl+=", &WorkspaceCommands::OnBtnAddScale},
    {ZoomMenu, ZoomOut, QT_TR_NOOP("Zoom Out"), "Ctrl+-", &WorkspaceCommands::OnBtnSubScale},
    {ZoomMenu, ZoomToFit, QT_TR_NOOP("Zoom To Fit"), "Shift+Z", &WorkspaceCommands::OnFitTimeline},

    {GoToMenu, ProjectBeginning, QT_TR_NOOP("Project Beginning"), "Shift+Left", &WorkspaceCommands::OnActBeginBkChunk},
    {GoToMenu, ProjectEnd, QT_TR_NOOP("Project End"), "Shift+Right", &WorkspaceCommands::OnActEndBkChunk},

    {ExportMenu, ExportFile, QT_TR_NOOP("Export File"), nullptr, &WorkspaceCommands::OnActExportSubtitleFile},

    {HelpMenu, Help, QT_TR_NOOP("Help"), "F1", nullptr, &QVXInitMainWindow::ActOnHelp},
    {HelpMenu, Separator},
    {HelpMenu, Home, QT_TR_NOOP("Home"), nullptr, nullptr, &QVXInitMainWindow::ActOnHome},
    {HelpMenu, Updates, QT_TR_NOOP("Check for Updates"), nullptr, nullptr, &QVXInitMainWindow::ActOnUpdates},
    {HelpMenu, Separator},
    {HelpMenu, About, QT_TR_NOOP("About"), nullptr, nullptr, &QVXInitMainWindow::ActOnAbout},
    // For the developers: it is there, but the users' menus don't offer it.
    {NoMenu, ShowLogs, QT_TR_NOOP("Show Logs..."), nullptr, nullptr, &QVXInitMainWindow::ActShowLog},
};
// clang-format on

QMenuBarManager::QMenuBarManager(QWidget *parent)
    : QVXWidget(parent)
    , m_menuBar(new QMenuBar(this))
    , m_menus(MenuCount)
    , m_items(ItemCount)
{
    InitMenuBar();
    OnHaveMediaShow(false);
    setBackgrounColor(ProductColors::kBar);
}

void QMenuBarManager::InitMenuBar()
{
    // A desktop's global menu bar would take the menus away, and with them the shortcuts.
    m_menuBar->setNativeMenuBar(false);
    QInitCtrlStyle::InitFont(m_menuBar, 12);
    InitMenuItem();
    const QString bar = ProductColors::kBar.name(QColor::HexArgb);
    const QString ink = ProductColors::kInk.name(QColor::HexArgb);
    const QString blue = ProductColors::kBlue.name(QColor::HexArgb);
    const QString white = ProductColors::kWhite.name(QColor::HexArgb);
    m_menuBar->setStyleSheet(
        QStringLiteral("QMenuBar {background-color:%1;color:%2;}").arg(bar, ink) +
        QStringLiteral("QMenuBar::item:selected {background-color:%1; color:%2;}")
            .arg(blue, white) +
        QStringLiteral("QMenuBar::item:pressed {background-color:%1; color:%2;}").arg(blue, white) +
        // Without a colour of their own, items keep their texts one pixel higher than selected
        // ones.
        QStringLiteral("QMenuBar::item{background-color:%1;Padding: %2 %3px;}")
            .arg(bar)
            .arg(2)
            .arg(16));
    fitToMenus();
}

void QMenuBarManager::InitMenuItem()
{
    InitMenuFile();
    InitMenuEdit();
    InitMenuView();
    InitMenuExport();
    InitMenuHelp();
    // A key held a moment too long would pile up lines and pages, or leave it to chance whether the
    // film plays.
    for (const Item item : {NewSubtitle, Paste, PlayPause, FullScreen, Help})
        m_items[item]->setAutoRepeat(false);
    m_enterShortcut->setAutoRepeat(false);
    retranslateUi();
}

void QMenuBarManager::InitMenuFile()
{
    m_menuBar->addMenu(makeMenu(FileMenu));
}

void QMenuBarManager::InitMenuEdit()
{
    m_menuBar->addMenu(makeMenu(EditMenu));
    setUndoEnable(false);
    setRedoEnable(false);
    m_enterShortcut = new QShortcut(this);
    const auto newSubtitle = NewSubtitleShortcut::read();
    shortcutChange(newSubtitle.key, newSubtitle.modifiers);
}

void QMenuBarManager::InitMenuView()
{
    QVXMenu *view = makeMenu(ViewMenu);
    view->addMenu(makeMenu(ZoomMenu));
    view->addMenu(makeMenu(GoToMenu));
    m_menuBar->addMenu(view);
}

void QMenuBarManager::InitMenuExport()
{
    m_menuBar->addMenu(makeMenu(ExportMenu));
}

void QMenuBarManager::InitMenuHelp()
{
    m_menuBar->addMenu(makeMenu(HelpMenu));
    setItemsEnabled({Help, Home}, !ProductInfo::homeAddress().isEmpty());
    for (const Entry &entry : s_entries) {
        if (entry.menu == NoMenu)
            makeItem(entry);
    }
}

/// With its entries, but without texts.
QVXMenu *QMenuBarManager::makeMenu(Menu menu)
{
    auto *made = new QVXMenu(this);
    QInitCtrlStyle::InitVxMenu(made);
    for (const Entry &entry : s_entries) {
        if (entry.menu != menu)
            continue;
        if (entry.item == Separator)
            made->addSeparator();
        else
            made->addAction(makeItem(entry));
    }
    m_menus[menu] = made;
    return made;
}

QAction *QMenuBarManager::makeItem(const Entry &entry)
{
    auto *action = new QAction(this);
    if (entry.shortcut)
        action->setShortcut(QKeySequence(QLatin1String(entry.shortcut)));
    action->setShortcutContext(entry.context);
    m_items[entry.item] = action;
    return action;
}

void QMenuBarManager::retranslateUi()
{
    for (int menu = 0; menu < MenuCount; ++menu)
        m_menus[menu]->setTitle(tr(kTitles[menu]));
    for (const Entry &entry : s_entries) {
        if (entry.item != Separator)
            m_items[entry.item]->setText(tr(entry.text));
    }
    fitToMenus();
}

void QMenuBarManager::fitToMenus()
{
    m_menuBar->ensurePolished();
    m_menuBar->adjustSize();
    resize(m_menuBar->size());
}

void QMenuBarManager::setMainWindow(QVXInitMainWindow *window)
{
    if (!window)
        return;
    for (const Entry &entry : s_entries) {
        if (entry.windowCommand)
            connect(m_items[entry.item], &QAction::triggered, window, entry.windowCommand);
    }
}

void QMenuBarManager::setMainWgt(WorkspaceCommands *workspace)
{
    if (!workspace)
        return;
    for (const Entry &entry : s_entries) {
        if (entry.command)
            connect(m_items[entry.item], &QAction::triggered, workspace, entry.command);
    }
    connect(m_enterShortcut, &QShortcut::activated, workspace,
            &WorkspaceCommands::OnActionNewSubtitle);
}

void QMenuBarManager::shortcutChange(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    m_isEnterShortcut = key == Qt::Key_Return || key == Qt::Key_Enter;
    const NewSubtitleShortcut shortcut = NewSubtitleShortcut{key, modifiers}.withoutKeypad();
    m_items[NewSubtitle]->setShortcut(shortcut.sequence());
    // Enter lies on the keypad, Return doesn't; the user means both.
    m_enterShortcut->setKey(QKeySequence(static_cast<int>(shortcut.modifiers) | Qt::Key_Enter));
    m_enterShortcut->setEnabled(m_isEnterShortcut);
}

void QMenuBarManager::OnMenu()
{
    constexpr int kLeftOfMouse = 50;
    if (auto *menu = qobject_cast<QMenu *>(sender()))
        menu->popup(QCursor::pos() - QPoint(kLeftOfMouse, 0));
}

void QMenuBarManager::OnHaveMediaShow(bool bHave)
{
    setItemsEnabled({Copy, Paste, PlayPause, FullScreen}, bHave);
    OnHaveSelectedSubtitle(bHave);
}

void QMenuBarManager::OnHaveSelectedSubtitle(bool bSelected)
{
    setItemsEnabled({Delete, NewSubtitle, PreviousSubtitle, NextSubtitle, Split, SelectAll,
                     DeselectAll, FindSubtitle, ExportFile},
                    bSelected);
    // Greying a menu leaves the shortcuts of its entries alive.
    setItemsEnabled({ZoomIn, ZoomOut, ZoomToFit, ProjectBeginning, ProjectEnd}, bSelected);
    m_menus[ZoomMenu]->setEnabled(bSelected);
    m_menus[GoToMenu]->setEnabled(bSelected);
}

void QMenuBarManager::SetIsCanDeleteBkChunk(bool bCan)
{
    setItemsEnabled({Delete}, bCan);
}

void QMenuBarManager::setIsCanExportFile(bool bCan)
{
    setItemsEnabled({ExportFile}, bCan);
}

void QMenuBarManager::setSplit(bool enable)
{
    setItemsEnabled({Split}, enable);
}

void QMenuBarManager::setUndoEnable(bool enable)
{
    setItemsEnabled({Undo}, enable);
}

void QMenuBarManager::setRedoEnable(bool enable)
{
    setItemsEnabled({Redo}, enable);
}

void QMenuBarManager::setItemsEnabled(std::initializer_list<Item> items, bool enable)
{
    for (const Item item : items)
        m_items[item]->setEnabled(enable);
}
