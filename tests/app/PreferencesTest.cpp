#include "ActiveWindow.h"
#include "AppLook.h"
#include "Gallery.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "OwnerRights.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include "GeneralWidget.h"
#include "QFolderPreferWgt.h"
#include "QPreferBtn.h"
#include "QPreferencesDlg.h"
#include "QSubtitlePreferWgt.h"
#include "QVXCheckBox.h"
#include "QVXComboBox.h"
#include "QVXLineEditEx.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "QVXSpinBox.h"
#include "QVXWidget.h"

#include <QClipboard>
#include <QDir>
#include <QLabel>
#include <QProcess>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QShortcut>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

namespace {

QString settingsFile()
{
    return QVXProjectPath::getAppDataPath({}, {}) + "/ProjectDefaultSetting.xml";
}

QByteArray settings()
{
    QFile file(settingsFile());
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// As another program reads it: "group/@key".
QString stored(const QString &path)
{
    QProcess xmllint;
    xmllint.start("xmllint",
                  {"--xpath", QString("string(/ROOTITEM/%1)").arg(path), settingsFile()});
    xmllint.waitForFinished();
    return QString::fromUtf8(xmllint.readAllStandardOutput()).trimmed();
}

/// Holds while it lives.
struct KeyboardLayout
{
    explicit KeyboardLayout(const QString &name) { QProcess::execute("setxkbmap", {name}); }
    ~KeyboardLayout() { QProcess::execute("setxkbmap", {"us"}); }
};

/// The dialog with its pages, as the main window opens it.
struct Preferences
{
    explicit Preferences(QVXWidget *parent)
        : dialog(parent)
    {
        dialog.addPreferWgt(general, true);
        dialog.addPreferWgt(subtitle, true);
        dialog.addPreferWgt(folder, true);
        parent->CenterDlg(dialog);
        dialog.show();
        QTRY_COMPARE(QApplication::activeWindow(), &dialog);
    }

    QVXLineEditEx *shortcut() const { return subtitle->findChild<QVXLineEditEx *>(); }
    QVXSpinBox *length() const { return subtitle->findChild<QVXSpinBox *>(); }
    QVXCheckBox *update() const { return general->findChild<QVXCheckBox *>(); }
    /// The one that is seen.
    QVXComboBox *close() const
    {
        for (QVXComboBox *box : general->findChildren<QVXComboBox *>()) {
            if (!box->isHidden())
                return box;
        }
        return nullptr;
    }

    QAbstractButton *button(const QString &text) const
    {
        if (QAbstractButton *found = buttonNamed(dialog, text))
            return found;
        qFatal("no button %s", qPrintable(text));
    }
    void click(const QString &text) const { QTest::mouseClick(button(text), Qt::LeftButton); }
    void type(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) const
    {
        QTest::mouseClick(shortcut(), Qt::LeftButton);
        QTest::keyClick(dialog.windowHandle(), key, modifiers);
    }

    QPreferencesDlg dialog;
    GeneralWidget *general = new GeneralWidget;
    QSubtitlePreferWgt *subtitle = new QSubtitlePreferWgt;
    QFolderPreferWgt *folder = new QFolderPreferWgt;
};

}  // namespace

class PreferencesTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_window);
        m_window.setBackgrounColor(QColor(240, 243, 250));
        m_window.setGeometry(100, 100, 600, 560);
        QVERIFY(showActive(&m_window));
    }

    void init() { QFile::remove(settingsFile()); }

    void looksAsDrawn()
    {
        Preferences preferences(&m_window);
        QCOMPARE(preferences.dialog.size(), QSize(488, 481));
        const QList<QPair<QString, QPoint>> places{
            {"Cancel", {392, 443}}, {"OK", {301, 443}}, {"Reset All to Default", {20, 443}}};
        for (const auto &[text, place] : places) {
            for (const QAbstractButton *button : preferences.dialog.findChildren<QPushButton *>()) {
                if (button->text() == text)
                    QCOMPARE(button->pos(), place);
            }
        }
        auto *area = preferences.dialog.findChild<QScrollArea *>();
        QCOMPARE(area->geometry(), QRect(1, 23, 486, 407));
        QVERIFY(!area->verticalScrollBar()->isVisible());
        const QVXComboBox *close = preferences.close();
        constexpr int kBesideText = 8 + 20;  // margin and arrow
        QVERIFY(close->fontMetrics().horizontalAdvance(close->itemText(0)) <=
                close->width() - kBesideText);
        Gallery::keepWindow("preferences", preferences.dialog);
        for (const QWidget *page :
             QList<QWidget *>{preferences.general, preferences.subtitle, preferences.folder}) {
            const auto controls =
                page->findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly);
            for (const QWidget *control : controls) {
                if (!control->isVisible())
                    continue;
                const QByteArray name = QByteArray(page->metaObject()->className()) + ' ' +
                                        control->property("text").toByteArray();
                QVERIFY2(page->rect().contains(control->geometry()), name);
                if (const auto *label = qobject_cast<const QLabel *>(control))
                    QVERIFY2(label->sizeHint().width() <= label->width(), name);
                for (const QWidget *other : controls) {
                    // The folder button covers the border of the path field.
                    const QRect common = other->geometry() & control->geometry();
                    QVERIFY2(other == control || !other->isVisible() || common.width() <= 1, name);
                }
            }
        }
    }

    void nothingIsStoredWithoutAChange()
    {
        Preferences preferences(&m_window);
        QCOMPARE(preferences.shortcut()->text(), QString("Return"));
        QCOMPARE(preferences.length()->value(), 3000);
        QCOMPARE(preferences.close()->currentText(), QString("Exit"));
        preferences.update()->click();
        preferences.update()->click();
        const QByteArray before = settings();
        preferences.click("OK");
        QCOMPARE(preferences.dialog.result(), 1);
        QCOMPARE(settings(), before);
    }

    void changesAreStoredByOkOnly_data()
    {
        QTest::addColumn<QString>("button");
        QTest::newRow("OK") << "OK";
        QTest::newRow("Cancel") << "Cancel";
    }
    void changesAreStoredByOkOnly()
    {
        QFETCH(QString, button);
        Preferences preferences(&m_window);
        const QByteArray before = settings();
        QSignalSpy shortcuts(preferences.subtitle, &QSubtitlePreferWgt::eimtShortcutChange);
        QSignalSpy updates(preferences.general, &GeneralWidget::sendUpdate);
        QSignalSpy paths(preferences.folder, &QFolderPreferWgt::emitPathChange);
        preferences.type(Qt::Key_N, Qt::ControlModifier);
        QCOMPARE(preferences.shortcut()->text(), QString("Ctrl+N"));
        preferences.length()->setValue(1500);
        preferences.update()->click();
        preferences.close()->setCurrentIndex(0);
        preferences.folder->SetOutPath("/tmp//a\\b");
        preferences.click("Reset");
        preferences.click(button);
        if (button == "Cancel") {
            QCOMPARE(settings(), before);
            QCOMPARE(shortcuts.count() + updates.count() + paths.count(), 0);
            return;
        }
        QCOMPARE(stored("SUBTITLE_ITEM/@newBlockShortcut_key"), QString("78"));
        QCOMPARE(stored("SUBTITLE_ITEM/@newBlockShortcut_modif"), QString("67108864"));
        QCOMPARE(stored("SUBTITLE_ITEM/@newBlockLength"), QString("1500"));
        QCOMPARE(stored("UPDATES_ITEM/@bIsAutoUpdate"), QString("Y"));
        QCOMPARE(stored("CLOSE_ITEM/@IsCloseDlg"), QString("N"));
        QCOMPARE(stored("OutPut_path/@path_value"), QString("/tmp/a/b"));
        for (const char *reminder : {"REMIND_CLOSE_ITEM/@IsCloseRemind",
                                     "SUBTITLE_LIST/@isShowRemind", "TIMELINE_WGT/@isShowRemind"})
            QCOMPARE(stored(reminder), QString("Y"));
        QCOMPARE(shortcuts.count(), 1);
        QCOMPARE(updates, QSignalSpy(preferences.general, &GeneralWidget::sendUpdate)
                              << QVariantList{true});
        QCOMPARE(paths.count(), 1);

        // A page reads back what was stored, and finds nothing to store again.
        Preferences again(&m_window);
        QCOMPARE(again.shortcut()->text(), QString("Ctrl+N"));
        QCOMPARE(again.close()->currentText(), QString("Minimize to Tray"));
        QVERIFY(again.update()->isChecked());
        const QByteArray stored = settings();
        again.click("OK");
        QCOMPARE(settings(), stored);
    }

    void returnPressesTheButtonThatHasTheFocus_data()
    {
        QTest::addColumn<QString>("button");
        QTest::addColumn<bool>("staysOpen");
        QTest::newRow("Cancel") << "Cancel" << false;
        QTest::newRow("Reset") << "Reset" << true;
        QTest::newRow("Reset All") << "Reset All to Default" << true;
    }
    void returnPressesTheButtonThatHasTheFocus()
    {
        QFETCH(QString, button);
        Preferences preferences(&m_window);
        preferences.length()->setValue(1500);
        const QByteArray before = settings();
        ModalSteps user({[](QDialog &question) {
            QTest::keyClick(&question, Qt::Key_Escape);
        }});
        QAbstractButton *focused = preferences.button(button);
        const QSignalSpy clicks(focused, &QAbstractButton::clicked);
        focused->setFocus(Qt::TabFocusReason);
        QTest::keyClick(focused, Qt::Key_Return);
        QCOMPARE(clicks.count(), 1);
        QCOMPARE(settings(), before);
        QTEST(preferences.dialog.isVisible(), "staysOpen");
        if (!preferences.dialog.isVisible())
            return;
        // From a field it still means OK.
        preferences.dialog.activateWindow();
        preferences.length()->setFocus();
        QTRY_VERIFY(preferences.length()->hasFocus());
        QTest::keyClick(preferences.length(), Qt::Key_Return);
        QCOMPARE(stored("SUBTITLE_ITEM/@newBlockLength"), QString("1500"));
    }

    void tabKeyFollowsTheEye()
    {
        Preferences preferences(&m_window);
        QList<QWidget *> expected{preferences.update(), preferences.close(),
                                  preferences.button("Reset"), preferences.length(),
                                  preferences.folder->findChild<QLineEdit *>()};
        for (QPushButton *button : preferences.folder->findChildren<QPushButton *>())
            expected << button;
        for (const char *text : {"Reset All to Default", "OK", "Cancel"})
            expected << preferences.button(text);
        QList<QWidget *> reached;
        for (int stop = 0; stop < expected.size(); ++stop) {
            reached << QApplication::focusWidget();
            QTest::keyClick(preferences.dialog.windowHandle(), Qt::Key_Tab);
        }
        QCOMPARE(reached, expected);
        QCOMPARE(QApplication::focusWidget(), expected.first());
    }

    /// Keys by their numbers, since their signs differ: 10 is the first of the digits, 19 the last.
    void shortcutIsWhatItsKeysTrigger_data()
    {
        QTest::addColumn<QString>("layout");
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("shown");
        const auto row = [](const char *name, const char *layout, const char *keys,
                            const char *shown) {
            QTest::newRow(name) << layout << keys << shown;
        };
        row("sign", "us", "shift+10", "!");
        row("sign with Ctrl", "us", "ctrl+shift+10", "Ctrl+Shift+1");
        row("digit that needs Shift", "fr", "shift+10", "1");
        row("letter above another", "it", "shift+34", "É");
        row("capital", "ru", "shift+34", "Shift+Х");
        row("arrow", "us", "alt+Up", "Alt+Up");
        row("AltGr", "de", "ISO_Level3_Shift+26", "");
        row("dead key", "de", "21", "");
        row("modifiers alone", "us", "ctrl+Super_L", "");
    }
    void shortcutIsWhatItsKeysTrigger()
    {
        QFETCH(QString, layout);
        QFETCH(QString, keys);
        QFETCH(QString, shown);
        const KeyboardLayout keyboard(layout);
        Preferences preferences(&m_window);
        QStringList taken;
        QKeySequence first;
        connect(preferences.shortcut(), &QVXLineEditEx::emitShortcutChange, &preferences.dialog,
                [&](Qt::Key key, Qt::KeyboardModifiers modifiers) {
                    taken << preferences.shortcut()->text();
                    if (first.isEmpty())
                        first = QKeySequence(int(modifiers) | key);
                });
        QTest::mouseClick(preferences.shortcut(), Qt::LeftButton);
        RealInput::keys({keys, "F9"});
        QTRY_VERIFY(taken.endsWith("F9"));
        QCOMPARE(taken, shown.isEmpty() ? QStringList{"F9"} : QStringList({shown, "F9"}));
        if (shown.isEmpty())
            return;
        preferences.button("OK")->setFocus();
        const QShortcut shortcut(first, &preferences.dialog);
        const QSignalSpy triggered(&shortcut, &QShortcut::activated);
        RealInput::key(keys);
        QTRY_COMPARE(triggered.count(), 1);
    }

    void takenShortcutIsRefused_data()
    {
        QTest::addColumn<QString>("layout");
        QTest::addColumn<QString>("keys");
        QTest::newRow("undo") << "us"
                              << "ctrl+z";
        QTest::newRow("full screen on the keypad") << "us"
                                                   << "alt+KP_Enter";
        QTest::newRow("zoom on the keypad") << "us"
                                            << "ctrl+KP_Subtract";
        QTest::newRow("preferences") << "us"
                                     << "ctrl+shift+comma";
        QTest::newRow("zoom where = needs Shift") << "de"
                                                  << "ctrl+shift+19";
        QTest::newRow("zoom to fit by another letter") << "ru,us"
                                                       << "shift+52";
    }
    void takenShortcutIsRefused()
    {
        QFETCH(QString, layout);
        QFETCH(QString, keys);
        const KeyboardLayout keyboard(layout);
        Preferences preferences(&m_window);
        ModalSteps user({[](QDialog &dialog) {
            QTest::keyClick(&dialog, Qt::Key_Return);
        }});
        QTest::mouseClick(preferences.shortcut(), Qt::LeftButton);
        RealInput::key(keys);
        QTRY_VERIFY(user.isDone());
        QCOMPARE(preferences.shortcut()->text(), QString("Return"));
        const QByteArray before = settings();
        preferences.click("OK");
        QCOMPARE(settings(), before);
    }

    void shortcutFieldTakesOnlyKeys()
    {
        Preferences preferences(&m_window);
        QVXLineEditEx *field = preferences.shortcut();
        preferences.type(Qt::Key_Shift, Qt::ShiftModifier);
        QCOMPARE(field->text(), QString("Return"));
        QApplication::clipboard()->setText("pasted");
        field->paste();
        QCOMPARE(field->text(), QString("Return"));
        preferences.type(Qt::Key_Escape);
        QCOMPARE(field->text(), QString("Esc"));
        preferences.type(Qt::Key_Return);
        QCOMPARE(field->text(), QString("Return"));
        preferences.type(Qt::Key_CapsLock);
        QCOMPARE(field->text(), QString("CapsLock"));
        QVERIFY(preferences.dialog.isVisible());
    }

    void resetShowsTheDefaults_data()
    {
        QTest::addColumn<int>("answer");
        QTest::newRow("Yes") << int(Qt::Key_Return);
        QTest::newRow("no answer") << int(Qt::Key_Escape);
    }
    void resetShowsTheDefaults()
    {
        QFETCH(int, answer);
        QVXProjectSetting::SetItemValue("CLOSE_ITEM", "IsCloseDlg", "N");
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockShortcut_key", "78");
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockLength", "no number");
        QVXProjectSetting::SetItemValue("OutPut_path", "path_value", "/tmp");
        const QByteArray before = settings();
        Preferences preferences(&m_window);
        QCOMPARE(preferences.length()->value(), 1);
        ModalSteps user({[&](QDialog &dialog) {
            QTest::keyClick(&dialog, static_cast<Qt::Key>(answer));
        }});
        preferences.click("Reset All to Default");
        QVERIFY(user.isDone());
        const bool isReset = answer == Qt::Key_Return;
        QCOMPARE(preferences.dialog.isResetAll(), isReset);
        QCOMPARE(preferences.close()->currentIndex(), isReset ? 1 : 0);
        QCOMPARE(preferences.shortcut()->text(), QString(isReset ? "Return" : "N"));
        QCOMPARE(settings(), before);
        if (!isReset)
            return;
        preferences.click("OK");
        QCOMPARE(stored("CLOSE_ITEM/@IsCloseDlg"), QString("Y"));
        QCOMPARE(stored("SUBTITLE_ITEM/@newBlockShortcut_key"), QString("16777220"));
        QCOMPARE(stored("SUBTITLE_ITEM/@newBlockLength"), QString("3000"));
        QCOMPARE(stored("OutPut_path/@path_value"),
                 QVXProjectPath::getDocumentPath({}, {}) + QString("/Export/"));
    }

    void folderIsChosenInADialog()
    {
        const QTemporaryDir place;
        Preferences preferences(&m_window);
        ModalSteps user({[&](QDialog &dialog) {
            Gallery::keepWindow("folder", dialog);
            auto *name = dialog.findChild<QLineEdit *>();
            name->setText(place.path());
            QTest::keyClick(name, Qt::Key_Return);
        }});
        preferences.folder->OnChangePath();
        QVERIFY(user.isDone());
        QCOMPARE(preferences.folder->findChild<QLineEdit *>()->text(), place.path());
    }

    void writableFolders()
    {
        QTemporaryDir place;
        const auto probe = [](const QString &folder) {
            bool answer = false;
            OwnerRights::use([&] { answer = QBasePreferWgt::isWritableDir(folder); });
            return answer;
        };
        const QString open = place.filePath("open");
        const QString inner = open + "/inner";
        QVERIFY(QDir().mkpath(inner));
        QVERIFY(probe(open));
        QFile::setPermissions(open, QFile::ReadOwner | QFile::ExeOwner);
        QVERIFY(!probe(open));
        QVERIFY(probe(inner));
        QVERIFY(!probe(place.filePath("missing")));

        // Files that bear the names of the probe stay as they are.
        const auto write = [&](const QString &number) {
            QFile file(inner + "/Quorvale Subtitle Editor" + number + ".txt");
            return file.open(QIODevice::WriteOnly) && file.write("mine") == 4;
        };
        QVERIFY(write(""));
        QVERIFY(probe(inner));
        for (int number = 1; number < 100; ++number)
            QVERIFY(write(QString::number(number)));
        QVERIFY(!probe(inner));
        const QFileInfoList files = QDir(inner).entryInfoList(QDir::Files);
        QCOMPARE(files.size(), 100);
        for (const QFileInfo &file : files)
            QCOMPARE(file.size(), qint64(4));
        QFile::setPermissions(open, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }

    void pageButtonsShowOnePage()
    {
        QPreferencesDlg dialog(&m_window);
        QList<QPreferBtn *> buttons;
        for (QBasePreferWgt *page :
             QList<QBasePreferWgt *>{new GeneralWidget, new QSubtitlePreferWgt}) {
            dialog.addPreferWgt(page, true);
            buttons << new QPreferBtn;
            buttons.last()->setPreferWgt(page, true);
            dialog.addPreferBtn(buttons.last());
        }
        dialog.show();
        QCOMPARE(buttons[1]->text(), QString("Subtitle Settings"));
        QVERIFY(buttons[0]->preferWgt()->isVisible());
        QVERIFY(!buttons[1]->preferWgt()->isVisible());
        buttons[1]->click();
        QVERIFY(!buttons[0]->preferWgt()->isVisible());
        QVERIFY(buttons[1]->preferWgt()->isVisible());
        QVERIFY(buttons[0]->isEnabled() && !buttons[1]->isEnabled());
        dialog.OnSelectBtn(7);
        QVERIFY(buttons[1]->isChecked());
    }

private:
    QVXWidget m_window;
};

static const RegisterTest<PreferencesTest> s_registered("asan");

#include "PreferencesTest.moc"
