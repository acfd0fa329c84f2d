#include "JudgedMedia.h"
#include "OwnerRights.h"
#include "RegisterTest.h"
#include "SmallDisk.h"
#include "TestJob.h"

#include <fcntl.h>
#include <random>
#include <sys/stat.h>

namespace {

using TrackHolder = std::unique_ptr<OrvTrack, decltype(&OrvTrackRelease)>;
using FrameHolder = std::unique_ptr<OrvFrame, decltype(&OrvFrameRelease)>;

/// A picture and a sound track, filled by the test in steps of 40 ms.
class Tracks
{
public:
    Tracks()
    {
        OrvTrackSetVideoSize(video.get(), 32, 32);
        OrvTrackSetSampleRate(sound.get(), 48000);
        OrvTrackSetChannels(sound.get(), 1);
    }

    /// White and loud, or black and silent.
    void push(bool hasSignal)
    {
        const QByteArray pixels(32 * 32 * 3, hasSignal ? '\xFF' : '\0');
        const QVector<qint16> samples(1920, hasSignal ? 16000 : 0);
        const FrameHolder frame(OrvFrameCreate(), OrvFrameRelease);
        OrvFrameSetTime(frame.get(), 40000 * m_count++);
        OrvFrameSetSize(frame.get(), 32, 32);
        OrvFrameSetPixelFormat(frame.get(), OrvPixelRgb24);
        OrvFrameSetPlane(frame.get(), 0, pixels.data(), 32 * 3);
        OrvFrameSetSampleRate(frame.get(), 48000);
        OrvFrameSetChannels(frame.get(), 1);
        OrvFrameSetSampleFormat(frame.get(), OrvSampleS16);
        OrvFrameSetSamples(frame.get(), samples.data(), samples.size());
        pushBoth(frame.get());
    }

    void end() { pushBoth(FrameHolder(OrvFrameCreate(), OrvFrameRelease).get()); }

    bool areEmpty() const
    {
        return OrvTrackGetQueuedBytes(video.get()) + OrvTrackGetQueuedBytes(sound.get()) == 0;
    }

    bool open(const TestJob &job, const QString &output) const
    {
        return OrvConvOpenTracksToFile(job, sound.get(), nullptr, video.get(), output.toUtf8(),
                                       nullptr, nullptr);
    }

    const TrackHolder video{OrvTrackCreate(OrvTrackVideo), OrvTrackRelease};
    const TrackHolder sound{OrvTrackCreate(OrvTrackAudio), OrvTrackRelease};

private:
    void pushBoth(OrvFrame *frame)
    {
        OrvTrackPushFrame(video.get(), frame);
        OrvTrackPushFrame(sound.get(), frame);
    }

    int m_count = 0;
};

/// From now on, reading fails wherever this process has the file open.
void breakReading(const QString &path)
{
    const int writeOnly = open(path.toUtf8(), O_WRONLY);
    for (const QFileInfo &link : QDir("/proc/self/fd").entryInfoList(QDir::Files)) {
        if (link.symLinkTarget() == path)
            dup2(writeOnly, link.fileName().toInt());
    }
    close(writeOnly);
}

}  // namespace

/// The life of a job, its ways to be bound, and what it leaves on the disk.
class ConversionJobs : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void goesThroughItsStates();
    void readsAndWritesStreams();
    void waitsForPushedFrames();
    void stopsInAnyState_data();
    void stopsInAnyState();
    void bearsCallsAtAnyMoment();
    void refuses_data();
    void refuses();
    void refusesToWriteOverAnInput();
    void replacesAFileBehindALink();
    void fails_data();
    void fails();
    void respectsAccessRights();
    void failsOnAFullDisk();
    void acceptsNull();

private:
    bool isAsBefore() const;

    JudgedMedia m_media;
    QByteArray m_input;
    QString m_output;  // holds an older file at the start of each test
    QStringList m_before;
};

void ConversionJobs::initTestCase()
{
    m_input = m_media.makeSignals("signals.mp4");
    m_output = m_media.path("out.mp4");
}

void ConversionJobs::init()
{
    m_media.write("out.mp4", "older");
    m_before = m_media.files();
}

bool ConversionJobs::isAsBefore() const
{
    return m_media.files() == m_before && m_media.read("out.mp4") == "older";
}

