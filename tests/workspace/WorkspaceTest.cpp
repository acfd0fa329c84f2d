#include "ActiveWindow.h"
#include "FailingDisk.h"
#include "ListRegistry.h"
#include "ModalSteps.h"
#include "NamedButton.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QMainDialog.h"
#include "QMediaBlockChunk.h"
#include "QPlayAreaWgt.h"
#include "QProIndicatorDlg.h"
#include "QSubtitleListManager.h"
#include "QTLMenuManager.h"
#include "QTLToolBarWgt.h"
#include "QTimeSignView.h"
#include "QTimeTickView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXBaseTextEdit.h"
#include "QVXMessageBox.h"
#include "QVXTimeLineWgt.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QMenu>
#include <QScrollBar>

namespace {

QByteArray srtTime(int milliseconds)
{
    return QTime::fromMSecsSinceStartOfDay(milliseconds).toString("hh:mm:ss,zzz").toLatin1();
}

struct Line
{
    int start;  // milliseconds
    int duration;
    QByteArray text;
};

QByteArray srt(const std::vector<Line> &lines)
{
    QByteArray file;
    int number = 0;
    for (const Line &line : lines)
        file += QByteArray::number(++number) + '\n' + srtTime(line.start) + " --> " +
                srtTime(line.start + line.duration) + '\n' + line.text + "\n\n";
    return file;
}

void choose(QDialog &dialog, const QString &file)
{
    auto *name = dialog.findChild<QLineEdit *>("fileNameEdit");
    QVERIFY(name);
    name->setText(file);
    RealInput::key("Return");
}

void answer(QDialog &dialog, const QString &button)
{
    const QAbstractButton *found = buttonNamed(dialog, button);
    QVERIFY2(found, qPrintable(button));
    RealInput::click(found);
}

}  // namespace

