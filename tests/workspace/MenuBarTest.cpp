#include "ActiveWindow.h"
#include "AppLook.h"
#include "RealInput.h"
#include "RecordingWorkspace.h"
#include "RegisterTest.h"

#include "FieldKeys.h"
#include "QComboBoxEx.h"
#include "QMenuBarManager.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXBaseTextEdit.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXInitMainWindow.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "QVXShortCutItem.h"
#include "QVXShortcutCombined.h"
#include "QVXShortcutXmlConfig.h"
#include "QVXTimeLineWgt.h"

#include <QAction>
#include <QMenu>
#include <QMenuBar>
#include <QTest>

namespace {

/// The frame of the main window; the workspace notes what it is asked for, too.
class RecordingWindow : public QVXInitMainWindow
{
public:
    RecordingWorkspace *workspace = new RecordingWorkspace(this);

    void ActOnPreferDlg() override { workspace->note("preferences"); }
    void ActOnHelp() override { workspace->note("help"); }
    void ActOnHome() override { workspace->note("home"); }
    void ActOnUpdates() override { workspace->note("updates"); }
    void ActOnAbout() override { workspace->note("about"); }

protected:
    void InitProjectInfo() override {}
    void InitMessageBox() override {}
    QMargins mainTransparentMargins() const override { return {}; }
    void InitMainMenuStyle() override {}
};

struct Key
{
    const char *name;  // as X knows it
    const char *call;  // null: no page to open yet
    bool isFieldKey;   // belongs to the field while text is edited
};

const Key kKeys[] = {
    {"ctrl+o", "open", false},        {"ctrl+shift+comma", "preferences", false},
    {"ctrl+z", "undo", true},         {"ctrl+y", "redo", true},
    {"ctrl+c", "copy", true},         {"ctrl+v", "paste", true},
    {"Delete", "delete", true},       {"Return", "new", true},
    {"KP_Enter", "new", true},        {"ctrl+Left", "previous", true},
    {"ctrl+Right", "next", true},     {"ctrl+b", "split", false},
    {"ctrl+a", "select all", true},   {"ctrl+f", "find", false},
    {"space", "play", true},          {"alt+Return", "full screen", false},
    {"ctrl+equal", "zoom in", false}, {"ctrl+minus", "zoom out", false},
    {"shift+z", "zoom to fit", true}, {"shift+Left", "beginning", true},
    {"shift+Right", "end", true},     {"F1", nullptr, false},
};

/// Counts the keys that reach a window, repeated ones as well.
class KeyCount : public QObject
{
public:
    KeyCount() { qApp->installEventFilter(this); }

    int count = 0;

protected:
    bool eventFilter(QObject *object, QEvent *event) override
    {
        count += event->type() == QEvent::ShortcutOverride && object->isWindowType();
        return false;
    }
};

/// "Undo", or "-Undo" while it is disabled; sub-menus after their title.
void describe(const QList<QAction *> &actions, QStringList &texts)
{
    for (const QAction *action : actions) {
        if (action->isSeparator()) {
            texts << "|";
            continue;
        }
        texts << (action->isEnabled() ? "" : "-") + action->text();
        if (action->menu())
            describe(action->menu()->actions(), texts);
    }
}

}  // namespace

