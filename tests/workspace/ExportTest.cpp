#include "ActiveWindow.h"
#include "ListRegistry.h"
#include "ModalSteps.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "SmallDisk.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QExportFileDlg.h"
#include "QExportProgressDlg.h"
#include "QExportSubtitleFileThread.h"
#include "QInitProject.h"
#include "QSubtitleListManager.h"
#include "QVXBaseButton.h"
#include "QVXLineEdit.h"
#include "QVXMessageBox.h"

#include <QDesktopServices>
#include <QRegularExpression>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QUrl>

namespace {

using Thread = QExportSubtitleFileThread;

QBaseSubtitleInfo line(const QString &text, qint64 start, qint64 duration, int row)
{
    QBaseSubtitleInfo line;
    line.text = text;
    line.startTime = start;
    line.duration = duration;
    line.trackRow = row;
    return line;
}

QStringList filesBelow(const QString &folder)
{
    QStringList files;
    const QDir top(folder);
    for (const QString &name : top.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name)) {
        for (const QString &file : QDir(top.filePath(name)).entryList(QDir::Files, QDir::Name))
            files << name + '/' + file;
    }
    return files;
}

QVariantList numbers(const QSignalSpy &spy)
{
    QVariantList numbers;
    for (const QList<QVariant> &call : spy)
        numbers += call;
    return numbers;
}

/// A message box knows its message only by what it paints, so its buttons tell which one it is.
QStringList buttonsOf(const QDialog &dialog)
{
    QStringList texts;
    for (const QVXBaseButton *button : dialog.findChildren<QVXBaseButton *>())
        texts << button->text();
    texts.removeAll(QString());
    return texts;
}

}  // namespace

