#include "ActiveWindow.h"
#include "NamedButton.h"
#include "PanelWindow.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QBaseSubtitleInfo.h"
#include "QMediaBlockChunk.h"
#include "QSubtitleProEditorView.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXBaseTextEdit.h"
#include "QVXDateTimeEdit.h"
#include "QVXGOGestureWidget.h"
#include "QVXTimeLineWgt.h"

#include <QScrollBar>
#include <QTest>
#include <QUndoStack>

#include <functional>

using Action = std::function<void()>;
Q_DECLARE_METATYPE(Action)

/// Whoever has gone on to the end of the film and presses undo or redo there, must see what that
/// changes at its beginning, and nothing else may follow the next key.
class UndoneLineTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QVERIFY(showActive(&m_window));
        m_media.write("film.srt", "1\n00:00:02,000 --> 00:00:05,000\nFirst\n\n"
                                  "2\n00:00:07,000 --> 00:00:09,000\nSecond\n\n"
                                  "3\n00:08:20,000 --> 00:08:25,000\nLast\n\n");
        QVERIFY(m_window.open(m_media.make(
            "film.mp4", "-f lavfi -i color=blue:s=320x180:r=1:d=600 -pix_fmt yuv420p")));
        m_stack = m_window.workspace->findChild<QUndoStack *>();
    }

    void cleanup()
    {
        m_stack->setIndex(0);
        m_stack->clear();
    }

    void isShown_data()
    {
        QTest::addColumn<Action>("action");  // on the first line
        QTest::addColumn<QString>("undone");
        QTest::addColumn<QString>("redone");
        QMainWidget *workspace = m_window.workspace;
        QTest::addColumn<bool>("goesOn");  // and selects the last line
        const auto row = [](const char *name, const char *undone, const char *redone,
                            const Action &action) {
            QTest::newRow(name) << action << undone << redone << false;
            QTest::addRow("%s, another line selected", name) << action << undone << redone << true;
        };
        row("text", "First at 2000", "More First at 2000",
            [this] { panel<QVXBaseTextEdit>()->insertPlainText("More "); });
        row("look", "First at 2000", "First at 2000",
            [this] { buttonNamed(*panel<QSubtitleProEditorView>(), "Bold")->click(); });
        row("typed time", "First at 2000", "First at 3000",
            [this] { panel<QVXDateTimeEdit>()->setTime(QTime(0, 0, 3)); });
        row("place on the picture", "First at 2000", "First at 2000", [this] {
            auto *picture = panel<QVXGOGestureWidget>();
            const QBaseSubtitleInfo &line = WorkspaceWindow::lineOf(m_window.block("First"));
            QTest::mouseClick(picture, Qt::LeftButton, {},
                              {int((line.posX + line.measuredWidth / 2) * picture->width()),
                               int((line.posY + line.measuredHeight / 2) * picture->height())});
            QTest::keyClick(picture, Qt::Key_Up);
        });
        row("reset", "First at 2000", "First at 2000", [=] {
            WorkspaceWindow::lineOf(m_window.block("First")).bold = 1;
            workspace->OnSubtitleEditorReset();
        });
        row("one style for all", "Last at 500000", "Last at 500000", [=] {
            WorkspaceWindow::lineOf(m_window.block("First")).italic = 1;
            workspace->OnSutitleApplyToTrack();
        });
        row("deletion", "First at 2000", " at 2000", [=] { workspace->QnActDeleteBkChunk(); });
        row("deletion of several", "First,Second at 7000", " at 7000", [=] {
            m_window.timeline->trackViewView()->selectBlock(m_window.block("Second"), true);
            workspace->QnActDeleteBkChunk();
        });
        row("new line", " at 5000", " at 5000", [=] { workspace->OnActionNewSubtitle(); });
        row("split", "First at 2000", "First at 3000", [=] {
            m_window.setPlayTime(3000);
            workspace->OnActionSplite();
        });
    }

    void isShown()
    {
        QFETCH(Action, action);
        QFETCH(bool, goesOn);
        QMainWidget *workspace = m_window.workspace;
        const auto leave = [=] {
            workspace->OnActionDeSelectAll();
            workspace->OnActEndBkChunk();
            if (goesOn)
                workspace->OnSubTitleSearch("Last", false, true);
        };
        selectFirst();
        action();
        leave();
        QVERIFY(m_stack->canUndo());
        const int steps = m_stack->count();
        workspace->OnBtnUndo();
        QTEST(shown(), "undone");
        leave();
        workspace->OnbtnRedo();
        QTEST(shown(), "redone");
        QCOMPARE(m_stack->count(), steps);
    }

    /// Lines that were edited together come back together only where all are seen.
    void linesFarApartAreNotSelectedTogether()
    {
        QMainWidget *workspace = m_window.workspace;
        select({"First", "Last"});
        workspace->QnActDeleteBkChunk();
        select({"Second"});
        workspace->OnBtnUndo();
        QCOMPARE(shown(), QString("First at 2000"));
    }

    /// So that the same can be tried again. Nor does the view leave the lines that it shows.
    void whatTheUserHasSelectedStays()
    {
        select({"First", "Last"});
        const QStringList before = m_window.lines();
        const QPoint place = m_window.placeOf(m_window.block("First"));
        const QPoint there = place + QPoint(40, 0);
        QTest::mousePress(m_window.rows, Qt::LeftButton, {}, place);
        QMouseEvent move(QEvent::MouseMove, there, m_window.rows->mapToGlobal(there), Qt::NoButton,
                         Qt::LeftButton, {});
        QCoreApplication::sendEvent(m_window.rows, &move);
        QTest::mouseRelease(m_window.rows, Qt::LeftButton, {}, there);
        QVERIFY(m_window.lines() != before);
        QScrollBar *bar = m_window.timeline->horizontalScrollBar();
        bar->setValue(bar->value() + m_window.placeOf(m_window.block("Last")).x() - 100);
        const int atLast = bar->value();
        m_window.workspace->OnBtnUndo();
        QCOMPARE(m_window.lines(), before);
        QCOMPARE(m_window.selected(), QStringList({"First", "Last"}));
        QCOMPARE(bar->value(), atLast);
    }

    /// Also what the panel has no control for. Doing the same again is no step.
    void stylesComeBackWhole()
    {
        QMainWidget *workspace = m_window.workspace;
        QBaseSubtitleInfo &source = WorkspaceWindow::lineOf(m_window.block("First"));
        source.outlineWidth = 2.5;
        source.boxColor = 0x80004000;
        source.useAlignment = false;
        source.setPosition(0.3, 0.2);
        QBaseSubtitleInfo &other = WorkspaceWindow::lineOf(m_window.block("Second"));
        other.scaleY *= 2;
        other.angle = 10;
        for (const char *text : {"First", "Second"}) {
            WorkspaceWindow::lineOf(m_window.block(text)).bLayoutChanged = true;
            m_window.timeline->refreshBlockData(m_window.block(text));
        }
        selectFirst();

        QStringList states{contents()};
        const auto edits = {&QMainWidget::OnSutitleApplyToTrack,
                            &QMainWidget::OnSubtitleEditorReset,
                            &QMainWidget::OnSutitleApplyToTrack};
        for (const auto edit : edits) {
            (workspace->*edit)();
            states << contents();
            QVERIFY(states[states.size() - 2] != states.last());
            (workspace->*edit)();
            QCOMPARE(m_stack->count(), states.size() - 1);
        }
        for (int round = 0; round < 2; ++round) {
            for (int step = m_stack->count() - 1; step >= 0; --step) {
                workspace->OnBtnUndo();
                QCOMPARE(contents(), states[step]);
            }
            for (int step = 1; step <= m_stack->count(); ++step) {
                workspace->OnbtnRedo();
                QCOMPARE(contents(), states[step]);
            }
        }
    }

