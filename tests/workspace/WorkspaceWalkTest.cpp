#include "ActiveWindow.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QBaseSubtitleInfo.h"
#include "QMediaBlockChunk.h"
#include "QSubtitleProEditorView.h"
#include "QTLMenuManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXBaseTextEdit.h"
#include "QVXDateTimeEdit.h"
#include "QVXGOGestureWidget.h"
#include "QVXTimeLineWgt.h"
#include "TreeRange.h"

#include <QMimeData>
#include <QTest>
#include <QUndoStack>

#include <map>
#include <random>
#include <set>

/// Random edits through everything that the user works with, undone and redone in full. After each
/// step lines and tracks must be what they were when the undo stack stood there before.
class WorkspaceWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void walk_data();
    void walk();

private:
    int random(int below) { return int(m_random() % unsigned(below)); }
    std::vector<QMediaBlockChunk *> blocks() const;
    static QString describe(const QMediaBlockChunk *block);
    QStringList state() const;
    std::map<quint64, QString> linesByIdentity() const;
    void moveInHistory(void (QMainWidget::*step)(), const QString &name);
    void edit();
    void drag(QWidget *widget, const QPoint &from, const QPoint &by);
    void interrupt();
    void editPanel(int kind);

    std::mt19937 m_random;
    TestMedia m_media;
    std::unique_ptr<WorkspaceWindow> m_window;
};

std::vector<QMediaBlockChunk *> WorkspaceWalkTest::blocks() const
{
    std::vector<QMediaBlockChunk *> found;
    for (int row = 0; const QTrackItemChunk *track = m_window->track(row); ++row) {
        for (QMediaBlockChunk *block : blocksOf(*track))
            found.push_back(block);
    }
    return found;
}

QString WorkspaceWalkTest::describe(const QMediaBlockChunk *block)
{
    const QBaseSubtitleInfo &line = WorkspaceWindow::lineOf(block);
    return QString("%1+%2 '%3' look %4 size %5 %6 at %7 %8 %9")
        .arg(block->getBlockStartTime(), 9)
        .arg(block->getBlockDuration())
        .arg(line.text)
        .arg(line.bold + 2 * line.italic + 4 * line.underline)
        .arg(line.fontSize)
        .arg(line.useAlignment ? line.alignment : 0)
        .arg(line.useAlignment ? 0 : line.posX, 0, 'f', 4)
        .arg(line.useAlignment ? 0 : line.posY, 0, 'f', 4)
        .arg(QString::fromStdString(block->getBlockName()));
}

/// In an order that does not depend on that of the edits.
QStringList WorkspaceWalkTest::state() const
{
    QStringList state;
    for (int row = 0; const QTrackItemChunk *track = m_window->track(row); ++row) {
        QStringList lines;
        for (const QMediaBlockChunk *block : blocksOf(*track))
            lines << describe(block);
        lines.sort();
        state << QString("track %1 %2").arg(row).arg(track->trackIsVisible()) << lines;
    }
    return state;
}

std::map<quint64, QString> WorkspaceWalkTest::linesByIdentity() const
{
    std::map<quint64, QString> lines;
    for (const QMediaBlockChunk *block : blocks())
        lines[block->identity()] = describe(block);
    return lines;
}

/// A step that changes lines leaves one of them selected and on the screen. Apart from lines on
/// hidden tracks, and from a style that others have from the selected line. Of other lines, and of
/// those that it selects again, none stays selected unseen.
void WorkspaceWalkTest::moveInHistory(void (QMainWidget::*step)(), const QString &name)
{
    std::map<quint64, QString> before = linesByIdentity();
    std::set<quint64> selectedBefore;
    for (const QMediaBlockChunk *block : blocks()) {
        if (block->GetCheck() != 0)
            selectedBefore.insert(block->identity());
    }
    (m_window->workspace->*step)();
    const bool isStyle = name.endsWith("Style");
    bool isChange = false;
    bool isShown = isStyle && !m_window->selected().isEmpty();
    bool isUnseen = false;
    const QMediaBlockChunk *selected = nullptr;
    for (const QMediaBlockChunk *block : blocks()) {
        const bool isChanged = before[block->identity()] != describe(block);
        const int width = block->getVisibleLength(m_window->timeline->TimelineInfo(), false);
        const QRect place(m_window->placeOf(block) - QPoint(width / 2, 0), QSize(width, 1));
        const bool isSeen = m_window->rows->rect().intersects(place);
        if (block->GetCheck() != 0) {
            selected = block;
            isShown = isShown || (isChanged && isSeen);
            isUnseen =
                isUnseen ||
                (!isSeen && !((isChanged || isStyle) && selectedBefore.count(block->identity())));
        }
        const auto *track = static_cast<const QTrackItemChunk *>(block->getParent());
        isChange = isChange || (isChanged && track->trackIsVisible());
    }
    QVERIFY2(isShown || !isChange, qPrintable(name));
    QVERIFY2(!isUnseen || !(isChange || linesByIdentity().size() < before.size()),
             qPrintable(name));
    if (isChange && m_window->selected().size() == 1) {
        const auto *text = m_window->workspace->findChild<QVXBaseTextEdit *>();
        QCOMPARE(text->toPlainText(), WorkspaceWindow::lineOf(selected).text);
        const qint64 time = m_window->playTime() - selected->getBlockStartTime() / 1000;
        QVERIFY2(time >= 0 && time <= selected->getBlockDuration() / 1000, qPrintable(name));
    }
}