void ConversionJobs::goesThroughItsStates()
{
    const TestJob job;
    QVERIFY(!OrvConvStart(job));
    QVERIFY(job.open(m_input, m_output));
    QVERIFY(!job.open(m_input, m_media.path("second.mp4")));
    QVERIFY(OrvConvGetEffectTarget(job));
    QVERIFY(!OrvConvIsRunning(job) && !OrvConvPause(job) && !OrvConvIsFinished(job));
    QCOMPARE(OrvConvGetProgressTotal(job), 4000000u);
    OrvConvSetTrimRange(job, 500000, 9000000);
    QCOMPARE(OrvConvGetProgressTotal(job), 3500000u);
    QCOMPARE(OrvConvGetProgressDone(job), 0u);
    QCOMPARE(m_media.read("out.mp4"), "older");

    QVERIFY(OrvConvStart(job));
    QVector<uint64_t> progress;
    QVERIFY(comesTrue([&] {
        progress << OrvConvGetProgressDone(job);
        return OrvConvIsFinished(job);
    }));
    QVERIFY(std::is_sorted(progress.begin(), progress.end()));
    QCOMPARE(OrvConvGetProgressDone(job), 3500000u);
    QCOMPARE(m_media.files(), m_before);
    QCOMPARE(m_media.flashes(m_output), (QVector<int>{500, 2500}));

    OrvConvStop(job);
    QVERIFY(!OrvConvStart(job) && !OrvConvPause(job) && !OrvConvIsRunning(job));
    OrvConvClose(job);
    QVERIFY(OrvConvIsFinished(job) && !OrvConvHasFailed(job) && !OrvConvIsStopped(job));
}

void ConversionJobs::readsAndWritesStreams()
{
    // Behind a header, as enciphered files have it.
    const auto enciphered = [this](int mode) {
        const StreamHolder file = fileStream(m_media.path("secret").toUtf8(), mode);
        StreamHolder content(OrvStreamCreateSubStream(file.get(), 24, 0), OrvStreamRelease);
        OrvStreamSetKey(content.get(), 0x1234567);
        OrvStreamSeek(content.get(), 99);
        return content;
    };
    const TestJob in;
    QVERIFY(OrvConvOpenAltFileToStream(in, m_input, enciphered(1).get(), "mp4", TestParams()));
    QCOMPARE(in.run(), "complete");
    QVERIFY(!m_media.read("secret").contains("moov"));

    const TestJob across(TestJob::Copying);
    const QByteArray plain = m_media.path("plain").toUtf8();
    QVERIFY(!OrvConvOpenStreamToStream(across, enciphered(0).get(), fileStream(plain, 1).get(),
                                       nullptr, nullptr));
    QVERIFY(!OrvConvOpenStreamToStream(across, enciphered(0).get(), fileStream(plain, 0).get(),
                                       "mov", nullptr));
    QVERIFY(OrvConvOpenStreamToStream(across, enciphered(0).get(), fileStream(plain, 1).get(),
                                      "mov", nullptr));
    QCOMPARE(across.run(), "complete");

    const TestJob out;
    QVERIFY(
        OrvConvOpenStreamToFile(out, fileStream(plain).get(), m_output.toUtf8(), "", TestParams()));
    QCOMPARE(out.run(), "complete");
    QCOMPARE(m_media.flashes(m_output), (QVector<int>{1000, 3000}));
    QCOMPARE(unless(m_media.beeps(m_output), {1000, 3000}, 2), "");
}

void ConversionJobs::waitsForPushedFrames()
{
    Tracks tracks;
    const TestJob job;
    QVERIFY(OrvConvOpenTracksToStream(job, tracks.video.get(), tracks.sound.get(), nullptr,
                                      fileStream(m_output.toUtf8(), 1).get(), "mp4", nullptr));
    OrvConvSetTrimRange(job, 200000, 0);
    QVERIFY(OrvConvStart(job));
    for (int i = 0; i < 25; ++i) {
        tracks.push(i == 15);
        QVERIFY(comesTrue([&] { return tracks.areEmpty(); }));
    }
    QVERIFY(OrvConvIsRunning(job));

    // At most the frames that it has already set out for are taken during a pause.
    QVERIFY(OrvConvPause(job));
    QVERIFY(OrvConvIsPaused(job) && !OrvConvIsRunning(job));
    for (int i = 0; i < 5; ++i)
        tracks.push(false);
    tracks.end();
    QTest::qSleep(200);
    QVERIFY(!tracks.areEmpty() && !OrvConvIsFinished(job));
    QVERIFY(OrvConvStart(job));
    QCOMPARE(job.outcome(), "complete");
    QCOMPARE(m_media.flashes(m_output), QVector<int>{400});
    QCOMPARE(unless(m_media.beeps(m_output), {400}, 2), "");
    QCOMPARE(m_media.facts(m_output, "stream=duration,channels"), "1.000000 1 1.000000");
}

