#include "ActiveWindow.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "PanelWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "TwoMonitors.h"
#include "WorkspaceWindow.h"

#include "PopupKeys.h"
#include "QComboBoxEx.h"
#include "QPlayAreaWgt.h"
#include "QSubtitleProEditorView.h"
#include "QSubtitleProEditorWgt.h"
#include "QTLPlayWidget.h"
#include "QTrackView.h"
#include "QVXBaseTextEdit.h"
#include "QVXDateTimeEdit.h"
#include "QVXGOGestureWidget.h"
#include "QVXSDComboBox.h"
#include "QVXTimeLineWgt.h"

#include <QAbstractSpinBox>
#include <QClipboard>
#include <QLineEdit>
#include <QMenu>
#include <QScrollArea>
#include <QScrollBar>
#include <QSet>
#include <QSignalSpy>
#include <QTimer>
#include <QWindow>

/// Which window and which control has the keyboard, for those who work without the mouse.
class KeyboardTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_window = std::make_unique<WorkspaceWindow>();
        QVERIFY(showActive(m_window.get()));
        m_rows = m_window->timeline->trackViewView();
        m_panel = m_window->workspace->findChild<QSubtitleProEditorWgt *>();
        m_text = m_panel->findChild<QVXBaseTextEdit *>();
    }

    void cleanup() { m_window.reset(); }

    void linesAreWrittenWithoutTheMouse_data()
    {
        QTest::addColumn<bool>("playing");
        QTest::newRow("the film stands") << false;
        QTest::newRow("the film plays") << true;
    }

    void linesAreWrittenWithoutTheMouse()
    {
        QFETCH(bool, playing);
        QVERIFY(open());
        auto *player = m_window->workspace->findChild<QTLPlayWidget *>();
        if (playing) {
            RealInput::key("space");
            QTRY_VERIFY(player->isPlaying());
        }
        const QStringList texts{"a b", "c d", "e f"};
        for (const QString &text : texts)
            RealInput::keys({"Return", "Tab", text.left(1), "space", text.right(1), "Escape"});
        QTRY_COMPARE(writtenTexts(), texts);
        QTRY_VERIFY(m_rows->hasFocus());
        QCOMPARE(player->isPlaying(), playing);

        // One step for each line and one for its text.
        RealInput::keys({"ctrl+z", "ctrl+z", "ctrl+z", "ctrl+z", "ctrl+z"});
        QTRY_COMPARE(writtenTexts(), QStringList{""});
        RealInput::key("ctrl+z");
        QTRY_COMPARE(writtenTexts(), QStringList());
    }

    void aNewLineTakesTheKeyboardFromAButton()
    {
        QVERIFY(open());
        RealInput::click(buttonNamed(*m_window->workspace, "Create New Subtitle"));
        QTRY_COMPARE(writtenTexts(), QStringList{""});
        QTRY_VERIFY(m_rows->hasFocus());
    }

    void clicksBesideTheTextsLeadToTheTimeline_data()
    {
        QTest::addColumn<QString>("bar");      // its class
        QTest::addColumn<QString>("control");  // tool tip or class; empty for the bar itself
        const auto row = [](const char *name, const char *bar, const char *control) {
            QTest::newRow(name) << bar << control;
        };
        row("button", "QTLToolBarWgt", "Zoom In");
        row("zoom", "QTLToolBarWgt", "QVXBaseSlider");
        row("player", "QMediaPlayControlWgt", "QVXBaseSlider");
        row("speed", "QMediaPlayControlWgt", "QVXSDComboBox");
        row("ruler", "QTLPlayControl", "");
        row("lower half of the ruler", "QTimeSignView", "");
        row("track header", "QTrackHeaderView", "");
    }

    /// Else Tab would not lead to the text of the selected line, and the next letters were lost.
    void clicksBesideTheTextsLeadToTheTimeline()
    {
        QFETCH(QString, bar);
        QFETCH(QString, control);
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        RealInput::keys({"Tab", "a"});
        QTRY_COMPARE(m_text->toPlainText(), QString("aOne"));

        const QWidget *clicked = clickIn(bar, control);
        if (qobject_cast<const QComboBox *>(clicked)) {
            QTRY_VERIFY(QApplication::activePopupWidget());
            RealInput::key("Return");
            QTRY_VERIFY(!QApplication::activePopupWidget());
        }
        QTRY_VERIFY(m_rows->hasFocus());
        RealInput::keys({"Tab", "b"});
        QTRY_COMPARE(m_text->toPlainText().size(), 5);
        RealInput::keys({"Escape", "ctrl+z"});
        QTRY_COMPARE(m_text->toPlainText(), QString("aOne"));
    }

    /// Such a click does nothing else either, so whoever types a text goes on.
    void clicksOnNothingLeaveTheKeyboardInTheText()
    {
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        RealInput::key("Tab");
        QTRY_VERIFY(m_text->hasFocus());
        clickIn("QTLToolBarWgt", "Redo");
        clickIn("QTLToolBarWgt", "");
        clickIn("QFileToolBarWgt", "");
        RealInput::key("a");
        QTRY_COMPARE(m_text->toPlainText(), QString("aOne"));
    }

    /// Else the next letters were lost, and Delete would remove the line.
    void theWheelLeavesTheKeyboardInTheText()
    {
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        RealInput::key("Tab");
        QTRY_VERIFY(m_text->hasFocus());
        QObject listener;
        QStringList takers;
        connect(qApp, &QApplication::focusChanged, &listener, [&](const QWidget *, QWidget *to) {
            takers << (to ? to->metaObject()->className() : "none");
        });
        int turned = 0;
        for (const QWidget *control : m_window->findChildren<QWidget *>()) {
            const QRect seen = control->visibleRegion().boundingRect();
            if (seen.isEmpty())
                continue;
            RealInput::turnWheel(control, seen.center());
            ++turned;
        }
        QVERIFY2(turned > 80, qPrintable(QString::number(turned)));
        RealInput::key("a");  // arrives after the wheel
        QTRY_VERIFY2(m_text->toPlainText() == "aOne", qPrintable(takers.join(' ')));
    }

    /// Some window managers give a window the keyboard only then. The events of this press go past
    /// the window manager, which here would do so before.
    void aButtonClicksInAWindowThatGetsTheKeyboardAfterThePress()
    {
        openTwoLines();
        QWidget other;
        QVERIFY(showActive(&other));
        const QAbstractButton *button = buttonNamed(*m_window->workspace, "Zoom In");
        const QSignalSpy clicks(button, &QAbstractButton::clicked);
        QWindow *window = m_window->windowHandle();
        const QPoint place = button->mapTo(m_window.get(), button->rect().center());
        QTest::mousePress(window, Qt::LeftButton, {}, place);
        QVERIFY(button->isDown());
        m_window->activateWindow();
        QTRY_VERIFY(m_rows->hasFocus());
        QTest::mouseRelease(window, Qt::LeftButton, {}, place);
        QTRY_COMPARE(clicks.size(), 1);
    }

    void thePathOfExportedFilesCanBeCopied()
    {
        openTwoLines();
        const auto *path =
            childOf(*m_window->workspace, "QTailToolbarWgt")->findChild<QLineEdit *>();
        RealInput::click(path);
        QTRY_VERIFY(path->hasFocus());
        RealInput::keys({"ctrl+a", "ctrl+c"});
        QTRY_COMPARE(QApplication::clipboard()->text(), path->text());
        clickIn("QTLToolBarWgt", "Zoom In");
        QTRY_VERIFY(m_rows->hasFocus());
    }

    void deleteIsMeantForTheMarkedPath()
    {
        openTwoLines();
        m_window->workspace->OnActSelectAllBkChunk();
        const auto *path =
            childOf(*m_window->workspace, "QTailToolbarWgt")->findChild<QLineEdit *>();
        const QString text = path->text();
        RealInput::click(path);
        QTRY_VERIFY(path->hasFocus());
        RealInput::keys({"ctrl+a", "Delete", "KP_Delete", "ctrl+c"});
        QTRY_COMPARE(QApplication::clipboard()->text(), text);
        QCOMPARE(path->text(), text);
        QCOMPARE(writtenTexts(), (QStringList{"One", "Two"}));
        clickIn("QTLToolBarWgt", "Zoom In");
        QTRY_VERIFY(m_rows->hasFocus());
        RealInput::key("Delete");
        QTRY_COMPARE(writtenTexts(), QStringList());
    }

    void keysTypedIntoThePathLeaveTheFilmAlone()
    {
        openTwoLines();
        m_window->workspace->OnActSelectAllBkChunk();
        m_window->workspace->OnActCpoyBkChunk();
        const auto *path =
            childOf(*m_window->workspace, "QTailToolbarWgt")->findChild<QLineEdit *>();
        RealInput::click(path);
        QTRY_VERIFY(path->hasFocus());
        RealInput::keys({"a", "space", "Return", "KP_Enter", "BackSpace", "Delete", "ctrl+v"});
        RealInput::key("Escape");
        QTRY_VERIFY(m_rows->hasFocus());
        QCOMPARE(writtenTexts(), (QStringList{"One", "Two"}));
        QVERIFY(!m_window->workspace->findChild<QTLPlayWidget *>()->isPlaying());
    }

    void keysAreMeantForTheFieldThatAClickHasMissed_data()
    {
        QTest::addColumn<QString>("above");  // class of what the click misses
        QTest::newRow("below the text") << "QVXTextEdit";
        QTest::newRow("below all controls") << "QSubtitleProEditorView";
    }

    void keysAreMeantForTheFieldThatAClickHasMissed()
    {
        QFETCH(QString, above);
        openTwoLines();
        m_window->resize(m_window->width(), 900);  // with ground below the controls
        m_window->workspace->OnActionNextSubtitle();
        const QWidget *missed = childOf(*m_panel, above);
        RealInput::click(missed, {missed->width() / 2, missed->height() + 3});
        QTRY_VERIFY(m_panel->isAncestorOf(m_window->focusWidget()));
        RealInput::keys({"ctrl+a", "Delete", "KP_Delete", "Return", "KP_Enter", "space"});
        QTRY_VERIFY(m_window->workspace->findChild<QTLPlayWidget *>()->isPlaying());
        QCOMPARE(writtenTexts(), (QStringList{"One", "Two"}));
        QCOMPARE(m_window->selected(), QStringList{"One"});
        RealInput::keys({"Escape", "Delete"});
        QTRY_COMPARE(writtenTexts(), QStringList{"Two"});
    }

    void anotherLineEndsTheWorkOnAMissedField_data()
    {
        QTest::addColumn<QString>("key");
        QTest::addColumn<QStringList>("left");  // by the Delete that follows
        QTest::newRow("previous") << "ctrl+Left" << QStringList{"Two"};
        QTest::newRow("find") << "ctrl+f" << QStringList{"Two"};
        QTest::newRow("paste") << "ctrl+v" << QStringList{"xOne", "Two"};
        QTest::newRow("undo") << "ctrl+z" << QStringList{"One", "Two"};
    }

    /// Unless undo brings it.
    void anotherLineEndsTheWorkOnAMissedField()
    {
        QFETCH(QString, key);
        QFETCH(QStringList, left);
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        RealInput::keys({"Tab", "x", "Escape", "ctrl+c", "ctrl+Right"});
        QTRY_COMPARE(m_window->selected(), QStringList{"Two"});
        RealInput::click(m_panel->SubtitleProView(), {3, 3});
        QTRY_VERIFY(m_panel->SubtitleProView()->hasFocus());
        ModalSteps user{{[](QDialog &) {
            RealInput::keys({"o", "n", "e", "Return", "Escape"});
        }}};
        RealInput::key(key);
        QTRY_VERIFY(m_window->selected() != QStringList{"Two"});
        QTRY_VERIFY(m_window->isActiveWindow());
        RealInput::keys({"Delete", "space"});
        QTRY_VERIFY(m_window->workspace->findChild<QTLPlayWidget *>()->isPlaying());
        QCOMPARE(writtenTexts(), left);
    }

    void anAppliedNumberIsUndoneWithTheKeyboardInItsField_data()
    {
        QTest::addColumn<int>("field");
        QTest::addColumn<QStringList>("keys");
        QTest::addColumn<QString>("shown");  // %1 for a digit
        const auto row = [](const char *name, int field, const QString &keys,
                            const char *shown = "%1") {
            QTest::newRow(name) << field << keys.split(' ') << shown;
        };
        row("end", 1, "0 6 Return", "00:00:0%1:000");
        row("font size", 2, "3 0 Return");
        row("outline width", 3, "5 Return");
        row("opacity", 4, "4 0 Return", "%1%");
        row("background", 5, "4 0 Return", "%1%");
        row("margin", 6, "3 0 Return");
        row("by an arrow", 6, "Up");
        row("left and entered again", 2, "3 0 Tab shift+Tab");
        row("the next one was not finished", 2, "3 0 Return 4 ctrl+z");
    }

    /// The next digit replaces the number that undo or redo has brought back.
    void anAppliedNumberIsUndoneWithTheKeyboardInItsField()
    {
        QFETCH(int, field);
        QFETCH(QStringList, keys);
        QFETCH(QString, shown);
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        const auto film = [this] {
            return m_window->lines().join('|') +
                   contentOf(WorkspaceWindow::lineOf(m_window->block("One")));
        };
        const QString before = film();
        auto *edit = m_panel->findChildren<QLineEdit *>()[field];
        auto *time = qobject_cast<QVXDateTimeEdit *>(edit->parent());
        const auto type = [time](const QStringList &keys) {
            if (time)
                time->setSelectedSection(QDateTimeEdit::SecondSection);
            RealInput::keys(keys);
        };
        edit->setFocus();
        edit->selectAll();

        type(keys);
        QTRY_VERIFY(film() != before);
        RealInput::key("ctrl+z");
        QTRY_COMPARE(film(), before);
        type({"7", "Return"});
        QTRY_COMPARE(edit->text(), shown.arg(7));
        const QString after = film();
        RealInput::key("ctrl+z");
        QTRY_COMPARE(film(), before);
        RealInput::key("ctrl+y");
        QTRY_COMPARE(film(), after);
        type({"6", "Return"});
        QTRY_COMPARE(edit->text(), shown.arg(6));
        RealInput::keys({"ctrl+z", "ctrl+z"});
        QTRY_COMPARE(film(), before);

        // A command applies it without Return.
        m_window->setPlayTime(3000);
        type({"6", "ctrl+b"});
        QTRY_COMPARE(writtenTexts(), (QStringList{"One", "One", "Two"}));
        RealInput::keys({"ctrl+z", "ctrl+z"});
        QTRY_COMPARE(film(), before);
    }

    void theMenuOfANumberTakesItsDigitBack()
    {
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        const QString before = contentOf(WorkspaceWindow::lineOf(m_window->block("One")));
        auto *opacity = m_panel->findChildren<QLineEdit *>()[4];
        opacity->setFocus();
        RealInput::keys({"ctrl+a", "4"});
        QTRY_COMPARE(opacity->text(), QString("4%"));
        QTimer hand;  // the menu has an event loop of its own
        connect(&hand, &QTimer::timeout, this, [] {
            if (auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget())) {
                menu->actions().constFirst()->trigger();
                menu->close();
            }
        });
        hand.start(20);
        RealInput::click(opacity, opacity->rect().center(), 3);
        QTRY_COMPARE(opacity->text(), QString("100%"));
        RealInput::key("Return");
        QTRY_COMPARE(contentOf(WorkspaceWindow::lineOf(m_window->block("One"))), before);
    }

    /// After an export, say, it is still on the button, and Tab would not lead to the text.
    void linesTakeTheKeyboardFromTheToolbars()
    {
        openTwoLines();
        QMainWidget *workspace = m_window->workspace;
        auto *picture = workspace->findChild<QVXGOGestureWidget *>();
        const QWidget *ground = m_panel->SubtitleProView();  // beside the fields
        workspace->OnActionNextSubtitle();
        int taken = 0;
        for (QWidget *control : workspace->findChildren<QWidget *>()) {
            if (control->focusPolicy() == Qt::NoFocus && control != picture)
                continue;
            control->setFocus();
            if (!control->hasFocus())
                continue;
            const bool isWorkedIn =
                control == picture || (m_panel->isAncestorOf(control) && !ground->hasFocus());
            const QStringList before = m_window->selected();
            before.contains("One") ? workspace->OnActionNextSubtitle()
                                   : workspace->OnActionPreSubtitle();
            QVERIFY(m_window->selected() != before);
            QVERIFY2((isWorkedIn ? control : m_rows)->hasFocus(),
                     control->metaObject()->className());
            taken += !isWorkedIn;
        }
        QVERIFY2(taken > 15, qPrintable(QString::number(taken)));
    }

    void everyKeyThatSelectsALineDoesSo_data()
    {
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("text");  // of the selected line, once an x was typed
        QTest::newRow("next") << "ctrl+Right"
                              << "xTwo";
        QTest::newRow("find") << "ctrl+f"
                              << "xTwo";
        QTest::newRow("undo") << "ctrl+z"
                              << "xOne";
        QTest::newRow("paste") << "ctrl+v"
                               << "xOne";
    }

    void everyKeyThatSelectsALineDoesSo()
    {
        QFETCH(QString, key);
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        m_window->workspace->OnActCpoyBkChunk();
        m_window->workspace->QnActDeleteBkChunk();
        buttonNamed(*m_window, "Export")->setFocus();
        ModalSteps user{{[](QDialog &) {
            RealInput::keys({"t", "w", "Return", "Escape"});
        }}};
        RealInput::key(key);
        QTRY_VERIFY(m_rows->hasFocus());
        RealInput::keys({"Tab", "x"});
        QTRY_COMPARE(m_text->toPlainText().left(1), QString("x"));
        QTEST(m_window->selected().join('|'), "text");
    }

    /// The keys of the timeline are commands, and an input method would make letters of them.
    void inputMethodsAreForTexts()
    {
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        for (QWidget *control : tabStops(*m_window)) {
            control->setFocus();
            QInputMethodQueryEvent query(Qt::ImEnabled);
            QCoreApplication::sendEvent(control, &query);
            const auto *list = qobject_cast<QComboBox *>(control);
            const bool isField = qobject_cast<QTextEdit *>(control) ||
                                 qobject_cast<QAbstractSpinBox *>(control) ||
                                 (list && list->isEditable());
            QVERIFY2(query.value(Qt::ImEnabled).toBool() == isField,
                     control->metaObject()->className());
        }
    }

    void escapeLeadsFromThePanelToTheTimeline()
    {
        QVERIFY(open());
        RealInput::key("Return");
        QTRY_VERIFY(m_panel->isEnabled());
        const QList<QWidget *> controls = tabStops(*m_panel);
        QVERIFY(controls.size() > 20);
        for (QWidget *control : controls) {
            control->setFocus();
            QVERIFY(control->hasFocus());
            RealInput::key("Escape");
            QTRY_VERIFY2(m_rows->hasFocus(), control->metaObject()->className());
        }

        auto *list = m_panel->findChild<QComboBoxEx *>();
        list->setFocus();
        list->showPopup();
        QTRY_VERIFY(QApplication::activePopupWidget());
        RealInput::key("Escape");
        QTRY_VERIFY(!QApplication::activePopupWidget());
        QTRY_VERIFY(list->hasFocus());
        RealInput::key("Escape");
        QTRY_VERIFY(m_rows->hasFocus());
    }

    void tabLeadsToTheTextAndOnToEverything_data()
    {
        QTest::addColumn<int>("lines");  // selected ones
        QTest::newRow("no line") << 0;
        QTest::newRow("one line") << 1;
        QTest::newRow("two lines") << 2;
    }

    void tabLeadsToTheTextAndOnToEverything()
    {
        QFETCH(int, lines);
        QVERIFY(open());
        for (int line = 0; line < lines; ++line)
            m_window->workspace->OnActionNewSubtitle();
        m_window->workspace->OnActSelectAllBkChunk();
        QCOMPARE(m_window->selected().size(), lines);

        m_rows->setFocus();
        QList<QWidget *> way{m_rows};
        while (way.indexOf(m_window->focusWidget()) == way.size() - 1) {
            QTest::keyClick(m_window->focusWidget(), Qt::Key_Tab);
            if (!way.contains(m_window->focusWidget()))
                way << m_window->focusWidget();
        }
        const QList<QWidget *> all = tabStops(*m_window);
        QCOMPARE(QSet<QWidget *>(way.begin(), way.end()), QSet<QWidget *>(all.begin(), all.end()));

        // From the timeline and, once around, from the times.
        QCOMPARE(way[1] == m_text, lines == 1);
        QCOMPARE(m_window->focusWidget(), lines == 1 ? m_text : static_cast<QWidget *>(m_rows));
    }

    /// Who clicks on the timeline instead must find it as it was.
    void aLineIsFollowedToItsTypedTime_data()
    {
        QTest::addColumn<bool>("clicked");
        QTest::newRow("on to the text") << false;
        QTest::newRow("on to another line") << true;
    }

    void aLineIsFollowedToItsTypedTime()
    {
        QFETCH(bool, clicked);
        openTwoLines();
        m_window->workspace->OnBtnAddScale();
        m_window->workspace->OnActionNextSubtitle();
        const QMediaBlockChunk *line = m_window->block("One");
        const auto isSeen = [&] {
            return m_window->rows->rect().contains(m_window->placeOf(line));
        };
        QVERIFY(isSeen());

        auto *start = m_panel->findChild<QVXDateTimeEdit *>();
        start->setFocus();
        start->setSelectedSection(QDateTimeEdit::SecondSection);
        RealInput::keys({"5", "0"});
        QTRY_COMPARE(m_window->lines().last(), QString("0: 50000+3000 One"));
        QVERIFY(!isSeen());
        if (clicked) {
            RealInput::click(m_window->rows, m_window->placeOf(m_window->block("Two")));
            QTRY_COMPARE(m_window->selected(), QStringList{"Two"});
        } else {
            RealInput::click(m_text);
            QTRY_VERIFY(isSeen());
            QCOMPARE(m_window->playTime(), qint64(50000));
            QVERIFY(m_text->hasFocus());
        }
    }

    /// The picture goes along with a line that it shows, else it stays where the user has left it.
    void onlyAMovedLineTakesThePictureAlong_data()
    {
        QTest::addColumn<int>("from");  // all in seconds; the line was 2-5
        QTest::addColumn<bool>("isStart");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<int>("to");
        QTest::newRow("moved") << 3 << true << "12" << 12;
        QTest::newRow("moved by its end") << 3 << false << "01" << 0;
        QTest::newRow("moved, but not shown") << 20 << true << "12" << 20;
        QTest::newRow("cut") << 2 << true << "04" << 2;
        QTest::newRow("played to its end") << 6 << false << "06" << 6;
        QTest::newRow("played on out of sight") << 50 << false << "06" << 50;
    }

    void onlyAMovedLineTakesThePictureAlong()
    {
        QFETCH(int, from);
        QFETCH(bool, isStart);
        QFETCH(QString, typed);
        QFETCH(int, to);
        openTwoLines();
        m_window->workspace->OnBtnAddScale();
        m_window->workspace->OnActionNextSubtitle();
        m_window->setPlayTime(from * 1000);
        const QString before = m_window->lines().join('|');
        auto *field = m_panel->findChildren<QVXDateTimeEdit *>()[isStart ? 0 : 1];
        field->setFocus();
        field->setSelectedSection(QDateTimeEdit::SecondSection);
        RealInput::keys({typed.left(1), typed.right(1), "Tab"});
        QTRY_VERIFY(!field->hasFocus());
        QVERIFY(m_window->lines().join('|') != before);
        QCOMPARE(m_window->playTime(), qint64(to * 1000));
    }

    /// Who corrects its start then does not expect another end.
    void aLineWatchedOnTheFullScreenKeepsItsEnd()
    {
        openTwoLines();
        m_window->workspace->OnActionNextSubtitle();
        auto *start = m_panel->findChild<QVXDateTimeEdit *>();
        start->setFocus();
        start->setSelectedSection(QDateTimeEdit::SecondSection);
        RealInput::keys({"1", "2", "Return"});
        QTRY_COMPARE(m_window->lines().last(), QString("0: 12000+3000 One"));

        const auto *area = m_window->workspace->findChild<QPlayAreaWgt *>();
        RealInput::key("alt+Return");
        QTRY_VERIFY(area->isFullScreen() && area->isActiveWindow());
        RealInput::key("alt+Return");
        QTRY_VERIFY(start->hasFocus());
        start->setSelectedSection(QDateTimeEdit::SecondSection);
        RealInput::keys({"1", "3", "Return"});
        QTRY_COMPARE(m_window->lines().last(), QString("0: 13000+2000 One"));
    }

    void escapeLeavesTheFullScreen_data()
    {
        QTest::addColumn<QString>("clicked");  // on the full screen: its class
        QTest::newRow("by keys alone") << "";
        QTest::newRow("after a click on the picture") << "QVXGOGestureWidget";
        QTest::newRow("after a click on the list of speeds") << "QVXSDComboBox";
    }

    void escapeLeavesTheFullScreen()
    {
        QFETCH(QString, clicked);
        openTwoLines();
        const auto *area = m_window->workspace->findChild<QPlayAreaWgt *>();
        const auto *speed = area->findChild<QVXSDComboBox *>();
        m_window->workspace->OnActionNextSubtitle();
        const QWidget *picture = childOf(*area, "QVXGOGestureWidget");
        RealInput::click(picture);
        QTRY_VERIFY(picture->hasFocus());
        RealInput::key("alt+Return");
        QTRY_VERIFY(area->isFullScreen() && area->isActiveWindow());
        RealInput::keys({"Down", "End"});
        if (!clicked.isEmpty())
            RealInput::click(childOf(*area, clicked));
        if (clicked == speed->metaObject()->className()) {
            QTRY_VERIFY(QApplication::activePopupWidget());
            RealInput::key("Escape");
            QTRY_VERIFY(!QApplication::activePopupWidget());
            QVERIFY(area->isFullScreen());
        }
        RealInput::key("Escape");
        QTRY_VERIFY(m_window->isActiveWindow());
        QVERIFY(!area->isWindow());
        QCOMPARE(speed->currentText(), QString("1x"));
        QTRY_VERIFY(m_rows->hasFocus());

        // Here the key is the panel's again.
        m_text->setFocus();
        RealInput::key("Escape");
        QTRY_VERIFY(m_rows->hasFocus());
    }

    void theTextIsInSightWhenTabLeadsToIt()
    {
        m_window->resize(1041, 600);
        QVERIFY(open());
        m_window->workspace->OnActionNewSubtitle();
        auto *bar = m_panel->findChild<QScrollArea *>()->verticalScrollBar();
        QTRY_VERIFY(bar->maximum() > 0);
        bar->setValue(bar->maximum());
        QTRY_VERIFY(m_text->visibleRegion().boundingRect() != m_text->rect());
        RealInput::key("Tab");
        QTRY_VERIFY(m_text->hasFocus());
        QCOMPARE(m_text->visibleRegion().boundingRect(), m_text->rect());
        RealInput::key("shift+Tab");
        QTRY_VERIFY(m_rows->hasFocus());
    }

    /// Else Delete would remove a line that nobody sees.
    void dialogsGiveTheKeyboardBackToTheFullScreen()
    {
        QVERIFY(open());
        RealInput::key("Return");
        QTRY_COMPARE(writtenTexts(), QStringList{""});
        const auto *area = m_window->workspace->findChild<QPlayAreaWgt *>();
        RealInput::key("alt+Return");
        QTRY_VERIFY(area->isFullScreen() && area->isActiveWindow());

        // One dialog after the other.
        ModalSteps user{{[](QDialog &question) { RealInput::click(buttonNamed(question, "Yes")); },
                         [](QDialog &) {
                             RealInput::key("Escape");
                         }}};
        RealInput::key("ctrl+o");
        QTRY_VERIFY(user.isDone());
        QTRY_VERIFY(area->isActiveWindow());
        RealInput::keys({"Delete", "alt+Return"});
        QTRY_VERIFY(m_window->isActiveWindow());
        QCOMPARE(writtenTexts(), QStringList{""});
    }

    /// With the full screen on another monitor.
    void dialogsGiveTheKeyboardBackToTheWindow()
    {
        const TwoMonitors monitors;
        QVERIFY(open());
        RealInput::key("Return");
        QTRY_COMPARE(writtenTexts(), QStringList{""});
        m_window->move(TwoMonitors::kLeft.topLeft());
        const auto *area = m_window->workspace->findChild<QPlayAreaWgt *>();
        RealInput::key("alt+Return");
        QTRY_COMPARE(area->geometry(), TwoMonitors::kLeft);
        QTRY_VERIFY(area->isActiveWindow());  // or it would take the keyboard after the click
        m_window->move(TwoMonitors::kRight.topLeft());
        QTRY_VERIFY(TwoMonitors::kRight.contains(m_window->geometry()));
        RealInput::click(m_window->rows, m_window->placeOf(m_window->block("")));
        QTRY_VERIFY(m_window->isActiveWindow());

        ModalSteps user{{[](QDialog &) {
            RealInput::key("Escape");
        }}};
        RealInput::key("ctrl+o");
        QTRY_VERIFY(user.isDone());
        QTRY_VERIFY(m_window->isActiveWindow());
        RealInput::key("Delete");
        QTRY_COMPARE(writtenTexts(), QStringList());
    }