void WorkspaceWalkTest::drag(QWidget *widget, const QPoint &from, const QPoint &by)
{
    QTest::mousePress(widget, Qt::LeftButton, {}, from);
    const int interrupted = 1 + random(4);  // before that move, if there is one
    for (int step = 1; step <= 3; ++step) {
        if (step == interrupted)
            interrupt();
        QMouseEvent move(QEvent::MouseMove, from + by * step / 3,
                         widget->mapToGlobal(from + by * step / 3), Qt::NoButton, Qt::LeftButton,
                         {});
        QCoreApplication::sendEvent(widget, &move);
    }
    QTest::mouseRelease(widget, Qt::LeftButton, {}, from + by);
}

/// What keys and other programs can do while the mouse holds a line.
void WorkspaceWalkTest::interrupt()
{
    QMainWidget &workspace = *m_window->workspace;
    const int kind = random(10);
    if (kind < 2) {
        m_window->setPlayTime(m_window->playTime() + 1000);
        workspace.OnActionSplite();
    } else if (kind == 2) {
        random(2) ? workspace.OnActionNextSubtitle() : workspace.OnActionPreSubtitle();
    } else if (kind == 3) {
        workspace.OnActCpoyBkChunk();
        workspace.OnActPasteBkChunk();
    } else if (kind == 4) {
        workspace.OnActionNewSubtitle();
    } else if (kind == 5) {
        workspace.QnActDeleteBkChunk();
    } else if (kind == 6) {
        random(2) ? workspace.OnActSelectAllBkChunk() : workspace.OnActAddTrack();
    } else if (kind == 7) {
        if (m_window->selected().size() == 1)
            editPanel(random(3));
    } else if (kind == 8) {
        if (m_window->timeline->trackViewView()->getIsOperating())
            workspace.OnBtnUndo();
    } else {
        QMimeData text;
        text.setText("text");
        QDragEnterEvent enter({5, 5}, Qt::CopyAction, &text, Qt::LeftButton, {});
        QDragLeaveEvent leave;
        QDropEvent drop({5, 5}, Qt::CopyAction, &text, Qt::LeftButton, {});
        QCoreApplication::sendEvent(m_window->rows, &enter);
        QCoreApplication::sendEvent(m_window->rows,
                                    random(2) ? &drop : static_cast<QEvent *>(&leave));
    }
}

void WorkspaceWalkTest::editPanel(int kind)
{
    auto *panel = m_window->workspace->findChild<QSubtitleProEditorView *>();
    if (kind == 0) {
        panel->findChild<QVXBaseTextEdit *>()->insertPlainText(QString(QChar('a' + random(26))));
    } else if (kind == 1) {
        const auto fields = panel->findChildren<QVXDateTimeEdit *>();
        fields[random(2)]->setTime(QTime::fromMSecsSinceStartOfDay(random(30) * 1000));
    } else {
        const auto buttons = panel->findChildren<QVXBaseButton *>();
        QVXBaseButton *button = buttons[random(buttons.size())];
        if (button->isCheckable() && button->isEnabled())
            button->click();
    }
    panel->finishEditing();
}

