#include "ActiveWindow.h"
#include "ListRegistry.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QExportProgressDlg.h"
#include "QInitProject.h"
#include "QSubtitleProEditorView.h"
#include "QTrackView.h"
#include "QVXBaseTextEdit.h"
#include "QVXDateTimeEdit.h"
#include "QVXGOGestureWidget.h"
#include "QVXTimeLineWgt.h"

#include <QFileDialog>
#include <QLineEdit>

#include <functional>

using Action = std::function<void()>;
Q_DECLARE_METATYPE(Action)

/// Whether the program may end without a question.
class UnexportedEditsTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QVERIFY(showActive(&m_window));
        QVERIFY(m_window.open(
            m_media.make("film.mp4", "-f lavfi -i color=s=640x360:r=5:d=60 -pix_fmt yuv420p")));
        QInitProject::setOutputPath(m_media.path("exported"));
    }

    void init()
    {
        QSubtitleListManager::IsKeepAllSubtitle = false;
        registry()->ClearItems();
        std::vector<QBaseSubtitleInfo> lines(3);
        for (int row = 0; row < 3; ++row) {
            lines[row].text = QString("row %1").arg(row);
            lines[row].startTime = 1000;
            lines[row].duration = row < 2 ? 3000 : 100000;  // the last one is cut
            lines[row].trackRow = row;
            lines[row].outlineWidth = 3 + row;
        }
        registry()->AddSubtitleList(lines, -1, "first");
        registry()->AddSubtitleList(lines, -1, "second");
        show(0);
        m_window.workspace->OnActionNextSubtitle();
        QCOMPARE(m_window.selected().size(), 1);
    }

    void edits_data()
    {
        QTest::addColumn<Action>("action");
        QTest::addColumn<bool>("isEdit");
        QMainWidget *workspace = m_window.workspace;
        const auto edit = [](const char *name, const Action &action) {
            QTest::newRow(name) << action << true;
        };
        edit("text still being typed", [this] {
            RealInput::click(field<QVXBaseTextEdit>());
            RealInput::key("a");
            QTRY_VERIFY(m_window.selected().first().contains('a'));
        });
        edit("time still being typed", [this] {
            RealInput::click(field<QVXDateTimeEdit>(), {57, 10});
            RealInput::key("Up");
            QTRY_VERIFY(!m_window.lines().last().startsWith("2: 1000"));
        });
        edit("moved on the picture", [this] { moveOnPicture(); });
        edit("new line", [=] { workspace->OnActionNewSubtitle(); });
        edit("deleted line", [=] { workspace->QnActDeleteBkChunk(); });
        edit("split line", [=] {
            m_window.setPlayTime(2000);
            workspace->OnActionSplite();
        });
        edit("style for all", [=] {
            ModalSteps user{{[](QDialog &question) {
                buttonNamed(question, "Yes")->click();
            }}};
            workspace->OnSutitleApplyToAll();
        });
        edit("reset style", [=] { workspace->OnSubtitleEditorReset(); });
        edit("text to subtitles", [=] {
            ModalSteps user{{[](QDialog &dialog) {
                dialog.findChild<QVXBaseTextEdit *>()->setPlainText("a\nb");
                buttonNamed(dialog, "OK")->click();
            }}};
            workspace->OnBtnTextToSubtitle();
        });
        edit("edited before the list was changed", [=] {
            workspace->OnActionNewSubtitle();
            workspace->OnSaveTmpSubtitleList();
            show(1);
        });

        const auto noEdit = [](const char *name, const Action &action) {
            QTest::newRow(name) << action << false;
        };
        noEdit("style that its track has", [=] { workspace->OnSutitleApplyToTrack(); });
        noEdit("selected, played and measured", [=] {
            workspace->OnActionNextSubtitle();
            workspace->OnActSelectAllBkChunk();
            m_window.setPlayTime(2000);
            workspace->OnActPlayOrPause();
            QTRY_VERIFY(m_window.playTime() > 2500);
            workspace->OnActPlayOrPause();
        });
        noEdit("focus in the panel", [this] {
            for (const QWidget *control : {static_cast<QWidget *>(field<QVXBaseTextEdit>()),
                                           static_cast<QWidget *>(field<QVXDateTimeEdit>())}) {
                RealInput::click(control, {12, 10});
                QTRY_VERIFY(control->hasFocus());
            }
        });
        noEdit("another list and back", [=] {
            workspace->OnSaveTmpSubtitleList();
            show(1);
            workspace->OnSaveTmpSubtitleList();
            show(0);
        });
        noEdit("new empty list", [=] { workspace->OnNewSubtitleTrack(); });
        noEdit("imported file", [=] {
            const QString file =
                m_media.write("list.srt", "1\n00:00:02,000 --> 00:00:05,000\nImported\n\n");
            ModalSteps user{{[file](QDialog &dialog) {
                dialog.findChild<QLineEdit *>("fileNameEdit")->setText(file);
                RealInput::key("Return");
            }}};
            workspace->OnAddSubtitleFile();
            QCOMPARE(m_window.lines(), QStringList("0: 2000+3000 Imported"));
        });
        noEdit("list deleted with its edits", [=] {
            workspace->OnActionNewSubtitle();
            registry()->DeleteItemAt(0);
            workspace->OnSubtitleListOperat(true);
        });
    }
    void edits()
    {
        QFETCH(Action, action);
        QVERIFY(!isAsked());
        action();
        QTEST(isAsked(), "isEdit");
    }

    void exports_data()
    {
        QTest::addColumn<bool>("keepAll");
        QTest::addColumn<bool>("hidden");
        QTest::addColumn<QString>("folder");
        QTest::addColumn<bool>("isLeft");  // an edit without a file
        const QString good = m_media.path("exported");
        QTest::newRow("all lists") << true << false << good << false;
        QTest::newRow("only one of two") << false << false << good << true;
        QTest::newRow("not a hidden track") << true << true << good << true;
        QTest::newRow("failed") << true << false << "/dev/null/exported" << true;
    }
    void exports()
    {
        QFETCH(bool, keepAll);
        QFETCH(bool, hidden);
        QFETCH(QString, folder);
        m_window.workspace->OnActionNewSubtitle();
        m_window.workspace->OnSaveTmpSubtitleList();
        show(1);
        m_window.workspace->OnActionNextSubtitle();
        m_window.workspace->OnActionNewSubtitle();
        if (hidden)
            m_window.timeline->setRowTrackVisible(m_window.timeline->indexOf(m_window.track(2)),
                                                  false);
        QSubtitleListManager::IsKeepAllSubtitle = keepAll;
        QInitProject::setOutputPath(folder);
        exportLists();
        const bool isLeft = isAsked();
        QTEST(isLeft, "isLeft");
        if (!isLeft) {
            m_window.workspace->OnBtnUndo();
            QVERIFY(isAsked());  // the file has the line that is gone now
        }
    }

    void placesAndLooksNeedMoreThanSrt_data()
    {
        QTest::addColumn<int>("line");
        QTest::addColumn<Action>("action");
        QTest::addColumn<bool>("isLeft");
        QMainWidget *workspace = m_window.workspace;
        const auto type = [this] {
            RealInput::click(field<QVXBaseTextEdit>());
            RealInput::keys({"a", "Return", "b"});
            QTRY_VERIFY(selectedLine().text.contains("a\nb"));
        };
        const auto kept = [](const char *name, int line, const Action &action) {
            QTest::newRow(name) << line << action << false;
        };
        kept("corrected words", 1, type);
        kept("corrected, taken back and done again", 1, [=] {
            type();
            workspace->OnBtnUndo();
            QCOMPARE(selectedLine().text, QString("placed"));
            workspace->OnbtnRedo();
        });
        kept("written anew", 1, [=] {
            RealInput::click(field<QVXBaseTextEdit>());
            RealInput::keys({"ctrl+a", "BackSpace"});
            QTRY_COMPARE(selectedLine().text, QString());
            type();
        });
        kept("split, copied and new", 1, [=] {
            m_window.setPlayTime(6000);
            workspace->OnActionSplite();
            workspace->OnActCpoyBkChunk();
            m_window.setPlayTime(20000);
            workspace->OnActPasteBkChunk();
            workspace->OnActionNewSubtitle();
            QCOMPARE(m_window.lines().size(), 6);
        });
        kept("moved and taken back", 1, [=] {
            moveOnPicture();
            workspace->OnBtnUndo();
        });
        kept("a plain line corrected and reset", 0, [=] {
            type();
            workspace->OnSubtitleEditorReset();
        });

        const auto left = [](const char *name, int line, const Action &action) {
            QTest::newRow(name) << line << action << true;
        };
        left("moved", 0, [this] { moveOnPicture(); });
        left("a placed line moved", 1, [this] { moveOnPicture(); });
        left("the look of another line", 2, [=] { workspace->OnSutitleApplyToTrack(); });
        left("a special line reset", 2, [=] { workspace->OnSubtitleEditorReset(); });
    }
    /// What came with the list is still in its file.
    void placesAndLooksNeedMoreThanSrt()
    {
        QFETCH(int, line);
        QFETCH(Action, action);
        registry()->ClearItems();
        std::vector<QBaseSubtitleInfo> lines(3);
        for (int i = 0; i < 3; ++i) {
            lines[i].text = QStringList{"plain", "placed", "special"}.at(i);
            lines[i].startTime = 1000 + 4000 * i;
            lines[i].duration = 3000;
        }
        lines[1].useAlignment = false;
        lines[1].posX = lines[1].posY = 0.5;
        lines[1].posAnchor = 2;
        lines[2].alignment = 8;
        lines[2].bold = 1;
        registry()->AddSubtitleList(lines, -1, "styled");
        QInitProject::setOutputPath(m_media.path("exported"));
        show(0);
        for (int i = 0; i <= line; ++i)
            m_window.workspace->OnActionNextSubtitle();
        QCOMPARE(m_window.selected(), QStringList(lines[line].text));

        action();
        QVERIFY(isAsked());
        exportLists();
        const bool isLeft = isAsked();
        QTEST(isLeft, "isLeft");
        if (isLeft) {
            exportLists({"Tab", "Down", "Return"});  // as ASS
            QVERIFY(!isAsked());
        }
    }

