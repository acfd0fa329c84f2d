#include "ActiveWindow.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "WindowDrag.h"

#include "MainWindow.h"
#include "ProductInfo.h"
#include "QBaseSubtitleInfo.h"
#include "QCloseDlg.h"
#include "QMainWidget.h"
#include "QMenuBarManager.h"
#include "QPlayAreaWgt.h"
#include "QProjectConfig.h"
#include "QSubtitleListManager.h"
#include "QVXAboutDlg.h"
#include "QVXBaseButton.h"
#include "QVXLineEditEx.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"

#include <QDesktopServices>
#include <QFile>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QSignalSpy>
#include <QTest>
#include <QUrl>

namespace {

QVXBaseButton *titleButton(const MainWindow &window, const QString &toolTip)
{
    return buttonNamed<QVXBaseButton>(window, toolTip, Qt::FindDirectChildrenOnly);
}

/// By its text; the close button has none.
void click(const QDialog &dialog, const QString &text)
{
    QAbstractButton *button = buttonNamed(dialog, text);
    QVERIFY2(button, qPrintable(text));
    QTRY_VERIFY(button->isEnabled());
    button->click();
}

QString setting(const char *group, const char *key)
{
    return QVXProjectSetting::GetItemValue(group, key, "none");
}

}  // namespace

class MainWindowTest : public QObject
{
    Q_OBJECT

public slots:
    void openUrl(const QUrl &url) { m_opened << url; }

private slots:
    void init()
    {
        m_window = std::make_unique<MainWindow>();
        QFile::remove(QVXProjectPath::getAppDataPath({}, {}) + "/ProjectDefaultSetting.xml");
        QVERIFY(showActive(m_window.get()));
    }
    void cleanup()
    {
        QString lastSeen;
        connect(new QWidget(m_window.get()), &QObject::destroyed, this,
                [&] { lastSeen = QProjectConfig::getProjectConfig()->projectName(); });
        m_window.reset();
        QCOMPARE(lastSeen, QString("Quorvale Subtitle Editor"));
        // Nothing of the product is left for whoever asks too late.
        QVERIFY(QProjectConfig::getProjectConfig()->projectName().isEmpty());
    }

    void titleBand()
    {
        QCOMPARE(m_window->size(), QSize(1041, 736));
        QCOMPARE(m_window->windowTitle(), QString("Quorvale Subtitle Editor"));
        QCOMPARE(titleButton(*m_window, "Close")->pos(), QPoint(6, 6));
        QCOMPARE(titleButton(*m_window, "Minimize")->pos(), QPoint(26, 6));
        QCOMPARE(titleButton(*m_window, "Maximize")->pos(), QPoint(46, 6));
        QCOMPARE(titleButton(*m_window, "Restore")->pos(), QPoint(46, 6));
        const auto *menus = m_window->findChild<QMenuBarManager *>();
        QVERIFY(menus->isVisible());
        QVERIFY(QRect(0, 0, 1041, 23).contains(menus->geometry()));
    }

    /// As it does for players, so that the preview looks like the exported file.
    void theSystemChoosesTheDefaultFont()
    {
        QVERIFY(QFile::exists(QBaseSubtitleInfo::s_defaultFontFile));
        QVERIFY(QBaseSubtitleInfo::s_bHaveDefFont);
    }

    void maximisedAndRestored()
    {
        auto *maximise = titleButton(*m_window, "Maximize");
        auto *restore = titleButton(*m_window, "Restore");
        const QRect normal = m_window->geometry();
        const auto check = [&](bool maximised) {
            QTRY_COMPARE(m_window->isMaximized(), maximised);
            QTRY_COMPARE(m_window->size(),
                         maximised ? m_window->screen()->availableSize() : normal.size());
            QCOMPARE(maximise->isVisible(), !maximised);
            QCOMPARE(restore->isVisible(), maximised);
        };
        check(false);
        RealInput::click(maximise);
        check(true);
        RealInput::click(restore);
        check(false);
        m_window->showMaximized();  // as the window manager does by itself
        check(true);
    }