private:
    void selectFirst() const { select({"First"}); }

    void select(const QStringList &texts) const
    {
        m_window.workspace->OnActionDeSelectAll();
        for (const QString &text : texts)
            m_window.timeline->trackViewView()->selectBlock(m_window.block(text), true);
    }

    QString contents() const
    {
        QStringList contents;
        for (const char *text : {"First", "Second", "Last"})
            contents << contentOf(WorkspaceWindow::lineOf(m_window.block(text)));
        return contents.join('\n');
    }

    template <class Widget>
    Widget *panel() const
    {
        return m_window.workspace->findChild<Widget *>();
    }

    /// What is selected, and where the play head stands on the screen.
    QString shown() const
    {
        QStringList selected = m_window.selected();
        selected.sort();
        const QString inPanel = panel<QVXBaseTextEdit>()->toPlainText();
        if (inPanel != (selected.size() == 1 ? selected.first() : QString()))
            return selected.join(',') + " beside a panel with " + inPanel;
        const qint64 time = m_window.playTime();
        const int x = m_window.timeline->TimelineInfo()->timeConvertVisiblePos(time * 1000) -
                      m_window.timeline->horizontalScrollBar()->value();
        const bool isSeen = x >= 0 && x < m_window.rows->width();
        return selected.join(',') + QString(isSeen ? " at %1" : " unseen").arg(time);
    }

    TestMedia m_media;
    WorkspaceWindow m_window;
    QUndoStack *m_stack = nullptr;
};

static const RegisterTest<UndoneLineTest> s_registered;

#include "UndoneLineTest.moc"
