#include "ActiveWindow.h"
#include "AppLook.h"
#include "Gallery.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include "AskMessageDlg.h"
#include "QCloseDlg.h"
#include "QComboBoxEx.h"
#include "QExportFileDlg.h"
#include "QProIndicatorDlg.h"
#include "QSearchSubtitleDlg.h"
#include "QTextToSubtitles.h"
#include "QToolTipWgt.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXProjectSetting.h"
#include "QVXRadioButton.h"
#include "QVXTextEdit.h"
#include "QVXWidget.h"
#include "ToolTipDlg.h"

#include <QAction>
#include <QElapsedTimer>
#include <QSignalSpy>
#include <QTimer>

#include <functional>

namespace {

/// Until the keyboard is the dialog's; Qt counts it as active as soon as its parent is.
void waitForKeyboard(const QDialog &dialog)
{
    QTRY_COMPARE(QApplication::activeWindow(), &dialog);
}

void show(QDialog &dialog)
{
    dialog.show();
    waitForKeyboard(dialog);
}

/// Through the window, to whatever has the focus there.
void press(QWidget &dialog, const QList<int> &keys)
{
    for (const int key : keys)
        QTest::keyClick(dialog.windowHandle(), static_cast<Qt::Key>(key));
}

/// Answers the next message box with a key and counts it.
void answerNextBox(Qt::Key key, int *count)
{
    QTimer::singleShot(0, qApp, [key, count] {
        auto *box = qobject_cast<QVXMessageBox *>(QApplication::activeModalWidget());
        if (!box)
            return;
        ++*count;
        waitForKeyboard(*box);
        press(*box, {key});
    });
}

}  // namespace

using WayOut = void (*)(QTextToSubtitles &);
Q_DECLARE_METATYPE(WayOut)