private:
    /// With the keyboard in the window again, after the loading box.
    bool open(const QString &name = "film.mp4") const
    {
        return m_window->open(m_media.make(
                   name, "-f lavfi -i color=blue:s=64x36:r=5:d=60 -pix_fmt yuv420p")) &&
               QTest::qWaitFor([this] { return hasKeyboard(*m_window); }, 30000);
    }

    void openTwoLines() const
    {
        m_media.write("lines.srt", "1\n00:00:02,000 --> 00:00:05,000\nOne\n\n"
                                   "2\n00:00:07,000 --> 00:00:09,000\nTwo\n\n");
        QVERIFY(open("lines.mp4"));
        QVERIFY(showActive(m_window.get()));  // Qt may learn it only with the next key
    }

    /// Of all lines, by time.
    QStringList writtenTexts() const
    {
        QStringList texts;
        for (const QString &line : m_window->lines())
            texts << line.section(' ', 2);
        return texts;
    }

    /// Clicks a control of a bar, or beside all of them if `control` is empty.
    const QWidget *clickIn(const QString &bar, const QString &control)
    {
        QWidget *clicked = childOf(*m_window->workspace, bar);
        if (control.isEmpty())
            RealInput::click(clicked, {3, 3});
        else
            RealInput::click(clicked = childOf(*clicked, control));
        return clicked;
    }

    /// By tool tip or class.
    static QWidget *childOf(const QWidget &parent, const QString &name)
    {
        for (QWidget *child : parent.findChildren<QWidget *>()) {
            if (child->toolTip() == name || child->inherits(qPrintable(name)))
                return child;
        }
        return nullptr;
    }

    /// What the Tab key can reach now.
    static QList<QWidget *> tabStops(const QWidget &parent)
    {
        QList<QWidget *> stops;
        for (QWidget *widget : parent.findChildren<QWidget *>()) {
            if ((widget->focusPolicy() & Qt::TabFocus) && !widget->focusProxy() &&
                widget->isVisible() && widget->isEnabled())
                stops << widget;
        }
        return stops;
    }

    PopupKeys m_popupKeys;
    TestMedia m_media;
    std::unique_ptr<WorkspaceWindow> m_window;
    QTrackView *m_rows = nullptr;
    QSubtitleProEditorWgt *m_panel = nullptr;
    QVXBaseTextEdit *m_text = nullptr;
};

static const RegisterTest<KeyboardTest> s_registered("slow");

#include "KeyboardTest.moc"