/// The editor as its user has it: videos, their subtitle lists and the lines on the timeline.
class WorkspaceTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_window = std::make_unique<WorkspaceWindow>();
        QVERIFY(showActive(m_window.get()));
    }

    void cleanup() { m_window.reset(); }

    void linesStopAtTheEndOfTheVideo()
    {
        QVERIFY(!m_window->workspace->OnSaveTmpSubtitleList());
        const QString film = video("cut", 4, {{2000, 3000, "cut"}, {6000, 1000, "behind"}});
        QVERIFY(m_window->open(film));
        QCOMPARE(m_window->lines(), QStringList{"0: 2000+2000 cut"});
        // What the timeline cannot show stays with the list.
        const QStringList saved{"0: 2000+2000 cut", "0: 6000+1000 behind"};
        QCOMPARE(m_window->savedLines(), saved);
        QVERIFY(m_window->workspace->OnSaveTmpSubtitleList());
        m_window->workspace->OnSubtitleListOperat(true);
        QCOMPARE(m_window->savedLines(), saved);
    }

    void theTimelineIsAsLongAsTheVideo()
    {
        QVERIFY(m_window->open(video("ninety", 90)));
        QCOMPARE(m_window->tracks->getPlayDuration(), 90000000);
        QCOMPARE(registry()->GetItemCount(), 1);
        QCOMPARE(registry()->getCurItem()->getName(), "Custom Subtitle");
        QVERIFY(!button("Undo")->isEnabled());
        QVERIFY(m_window->track(0) && !m_window->track(1));

        QVERIFY(m_window->open(video("thirty", 30)));
        QCOMPARE(m_window->tracks->getPlayDuration(), 30000000);
        QCOMPARE(registry()->GetItemCount(), 1);
    }

    void whatCannotBeOpenedLeavesAnEmptyWorkspace_data()
    {
        QTest::addColumn<bool>("fullScreen");
        QTest::newRow("in the window") << false;
        QTest::newRow("in full screen") << true;
    }

    void whatCannotBeOpenedLeavesAnEmptyWorkspace()
    {
        QFETCH(bool, fullScreen);
        QVERIFY(m_window->open(video("good", 4, {{1000, 1000, "text"}})));
        const auto *area = m_window->workspace->findChild<QPlayAreaWgt *>();
        if (fullScreen) {
            m_window->workspace->OnActFullOrRestore();
            QTRY_VERIFY(area->isFullScreen() && area->isActiveWindow());
        }
        ModalSteps user{{[](QDialog &message) {
            answer(message, "OK");
        }}};
        QVERIFY(!m_window->open(m_media.write("broken.mp4", "no video")));
        QVERIFY(user.isDone());
        QCOMPARE(registry()->GetItemCount(), 0);
        QCOMPARE(m_window->lines(), QStringList());
        QVERIFY(!m_window->timeline->isVisible());
        QVERIFY(!area->isVisible());
        m_window->workspace->OnActionNewSubtitle();
        QCOMPARE(registry()->GetItemCount(), 0);
    }

    void tellsThatSubtitlesInTheVideoAreMissing_data()
    {
        QTest::addColumn<QString>("streams");
        QTest::addColumn<double>("readable");
        QTest::addColumn<QStringList>("shown");  // when the message comes
        QTest::newRow("all is there") << "-c:s srt" << 1.0 << QStringList();
        QTest::newRow("the end is missing") << "-c:s srt" << 0.5 << QStringList{"0: 0+1000 first"};
        QTest::newRow("no subtitles") << "-sn" << 0.015 << QStringList();
    }

    /// The video is there all the same, and the keyboard is where it is after any opening.
    void tellsThatSubtitlesInTheVideoAreMissing()
    {
        QFETCH(QString, streams);
        QFETCH(double, readable);
        m_media.write("inside.txt", srt({{0, 1000, "first"}, {9000, 1000, "last"}}));
        const QString film = m_media.make(
            streams.contains("srt") ? "subtitled.mkv" : "plain.mkv",
            "-f srt -i inside.txt -f lavfi -i testsrc2=s=640x360:r=25:d=10 -qp 4 " + streams);
        QStringList shown;
        QPointer<QVXMessageBox> answered;
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            auto *message = qobject_cast<QVXMessageBox *>(QApplication::activeModalWidget());
            if (!message || message == answered || !message->isActiveWindow())
                return;
            answered = message;
            shown << m_window->lines();
            RealInput::key("Return");
        });
        user.start(20);
        const FailingDisk disk(film, INT_MAX, readable);
        QVERIFY(m_window->open(film));
        QTEST(shown, "shown");
        QTRY_VERIFY(m_window->isActiveWindow());
        QVERIFY(m_window->timeline->trackViewView()->hasFocus());
    }

    void askedBeforeAVideoIsReplaced()
    {
        const QString film = video("asked", 4, {{1000, 1000, "text"}});
        QVERIFY(m_window->open(film));
        ModalSteps refusal{{[](QDialog &question) {
            answer(question, "No");
        }}};
        RealInput::key("ctrl+o");
        QTRY_VERIFY(refusal.isDone());
        QTRY_VERIFY(m_window->isActiveWindow());
        QCOMPARE(m_window->lines(), QStringList{"0: 1000+1000 text"});

        const QString other = video("other", 6, {{2000, 1000, "other text"}});
        ModalSteps consent{{[](QDialog &question) { answer(question, "Yes"); },
                            [=](QDialog &dialog) {
                                choose(dialog, other);
                            }}};
        RealInput::key("ctrl+o");
        QTRY_COMPARE(m_window->lines(), QStringList{"0: 2000+1000 other text"});
    }

    void newLinesFollowTheSelectedOne()
    {
        QVERIFY(m_window->open(video("new", 30, {{2000, 3000, "selected"}})));
        click("selected");
        QTRY_COMPARE(m_window->playTime(), 2000);
        RealInput::key("Return");
        QTRY_COMPARE(m_window->lines(), (QStringList{"0: 2000+3000 selected", "0: 5000+3000 "}));
        QCOMPARE(m_window->selected(), QStringList{""});
        QTRY_COMPARE(m_window->playTime(), 5000);

        // In the text field Return is a new line of the text.
        RealInput::click(textField());
        RealInput::key("a");
        RealInput::key("Return");
        RealInput::key("b");
        QTRY_VERIFY(m_window->lines().contains("0: 5000+3000 a\nb"));

        RealInput::click(m_window->rows, {m_window->rows->width() - 5, 5});
        QTRY_VERIFY(m_window->selected().isEmpty());
        RealInput::key("ctrl+z");
        QTRY_VERIFY(m_window->lines().contains("0: 5000+3000 "));
        RealInput::key("ctrl+z");
        QTRY_COMPARE(m_window->lines(), QStringList{"0: 2000+3000 selected"});
        RealInput::key("ctrl+y");
        RealInput::key("ctrl+y");
        QTRY_VERIFY(m_window->lines().contains("0: 5000+3000 a\nb"));

        // At the end of the film there is no room, so Ctrl+Z takes back what came before.
        m_window->setPlayTime(30000);
        RealInput::key("Return");
        RealInput::key("ctrl+z");
        QTRY_VERIFY(m_window->lines().contains("0: 5000+3000 "));
        QCOMPARE(m_window->lines().size(), 2);
    }

    /// Without a list, lines would belong nowhere and never be exported.
    void aNewLineMakesTheListItNeeds()
    {
        QVERIFY(m_window->open(video("listless", 30)));
        registry()->DeleteItemAt(0);
        m_window->workspace->OnSubtitleListOperat(true);
        QVERIFY(button("Create New Subtitle")->isEnabled());
        RealInput::click(button("Create New Subtitle"));
        QTRY_COMPARE(m_window->savedLines(), QStringList{"0: 0+3000 "});
        QVERIFY(button("Undo")->isEnabled());

        registry()->setCurItem(-1);
        QVERIFY(!button("Create New Subtitle")->isEnabled());
        m_window->workspace->OnActionNewSubtitle();
        QCOMPARE(m_window->lines().size(), 1);
    }

    void aNewLineBeginsWhereTheOthersDo()
    {
        QVERIFY(m_window->open(video("hebrew", 30, {{1000, 1000, ".שלום"}, {3000, 1000, "שלום"}})));
        WorkspaceWindow::lineOf(m_window->block(".שלום")).text = "שלום.";
        m_window->workspace->OnActionNewSubtitle();
        QVERIFY(WorkspaceWindow::lineOf(m_window->block("")).beginsAtLeft);
        m_window->workspace->OnActSelectAllBkChunk();
        m_window->workspace->QnActDeleteBkChunk();
        m_window->workspace->OnActionNewSubtitle();
        QVERIFY(!WorkspaceWindow::lineOf(m_window->block("")).beginsAtLeft);
    }

    /// There Hebrew lines begin at the left unless the file says otherwise.
    void aNewLineOfAnAssListBeginsAsTheMarksTell()
    {
        QVERIFY(m_window->open(video("styled", 30)));
        for (const auto &[text, beginsAtLeft] : {std::pair("שלום", false), {".שלום", true}}) {
            QBaseSubtitleInfo line;
            line.text = text;
            line.duration = 1000;
            line.beginsAtLeft = true;
            registry()->setCurItem(registry()->AddSubtitleList({line}, 0, AssFileScriptInfo(), ""));
            m_window->workspace->OnSubtitleListOperat(true);
            m_window->workspace->OnActionNewSubtitle();
            QCOMPARE(WorkspaceWindow::lineOf(m_window->block("")).beginsAtLeft, beginsAtLeft);
        }
    }

    void blankLinesGoAndTheOthersStayInTime()
    {
        QVERIFY(m_window->open(
            video("blank", 30, {{1000, 1000, "a"}, {3000, 1000, "b"}, {5000, 1000, "c"}})));
        for (const char *text : {"a", "b"}) {
            click(text);
            QTRY_COMPARE(m_window->selected(), QStringList{text});
            textField()->clear();
        }
        QTRY_COMPARE(m_window->lines(),
                     (QStringList{"0: 1000+1000 ", "0: 3000+1000 ", "0: 5000+1000 c"}));
        m_window->workspace->OnActRemoveAllESubtitle();
        QCOMPARE(m_window->lines(), QStringList{"0: 5000+1000 c"});
        m_window->workspace->OnBtnUndo();
        QCOMPARE(m_window->lines().size(), 3);
    }

    void stepsGoByStartThenFromTopToBottom()
    {
        openThreeTracks();
        const QStringList order{"first", "top", "middle", "bottom", "last"};
        m_window->setPlayTime(0);
        for (const QString &text : order) {
            RealInput::key("ctrl+Right");
            QTRY_COMPARE(m_window->selected(), QStringList{text});
        }
        RealInput::key("ctrl+Right");
        for (int i = order.size() - 2; i >= 0; --i) {
            RealInput::key("ctrl+Left");
            QTRY_COMPARE(m_window->selected(), QStringList{order[i]});
        }
        RealInput::key("shift+Right");
        QTRY_COMPARE(m_window->playTime(), 13000);
        RealInput::key("shift+Left");
        QTRY_COMPARE(m_window->playTime(), 1000);
    }

    void searchGoesRoundOnce()
    {
        openThreeTracks();
        const auto find = [this](const QString &text, bool ignoreCase, bool forward) {
            m_window->workspace->OnSubTitleSearch(text, ignoreCase, forward);
            return m_window->selected().join('|');
        };
        // From behind the last line it finds those before.
        m_window->setPlayTime(20000);
        QCOMPARE(find("t", false, true), "first");
        QCOMPARE(find("t", false, true), "top");
        QCOMPARE(find("t", false, true), "bottom");
        QCOMPARE(find("T", false, true), "bottom");
        QCOMPARE(find("T", true, true), "last");
        QCOMPARE(find("T", true, true), "first");
        QCOMPARE(find("T", true, false), "last");
        QCOMPARE(find("la", false, true), "last");
        QCOMPARE(m_window->playTime(), 12000);
        m_window->timeline->setRowTrackVisible(m_window->timeline->indexOf(m_window->track(2)),
                                               false);
        QCOMPARE(find("top", false, true), "last");
    }

    void searchFindsWhatLooksEqual()
    {
        QVERIFY(m_window->open(video("letters", 30,
                                     {{1000, 1000, "Ha\u0300\u00A0No\u0323\u0302i\u202F!"},
                                      {3000, 1000, "İstanbul"},
                                      {5000, 1000, "i\u0307zmir"},
                                      {7000, 1000, "Işık"},
                                      {9000, 1000, "مر\u0651\u064E"}})));
        const auto find = [this](const QString &text, bool ignoreCase) {
            m_window->workspace->OnSubTitleSearch(text, ignoreCase, true);
            return m_window->playTime();
        };
        QCOMPARE(find("istanbul", true), 3000);
        QCOMPARE(find("hà nội", true), 1000);
        QCOMPARE(find("izmir", true), 5000);
        QCOMPARE(find("Hà Nội !", false), 1000);
        QCOMPARE(find("ışık", true), 7000);
        // Only the first of the two signs on a letter.
        QCOMPARE(find("مر\u0651", false), 9000);
        QCOMPARE(find("istanbul", false), 9000);
    }

    void hiddenTracksStayHiddenAndAreNotExported()
    {
        openThreeTracks();
        m_window->timeline->setRowTrackVisible(m_window->timeline->indexOf(m_window->track(1)),
                                               false);
        const QStringList before = m_window->savedLines();
        std::vector<QBaseSubtitleInfo> shown;
        registry()->getCurItem()->getShowData(shown);
        QCOMPARE(int(shown.size()), before.size() - 1);

        m_window->workspace->OnSubtitleListOperat(true);
        QCOMPARE(m_window->savedLines(), before);
        QVERIFY(m_window->track(0)->trackIsVisible());
        QVERIFY(!m_window->track(1)->trackIsVisible());
    }

    void importedFiles_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<QStringList>("lines");
        const QByteArray text = srt({{1000, 1000, "imported"}});
        const QStringList lines{"0: 1000+1000 imported"};
        QTest::newRow("srt") << "list.en.srt" << text << lines;
        QTest::newRow("upper case") << "list.SRT" << text << lines;
        QTest::newRow("unknown") << "list.txt" << text << QStringList();
        QTest::newRow("no subtitles") << "list.ass" << QByteArray("\0\1\2", 3) << QStringList();
    }

    void importedFiles()
    {
        QFETCH(QString, name);
        QFETCH(QStringList, lines);
        QVERIFY(m_window->open(video("import", 30, {{5000, 1000, "own"}})));
        QFETCH(QByteArray, content);
        const QString file = m_media.write(name, content);
        std::vector<ModalSteps::Step> steps{[=](QDialog &dialog) {
            choose(dialog, file);
        }};
        if (lines.isEmpty())
            steps.push_back([](QDialog &message) { answer(message, "OK"); });
        ModalSteps user(steps);
        RealInput::click(button("Import subtitle file"));
        QTRY_VERIFY(user.isDone());
        QTRY_VERIFY(m_window->isActiveWindow());
        if (lines.isEmpty()) {
            QCOMPARE(m_window->lines(), QStringList{"0: 5000+1000 own"});
            return;
        }
        QTRY_COMPARE(m_window->lines(), lines);
        QCOMPARE(registry()->getCurItem()->getName(), "list");
        QCOMPARE(registry()->GetItemCount(), 2);
        registry()->setCurItem(1);
        m_window->workspace->OnSubtitleListOperat(true);
        QCOMPARE(m_window->lines(), QStringList{"0: 5000+1000 own"});
    }

    void aTextBecomesLinesWithoutGaps()
    {
        QVERIFY(m_window->open(video("text", 30, {{5000, 1000, "own"}})));
        ModalSteps user{{[](QDialog &dialog) {
            dialog.findChild<QVXBaseTextEdit *>()->setPlainText("a\n\n  \n b");
            answer(dialog, "OK");
        }}};
        m_window->workspace->OnBtnTextToSubtitle();
        QCOMPARE(m_window->lines(), (QStringList{"0: 0+3000 a", "0: 3000+3000  b"}));
        QCOMPARE(registry()->GetItemCount(), 2);
    }

    void aTextMayHaveItsMarksInFront()
    {
        QVERIFY(m_window->open(video("pasted", 30)));
        ModalSteps user{{[](QDialog &dialog) {
            dialog.findChild<QVXBaseTextEdit *>()->setPlainText(".שלום\nשלום");
            answer(dialog, "OK");
        }}};
        m_window->workspace->OnBtnTextToSubtitle();
        QVERIFY(WorkspaceWindow::lineOf(m_window->block("שלום")).beginsAtLeft);
    }

    void styleForAllLines()
    {
        openThreeTracks();
        click("first");
        QTRY_COMPARE(m_window->selected(), QStringList{"first"});
        QBaseSubtitleInfo &source = WorkspaceWindow::lineOf(m_window->block("first"));
        source.fontColor = 0xFFFF0000;
        const auto color = [this](const QString &text) {
            return WorkspaceWindow::lineOf(m_window->block(text)).fontColor;
        };
        m_window->workspace->OnSutitleApplyToTrack();
        QCOMPARE(color("last"), 0xFFFF0000);
        QCOMPARE(color("top"), 0xFFFFFFFF);
        {
            ModalSteps user{{[](QDialog &question) {
                answer(question, "No");
            }}};
            m_window->workspace->OnSutitleApplyToAll();
            QCOMPARE(color("top"), 0xFFFFFFFF);
        }
        ModalSteps user{{[](QDialog &question) {
            answer(question, "Yes");
        }}};
        m_window->workspace->OnSutitleApplyToAll();
        QCOMPARE(color("top"), 0xFFFF0000);
        m_window->workspace->OnSubtitleEditorReset();
        QCOMPARE(color("first"), 0xFFFFFFFF);
        QCOMPARE(m_window->lines().size(), 5);
    }

    void aFreePlaceForAllLines_data()
    {
        QTest::addColumn<int>("alignment");
        QTest::addColumn<double>("top");
        QTest::newRow("left") << 1 << 0.3;
        QTest::newRow("centred") << 2 << 0.3;
        QTest::newRow("right") << 9 << 0.3;
        QTest::newRow("no room for a second row") << 2 << 0.9;
    }

    void aFreePlaceForAllLines()
    {
        QFETCH(int, alignment);
        QFETCH(double, top);
        const QByteArray longText = "A line that is too long for the picture and goes on below";
        m_media.write("free.srt", srt({{1000, 1000, "Hello."}, {3000, 1000, longText}}));
        QVERIFY(m_window->open(m_media.make("free.mp4", "-f lavfi -i color=s=640x480:r=1:d=5")));
        m_window->workspace->OnActionNextSubtitle();
        QBaseSubtitleInfo &source = WorkspaceWindow::lineOf(m_window->block("Hello."));
        const QBaseSubtitleInfo &other = WorkspaceWindow::lineOf(m_window->block(longText));
        const QSizeF size(other.measuredWidth, other.measuredHeight);
        QVERIFY(size.height() > 1.5 * source.measuredHeight);
        const double along = (alignment - 1) % 3 / 2.0;
        source.useAlignment = false;
        source.alignment = alignment;
        source.setPosition(along * (1 - source.measuredWidth), top);

        m_window->workspace->OnSutitleApplyToTrack();
        QCOMPARE(QSizeF(other.measuredWidth, other.measuredHeight), size);
        QVERIFY(qAbs(other.posX + along * size.width() - along) < 0.002);
        const bool fits = top + size.height() <= 1;
        QCOMPARE(other.posY, fits ? top : top + source.measuredHeight - size.height());
        QCOMPARE(source.posY, top);
    }

    void whatIsWorkedOnIsInView()
    {
        std::vector<Line> lines{{0, 3000, "dialogue"}, {880000, 3000, "late"}};
        for (int row = 0; row < 7; ++row)
            lines.push_back({9000, 3000, "row " + QByteArray::number(row)});
        const auto isInView = [this](const QString &text) {
            return m_window->rows->rect().contains(m_window->placeOf(m_window->block(text)));
        };
        QVERIFY(m_window->open(video("high", 900, lines)));
        QTRY_VERIFY(isInView("dialogue"));
        QVERIFY(!isInView("row 6") && !isInView("late"));
        m_window->workspace->OnActionNextSubtitle();
        m_window->workspace->OnActionNextSubtitle();
        QVERIFY(isInView("row 6"));
        // The play head stays where it is for this step.
        m_window->timeline->horizontalScrollBar()->setValue(5000);
        m_window->workspace->OnActionNextSubtitle();
        QVERIFY(isInView("row 5"));
        m_window->workspace->OnSubTitleSearch("late", true, true);
        QVERIFY(isInView("late"));
        m_window->workspace->OnActionPreSubtitle();
        QVERIFY(isInView("row 0"));
        m_window->workspace->OnSubTitleSearch("row 6", true, true);
        m_window->workspace->OnActEndBkChunk();
        QVERIFY(isInView("late"));
        m_window->workspace->OnSubTitleSearch("row 6", true, true);
        m_window->workspace->OnActBeginBkChunk();
        QVERIFY(isInView("dialogue"));
        m_window->workspace->OnSubTitleSearch("late", true, true);
        m_window->workspace->OnSubtitleListOperat(true);
        QTRY_VERIFY(isInView("dialogue"));
    }

    void contextMenus()
    {
        openThreeTracks();
        const QString forOne = "Subtitle Style|%1Split||Previous Subtitle|Next Subtitle||Delete";
        const QString forTrack = "Insert Track|%1Delete Track|Delete All Empty Tracks||"
                                 "Delete All Blank Subtitle||Select All|"
                                 "Select Current Track Subtitle||Find Subtitle Blocks";
        QMediaBlockChunk *block = m_window->block("first");
        QCOMPARE(menuAt(m_window->track(0), block), "-Delete");
        m_window->timeline->trackViewView()->selectBlock(block, true);
        QCOMPARE(menuAt(m_window->track(0), block), forOne.arg("-"));
        m_window->setPlayTime(1500);
        QCOMPARE(menuAt(m_window->track(0), block), forOne.arg(""));
        m_window->workspace->OnActSelectAllBkChunk();
        QCOMPARE(menuAt(m_window->track(0), block), "Delete");

        QCOMPARE(menuAt(m_window->track(1), nullptr), forTrack.arg(""));
        m_window->timeline->setRowTrackVisible(m_window->timeline->indexOf(m_window->track(1)),
                                               false);
        QCOMPARE(menuAt(m_window->track(1), nullptr), forTrack.arg("-"));
        QCOMPARE(menuAt(nullptr, nullptr), QString());
        QVERIFY(m_window->open(video("one", 4)));
        QCOMPARE(menuAt(m_window->track(0), nullptr), forTrack.arg("-"));
    }

    void zoomInStepsAndToFit()
    {
        QVERIFY(m_window->open(video("ninety", 90)));
        const auto *slider = m_window->workspace->findChild<QTLToolBarWgt *>()->SliderScale();
        const auto *ruler = m_window->timeline->timeTickView();
        // A new line of three seconds can be taken with the mouse.
        QVERIFY(3 * ruler->getScaleSecondPixel() >= 39);
        RealInput::click(m_window->rows, {5, 5});
        for (int step = 0; step < 11; ++step)
            RealInput::key("ctrl+equal");
        QTRY_COMPARE(slider->value(), slider->maximum());
        RealInput::key("shift+z");
        QTRY_COMPARE(slider->value(), 0.0);
        QVERIFY(qAbs(90 * ruler->getScaleSecondPixel() - ruler->width()) < 3);
        RealInput::key("ctrl+minus");
        QTRY_COMPARE(slider->value(), 0.0);
    }

    /// Each load ends, whatever the user does meanwhile; else two lists would be mixed.
    void escapeDoesNotBreakALoad()
    {
        QTimer escape;
        connect(&escape, &QTimer::timeout, this, [] {
            if (QWidget *dialog = QApplication::activeModalWidget())
                QTest::keyClick(dialog, Qt::Key_Escape);
        });
        QVERIFY(m_window->open(manyLines()));
        escape.start(5);
        for (int load = 0; load < 2; ++load) {
            m_window->workspace->OnSubtitleListOperat(true);
            QCOMPARE(m_window->tracks->getBlockChunkCount(), 5000);
        }
    }

    /// As when it is minimised and restored.
    void aLoadGoesOnWhenItsDialogShowsAgain()
    {
        QVERIFY(m_window->open(video("again", 30, {{0, 1000, "a"}, {2000, 1000, "b"}})));
        const QStringList before = m_window->lines();
        int added = 0;
        const QObject listener;
        connect(m_window->tracks, &QTrackManager::emitAddedBlock, &listener, [&] {
            auto *dialog = m_window->workspace->findChild<QProIndicatorDlg *>();
            if (++added == 1)
                QMetaObject::invokeMethod(dialog, "emitShowDlg", Qt::QueuedConnection);
        });
        m_window->workspace->OnSubtitleListOperat(true);
        QCOMPARE(m_window->lines(), before);
        QCOMPARE(added, 2);
    }

    void theProgramCanEndDuringALoad()
    {
        QVERIFY(m_window->open(manyLines()));
        connect(m_window->tracks, &QTrackManager::emitAddedBlock, qApp, &QCoreApplication::quit);
        QTimer::singleShot(0, m_window->workspace,
                           [this] { m_window->workspace->OnSubtitleListOperat(true); });
        QApplication::exec();
        QVERIFY(m_window->tracks->getBlockChunkCount() < 5000);
    }

    void fullScreenAndBack()
    {
        QVERIFY(m_window->open(video("full", 30, {{1000, 1000, "text"}})));
        auto *area = m_window->workspace->findChild<QPlayAreaWgt *>();
        const QRect place = area->geometry();
        RealInput::click(m_window->rows, {5, 5});
        RealInput::key("alt+Return");
        QTRY_VERIFY(area->isFullScreen() && area->isActiveWindow());
        // The window manager's way out leaves the player in its place, too.
        RealInput::key("alt+F4");
        QTRY_VERIFY(!area->isWindow());
        QVERIFY(area->isVisible());
        QTRY_COMPARE(area->geometry(), place);
        QTRY_VERIFY(m_window->isActiveWindow());
    }

    void entriesOfTheContextMenusAct()
    {
        QVERIFY(m_window->open(video("entries", 30, {{1000, 2000, "text"}})));
        // All entries are children of one object, also those that no menu shows.
        const QMenu *menu =
            m_window->timeline->menuManager()->showMenuState({}, m_window->track(0), nullptr);
        const QObject *menus = menu->actions().last()->parent();
        const auto choose = [menus](const QString &text) {
            for (QAction *action : menus->findChildren<QAction *>()) {
                if (action->text() == text)
                    action->trigger();
            }
        };
        choose("Select All");
        m_window->setPlayTime(1500);
        choose("Split");
        choose("Deselect All");
        QCOMPARE(m_window->selected(), QStringList());
        m_window->setPlayTime(10000);
        choose("Create New Subtitle");
        QCOMPARE(m_window->lines(),
                 QStringList({"0: 1000+500 text", "0: 1500+1500 text", "0: 10000+3000 "}));
    }

    void anEditedMarkerKeepsItsTexts()
    {
        QVERIFY(m_window->open(video("marker", 30)));
        QTimeSignView *signs = m_window->timeline->timeSignView();
        const QTimeSignInfo before{"title", 5000000, "note"};
        QTimeSignInfo *sign = signs->addSign(before);
        emit signs->emitEditSign(sign);
        emit signs->emitEditSign(nullptr);
        QVERIFY(*sign == before);
        m_window->workspace->OnBtnUndo();  // the only step is the one that added it
        QCOMPARE(signs->count(), 0);
        // Since nothing changes, only the connection itself shows that the workspace was asked.
        QVERIFY(disconnect(signs, &QTimeSignView::emitEditSign, m_window->workspace,
                           &QMainWidget::OnEditSign));
    }

    void alsoInADialog()
    {
        m_window.reset();
        QMainDialog dialog;
        dialog.show();
        QVERIFY(QTest::qWaitForWindowExposed(&dialog));
        dialog.findChild<QMainWidget *>()->OnAddMedaiFile(video("dialog", 4, {{0, 1000, "a"}}));
        QVERIFY(dialog.findChild<QVXTimeLineWgt *>()->isVisible());
        QCOMPARE(registry()->GetItemCount(), 1);
    }

