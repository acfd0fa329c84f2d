#include "ActiveWindow.h"
#include "NamedButton.h"
#include "RegisterTest.h"

#include "QProjectConfig.h"
#include "QVXBaseButton.h"
#include "QVXMessageBox.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTest>
#include <QTimer>
#include <QWindow>

#include <functional>

namespace {

void editorLook(QVXMessageBoxOption *option)
{
    option->yesText = "Aye";
    option->titleFont.setPixelSize(13);
    option->messageFont.setFamily("helvetica neue");
    option->messageFont.setPixelSize(13);
    option->iconOffset = -7;
}

/// Runs while the next modal box waits for its answer.
void whenShown(const std::function<void(QVXMessageBox &)> &action)
{
    QTimer::singleShot(0, qApp, [action] {
        auto *box = qobject_cast<QVXMessageBox *>(QApplication::activeModalWidget());
        QVERIFY(box);
        QVERIFY(QTest::qWaitForWindowActive(box));
        action(*box);
        if (box->isVisible())
            box->close();
    });
}

void clickText(QVXMessageBox &box, const QString &text)
{
    QAbstractButton *button = buttonNamed(box, text);
    QVERIFY2(button, qPrintable(text));
    QTest::mouseClick(button, Qt::LeftButton);
}

}  // namespace

