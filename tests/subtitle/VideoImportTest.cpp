#include "QImportFileThread.h"
#include "QSubtitleListManager.h"
#include "RegisterTest.h"
#include "SiblingSubtitles.h"
#include "SubtitleFileReader.h"
#include "SubtitleTestTools.h"

#include "orv_player.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include <ctime>

using SubtitleTestTools::described;

/// Opening a video with everything that comes along, on files made by FFmpeg.
class VideoImportTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void cleanup();
    void listsOfAVideo();
    void accentsInNames();
    void plainTextFromOtherContainers();
    void failures();
    void stopping();
    void destroyedAtOnce();

private:
    /// Runs an import to its end and answers its state.
    int import(const QString &name, QMediaFormatInfo *format = nullptr);
    QStringList lists() const;
    std::vector<QBaseSubtitleInfo> linesOf(int list) const;

    QTemporaryDir m_folder;
    QSubtitleListManager *m_registry = nullptr;
    OrvPlayer *m_player = nullptr;
    std::vector<QBaseSubtitleInfo> m_srtLines;
};

void VideoImportTest::initTestCase()
{
    m_registry = QSubtitleListManager::getSubtitleListManagerObject(this);
    const QByteArray srt = "1\n00:00:00,500 --> 00:00:01,250\n<i>Hello {all}</i>\nof you\n\n"
                           "2\n00:00:02,000 --> 00:00:03,999\n{\\an8}C:\\new\n.שלום\n\n";
    const QByteArray ass = "[Script Info]\nPlayResX: 640\nPlayResY: 360\n"
                           "ScaledBorderAndShadow: no\n[V4+ Styles]\n"
                           "Format: Name, Fontname, Fontsize, Bold, Outline, Alignment, MarginV\n"
                           "Style: Sign,DejaVu Sans,28.125,-1,5,7,36\n[Events]\n"
                           "Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, "
                           "Effect, Text\n"
                           "Dialogue: 3,0:00:01.00,0:00:02.00,Sign,,0,0,0,,EXIT, left\n";
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(srt, SUBTITLE_SRT, data), SubtitleFileReader::ReadOk);
    m_srtLines = data.lines;
    QCOMPARE(described(m_srtLines),
             QStringList({"500+750|Hello {all}/of you", "2000+1999|C:\\new/.שלום"}));
    QVERIFY(SubtitleTestTools::writeFile(m_folder.filePath("a.srt"), srt));
    QVERIFY(SubtitleTestTools::writeFile(m_folder.filePath("b.ass"), ass));
    const QStringList picture = {"-v", "error",
                                 "-f", "lavfi",
                                 "-i", "testsrc=size=320x240:rate=30000/1001:duration=4",
                                 "-f", "lavfi",
                                 "-i", "sine=sample_rate=48000:duration=4",
                                 "-i", m_folder.filePath("a.srt")};
    const QStringList codecs = {"-map", "0", "-map", "1", "-map", "2", "-c:v", "mpeg4", "-ac", "1"};
    QVERIFY(!SubtitleTestTools::run(
                 "ffmpeg", picture + QStringList{"-i", m_folder.filePath("b.ass")} + codecs +
                               QStringList{"-map", "3", "-c:a", "flac", "-c:s", "copy",
                                           "-metadata:s:s:0", "language=eng", "-metadata:s:s:1",
                                           "title=Signs", m_folder.filePath("movie.mkv")})
                 .isNull());
    QVERIFY(!SubtitleTestTools::run(
                 "ffmpeg",
                 picture + codecs + QStringList{"-c:s", "mov_text", m_folder.filePath("text.mp4")})
                 .isNull());

    const QByteArray other = "00:00:01,000 --> 00:00:02,000\nbeside\n";
    for (const char *name : {"movie.SRT", "other.srt", "movie-2.srt"})
        QVERIFY(SubtitleTestTools::writeFile(m_folder.filePath(name), other));
    QVERIFY(SubtitleTestTools::writeFile(m_folder.filePath("Movie.fr.ass"), ass));
    QVERIFY(SubtitleTestTools::writeFile(m_folder.filePath("movie.de.srt"), "no subtitles"));
}

void VideoImportTest::init()
{
    m_player = OrvPlayerCreate(3);
    m_registry->ClearItems();
}

void VideoImportTest::cleanup()
{
    OrvPlayerDestroy(m_player);
}

int VideoImportTest::import(const QString &name, QMediaFormatInfo *format)
{
    QImportFileThread thread(nullptr);
    QSignalSpy exited(&thread, &QImportFileThread::emitExited);
    thread.startImportFile(m_folder.filePath(name), m_player);
    if (thread.OperatState() == 0 || !(exited.count() || exited.wait(60000)))
        return -1;
    if (format)
        thread.getMediaFormatInfo(*format);
    return thread.OperatState();
}

QStringList VideoImportTest::lists() const
{
    QStringList names;
    for (int i = 0; i < m_registry->GetItemCount(); ++i) {
        QSubtitleInfoList *list = m_registry->GetItem(i);
        names += list->getName() + (list->getASSFileScriptInfo() ? " (script)" : "");
    }
    return names;
}

std::vector<QBaseSubtitleInfo> VideoImportTest::linesOf(int list) const
{
    std::vector<QBaseSubtitleInfo> lines;
    m_registry->GetItem(list)->getData(lines);
    return lines;
}