    void movedAndResizedByTheMouse()
    {
        QRect expected = m_window->geometry();
        const auto drag = [&](const QPoint &from, const QPoint &way) {
            WindowDrag::run(*m_window, from, way, expected);
            QTRY_COMPARE(m_window->geometry(), expected);
        };
        expected.translate(-80, 60);
        drag({700, 10}, {-80, 60});
        expected.adjust(0, 0, 100, 0);
        drag({1039, 400}, {100, 30});
        expected.adjust(-40, 0, 0, 50);
        drag({2, 734}, {-40, 50});
        expected.setHeight(m_window->minimumHeight());
        drag({500, 785}, {0, -500});

        m_window->setWindowsFixed();
        const QSize fixed = m_window->size();
        drag({fixed.width() - 2, 400}, {100, 0});
        RealInput::click(titleButton(*m_window, "Maximize"));
        QTest::qWait(200);
        QCOMPARE(m_window->size(), fixed);
    }

    void closeButtonAsksWhatToDo_data()
    {
        QTest::addColumn<QString>("reminder");
        QTest::addColumn<QString>("exits");
        QTest::addColumn<QStringList>("clicks");  // none: no question
        QTest::addColumn<QString>("result");
        QTest::addColumn<QString>("stored");
        const auto row = [](const char *name, const QString &reminder, const QString &exits,
                            const QStringList &clicks, const QString &result,
                            const QString &stored) {
            QTest::newRow(name) << reminder << exits << clicks << result << stored;
        };
        const QString never = "Don't show this message again";
        row("first time, Exit", "", "", {"OK"}, "closed", "none Y");
        row("Minimise", "", "", {"Minimize to Tray", "OK"}, "minimised", "none N");
        row("Minimise for ever", "", "", {"Minimize to Tray", never, "OK"}, "minimised", "N N");
        row("no answer", "Y", "N", {"Exit", never, ""}, "open", "Y N");
        row("never ask, exit", "N", " Y ", {}, "closed", "N  Y ");
        row("never ask, minimise", "N", "N", {}, "minimised", "N N");
        row("in small letters", "n", "y", {}, "closed", "n y");
    }
    void closeButtonAsksWhatToDo()
    {
        QFETCH(QString, reminder);
        QFETCH(QString, exits);
        QFETCH(QStringList, clicks);
        QFETCH(QString, result);
        if (!reminder.isEmpty()) {
            QVXProjectSetting::SetItemValue("REMIND_CLOSE_ITEM", "IsCloseRemind", reminder);
            QVXProjectSetting::SetItemValue("CLOSE_ITEM", "IsCloseDlg", exits);
        }
        std::vector<ModalSteps::Step> steps;
        if (!clicks.isEmpty()) {
            steps.push_back([&](QDialog &dialog) {
                QCOMPARE(qobject_cast<QCloseDlg *>(&dialog)->isCloseDlg(), exits != "N");
                for (const QString &text : clicks)
                    click(dialog, text);
            });
        }
        ModalSteps user(steps);
        titleButton(*m_window, "Close")->click();
        QVERIFY(user.isDone());
        QTRY_COMPARE(state(), result);
        const QString stored = setting("REMIND_CLOSE_ITEM", "IsCloseRemind") + ' ' +
                               setting("CLOSE_ITEM", "IsCloseDlg");
        QTEST(stored, "stored");
    }

    void closedByTheDesktop_data()
    {
        QTest::addColumn<bool>("isEdited");
        QTest::addColumn<QStringList>("clicks");  // one for each question
        QTest::addColumn<QString>("result");
        QTest::newRow("nothing to lose") << false << QStringList{"OK"} << QString("closed");
        QTest::newRow("edits given up") << true << QStringList{"OK", "Yes"} << QString("closed");
        QTest::newRow("edits kept") << true << QStringList{"OK", "No"} << QString("open");
    }
    /// From the taskbar, the overview or by Alt+F4.
    void closedByTheDesktop()
    {
        QFETCH(bool, isEdited);
        QFETCH(QStringList, clicks);
        auto *lists = QSubtitleListManager::getSubtitleListManagerObject(nullptr);
        lists->AddSubtitleList({}, -1, "list");
        if (isEdited)
            lists->GetItem(0)->setEdited();
        std::vector<ModalSteps::Step> steps;
        for (const QString &text : clicks)
            steps.push_back([text](QDialog &dialog) { click(dialog, text); });
        ModalSteps user(steps);
        // The second request finds the answer to the first under way.
        QVERIFY(!m_window->windowHandle()->close());
        QVERIFY(!m_window->windowHandle()->close());
        QTRY_VERIFY(user.isDone());
        QTRY_VERIFY(!QApplication::activeModalWidget());
        QFETCH(QString, result);
        QTRY_COMPARE(state(), result);
    }