/// Message boxes: answers, size and place.
class MessageBoxTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QProjectConfig::getProjectConfig()->setProjectName("Some Editor");
        QVXMessageBox::setOptionCallback(editorLook);
        m_parent.setGeometry(300, 300, 800, 600);
        QVERIFY(showActive(&m_parent));
    }

    void everyWayToAnswer_data()
    {
        QTest::addColumn<int>("style");
        QTest::addColumn<QString>("answer");
        QTest::addColumn<int>("result");
        QTest::newRow("OK clicked") << 9 << "OK" << 0x400;
        QTest::newRow("Yes clicked") << 12 << "Aye" << 0x4000;
        QTest::newRow("No clicked") << 12 << "No" << 0x10000;
        QTest::newRow("Cancel clicked") << 3 << "Cancel" << 0x400000;
        QTest::newRow("Return on the default") << 12 << "<Return>" << 0x4000;
        QTest::newRow("Return on a single answer") << 1 << "<Return>" << 0x400;
        QTest::newRow("Escape") << 12 << "<Escape>" << 0x200000;
        QTest::newRow("window manager") << 9 << "<close>" << 0x200000;
        QTest::newRow("close button") << 9 << "" << 0x200000;
    }
    void everyWayToAnswer()
    {
        QFETCH(int, style);
        QFETCH(QString, answer);
        whenShown([&](QVXMessageBox &box) {
            if (answer == "<Return>")
                QTest::keyClick(box.windowHandle(), Qt::Key_Return);
            else if (answer == "<Escape>")
                QTest::keyClick(box.windowHandle(), Qt::Key_Escape);
            else if (answer != "<close>")
                clickText(box, answer);
        });
        const int result =
            QVXMessageBox::ShowMessage(&m_parent, "Sure?", "", QVXMessageBox::HelpIcon, style);
        QTEST(result, "result");
    }

    void workIsOnlyLostByADeliberateAnswer_data()
    {
        QTest::addColumn<QList<int>>("keys");
        QTest::addColumn<int>("result");
        QTest::newRow("Return") << QList<int>{Qt::Key_Return} << 0x10000;
        QTest::newRow("Yes by keys") << QList<int>{Qt::Key_Left, Qt::Key_Return} << 0x4000;
        QTest::newRow("Yes clicked") << QList<int>{} << 0x4000;
    }
    /// Clicks and keys that were meant for the window before arrive here.
    void workIsOnlyLostByADeliberateAnswer()
    {
        QFETCH(QList<int>, keys);
        whenShown([&](QVXMessageBox &box) {
            QWindow *window = box.windowHandle();
            QAbstractButton *yes = buttonNamed(box, "Aye");
            const QPoint place = yes->geometry().center();
            for (int hurried = 0; hurried < 12; ++hurried) {
                QVERIFY(!yes->isEnabled());
                QTest::mouseClick(window, Qt::LeftButton, {}, place);
                QTest::keyClick(window, Qt::Key_Return);
                QTest::keyClick(window, Qt::Key_Space);
                QTest::qWait(100);
                QVERIFY(box.isVisible());
            }
            QTRY_VERIFY(yes->isEnabled());
            QKeyEvent held(QEvent::KeyPress, Qt::Key_Return, {}, "\r", true);
            QApplication::sendEvent(window, &held);
            QVERIFY(box.isVisible());
            for (const int key : keys)
                QTest::keyClick(window, static_cast<Qt::Key>(key));
            if (keys.isEmpty())
                QTest::mouseClick(window, Qt::LeftButton, {}, place);
        });
        const int result =
            QVXMessageBox::ShowMessage(&m_parent, "Lose it?", "", QVXMessageBox::HelpIcon,
                                       QVXMessageBox::YesNoButtons | QVXMessageBox::YesLosesWork);
        QTEST(result, "result");
    }

    void escapeDiffersFromAButtonWithCodeZero()
    {
        for (const bool press : {true, false}) {
            QVXMessageBox box(&m_parent);
            box.addButton("Find Target", 0, true);
            whenShown([press](QVXMessageBox &shown) {
                if (press)
                    clickText(shown, "Find Target");
                else
                    QTest::keyClick(&shown, Qt::Key_Escape);
            });
            QCOMPARE(box.exec(), press ? 0 : 0x200000);
        }
    }

    void messageFitsBetweenIconAndEdge_data()
    {
        QTest::addColumn<QString>("message");
        QTest::addColumn<int>("icon");
        QTest::newRow("one long line")
            << "Are you sure to apply the settings to all subtitles in the video?" << 5;
        QTest::newRow("two lines") << "The red text has exceeded the subtitle length of the\n"
                                      "video. please delete it and create subtitle again."
                                   << 1;
        QTest::newRow("wrapped") << QString("Many words that need room. ").repeated(12) << 0;
    }
    void messageFitsBetweenIconAndEdge()
    {
        QFETCH(QString, message);
        QFETCH(int, icon);
        QVXMessageBox box(&m_parent);
        box.setMessageIcon(static_cast<QVXMessageBox::Icon>(icon));
        box.setMessage(message);
        box.addButton("OK", 1, true);
        box.show();
        QVERIFY(QTest::qWaitForWindowExposed(&box));
        QTRY_COMPARE(box.geometry().center(), m_parent.geometry().center());

        const QImage with = box.grab().toImage();
        box.setMessage("");
        const QImage without = box.grab().toImage();
        QRect text;
        for (int y = 0; y < with.height(); ++y) {
            for (int x = 0; x < with.width(); ++x) {
                if (with.pixel(x, y) != without.pixel(x, y))
                    text |= QRect(x, y, 1, 1);
            }
        }
        const int left = icon ? 76 : 21;
        const QRect room(QPoint(left, 23), QPoint(box.width() - 21, box.height() - 52));
        QCOMPARE(text.intersected(room), text);

        QFont font;
        font.setFamily("helvetica neue");
        font.setPixelSize(13);
        const QRect needed = QFontMetrics(font).boundingRect(QRect(0, 0, 400, 1000),
                                                             Qt::TextWordWrap, message.trimmed());
        QVERIFY(qAbs(text.width() - needed.width()) <= 4);
        QVERIFY(qAbs(text.height() - needed.height()) <= 6);
    }

    void fixedSizeIsKept()
    {
        QVXMessageBox box;
        box.setFixedSize(455, 163);
        box.setMessage("Message");
        box.show();
        QVERIFY(QTest::qWaitForWindowExposed(&box));
        QCOMPARE(box.size(), QSize(455, 163));
    }

private:
    QWidget m_parent;
};

static const RegisterTest<MessageBoxTest> s_registered("asan");

#include "MessageBoxTest.moc"