void VideoImportTest::listsOfAVideo()
{
    m_registry->AddSubtitleList({}, -1, "of the video before");
    QMediaFormatInfo format;
    QCOMPARE(import("movie.mkv", &format), 3);
    QCOMPARE(lists(), QStringList({"movie", "Movie.fr (script)", "eng", "Signs (script)"}));
    QCOMPARE(described(linesOf(0)), QStringList("1000+1000|beside"));

    // A file and the same file as a stream give the same lines.
    QCOMPARE(described(linesOf(3)), QStringList("1000+1000|EXIT, left"));
    SubtitleTestTools::compare(linesOf(3).at(0), linesOf(1).at(0));
    QCOMPARE(linesOf(3).at(0).layer, 3);
    QCOMPARE(linesOf(3).at(0).outlineWidth, 5 * 576.0 / 240);  // pixels of the video
    QCOMPARE(described(linesOf(2)), described(m_srtLines));
    for (std::size_t i = 0; i < m_srtLines.size(); ++i)
        SubtitleTestTools::compare(linesOf(2).at(i), m_srtLines.at(i));
    QCOMPARE(m_registry->GetItem(3)->getASSFileScriptInfo()->playResX, 640);

    QCOMPARE(QSize(format.width, format.height), QSize(320, 240));
    QCOMPARE(format.frameRateNum * 1001, format.frameRateDen * 30000);
    QCOMPARE(format.sampleRate, 48000);
    QCOMPARE(format.channels, 1);
}

/// A name from another system can have them as signs of their own.
void VideoImportTest::accentsInNames()
{
    const QTemporaryDir folder;
    const QString apart = "Ha\u0300 No\u0323\u0302i";
    const QStringList files{folder.filePath(apart + ".srt"), folder.filePath("HÀ NỘI.en.srt"),
                            folder.filePath(apart.toUpper() + ".vi.srt")};
    for (const QString &file : files + QStringList(folder.filePath("Ha Noi.srt")))
        QVERIFY(SubtitleTestTools::writeFile(file, "text"));
    for (const QString &film : {apart, QString("Hà Nội")}) {
        QStringList found;
        for (const SiblingSubtitles::File &file :
             SiblingSubtitles::find(folder.filePath(film + ".mp4")))
            found += file.path;
        QCOMPARE(found, files);
    }
}

void VideoImportTest::plainTextFromOtherContainers()
{
    QCOMPARE(import("text.mp4"), 3);
    QCOMPARE(lists(), QStringList("Subtitle 1"));
    // FFmpeg has lost the second line's place and backslash while it wrote the file.
    QCOMPARE(linesOf(0).size(), m_srtLines.size());
    QCOMPARE(linesOf(0).at(1).startTime, m_srtLines.at(1).startTime);
    SubtitleTestTools::compare(linesOf(0).at(0), m_srtLines.at(0));
}

void VideoImportTest::failures()
{
    QVERIFY(
        SubtitleTestTools::writeFile(m_folder.filePath("fake.mp4"), "Dear reader, this is text."));
    m_registry->AddSubtitleList({}, -1, "kept");
    QCOMPARE(import("fake.mp4"), 5);
    QCOMPARE(import("missing.mp4"), 5);
    QCOMPARE(import(""), 5);
    QCOMPARE(lists(), QStringList("kept"));
}

void VideoImportTest::stopping()
{
    // A stream with so many lines that reading it takes seconds.
    QByteArray srt;
    for (int i = 0; i < 190000; ++i) {
        const QByteArray time = QTime(0, 0).addMSecs(i * 100).toString("hh:mm:ss,zzz").toLatin1();
        srt += time + " --> " + time + "\nline\n\n";
    }
    QVERIFY(SubtitleTestTools::writeFile(m_folder.filePath("long.txt"), srt));
    QVERIFY(
        !SubtitleTestTools::run("ffmpeg", {"-v", "error", "-f", "lavfi", "-i",
                                           "color=size=16x16:rate=1:duration=9", "-f", "srt", "-i",
                                           m_folder.filePath("long.txt"), "-map", "0", "-map", "1",
                                           "-c:s", "copy", m_folder.filePath("long.mkv")})
             .isNull());
    QImportFileThread thread(nullptr);
    QSignalSpy reading(m_registry, &QSubtitleListManager::emitHaveSubtitleList);
    thread.startImportFile(m_folder.filePath("long.mkv"), m_player);
    QVERIFY(reading.count() || reading.wait(60000));
    // Reading on to the end would be work, however little of the processor this process gets.
    const std::clock_t start = std::clock();
    thread.OnStopImportFile();
    const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
    QVERIFY2(seconds < 0.5, qPrintable(QString::number(seconds)));
    QCOMPARE(thread.OperatState(), 2);
    QCOMPARE(m_registry->GetItemCount(), 0);
}

void VideoImportTest::destroyedAtOnce()
{
    for (int i = 0; i < 100; ++i) {
        auto *thread = new QImportFileThread(nullptr);
        bool isDone = false;
        connect(thread, &QImportFileThread::emitExited, this, [&] { isDone = true; });
        thread->startImportFile(m_folder.filePath(i % 2 ? "a.srt" : "missing"), m_player);
        while (!isDone && i % 4 != 0)
            QCoreApplication::processEvents();
        delete thread;
    }
}

static const RegisterTest<VideoImportTest> s_registered("asan");

#include "VideoImportTest.moc"