/// What the dialogs make of the user's keys and clicks.
class DialogAnswersTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_window);
        m_window.resize(600, 400);
        QVERIFY(showActive(&m_window));
    }

    void linesThatFit_data()
    {
        QTest::addColumn<int>("duration");
        QTest::addColumn<QString>("length");
        QTest::addColumn<QString>("text");
        QTest::addColumn<int>("redFrom");
        QTest::addColumn<bool>("accepted");
        QTest::newRow("one too many") << 9000 << "3000"
                                      << "a\nb\nc\nd" << 5 << false;
        QTest::newRow("break after the last") << 9000 << "3000"
                                              << "a\nb\nc\n"
                                              << 5 << true;
        QTest::newRow("empty ones between") << 3000 << "3000"
                                            << "a\n\n\nb" << 1 << false;
        QTest::newRow("blank ones don't count") << 6000 << "3000"
                                                << "a\n\n \t\n\u3000\nb" << -1 << true;
        QTest::newRow("short video") << 2000 << "3000"
                                     << "a" << 0 << false;
        QTest::newRow("no video") << 0 << "3000"
                                  << "a" << 0 << false;
        QTest::newRow("other length") << 2000 << "1000"
                                      << "a\nb\nc" << 3 << false;
        QTest::newRow("soft breaks") << 6000 << "3000"
                                     << "a\vb\vc" << 3 << false;
        QTest::newRow("unreadable length") << 9000 << "abc"
                                           << "a\nb\nc" << -1 << true;
    }
    void linesThatFit()
    {
        QFETCH(int, duration);
        QFETCH(QString, length);
        QFETCH(QString, text);
        QFETCH(int, redFrom);
        QFETCH(bool, accepted);
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockLength", length);
        QTextToSubtitles dialog(duration);
        show(dialog);
        QTextEdit *edit = dialog.findChild<QVXTextEdit *>()->textEdit();
        edit->setPlainText(text);

        const auto red = edit->extraSelections();
        QCOMPARE(red.isEmpty() ? -1 : red[0].cursor.selectionStart(), redFrom);
        QCOMPARE(dialog.effectText(), text.left(redFrom).replace('\v', '\n'));
        int warnings = 0;
        answerNextBox(Qt::Key_Return, &warnings);
        buttonNamed(dialog, "OK")->click();
        QCOMPARE(warnings, accepted ? 0 : 1);
        QCOMPARE(dialog.isVisible(), !accepted);
        QCOMPARE(dialog.result(), accepted ? 1 : 0);
    }

    void noBreakBlanksKeepOnlySomeWordsTogether()
    {
        const auto text = [](QString shown) {
            return shown.replace('_', QChar(QChar::Nbsp));
        };
        QTextToSubtitles dialog(9000);
        dialog.findChild<QVXTextEdit *>()->textEdit()->setPlainText(
            text("__ _Quoi_?__\n_\n_Il_a_10_000_amis_a\u0300_Paris_!"));
        QCOMPARE(dialog.effectText(), text("    Quoi_?  \n \n Il a_10_000_amis a\u0300_Paris_!"));
    }

    void typedTextIsUndone()
    {
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockLength", "3000");
        QTextToSubtitles dialog(3000);
        show(dialog);
        QTextEdit *edit = dialog.findChild<QVXTextEdit *>()->textEdit();
        const QAbstractButton *ok = buttonNamed(dialog, "OK");
        for (const char key : {' ', '\\', 'n'})
            QTest::keyClick(dialog.windowHandle(), key);
        QVERIFY(!ok->isEnabled());
        press(dialog, {Qt::Key_A, Qt::Key_Return, Qt::Key_B});
        QVERIFY(ok->isEnabled());
        QCOMPARE(edit->toPlainText(), QString(" \\na\nb"));
        for (int step = 0; step < 4 && !edit->toPlainText().isEmpty(); ++step)
            QTest::keyClick(dialog.windowHandle(), Qt::Key_Z, Qt::ControlModifier);
        QCOMPARE(edit->toPlainText(), QString());
        press(dialog, {Qt::Key_Escape});  // nothing to ask
        QVERIFY(!dialog.isVisible());
    }

    void typedTextIsNeverLostWithoutAQuestion_data()
    {
        QTest::addColumn<WayOut>("leave");
        const auto row = [](const char *name, WayOut leave) {
            QTest::newRow(name) << leave;
        };
        row("Escape", [](QTextToSubtitles &dialog) { press(dialog, {Qt::Key_Escape}); });
        row("Cancel", [](QTextToSubtitles &dialog) { buttonNamed(dialog, "Cancel")->click(); });
        row("close button",
            [](QTextToSubtitles &dialog) { buttonNamed(dialog, "Close")->click(); });
        row("window manager", [](QTextToSubtitles &dialog) { dialog.windowHandle()->close(); });
    }
    void typedTextIsNeverLostWithoutAQuestion()
    {
        QFETCH(WayOut, leave);
        QTextToSubtitles dialog(3000);
        m_window.CenterDlg(dialog);
        show(dialog);
        dialog.findChild<QVXTextEdit *>()->textEdit()->setPlainText("a");
        for (const char *answer : {"No", "Yes"}) {
            ModalSteps user{{[answer](QDialog &question) {
                QAbstractButton *button = buttonNamed(question, answer);
                QTRY_VERIFY(button->isEnabled());
                button->click();
            }}};
            leave(dialog);
            QVERIFY(user.isDone());
            QCOMPARE(dialog.isVisible(), answer == QString("No"));
            QTRY_COMPARE(QApplication::activeWindow(),
                         dialog.isVisible() ? static_cast<QWidget *>(&dialog) : &m_window);
        }
        QCOMPARE(dialog.result(), 0);
    }

    void aDialogThatNeverShowedIsCancelled()
    {
        QTextToSubtitles dialog(3000);
        dialog.OnBtnCancel();
        QCOMPARE(dialog.result(), 0);
    }

    void findRequestsByKeyboard()
    {
        QSearchSubtitleDlg dialog;
        QSignalSpy requests(&dialog, &QSearchSubtitleDlg::emitSearchSubtitle);
        show(dialog);
        const QStringList needText{"Find Next", "Find Previous", "Case Insensitive"};
        press(dialog, {Qt::Key_Space, Qt::Key_Return});
        for (const QString &text : needText)
            QVERIFY(!buttonNamed(dialog, text)->isEnabled());
        QCOMPARE(requests.count(), 0);
        press(dialog, {Qt::Key_A});
        for (const QString &text : needText)
            QVERIFY(buttonNamed(dialog, text)->isEnabled());

        press(dialog, {Qt::Key_Return});
        QCOMPARE(requests.takeFirst(), QVariantList({"a", true, true}));
        // AltGr is often still down after a letter that needs it.
        QTest::keyClick(dialog.windowHandle(), Qt::Key_Return, Qt::GroupSwitchModifier);
        QCOMPARE(requests.count(), 1);
        requests.clear();
        press(dialog, {Qt::Key_Tab, Qt::Key_Space, Qt::Key_Tab, Qt::Key_Return});
        QCOMPARE(requests.takeFirst(), QVariantList({"a", false, false}));
        press(dialog, {Qt::Key_Tab, Qt::Key_Return});
        QCOMPARE(requests.takeFirst(), QVariantList({"a", false, true}));
        QVERIFY(dialog.isVisible());
        press(dialog, {Qt::Key_Tab, Qt::Key_Return});
        QVERIFY(!dialog.isVisible());
        QCOMPARE(requests.count(), 0);
    }

    void exportByKeyboard()
    {
        QExportFileDlg dialog(&m_window);
        dialog.setFileName("Film");
        show(dialog);
        const auto *note = dialog.findChild<QToolTipWgt *>();
        QVERIFY(note->isVisible());
        // The proposed name is selected: typing replaces it.
        press(dialog, {Qt::Key_Space, Qt::Key_A, Qt::Key_Space, Qt::Key_Tab, Qt::Key_Down});
        QVERIFY(!note->isVisible());
        press(dialog, {Qt::Key_Up});
        QVERIFY(note->isVisible());
        press(dialog, {Qt::Key_Down, Qt::Key_Return});
        QCOMPARE(dialog.result(), 1);
        QString name;
        SubtitleFileType type = SUBTITLE_LRC;
        dialog.getExportFileInfo(name, type);
        QCOMPARE(name, QString("a"));
        QCOMPARE(type, SUBTITLE_ASS);
    }

    void closeChoices()
    {
        QCloseDlg dialog(&m_window);
        QVERIFY(!dialog.isCloseDlg());
        dialog.setSelectCloseRadio(false);
        QVERIFY(!dialog.isCloseDlg());
        dialog.setSelectCloseRadio(true);
        show(dialog);
        QVERIFY(dialog.isCloseDlg());
        press(dialog, {Qt::Key_Up});
        QVERIFY(!dialog.isCloseDlg());
        QTest::mouseClick(buttonNamed(dialog, "Exit"), Qt::LeftButton, {}, {5, 5});
        QVERIFY(dialog.isCloseDlg());
        press(dialog, {Qt::Key_Tab, Qt::Key_Space});
        QVERIFY(dialog.isNoShowThisDlg());
        press(dialog, {Qt::Key_Return});
        QCOMPARE(dialog.result(), 1);
        show(dialog);
        press(dialog, {Qt::Key_Escape});
        QCOMPARE(dialog.result(), 0);
    }

    void confirmation_data()
    {
        QTest::addColumn<QList<int>>("keys");
        QTest::addColumn<int>("result");
        QTest::addColumn<bool>("checked");
        QTest::newRow("Return") << QList<int>{Qt::Key_Return} << 1 << true;
        QTest::newRow("no more reminders")
            << QList<int>{Qt::Key_Space, Qt::Key_Return} << 1 << false;
        QTest::newRow("Return on Cancel")
            << QList<int>{Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Return} << 0 << true;
        QTest::newRow("Escape") << QList<int>{Qt::Key_Escape} << 0 << true;
        QTest::newRow("window manager") << QList<int>{} << 0 << true;
    }
    void confirmation()
    {
        QFETCH(QList<int>, keys);
        AskMessageDlg dialog(&m_window);
        dialog.setMessage("Sure?");
        dialog.setStrCheck("Ask again");
        QVERIFY(dialog.findChild<QVXCheckBox *>()->toolTip().isEmpty());
        dialog.setStrCheck("Don't show this message again, whatever I delete");
        QCOMPARE(dialog.findChild<QVXCheckBox *>()->toolTip(), dialog.strCheck());
        dialog.setChecked(true);
        QTimer::singleShot(0, &dialog, [&] {
            waitForKeyboard(dialog);
            press(dialog, keys);
            dialog.close();
        });
        const int result = dialog.exec();
        QTEST(result, "result");
        QTEST(dialog.getChecked(), "checked");
    }

    void loadingBoxSignalsOnceWhenShown()
    {
        QProIndicatorDlg dialog(&m_window);
        dialog.setClosableByUser(false);
        int signalsSeen = 0;
        QElapsedTimer time;
        connect(&dialog, &QProIndicatorDlg::emitShowDlg, this, [&] {
            ++signalsSeen;
            QVERIFY(time.elapsed() >= 15);
            QVERIFY(dialog.isVisible());
            waitForKeyboard(dialog);
            press(dialog, {Qt::Key_Escape});
            QTest::qWait(60);  // longer than the delay of the signal
            QVERIFY(dialog.isVisible());
            dialog.close();
        });
        time.start();
        dialog.exec();
        QCOMPARE(signalsSeen, 1);
        dialog.show();
        dialog.close();
        QTest::qWait(60);
        QCOMPARE(signalsSeen, 1);

        QProIndicatorDlg other(&m_window);
        show(other);
        press(other, {Qt::Key_Escape});
        QVERIFY(!other.isVisible());
    }

    void comboBoxKeepsReturn()
    {
        QDialog dialog;
        dialog.resize(200, 100);
        QComboBoxEx box(&dialog);
        box.addItems({"1", "2"});
        QPushButton button("Default", &dialog);
        button.move(0, 50);
        button.setDefault(true);
        QSignalSpy clicked(&button, &QPushButton::clicked);
        QAction newLine;
        newLine.setShortcut(Qt::Key_Return);
        QAction fullScreen;
        fullScreen.setShortcut(Qt::ALT + Qt::Key_Return);
        dialog.addActions({&newLine, &fullScreen});
        QSignalSpy newLines(&newLine, &QAction::triggered);
        QSignalSpy fullScreens(&fullScreen, &QAction::triggered);
        show(dialog);
        for (const bool editable : {false, true}) {
            box.setEditable(editable);
            box.setFocus();
            press(dialog, {Qt::Key_Return, Qt::Key_Enter});
            QTest::keyClick(dialog.windowHandle(), Qt::Key_Return, Qt::AltModifier);
        }
        QCOMPARE(clicked.count(), 0);
        QCOMPARE(newLines.count(), 0);
        QCOMPARE(fullScreens.count(), 2);
    }

    void tipShowsWhileTheMouseIsOverItsPicture()
    {
        QTextToSubtitles dialog(9000);
        m_window.CenterDlg(dialog);
        show(dialog);
        auto *help = dialog.findChild<QToolTipWgt *>();
        RealInput::moveTo(help);
        QTRY_VERIFY(help->findChild<ToolTipDlg *>());
        const ToolTipDlg *tip = help->tipDlg();
        QTRY_VERIFY(tip->isVisible());
        QTest::qWait(100);
        QCOMPARE(tip->pos(), help->mapToGlobal(QPoint(help->width() - 5, help->height())));
        QVERIFY(dialog.isActiveWindow());
        Gallery::keep("help", QRect(dialog.x(), dialog.y() + 400, 500, 320));
        RealInput::moveTo(&dialog, {200, 200});
        QTRY_VERIFY(!tip->isVisible());
        QVERIFY(dialog.isActiveWindow());
    }

private:
    QVXWidget m_window;
};

static const RegisterTest<DialogAnswersTest> s_registered("asan");

#include "DialogAnswersTest.moc"