void ConversionJobs::stopsInAnyState_data()
{
    QTest::addColumn<int>("steps");
    int steps = 0;
    for (const char *state : {"made", "open", "waiting", "paused"})
        QTest::newRow(state) << steps++;
}

void ConversionJobs::stopsInAnyState()
{
    QFETCH(int, steps);
    Tracks tracks;
    const TestJob job;
    QVERIFY(steps < 1 || tracks.open(job, m_output));
    for (int i = 0; i < 10; ++i)
        tracks.push(false);
    QVERIFY(steps < 2 || (OrvConvStart(job) && comesTrue([&] { return tracks.areEmpty(); })));
    QVERIFY(steps < 3 || OrvConvPause(job));
    QVERIFY(!OrvConvIsStopped(job));
    OrvConvStop(job);
    tracks.end();
    QVERIFY(comesTrue([&] { return OrvConvIsStopped(job); }));
    QVERIFY(isAsBefore());
    QVERIFY(!job.open(m_input, m_output) && !OrvConvStart(job));
    QVERIFY(!OrvConvIsFinished(job) && !OrvConvHasFailed(job) && !OrvConvIsPaused(job));
}

void ConversionJobs::bearsCallsAtAnyMoment()
{
    std::mt19937 random(5);
    for (int round = 0; round < 18; ++round) {
        m_media.write("out.mp4", "older");
        const TestJob job(round % 3 == 1 ? TestJob::Copying : TestJob::Encoding);
        std::thread meddler([&job, calls = random() % (2 << round / 2)] {
            for (unsigned i = 0; i < calls; ++i) {
                if (i % 2 ? OrvConvIsPaused(job) && OrvConvStart(job) : OrvConvPause(job))
                    OrvConvGetProgressDone(job);
                QThread::usleep(500);
            }
            OrvConvStop(job);
        });
        if (job.open(m_input, m_output, {}, round % 3 == 2 ? "framedump" : nullptr))
            OrvConvStart(job);
        meddler.join();
        QVERIFY(comesTrue([&] { return OrvConvIsStopped(job) || OrvConvIsFinished(job); }));
        QVERIFY(!OrvConvHasFailed(job));
        QCOMPARE(m_media.files(), m_before);
        QVERIFY(OrvConvIsStopped(job) ? isAsBefore() : m_media.flashes(m_output).size() == 2);
    }
}