private:
    /// A small video with these subtitles beside it.
    QString video(const QString &name, int seconds, const std::vector<Line> &lines = {}) const
    {
        if (!lines.empty())
            m_media.write(name + ".srt", srt(lines));
        return m_media.make(
            name + ".mp4",
            QString("-f lavfi -i color=blue:s=64x36:r=5:d=%1 -pix_fmt yuv420p").arg(seconds));
    }

    QString manyLines() const
    {
        std::vector<Line> lines;
        for (int i = 0; i < 5000; ++i)
            lines.push_back({i * 18, 15, QByteArray::number(i)});
        return video("many", 90, lines);
    }

    /// Three lines that start together, one before and one after them.
    void openThreeTracks() const
    {
        QVERIFY(m_window->open(video("tracks", 30,
                                     {{1000, 1000, "first"},
                                      {5000, 3000, "bottom"},
                                      {5000, 3000, "middle"},
                                      {5000, 3000, "top"},
                                      {12000, 1000, "last"}})));
        QCOMPARE(m_window->lines().size(), 5);
    }

    /// The entries of a context menu, those that are off with "-" before them.
    QString menuAt(QTrackItemChunk *track, QMediaBlockChunk *block) const
    {
        const QMenu *menu = m_window->timeline->menuManager()->showMenuState({}, track, block);
        QStringList texts;
        for (const QAction *action : menu ? menu->actions() : QList<QAction *>())
            texts << (action->isEnabled() || action->isSeparator() ? "" : "-") + action->text();
        return texts.join('|');
    }

    void click(const QString &text) const
    {
        RealInput::click(m_window->rows, m_window->placeOf(m_window->block(text)));
    }

    QVXBaseButton *button(const QString &toolTip) const
    {
        return buttonNamed<QVXBaseButton>(*m_window->workspace, toolTip);
    }

    QVXBaseTextEdit *textField() const
    {
        return m_window->workspace->findChild<QVXBaseTextEdit *>();
    }

    TestMedia m_media;
    std::unique_ptr<WorkspaceWindow> m_window;
};

static const RegisterTest<WorkspaceTest> s_registered("slow");

#include "WorkspaceTest.moc"
