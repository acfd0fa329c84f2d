#include "AppLook.h"
#include "ListRegistry.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "RealInput.h"
#include "RecordingWorkspace.h"
#include "RegisterTest.h"

#include "AskMessageDlg.h"
#include "QProIndicatorDlg.h"
#include "QSubtitleItemWgt.h"
#include "QSubtitleListDlg.h"
#include "QSubtitleListManager.h"
#include "QTailToolbarWgt.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXLineEdit.h"
#include "QVXProjectSetting.h"

#include <QPushButton>
#include <QScopeGuard>
#include <QScrollArea>
#include <QShortcut>
#include <QSignalSpy>
#include <QTest>

namespace {

QString listNames()
{
    QStringList names;
    for (int i = 0; i < registry()->GetItemCount(); ++i)
        names << registry()->GetItem(i)->getName();
    return names.join(", ");
}

}  // namespace

/// The popup above the list button under a real mouse and keyboard.
class SubtitleListDialogTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_window);
        m_workspace = new RecordingWorkspace(&m_window);
        m_workspace->setGeometry(0, 0, 1000, 500);
        m_bar = new QTailToolbarWgt(m_workspace);
        m_bar->setGeometry(0, 450, 1000, 50);
        m_window.setGeometry(200, 100, 1000, 500);
        m_window.show();
        m_button = static_cast<QVXBaseButton *>(m_bar->childAt(150, 25));
    }

    void init()
    {
        registry()->ClearItems();
        for (const char *name : {"one", "two", "three"})
            registry()->AddSubtitleList({}, -1, name);
        registry()->setCurItem(1);
        m_window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&m_window));
        open();
    }

    void choose_data()
    {
        QTest::addColumn<int>("x");
        QTest::newRow("radio button") << 27;
        QTest::newRow("name") << 50;
        QTest::newRow("beside the name") << 180;
    }
    void choose()
    {
        QFETCH(int, x);
        RealInput::click(row(2), {x, 12});
        QTRY_VERIFY(!m_dialog->isVisible());
        QTRY_COMPARE(m_workspace->calls(), QStringList("list changed"));
        m_workspace->takeCalls();
        QCOMPARE(registry()->getCurItem()->getName(), QString("three"));
        QCOMPARE(m_button->text(), QString("three"));
    }

    /// The first click closes the popup, and the second would press what was behind it.
    void aDoubleClickOnlyChooses()
    {
        QPushButton behind(m_workspace);
        behind.setGeometry(0, 0, 1000, 450);
        behind.show();
        const QSignalSpy clicks(&behind, &QPushButton::clicked);
        // However late the second click comes on a busy machine.
        const auto restore = qScopeGuard([interval = QApplication::doubleClickInterval()] {
            QApplication::setDoubleClickInterval(interval);
        });
        QApplication::setDoubleClickInterval(30000);
        RealInput::click(row(2), {50, 12});
        QTRY_VERIFY(!m_dialog->isVisible());
        QTRY_VERIFY(behind.underMouse());
        RealInput::press();
        RealInput::release();
        QCOMPARE(registry()->getCurItem()->getName(), QString("three"));
        open();
        QCOMPARE(clicks.size(), 0);

        RealInput::click(row(0));
        QTRY_VERIFY(!m_dialog->isVisible());
        RealInput::doubleClick(&behind, {800, 50});
        QTRY_COMPARE(clicks.size(), 2);
    }

    void rename_data()
    {
        QTest::addColumn<QStringList>("keys");
        QTest::addColumn<QString>("name");
        QTest::addColumn<QString>("rowName");
        const QStringList typed{"x", "y"};
        QTest::newRow("Return") << typed + QStringList("Return") << "xy"
                                << "xy";
        QTest::newRow("Escape") << typed + QStringList("Escape") << "two"
                                << "two";
        QTest::newRow("emptied") << QStringList{"BackSpace", "Return"} << "two"
                                 << "two";
        QTest::newRow("blanks") << QStringList{"space", "Return"} << "two"
                                << " ";
    }
    void rename()
    {
        QFETCH(QStringList, keys);
        QFETCH(QString, name);
        QFETCH(QString, rowName);
        startRenaming(1);
        for (const QString &key : keys)
            RealInput::key(key);
        QTRY_VERIFY(field(1)->isReadOnly());
        QVERIFY(m_dialog->isVisible());
        QCOMPARE(row(1)->getName(), rowName);
        QCOMPARE(field(1)->text(), rowName);
        QCOMPARE(listNames(), "one, " + name + ", three");
        QCOMPARE(m_button->text(), name);
    }

    void clickElsewhereKeepsTheName()
    {
        startRenaming(0);
        RealInput::key("x");
        RealInput::click(m_workspace, {800, 50});
        QTRY_VERIFY(!m_dialog->isVisible());
        QCOMPARE(listNames(), QString("x, two, three"));
        QCOMPARE(m_workspace->takeCalls(), QStringList("list renamed"));
    }

    /// Also from shortcuts that hold in all windows.
    void itsKeysAreItsOwn()
    {
        QShortcut play(Qt::Key_Space, m_workspace);
        QShortcut open(Qt::CTRL + Qt::Key_O, m_workspace);
        play.setContext(Qt::ApplicationShortcut);
        open.setContext(Qt::ApplicationShortcut);
        const QSignalSpy played(&play, &QShortcut::activated);
        const QSignalSpy opened(&open, &QShortcut::activated);
        auto *keepAll = m_dialog->findChild<QVXCheckBox *>();
        const bool before = keepAll->isChecked();
        keepAll->setFocus();
        RealInput::keys({"ctrl+o", "space"});
        QTRY_COMPARE(keepAll->isChecked(), !before);
        RealInput::key("space");
        QTRY_COMPARE(keepAll->isChecked(), before);
        QCOMPARE(played.size() + opened.size(), 0);
    }

    void deleteLists()
    {
        // Cancelled first, then confirmed for good.
        ModalSteps user({
            [this](QDialog &dialog) {
                QVERIFY(qobject_cast<AskMessageDlg *>(&dialog));
                QVERIFY(m_dialog->isVisible());
                RealInput::key("Escape");
            },
            [](QDialog &dialog) {
                static_cast<AskMessageDlg &>(dialog).setChecked(true);
                RealInput::key("Return");
            },
        });
        clickDelete(0);
        QTRY_COMPARE(QApplication::activeWindow(), m_dialog);
        QCOMPARE(listNames(), QString("one, two, three"));
        clickDelete(0);
        QTRY_COMPARE(listNames(), QString("two, three"));
        QVERIFY(user.isDone());
        QTRY_COMPARE(m_workspace->calls(), QStringList("list renamed"));
        m_workspace->takeCalls();
        QTRY_COMPARE(QApplication::activeWindow(), m_dialog);
        checkPlace(2);

        // The current one: the workspace shows that it loads another.
        const auto loading = connect(m_bar, &QTailToolbarWgt::emitSubtitleOperat, this,
                                     [this] { QProIndicatorDlg(m_workspace).exec(); });
        const ModalSteps loaded({[](QDialog &dialog) {
            dialog.close();
        }});
        clickDelete(0);
        QTRY_COMPARE(m_workspace->calls(), QStringList("list changed"));
        m_workspace->takeCalls();
        QCOMPARE(listNames(), QString("three"));
        QCOMPARE(m_button->text(), QString("No subtitle"));
        QTRY_COMPARE(QApplication::activeWindow(), m_dialog);
        disconnect(loading);
        checkPlace(1);
        QTRY_COMPARE(m_dialog->findChildren<QSubtitleItemWgt *>().size(), 1);
        clickDelete(0);
        QTRY_VERIFY(!m_dialog->isVisible());
        QCOMPARE(listNames(), QString());
    }

    /// The question cannot be switched off for them, and Return does not delete.
    void unexportedEditsAreAlwaysAskedFor()
    {
        QVXProjectSetting::SetItemValue("SUBTITLE_LIST", "isShowRemind", "N");
        registry()->GetItem(1)->setEdited();
        bool isAnswered = false;
        const auto answer = [&isAnswered](const QStringList &keys) {
            return [&isAnswered, keys](QDialog &question) {
                const QAbstractButton *yes = buttonNamed(question, "Yes");
                QTRY_VERIFY(yes->isEnabled());
                RealInput::keys(keys);
                isAnswered = true;
            };
        };
        const ModalSteps user({answer({"Return"}), answer({"Left", "Return"})});
        clickDelete(1);
        QTRY_VERIFY(isAnswered);
        QTRY_COMPARE(QApplication::activeWindow(), m_dialog);
        QCOMPARE(listNames(), QString("one, two, three"));

        clickDelete(1);
        QTRY_COMPARE(listNames(), QString("one, three"));
        QTRY_COMPARE(QApplication::activeWindow(), m_dialog);
        checkPlace(2);
        clickDelete(1);
        QTRY_COMPARE(listNames(), QString("one"));
    }

    /// When nothing asks, the next list is under the mouse at once.
    void aTripleClickDeletesOneList()
    {
        QVXProjectSetting::SetItemValue("SUBTITLE_LIST", "isShowRemind", "N");
        const QWidget *bin = deleteButton(1);
        const QPoint place = bin->mapTo(m_dialog, bin->rect().center());
        const auto click = [this, place] {
            QTest::mouseClick(m_dialog->windowHandle(), Qt::LeftButton, {}, place);
        };
        click();
        QCOMPARE(listNames(), QString("one, three"));
        click();
        click();
        QCOMPARE(listNames(), QString("one, three"));
        QVERIFY(m_dialog->isVisible());
        QTRY_VERIFY(row(1)->isEnabled());
        click();
        QCOMPARE(listNames(), QString("one"));
    }

    /// Even before the popup has the keyboard again.
    void clickElsewhereAfterADeletion()
    {
        const ModalSteps user({[](QDialog &) {
            RealInput::key("Return");
        }});
        clickDelete(0);
        QTRY_COMPARE(listNames(), QString("two, three"));
        RealInput::click(m_workspace, {800, 50});
        QTRY_VERIFY(!m_dialog->isVisible());
        QTRY_COMPARE(QApplication::activeWindow(), &m_window);
    }

    void currentListIsInSight()
    {
        for (int i = 0; i < 20; ++i)
            registry()->AddSubtitleList({}, -1, "more");
        registry()->setCurItem(18);
        RealInput::click(m_workspace, {800, 50});
        QTRY_VERIFY(!m_dialog->isVisible());
        open();
        QCOMPARE(m_dialog->height(), 300);
        const QWidget *view = m_dialog->findChild<QScrollArea *>()->viewport();
        const QRect place(row(18)->mapTo(m_dialog, QPoint()), row(18)->size());
        QVERIFY(QRect(view->mapTo(m_dialog, QPoint()), view->size()).contains(place));
    }

    void cleanup()
    {
        m_dialog->close();
        m_workspace->takeCalls();
        QVXProjectSetting::SetItemValue("SUBTITLE_LIST", "isShowRemind", "Y");
    }