void ConversionJobs::refuses_data()
{
    QTest::addColumn<QByteArray>("format");
    QTest::addColumn<SetUp>("setUp");
    const auto row = [](const char *name, const char *format, const SetUp &setUp = {}) {
        QTest::newRow(name) << QByteArray(format) << setUp;
    };
    const auto codecs = [](int video, int audio) {
        return [=](Params p) {
            OrvConvSetVideoCodec(p, video);
            OrvConvSetAudioCodec(p, audio);
        };
    };
    row("no muxer", "ape");
    row("a muxer that opens files", "image2");
    row("a muxer that reads addresses", "tee");
    row("no encoder for pictures", "asf", codecs(OrvCodecVc1, 0));
    row("no encoder for sound", "3gp", codecs(0, OrvCodecAmrNb));
    row("unknown codec", "mkv", codecs(27, 0));
    row("sound for pictures", "mkv", codecs(OrvCodecAac, 0));
    row("PCM in MP4", "mp4", codecs(0, OrvCodecPcm16));
    row("H.264 in WebM", "webm", codecs(OrvCodecH264, 0));
    row("Vorbis in a transport stream", "mpegts", codecs(0, OrvCodecVorbis));
    row("A-law at a rate that Flash has no name for", "flv", [](Params p) {
        OrvConvSetAudioCodec(p, OrvCodecALaw);
        OrvConvSetAudioSampleRate(p, 44100);
    });
    row("AAC in a bare stream of another", "ac3", codecs(0, OrvCodecAac));
    row("pictures in a sound file", "adts", codecs(OrvCodecH264, 0));
    row("no stream left", "mp4", codecs(OrvCodecNone, OrvCodecNone));
    row("a size that the encoder refuses", "3gp", codecs(OrvCodecH263, 0));
    row("an absurd size", "mp4", [](Params p) { OrvConvSetVideoSize(p, INT_MAX, 2); });
    row("too many channels", "mp3", [](Params p) { OrvConvSetAudioChannels(p, 6); });
    row("unknown encoder", "mp4", [](Params p) { OrvConvSetAudioEncoderName(p, "none"); });
    row("empty cut", "mp4", [](Params p) { OrvConvSetCropRect(p, 1, 0, 1, qQNaN()); });
    row("no such subtitle stream", "mp4", [](Params p) { OrvConvSelectSubtitleStream(p, 0); });
    row("no subtitle file", "mp4", [](Params p) { OrvConvSetSubtitleFile(p, "/none.srt"); });
    row("no image", "mp4", [](Params p) {
        OrvConvSetWatermarkCount(p, 1);
        OrvConvSetImageWmStream(p, nullptr);
    });
    row("no mask", "mp4", [this](Params p) {
        OrvConvSetWatermarkCount(p, 1);
        OrvConvSetImageWmStream(p, fileStream(m_input).get());
        OrvConvSetImageWmFile2(p, __FILE__);
    });
    row("no background sound", "mp4", [](Params p) {
        OrvConvSetAudioBgCount(p, 1);
        OrvConvSetAudioBgStream(p, nullptr);
    });
}

void ConversionJobs::refuses()
{
    QFETCH(QByteArray, format);
    QFETCH(SetUp, setUp);
    const TestJob job;
    QVERIFY(!job.open(m_input, m_output, setUp, format));
    QVERIFY(!OrvConvStart(job));
    QVERIFY(isAsBefore());
}

void ConversionJobs::refusesToWriteOverAnInput()
{
    const QByteArray content = m_media.read("signals.mp4");
    const QByteArray own = m_media.write("own.mp4", content);
    const QByteArray soft = m_media.path("soft.mp4").toUtf8();
    const QByteArray hard = m_media.path("hard.mp4").toUtf8();
    QVERIFY(symlink("own.mp4", soft) == 0 && link(own, hard) == 0);
    for (const QByteArray &output : {own, soft, hard}) {
        QVERIFY(!TestJob().open(own, output));
        QVERIFY(!TestJob(TestJob::Copying).open(own, output));
        const StreamHolder part(OrvStreamCreateSubStream(fileStream(own).get(), 0, 0),
                                OrvStreamRelease);
        QVERIFY(!OrvConvOpenStreamToFile(TestJob(), part.get(), output, nullptr, nullptr));
        QVERIFY(!TestJob().open(m_input, output, [&](Params p) {
            OrvConvSetAudioBgCount(p, 1);
            OrvConvSetAudioBgStream(p, part.get());
        }));
    }
    QCOMPARE(m_media.read("own.mp4"), content);

    const QByteArray pipe = m_media.path("pipe.mp4").toUtf8();
    QVERIFY(mkfifo(pipe, 0666) == 0);
    QVERIFY(!TestJob().open(own, pipe));
    QVERIFY(!TestJob().open(own, m_media.path({}), {}, "mp4"));
    QVERIFY(!TestJob().open(own, m_media.path("none/out.mp4")));
}

void ConversionJobs::replacesAFileBehindALink()
{
    const QString link = m_media.path("link.mp4");
    QVERIFY(symlink("out.mp4", link.toUtf8()) == 0 && chmod(m_output.toUtf8(), 0640) == 0);
    const QFile::Permissions rights = QFile::permissions(m_output);
    QCOMPARE(TestJob(TestJob::Copying).convert(m_input, link), "complete");
    QVERIFY(QFileInfo(link).isSymLink());
    QCOMPARE(m_media.duration(m_output), 4.0);
    QCOMPARE(QFile::permissions(m_output), rights);
}