private:
    void show(int list)
    {
        registry()->setCurItem(list);
        m_window.workspace->OnSubtitleListOperat(true);
    }

    template <class Field>
    Field *field() const
    {
        return m_window.workspace->findChild<QSubtitleProEditorView *>()->findChild<Field *>();
    }

    const QBaseSubtitleInfo &selectedLine() const
    {
        return WorkspaceWindow::lineOf(m_window.block(m_window.selected().first()));
    }

    /// The selected line, by the mouse and a key.
    void moveOnPicture()
    {
        auto *picture = m_window.workspace->findChild<QVXGOGestureWidget *>();
        const QBaseSubtitleInfo before = selectedLine();
        RealInput::click(picture,
                         {qRound((before.posX + before.measuredWidth / 2) * picture->width()),
                          qRound((before.posY + before.measuredHeight / 2) * picture->height())});
        RealInput::key("Up");
        QTRY_VERIFY(selectedLine().posY < before.posY);
    }

    /// Answers No.
    bool isAsked()
    {
        ModalSteps user{{[](QDialog &question) {
            QCOMPARE(question.windowTitle(), QString("Close"));
            buttonNamed(question, "No")->click();
        }}};
        const bool isConfirmed = m_window.workspace->isClosingConfirmed();
        return user.isDone() && !isConfirmed;
    }

    void exportLists(const QStringList &keys = {"Return"})
    {
        // The progress may come and go unseen.
        const auto closeMessage = [](QDialog &dialog) {
            if (!qobject_cast<QExportProgressDlg *>(&dialog))
                dialog.reject();
        };
        ModalSteps user{{[&](QDialog &) { RealInput::keys(keys); }, closeMessage, closeMessage}};
        m_window.workspace->OnActExportSubtitleFile();
    }

    TestMedia m_media;
    WorkspaceWindow m_window;
};

static const RegisterTest<UnexportedEditsTest> s_registered("slow");

#include "UnexportedEditsTest.moc"