private:
    void open()
    {
        m_workspace->takeCalls();
        RealInput::click(m_button);
        QTRY_COMPARE(m_workspace->calls(), QStringList("save lists"));
        m_workspace->takeCalls();
        m_dialog = m_bar->findChild<QSubtitleListDlg *>();
        QTRY_COMPARE(QApplication::activeWindow(), m_dialog);
    }

    QSubtitleItemWgt *row(int index) const
    {
        for (auto *row : m_dialog->findChildren<QSubtitleItemWgt *>()) {
            if (row->getIndex() == index && row->isVisibleTo(m_dialog))
                return row;
        }
        return nullptr;
    }
    QVXLineEdit *field(int index) const { return row(index)->findChild<QVXLineEdit *>(); }

    void startRenaming(int index)
    {
        QVXBaseButton *rename = row(index)->findChildren<QVXBaseButton *>().at(0);
        QVERIFY(!rename->isVisible());
        RealInput::moveTo(row(index));
        QTRY_VERIFY(rename->isVisible());
        RealInput::click(rename);
        QTRY_VERIFY(field(index)->hasFocus());
        QCOMPARE(field(index)->selectedText(), row(index)->getName());
    }

    QWidget *deleteButton(int index) const
    {
        return row(index)->findChildren<QVXBaseButton *>().at(1);
    }
    void clickDelete(int index)
    {
        QTRY_VERIFY(row(index)->isEnabled());
        RealInput::click(deleteButton(index));
    }

    void checkPlace(int rows) const
    {
        QCOMPARE(m_dialog->height(), rows * 26 + 90);
        QTRY_COMPARE(m_dialog->mapToGlobal({0, m_dialog->height()}), m_button->mapToGlobal({0, 0}));
    }

    QVXWidget m_window;
    RecordingWorkspace *m_workspace = nullptr;
    QTailToolbarWgt *m_bar = nullptr;
    QVXBaseButton *m_button = nullptr;
    QSubtitleListDlg *m_dialog = nullptr;
};

static const RegisterTest<SubtitleListDialogTest> s_registered;

#include "SubtitleListDialogTest.moc"