void ConversionJobs::fails_data()
{
    QTest::addColumn<QString>("job");
    QTest::addColumn<QString>("cause");
    for (const char *job : {"encoding", "copying", "reversing"}) {
        for (const char *cause : {"empty range", "unreadable file", "unreadable stream"})
            QTest::addRow("%s, %s", job, cause) << job << cause;
    }
}

void ConversionJobs::fails()
{
    QFETCH(QString, job);
    QFETCH(QString, cause);
    // Much longer than what is read ahead.
    const QByteArray input = m_media.make(
        "long.mkv",
        "-f lavfi -i color=s=32x32:d=4 -f lavfi -i anoisesrc=d=4:r=96000 -c:a pcm_s24le");
    m_before = m_media.files();
    const TestJob failing(job == "copying" ? TestJob::Copying : TestJob::Encoding);
    const char *format = job == "reversing" ? "framedump" : "mkv";
    QVERIFY(cause == "unreadable stream"
                ? OrvConvOpenStreamToFile(failing, fileStream(input).get(), m_output.toUtf8(),
                                          format, nullptr)
                : failing.open(input, m_output, {}, format));
    if (cause != "empty range")
        breakReading(input);
    QCOMPARE(failing.run(cause == "empty range" ? 4500 : 0), "failed");
    QVERIFY(isAsBefore());
}

void ConversionJobs::respectsAccessRights()
{
    const QByteArray folder = m_media.path({}).toUtf8();
    QStringList outcomes;
    OwnerRights::use([&] {
        chmod(m_output.toUtf8(), 0444);
        outcomes << TestJob().convert(m_input, m_output);
        chmod(m_output.toUtf8(), 0644);
        chmod(folder, 0500);
        outcomes << TestJob().convert(m_input, m_output);
        chmod(folder, 0700);
    });
    QCOMPARE(outcomes.join(' '), "refused refused");
    QVERIFY(isAsBefore());
}

void ConversionJobs::failsOnAFullDisk()
{
    // The first is written on the way, the second only at the very end.
    const QByteArray inputs[] = {m_media.make("large.wav", "-f lavfi -i anoisesrc=d=9"),
                                 m_media.make("small.wav", "-f lavfi -i anoisesrc=d=1")};
    QStringList outcomes;
    const bool isAllowed = SmallDisk::use([&](const QString &folder) {
        QFile older(folder + "/out.mov");
        older.open(QIODevice::ReadWrite | QIODevice::Unbuffered);
        older.write("older");
        for (const QByteArray &input : inputs) {
            outcomes << TestJob(TestJob::Copying).convert(input, older.fileName());
            outcomes << TestJob().convert(input, folder + "/out.wav");
        }
        outcomes << QDir(folder).entryList(QDir::Files | QDir::Hidden)
                 << QString::number(QFileInfo(older.fileName()).size());
    });
    if (!isAllowed)
        QSKIP("No file system can be mounted here.");
    QCOMPARE(outcomes.join(' '), "failed failed failed failed out.mov 5");
}

void ConversionJobs::acceptsNull()
{
    const TestJob job;
    QVERIFY(!OrvConvOpenFileToFile(nullptr, m_input, m_output.toUtf8(), nullptr, nullptr));
    QVERIFY(!OrvConvOpenFileToFile(job, nullptr, m_output.toUtf8(), nullptr, nullptr));
    QVERIFY(!OrvConvOpenFileToFile(job, m_input, nullptr, "mp4", nullptr));
    QVERIFY(!OrvConvOpenAltFileToStream(job, m_input, nullptr, "mp4", nullptr));
    QVERIFY(!OrvConvOpenTracksToFile(job, nullptr, nullptr, nullptr, m_output.toUtf8(), nullptr,
                                     nullptr));
    OrvConvSetTextWmText(nullptr, "text");
    OrvConvStop(nullptr);
    QVERIFY(!OrvConvIsFinished(nullptr) && !OrvMergerStart(nullptr));
    QVERIFY(isAsBefore());
}

static const RegisterTest<ConversionJobs> s_registered("asan tsan");

#include "ConversionJobs.moc"