/// The menus, and their shortcuts beside the fields that use the same keys.
class MenuBarTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_window);
        m_workspace = m_window.workspace;
        m_workspace->setGeometry(0, 30, 900, 500);
        const auto place = [this](QWidget *widget, const QRect &geometry) {
            widget->setParent(m_workspace);
            widget->setGeometry(geometry);
        };
        place(m_timeline = new QVXTimeLineWgt(0), {0, 200, 900, 300});
        place(m_text = new QVXBaseTextEdit, {0, 0, 200, 100});
        place(m_line = new QVXLineEdit, {220, 0, 200, 22});
        place(m_path = new QVXLineEdit, {580, 0, 200, 22});
        place(m_number = new QVXDoubleSpinBox, {220, 40, 80, 22});
        place(m_time = new QVXDateTimeEdit, {320, 40, 120, 22});
        place(m_combo = new QComboBoxEx, {460, 0, 100, 22});
        place(m_button = new QVXBaseButton, {460, 40, 100, 22});
        m_timeline->setTLShortcutEnabled(false);
        m_time->setDisplayFormat("hh:mm:ss:zzz");
        m_combo->setEditable(true);
        m_combo->setInsertPolicy(QComboBox::NoInsert);
        m_path->setReadOnly(true);
        m_window.resize(900, 530);
    }

    void init()
    {
        m_menus = std::make_unique<QMenuBarManager>(&m_window);
        m_menus->setMainWindow(nullptr);
        m_menus->setMainWgt(nullptr);
        m_menus->setMainWindow(&m_window);
        m_menus->setMainWgt(m_workspace);
        m_menus->show();
        QVERIFY(showActive(&m_window));
        m_workspace->takeCalls();
    }

    void entriesAndTheirStates()
    {
        const QString empty =
            "File Open File Preferences "
            "Edit -Undo -Redo | -Copy -Paste | -Delete | -Create New Subtitle | "
            "-Previous Subtitle -Next Subtitle | -Split | -Select All -Deselect All | "
            "-Find Subtitle Blocks "
            "View -Play/Pause -Full Screen/Restore "
            "-Zoom Timeline -Zoom In -Zoom Out -Zoom To Fit -Go to -Project Beginning -Project End "
            "Export -Export File "
            "Help -Help | -Home Check for Updates | About";
        QCOMPARE(menuTexts(), empty);

        m_menus->OnHaveMediaShow(true);
        QCOMPARE(menuTexts(), QString(empty)
                                  .remove('-')
                                  .replace("Undo Redo", "-Undo -Redo")
                                  .replace("Help Help | Home", "Help -Help | -Home"));

        m_menus->OnHaveSelectedSubtitle(false);
        QString withoutList = empty;
        for (const char *text : {"Copy", "Paste", "Play/Pause", "Full Screen/Restore"})
            withoutList.replace(QString("-") + text, text);
        QCOMPARE(menuTexts(), withoutList);

        m_menus->SetIsCanDeleteBkChunk(true);
        m_menus->setSplit(true);
        m_menus->setIsCanExportFile(true);
        m_menus->setUndoEnable(true);
        m_menus->setRedoEnable(true);
        for (const char *text : {"Delete", "Split", "Export File", "Undo", "Redo"})
            withoutList.replace(QString("-") + text, text);
        QCOMPARE(menuTexts(), withoutList);
    }

    void everyEntryHasItsReceiver()
    {
        enableAll();
        for (QAction *title : m_menus->findChild<QMenuBar *>()->actions())
            triggerAll(*title->menu());
        QCOMPARE(m_workspace->takeCalls().join(' '),
                 QString("open preferences undo redo copy paste delete new previous next split "
                         "select all deselect all find play full screen zoom in zoom out "
                         "zoom to fit beginning end export help home updates about"));
    }

    /// The preferences refuse them for a new line, whose own key is free to be chosen again.
    void takenKeysAreThoseOfTheMenus()
    {
        QStringList inMenus;
        for (const QAction *action : m_menus->findChildren<QAction *>()) {
            if (!action->shortcut().isEmpty() && action->text() != "Create New Subtitle")
                inMenus << action->shortcut().toString();
        }
        const std::unique_ptr<QVXShortcutCombined> list(QVXShortcutXmlConfig::analysisXml(
            QVXProjectPath::getResourcePath("shortcut") + "/shortcutDefault.xml"));
        QVERIFY(list);
        QStringList taken;
        for (int i = 0; i < list->count(); ++i) {
            Qt::Key key;
            Qt::KeyboardModifiers modifiers;
            list->at(i)->getUiKeyAndModifier(key, modifiers);
            taken << QKeySequence(int(modifiers) | key).toString();
        }
        inMenus.sort();
        taken.sort();
        QCOMPARE(taken, inMenus);
    }

    void shortcuts_data()
    {
        QTest::addColumn<QWidget *>("focus");
        QTest::addColumn<bool>("isField");
        QTest::addColumn<bool>("leavesUndo");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<bool>("isAltGrDown");
        const auto row = [](const char *name, QWidget *focus, bool isField, bool leavesUndo = false,
                            const char *typed = "") {
            for (const bool isAltGrDown : {false, true}) {
                QTest::addRow("%s%s", name, isAltGrDown ? ", AltGr" : "")
                    << focus << isField << leavesUndo << typed << isAltGrDown;
            }
        };
        row("timeline", m_timeline->trackViewView(), false);
        row("text", m_text, true);
        row("line", m_line, true);
        row("line that can't be changed", m_path, true, true);
        row("number", m_number, true, true);
        row("number being typed", m_number, true, false, "1");
        row("time", m_time, true, true);
        row("time being typed", m_time, true, false, "1");
        row("editable list", m_combo, true, true);
        row("editable list being typed", m_combo, true, false, "1");
        row("button", m_button, false);
    }
    /// AltGr makes no difference: after a letter that needs it, it is often still down.
    void shortcuts()
    {
        QFETCH(QWidget *, focus);
        QFETCH(bool, isField);
        QFETCH(bool, leavesUndo);
        QFETCH(QString, typed);
        QFETCH(bool, isAltGrDown);
        enableAll();
        focus->setFocus();
        QVERIFY(focus->hasFocus());
        for (QLineEdit *edit : focus->findChildren<QLineEdit *>())
            FieldKeys::forgetTyping(*edit);  // that of the row before
        if (!typed.isEmpty())
            RealInput::key(typed);
        // A field has no use for these keys before something is typed.
        const QStringList steps = leavesUndo ? QStringList{"undo", "redo"} : QStringList();
        QStringList expected;
        for (const Key &key : kKeys) {
            if (key.call && (!isField || !key.isFieldKey || steps.contains(key.call)))
                expected << key.call;
        }
        if (isAltGrDown)
            RealInput::keyDown("ISO_Level3_Shift");
        const QStringList calls = pressAll();
        if (isAltGrDown)
            RealInput::keyUp("ISO_Level3_Shift");
        QCOMPARE(calls, expected);
    }

    void heldKeys_data()
    {
        QTest::addColumn<QString>("call");
        QTest::addColumn<bool>("repeats");
        QTest::newRow("Return") << "new" << false;
        QTest::newRow("KP_Enter") << "new" << false;
        QTest::newRow("ctrl+v") << "paste" << false;
        QTest::newRow("space") << "play" << false;
        QTest::newRow("alt+Return") << "full screen" << false;
        QTest::newRow("ctrl+z") << "undo" << true;
        QTest::newRow("ctrl+Right") << "next" << true;
        QTest::newRow("ctrl+equal") << "zoom in" << true;
    }
    void heldKeys()
    {
        QFETCH(QString, call);
        QFETCH(bool, repeats);
        enableAll();
        m_timeline->trackViewView()->setFocus();
        QCOMPARE(QProcess::execute("xset", {"r", "on", "r", "rate", "100", "50"}), 0);
        const KeyCount keys;
        RealInput::keyDown(QTest::currentDataTag());
        QTRY_VERIFY(keys.count > 20);
        RealInput::keyUp(QTest::currentDataTag());
        QCOMPARE(QProcess::execute("xset", {"r", "off"}), 0);
        RealInput::key("ctrl+o");
        QTRY_VERIFY(m_workspace->calls().contains("open"));
        const int calls = m_workspace->takeCalls().count(call);
        QVERIFY2(repeats ? calls > 15 : calls == 1, qPrintable(QString::number(calls)));
    }

    void fullScreenHasItsOwnWindow()
    {
        enableAll();
        QVXWidget player;
        QVERIFY(showActive(&player));
        QCOMPARE(pressAll().join(" "), QString("open preferences play full screen"));
    }

    void disabledEntriesHaveNoShortcuts()
    {
        m_timeline->trackViewView()->setFocus();
        // Enter asks the workspace in any case, as Return does through its key handler.
        QCOMPARE(pressAll().join(" "), QString("open preferences new"));
    }

    void keyOfNewSubtitle_data()
    {
        QTest::addColumn<int>("key");
        QTest::addColumn<int>("modifiers");
        QTest::addColumn<QString>("shown");
        QTest::addColumn<bool>("isEnter");
        QTest::addColumn<QStringList>("pressed");
        const int keypad = Qt::KeypadModifier;
        const int control = Qt::ControlModifier;
        QTest::newRow("enter") << int(Qt::Key_Enter) << keypad << "Return" << true
                               << QStringList{"Return", "KP_Enter"};
        QTest::newRow("ctrl+return") << int(Qt::Key_Return) << control << "Ctrl+Return" << true
                                     << QStringList{"ctrl+Return", "ctrl+KP_Enter"};
        QTest::newRow("ctrl+enter") << int(Qt::Key_Enter) << (control | keypad) << "Ctrl+Return"
                                    << true << QStringList{"ctrl+Return", "ctrl+KP_Enter"};
        QTest::newRow("letter") << int(Qt::Key_N) << 0 << "N" << false << QStringList{"n"};
        QTest::newRow("none") << 0 << 0 << "" << false << QStringList{};
    }
    void keyOfNewSubtitle()
    {
        QFETCH(int, key);
        QFETCH(int, modifiers);
        QFETCH(QString, shown);
        QFETCH(bool, isEnter);
        QFETCH(QStringList, pressed);
        const auto check = [&] {
            m_menus->OnHaveMediaShow(true);
            QCOMPARE(m_menus->isEnterShortcut(), isEnter);
            QCOMPARE(m_menus->findChild<QMenuBar *>()
                         ->actions()[1]
                         ->menu()
                         ->actions()[8]
                         ->shortcut()
                         .toString(),
                     shown);
            m_timeline->trackViewView()->setFocus();
            for (const QString name : {"Return", "KP_Enter", "ctrl+Return", "ctrl+KP_Enter", "n"}) {
                RealInput::keys({name, "ctrl+f"});
                QTRY_VERIFY(m_workspace->calls().endsWith("find"));
                QCOMPARE(m_workspace->takeCalls().contains("new"), pressed.contains(name));
            }
        };
        m_menus->shortcutChange(static_cast<Qt::Key>(key),
                                static_cast<Qt::KeyboardModifiers>(modifiers));
        check();
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockShortcut_key",
                                        QString::number(key));
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockShortcut_modif",
                                        QString::number(modifiers));
        init();
        check();
    }