void WorkspaceWalkTest::edit()
{
    QMainWidget &workspace = *m_window->workspace;
    const std::vector<QMediaBlockChunk *> all = blocks();
    QMediaBlockChunk *any = all.empty() ? nullptr : all[size_t(random(int(all.size())))];
    const int kind = random(18);
    if (any && kind < 11) {
        workspace.OnActionDeSelectAll();
        m_window->timeline->trackViewView()->selectBlock(any, true);
        if (!random(4))
            m_window->timeline->trackViewView()->selectBlock(all[size_t(random(int(all.size())))],
                                                             true);
    }
    if (kind < 2) {
        workspace.OnActionNewSubtitle();
    } else if (kind < 5) {
        if (m_window->selected().size() == 1)
            editPanel(kind - 2);
    } else if (kind < 7) {
        if (any) {
            const int toEdge = any->getVisibleLength(m_window->timeline->TimelineInfo(), false) / 2;
            drag(m_window->rows, m_window->placeOf(any) - QPoint(random(3) ? 0 : toEdge - 1, 0),
                 {random(200) - 100, random(3) * 31 - 31});
        }
    } else if (kind == 7) {
        if (any)
            m_window->setPlayTime((any->getBlockStartTime() + any->getBlockDuration() / 2) / 1000);
        workspace.OnActionSplite();
    } else if (kind == 8) {
        workspace.QnActDeleteBkChunk();
    } else if (kind == 9) {
        workspace.OnActCpoyBkChunk();
        m_window->setPlayTime(random(30) * 1000);
        workspace.OnActPasteBkChunk();
    } else if (kind == 10) {
        if (m_window->selected().size() == 1) {
            const QBaseSubtitleInfo &line = WorkspaceWindow::lineOf(any);
            auto *picture = workspace.findChild<QVXGOGestureWidget *>();
            const QPoint place(int((line.posX + line.measuredWidth / 2) * picture->width()),
                               int((line.posY + line.measuredHeight / 2) * picture->height()));
            if (picture->rect().contains(place))
                drag(picture, place, {random(60) - 30, random(60) - 30});
        }
    } else if (kind == 11) {
        workspace.OnActRemoveAllESubtitle();
    } else if (kind == 12) {
        workspace.OnActAddTrack();
    } else if (kind == 13) {
        if (m_window->track(2))
            m_window->timeline->removeTrackItemChunk(
                m_window->timeline->indexOf(m_window->track(random(3))));
    } else if (kind == 14) {
        const int row = m_window->timeline->indexOf(m_window->track(0));
        m_window->timeline->setRowTrackVisible(row, !m_window->track(0)->trackIsVisible());
    } else if (kind == 15) {
        workspace.OnSutitleApplyToTrack();
    } else if (kind == 16) {
        workspace.OnSubtitleEditorReset();
    } else {
        workspace.OnActionNextSubtitle();
    }
}

void WorkspaceWalkTest::walk_data()
{
    addSeeds(16);
}

void WorkspaceWalkTest::walk()
{
    QFETCH(unsigned int, seed);
    m_random.seed(seed);
    m_window.reset();
    m_window = std::make_unique<WorkspaceWindow>();
    QVERIFY(showActive(m_window.get()));
    m_media.write("walk.srt", "1\n00:00:02,000 --> 00:00:05,000\nOne\n\n"
                              "2\n00:00:05,000 --> 00:00:08,000\nTwo\n\n"
                              "3\n00:00:06,000 --> 00:00:09,000\nThree\n\n");
    QVERIFY(m_window->open(
        m_media.make("walk.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p")));
    auto *stack = m_window->workspace->findChild<QUndoStack *>();

    // By the place of the stack; unknown between two steps of one edit until undo stops there.
    std::vector<QStringList> states{state()};
    const auto expected = [&] {
        QStringList &known = states[size_t(stack->index())];
        if (known.isEmpty())
            known = state();
        return known;
    };
    for (int i = 0; i < 60; ++i) {
        const int place = stack->index();
        edit();
        QVERIFY(!m_window->timeline->trackViewView()->getIsOperating());
        if (stack->index() != place) {
            states.resize(size_t(place) + 1);
            states.resize(size_t(stack->index()));
            states.push_back(state());
        }
        QCOMPARE(state(), expected());
        for (int back = random(8) ? 0 : random(5); back > 0; --back)
            m_window->workspace->OnBtnUndo();
    }
    m_window->workspace->OnBtnAddScale();  // half of the film is out of sight now
    for (int round = 0; round < 2; ++round) {
        while (stack->canUndo()) {
            moveInHistory(&QMainWidget::OnBtnUndo, stack->undoText());
            QCOMPARE(state(), expected());
        }
        while (stack->canRedo()) {
            moveInHistory(&QMainWidget::OnbtnRedo, stack->redoText());
            QCOMPARE(state(), expected());
        }
    }
}

static const RegisterTest<WorkspaceWalkTest> s_registered("asan");

#include "WorkspaceWalkTest.moc"
