#pragma once

#include "HeldKeys.h"
#include "QVXWidget.h"

#include <initializer_list>
#include <vector>

class QAction;
class QMenuBar;
class QShortcut;
class QVXInitMainWindow;
class QVXMenu;
class WorkspaceCommands;

/// The program's menus with their shortcuts. It stands in the title band of the main window, as
/// large as its menu bar: shortcuts only work while the bar is shown.
class QMenuBarManager : public QVXWidget
{
    Q_OBJECT

public:
    explicit QMenuBarManager(QWidget *parent = nullptr);

    // Once each; null connects nothing. Both outlive the menus or take their connections along.

    void setMainWindow(QVXInitMainWindow *window);
    void setMainWgt(WorkspaceCommands *workspace);

    void retranslateUi();

public slots:
    // Each sets its entries at once, so the latest call decides.

    void OnHaveMediaShow(bool bHave);
    /// Whether a subtitle list is current.
    void OnHaveSelectedSubtitle(bool bSelected);
    /// Whether a block is selected.
    void SetIsCanDeleteBkChunk(bool bCan);
    void setIsCanExportFile(bool bCan);
    void setSplit(bool enable);
    void setUndoEnable(bool enable);
    void setRedoEnable(bool enable);

    /// The user's key for a new subtitle line. Return and Enter always go together.
    void shortcutChange(Qt::Key key, Qt::KeyboardModifiers modifiers);
    /// Whether that key is Return or Enter.
    bool isEnterShortcut() const { return m_isEnterShortcut; }

    /// Opens the menu that sent the signal beside the mouse.
    void OnMenu();

private:
    enum Menu : int;
    enum Item : int;
    struct Entry;
    static const std::vector<Entry> s_entries;

    void InitMenuBar();
    void InitMenuItem();
    void InitMenuFile();
    void InitMenuEdit();
    void InitMenuView();
    void InitMenuExport();
    void InitMenuHelp();
    QVXMenu *makeMenu(Menu menu);
    QAction *makeItem(const Entry &entry);
    void setItemsEnabled(std::initializer_list<Item> items, bool enable);
    void fitToMenus();

    HeldKeys m_heldKeys;
    QMenuBar *m_menuBar;
    std::vector<QVXMenu *> m_menus;        // by Menu
    std::vector<QAction *> m_items;        // by Item
    QShortcut *m_enterShortcut = nullptr;  // the second key of NewSubtitle
    bool m_isEnterShortcut = false;
};
