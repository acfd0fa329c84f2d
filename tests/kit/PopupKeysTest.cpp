#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include "PopupKeys.h"
#include "QVXComboBox.h"
#include "QVXLineEdit.h"
#include "QVXMenu.h"
#include "QVXSDComboBox.h"

#include <QCompleter>
#include <QKeyEvent>
#include <QMenuBar>
#include <QShortcut>
#include <QTest>
#include <QWindow>

#include <memory>

namespace {

/// Notes its shortcuts, of which some hold in all windows, and the keys that its controls leave.
class NotingWidget : public QWidget
{
public:
    explicit NotingWidget(QWidget *parent)
        : QWidget(parent)
    {
        addShortcuts({"Return", "Del", "Ctrl+Z"}, Qt::WindowShortcut);
        addShortcuts({"Space", "Ctrl+O"}, Qt::ApplicationShortcut);
    }

    QStringList notes;

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        notes << QKeySequence(event->key()).toString();
    }

private:
    void addShortcuts(const QStringList &keys, Qt::ShortcutContext context)
    {
        for (const QString &key : keys) {
            auto *shortcut = new QShortcut(QKeySequence(key), this);
            shortcut->setContext(context);
            connect(shortcut, &QShortcut::activated, this, [this, key] { notes << key; });
        }
    }
};

}  // namespace

/// The keys of open lists and menus, from a real keyboard.
class PopupKeysTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Without a frame it stands where it is put, and the pointer finds it at once.
        m_window = std::make_unique<QWidget>(nullptr, Qt::Window | Qt::FramelessWindowHint);
        m_window->setGeometry(200, 200, 400, 300);
        auto *menu = new QVXMenu("Menu", m_window.get());
        menu->addAction("First");
        menu->addAction("Second");
        auto *menus = new QMenuBar(m_window.get());
        menus->addMenu(menu);
        menus->setGeometry(0, 0, 400, 30);

        m_workspace = new NotingWidget(m_window.get());
        m_workspace->setGeometry(0, 30, 400, 270);
        m_workspace->setFocusPolicy(Qt::ClickFocus);
        auto *simple = new QVXSDComboBox(m_workspace);
        auto *editable = new QVXSDComboBox(m_workspace);
        auto *widgets = new QVXComboBox(m_workspace);
        editable->setEditable(true);
        int y = 10;
        for (DrawnComboBox *box :
             std::initializer_list<DrawnComboBox *>{simple, editable, widgets}) {
            box->addItems({"One", "Two", "Three"});
            box->setGeometry(20, y, 100, 22);
            y += 40;
        }
        m_line = new QVXLineEdit(m_workspace);
        m_line->setCompleter(new QCompleter({"one", "other"}, m_line));
        m_line->setGeometry(20, y, 100, 22);
        QVERIFY(showActive(m_window.get()));
    }
    void cleanup() { m_window.reset(); }

    void openPopupsKeepTheirKeys_data()
    {
        QTest::addColumn<QPoint>("place");
        QTest::addColumn<int>("button");
        QTest::addColumn<QString>("typed");
        QTest::newRow("menu") << QPoint(20, 10) << 1 << "";
        QTest::newRow("list") << QPoint(110, 51) << 1 << "";
        QTest::newRow("list below a field") << QPoint(110, 91) << 1 << "";
        QTest::newRow("list of widgets") << QPoint(110, 131) << 1 << "";
        QTest::newRow("menu of a field") << QPoint(60, 171) << 3 << "";
        QTest::newRow("proposals") << QPoint(60, 171) << 1 << "o";
    }
    void openPopupsKeepTheirKeys()
    {
        QFETCH(QPoint, place);
        QFETCH(int, button);
        QFETCH(QString, typed);
        for (const char *key :
             {"Return", "Escape", "space", "Down", "t", "Delete", "ctrl+o", "ctrl+z"}) {
            m_line->clear();
            RealInput::click(m_window.get(), place, button);
            if (!typed.isEmpty())
                RealInput::key(typed);
            QTRY_VERIFY(QApplication::activePopupWidget());
            RealInput::key(key);
            RealInput::click(m_window.get(), {300, 250});  // closes what is still open
            RealInput::key("F12");
            QTRY_VERIFY(m_workspace->notes.contains("F12"));
            QVERIFY2(m_workspace->notes.size() == 1, qPrintable(m_workspace->notes.join(' ')));
            m_workspace->notes.clear();
        }
    }

    /// Not every desktop hands the keyboard to the popup.
    void windowBehindMayHaveTheKeyboard()
    {
        RealInput::click(m_window.get(), {110, 51});
        QTRY_VERIFY(QApplication::activePopupWidget());
        const auto pressReturn = [this] {
            for (const auto type : {QEvent::ShortcutOverride, QEvent::KeyPress}) {
                QKeyEvent event(type, Qt::Key_Return, Qt::NoModifier, "\r");
                QApplication::sendEvent(m_window->windowHandle(), &event);
            }
        };
        pressReturn();
        QVERIFY(!QApplication::activePopupWidget());
        QCOMPARE(m_workspace->notes, QStringList());
        pressReturn();
        QCOMPARE(m_workspace->notes, QStringList("Return"));
    }

    /// It counts how long the hand held the button, not how late the program gets to the release.
    void onlyALongPressClosesItsList()
    {
        const auto send = [this](QEvent::Type type, Qt::MouseButtons buttons, ulong time) {
            const QPoint place(110, 51);
            QMouseEvent event(type, place, place, m_window->mapToGlobal(place), Qt::LeftButton,
                              buttons, Qt::NoModifier);
            event.setTimestamp(time);
            QApplication::sendEvent(m_window->windowHandle(), &event);
        };
        for (const bool isLong : {true, false}) {
            send(QEvent::MouseButtonPress, Qt::LeftButton, 1000);
            QVERIFY(QApplication::activePopupWidget());
            QTest::qWait(2 * QApplication::doubleClickInterval());
            send(QEvent::MouseButtonRelease, Qt::NoButton, isLong ? 5000 : 1080);
            QCOMPARE(!QApplication::activePopupWidget(), isLong);
        }
    }

private:
    PopupKeys m_popupKeys;
    std::unique_ptr<QWidget> m_window;
    NotingWidget *m_workspace = nullptr;
    QVXLineEdit *m_line = nullptr;
};

static const RegisterTest<PopupKeysTest> s_registered("slow");

#include "PopupKeysTest.moc"