private:
    QString menuTexts() const
    {
        QStringList texts;
        describe(m_menus->findChild<QMenuBar *>()->actions(), texts);
        return texts.join(' ');
    }

    static void triggerAll(const QMenu &menu)
    {
        for (QAction *action : menu.actions()) {
            if (action->menu())
                triggerAll(*action->menu());
            else
                action->trigger();
        }
    }

    void enableAll()
    {
        m_menus->OnHaveMediaShow(true);
        m_menus->setUndoEnable(true);
        m_menus->setRedoEnable(true);
    }

    /// The calls that all keys bring about, in the order of the keys.
    QStringList pressAll()
    {
        QStringList names;
        for (const Key &key : kKeys)
            names << key.name;
        // Once more a key that always works: then all others have been dealt with.
        RealInput::keys(names + QStringList("ctrl+o"));
        const auto isOver = [this] {
            return m_workspace->calls().count("open") == 2;
        };
        [&] {
            QTRY_VERIFY(isOver());
        }();
        QStringList calls = m_workspace->takeCalls();
        calls.removeLast();
        return calls;
    }

    RecordingWindow m_window;
    RecordingWorkspace *m_workspace = nullptr;
    std::unique_ptr<QMenuBarManager> m_menus;
    QVXTimeLineWgt *m_timeline = nullptr;
    QVXBaseTextEdit *m_text = nullptr;
    QVXLineEdit *m_line = nullptr;
    QVXLineEdit *m_path = nullptr;
    QVXDoubleSpinBox *m_number = nullptr;
    QVXDateTimeEdit *m_time = nullptr;
    QComboBoxEx *m_combo = nullptr;
    QVXBaseButton *m_button = nullptr;
};

static const RegisterTest<MenuBarTest> s_registered("slow");

#include "MenuBarTest.moc"