/// Subtitle lists as files, judged by ffmpeg, and what the user is told about them.
class ExportTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QVERIFY(showActive(&m_window));
        QVERIFY(m_window.open(
            m_media.make("clip.part1.mp4", "-f lavfi -i color=s=64x36:r=5:d=8 -pix_fmt yuv420p")));
        QDesktopServices::setUrlHandler("file", this, "openFolder");
    }

    void init()
    {
        m_output = std::make_unique<QTemporaryDir>();
        QInitProject::setOutputPath(m_output->path() + "/");
        m_openedFolder.clear();
        registry()->ClearItems();
        // In the order of their rows, as the timeline gives them back.
        const std::vector<QBaseSubtitleInfo> lines{line("first", 1000, 1500, 0),
                                                   line("third\nof 3", 5000, 1000, 0),
                                                   line("second", 2000, 1230, 1)};
        registry()->AddSubtitleList(lines, -1, "English");
        registry()->AddSubtitleList(lines, -1, "../a/b: 50%");
        registry()->AddSubtitleList(lines, -1, "Deutsch");
        registry()->setCurItem(0);
        m_window.workspace->OnSubtitleListOperat(true);
        QSubtitleListManager::IsKeepAllSubtitle = false;
    }

    void foldersAndProgress()
    {
        const struct
        {
            bool keepAll;
            QVariantList progress;
        } exports[] = {
            {false, {20, 46, 100}},
            {false, {20, 46, 100}},
            {true, {20, 46, 73, 100, 100}},
        };
        for (const auto &expected : exports) {
            QSubtitleListManager::IsKeepAllSubtitle = expected.keepAll;
            Thread thread;
            QSignalSpy progress(&thread, &Thread::emitProgress);
            QSignalSpy exited(&thread, &Thread::emitExited);
            thread.startExportSubtitleFile("x", "video", SUBTITLE_SRT);
            QVERIFY(exited.wait(30000));
            QCOMPARE(thread.exportState(), int(Thread::Done));
            QCOMPARE(numbers(progress), expected.progress);
        }
        const QStringList expected{"x/English.srt", "x (1)/English.srt", "x (2)/Deutsch.srt",
                                   "x (2)/English.srt", "x (2)/_a_b_ 50%.srt"};
        QStringList files = filesBelow(m_output->path());
        files.sort();
        QStringList sorted = expected;
        sorted.sort();
        QCOMPARE(files, sorted);
    }

    void readBack_data()
    {
        QTest::addColumn<int>("type");
        QTest::addColumn<QString>("suffix");
        QTest::newRow("srt") << int(SUBTITLE_SRT) << "srt";
        QTest::newRow("ass") << int(SUBTITLE_ASS) << "ass";
    }
    void readBack()
    {
        QFETCH(int, type);
        QFETCH(QString, suffix);
        Thread thread;
        QSignalSpy exited(&thread, &Thread::emitExited);
        thread.startExportSubtitleFile("../film", "video", static_cast<SubtitleFileType>(type));
        QVERIFY(exited.wait(30000));
        QCOMPARE(thread.getDirPath(), m_output->path() + "/_film/");

        const QString path = thread.getDirPath() + "English." + suffix;
        const QString text = m_media.run({"-i", path, "-f", "srt", "-"});
        const QStringList expected{"1",   "00:00:01,000 --> 00:00:02,500", "first",
                                   "2",   "00:00:02,000 --> 00:00:03,230", "second",
                                   "3",   "00:00:05,000 --> 00:00:06,000", "third",
                                   "of 3"};
        QCOMPARE(QString(text)
                     .remove('\r')
                     .remove(QRegularExpression("<[^>]*>"))
                     .split('\n', Qt::SkipEmptyParts),
                 expected);
        QFile file(path);
        QVERIFY(file.open(QIODevice::ReadOnly));
        const QByteArray bytes = file.readAll();
        QVERIFY(bytes.startsWith("\xEF\xBB\xBF"));
        QCOMPARE(bytes.count('\n'), bytes.count("\r\n"));
    }

    void failures_data()
    {
        QTest::addColumn<bool>("isReadOnly");
        QTest::newRow("read-only") << true;
        QTest::newRow("full") << false;
    }
    void failures()
    {
        QFETCH(bool, isReadOnly);
        const std::vector<QBaseSubtitleInfo> lines(5000, line("fills the disk", 0, 1000, 0));
        registry()->GetItem(0)->setShowData(lines);
        Thread thread;
        QStringList left;
        const bool isRun = SmallDisk::use([&](const QString &folder) {
            QInitProject::setOutputPath(folder);
            if (isReadOnly && !SmallDisk::makeReadOnly())
                return;
            thread.startExportSubtitleFile("x", "video", SUBTITLE_SRT);
            thread.wait();
            left = QDir(folder).entryList(QDir::AllEntries | QDir::NoDotAndDotDot);
        });
        if (!isRun)
            QSKIP("Only root can mount a file system.");
        QCOMPARE(thread.exportState(), int(Thread::Failed));
        QCOMPARE(left, QStringList());
    }

    void nothingToWrite()
    {
        registry()->setCurItem(-1);
        for (const int lists : {3, 0}) {
            if (lists == 0)
                registry()->ClearItems();
            for (const bool keepAll : {false, true}) {
                if (lists > 0 && keepAll)
                    continue;
                QSubtitleListManager::IsKeepAllSubtitle = keepAll;
                Thread thread;
                thread.startExportSubtitleFile("x", "video", SUBTITLE_SRT);
                QVERIFY(thread.wait(30000));
                QCOMPARE(thread.exportState(), int(Thread::Failed));
            }
        }
    }

    /// From the question for the name to the folder in the file manager.
    void success()
    {
        ModalSteps user({
            [](QDialog &dialog) {
                QVERIFY(qobject_cast<QExportFileDlg *>(&dialog));
                QCOMPARE(dialog.findChild<QVXLineEdit *>()->text(), QString("clip"));
                RealInput::key("BackSpace");
                RealInput::key("Return");
            },
            [](QDialog &dialog) { QVERIFY(qobject_cast<QExportProgressDlg *>(&dialog)); },
            [](QDialog &dialog) {
                QCOMPARE(buttonsOf(dialog), QStringList("Find Target"));
                RealInput::key("Return");
            },
        });
        m_window.workspace->OnActExportSubtitleFile();
        QVERIFY(user.isDone());
        QCOMPARE(filesBelow(m_output->path()), QStringList("clip/English.srt"));
        QCOMPARE(m_openedFolder, QUrl::fromLocalFile(m_output->path() + "/clip/"));
    }

    void failureIsTold()
    {
        QInitProject::setOutputPath("/dev/null/Export");
        ModalSteps user({
            [](QDialog &) { RealInput::key("Return"); },
            [](QDialog &dialog) {
                QCOMPARE(buttonsOf(dialog), QStringList("OK"));
                RealInput::key("Return");
            },
        });
        m_window.workspace->OnActExportSubtitleFile();
        QVERIFY(user.isDone());
        QVERIFY(m_openedFolder.isEmpty());
    }

    void stopping_data()
    {
        // A file is written each second: enough of them to answer in time.
        QTest::addColumn<QString>("answer");
        QTest::addColumn<int>("files");
        QTest::addColumn<bool>("isFinished");
        QTest::newRow("yes") << "Return" << 60 << false;
        QTest::newRow("no") << "Escape" << 6 << true;
        QTest::newRow("no answer") << QString() << 6 << true;
    }
    void stopping()
    {
        QFETCH(QString, answer);
        QFETCH(int, files);
        QFETCH(bool, isFinished);
        QSubtitleListManager::IsKeepAllSubtitle = true;
        for (int i = 3; i < files; ++i)
            registry()->AddSubtitleList({line("more", 0, 1000, 0)}, -1, QString::number(i));
        std::vector<ModalSteps::Step> steps{
            [](QDialog &) { RealInput::key("Return"); },
            [](QDialog &) { RealInput::key("Escape"); },
            [answer](QDialog &dialog) {
                QCOMPARE(buttonsOf(dialog), QStringList({"Yes", "No"}));
                if (!answer.isEmpty())
                    RealInput::key(answer);
            },
        };
        if (isFinished) {
            if (!answer.isEmpty())
                steps.push_back(
                    [](QDialog &dialog) { QVERIFY(qobject_cast<QExportProgressDlg *>(&dialog)); });
            steps.push_back([](QDialog &dialog) {
                QCOMPARE(buttonsOf(dialog), QStringList("Find Target"));
                RealInput::key("Escape");
            });
        }
        ModalSteps user(steps);
        m_window.workspace->OnActExportSubtitleFile();
        QVERIFY(user.isDone());
        const int written = filesBelow(m_output->path()).size();
        QVERIFY2(isFinished ? written == files : written > 0 && written < files,
                 qPrintable(QString::number(written)));
        QVERIFY(m_openedFolder.isEmpty());
    }

public slots:
    void openFolder(const QUrl &url) { m_openedFolder = url; }

private:
    TestMedia m_media;
    WorkspaceWindow m_window;
    std::unique_ptr<QTemporaryDir> m_output;
    QUrl m_openedFolder;
};

static const RegisterTest<ExportTest> s_registered("slow");

#include "ExportTest.moc"