    void closingLeavesFullScreen()
    {
        m_window->findChild<QMainWidget *>()->playFullScreen();
        const auto *picture = m_window->findChild<QPlayAreaWgt *>();
        QTRY_VERIFY(picture->isActiveWindow());
        ModalSteps user{{[](QDialog &question) {
            question.reject();
        }}};
        QVERIFY(!m_window->windowHandle()->close());
        QTRY_VERIFY(user.isDone());
        QVERIFY(!picture->isWindow());
        QTRY_VERIFY(m_window->isActiveWindow());
    }

    void withoutASiteNothingOpens()
    {
        QVERIFY(ProductInfo::homeAddress().isEmpty());
        catchAddresses();
        m_window->ActOnHome();
        m_window->ActOnHelp();
        ModalSteps user({[](QDialog &dialog) {
            for (const QLabel *label : dialog.findChildren<QLabel *>()) {
                const bool isLink = label->text() == "Visit:" || label->text().contains("<a");
                QVERIFY2(!isLink || label->isHidden(), qPrintable(label->text()));
            }
            static_cast<QVXAboutDlg &>(dialog).OnClickHome({});
            dialog.close();
        }});
        m_window->ActOnAbout();
        QVERIFY(user.isDone());
        QCOMPARE(m_opened, QList<QUrl>());
    }

    void aGivenSiteIsLinked()
    {
        const QString site = "https://maker.example";
        QCOMPARE(ProductInfo::pageAddress(site, "help"),
                 QUrl(site + "/api/product/redirect?pid=1001&page_type=help"));

        catchAddresses();
        QVXAboutDlg about(m_window.get());
        about.setHomeUrl(site);
        about.show();
        QVERIFY(QTest::qWaitForWindowExposed(&about));
        for (QLabel *label : about.findChildren<QLabel *>()) {
            if (label->isVisible() && label->text().contains(site))
                QTest::mouseClick(label, Qt::LeftButton);
        }
        QCOMPARE(m_opened, {QUrl(site)});
    }

    void preferencesChangeTheMenus()
    {
        const auto *menus = m_window->findChild<QMenuBarManager *>();
        QVERIFY(menus->isEnterShortcut());
        ModalSteps user({[](QDialog &dialog) {
            QTest::mouseClick(dialog.findChild<QVXLineEditEx *>(), Qt::LeftButton);
            QTest::keyClick(dialog.windowHandle(), Qt::Key_N, Qt::ControlModifier);
            click(dialog, "OK");
        }});
        RealInput::key("ctrl+shift+comma");
        QTRY_VERIFY(user.isDone());
        QVERIFY(!menus->isEnterShortcut());
    }

    /// Opening a file shows a loading dialog right after the file dialog. It may be gone before the
    /// window manager has given it the keyboard, and Qt misses that the window has it again.
    void shortcutsWorkAfterADialogThatWasNeverSeen()
    {
        auto seen = std::make_unique<QDialog>(m_window.get());
        seen->show();
        QTRY_COMPARE(QApplication::activeWindow(), seen.get());
        QDialog unseen(m_window.get());
        unseen.setAttribute(Qt::WA_DontShowOnScreen);
        unseen.setModal(true);
        unseen.show();
        seen.reset();
        QTRY_VERIFY(hasKeyboard(*m_window));
        QCoreApplication::processEvents();
        unseen.close();

        ModalSteps user({[](QDialog &dialog) {
            click(dialog, "Cancel");
        }});
        RealInput::key("ctrl+shift+comma");
        QTRY_VERIFY(user.isDone());
    }

private:
    QString state() const
    {
        return !m_window->isVisible() ? "closed" : m_window->isMinimized() ? "minimised" : "open";
    }

    /// Also those without a scheme, which an empty site would give.
    void catchAddresses()
    {
        m_opened.clear();
        for (const char *scheme : {"https", ""})
            QDesktopServices::setUrlHandler(scheme, this, "openUrl");
    }

    std::unique_ptr<MainWindow> m_window;
    QList<QUrl> m_opened;
};

static const RegisterTest<MainWindowTest> s_registered("slow");

#include "MainWindowTest.moc"
