#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestJob.h"

namespace {

const QString kNoise = "-f lavfi -i testsrc2=s=160x90:r=25:d=2,noise=alls=30:allf=t "
                       "-f lavfi -i anoisesrc=d=2:r=48000:a=0.3:seed=1 -pix_fmt yuv420p ";

}  // namespace

/// The settings of the encoders, and what a conversion does to the sound.
class ConvertedStreams : public QObject
{
    Q_OBJECT

private slots:
    void losesNothingOfPlainSound();
    void encodesAsAsked_data();
    void encodesAsAsked();
    void passesEffortAndQualityOn();
    void spendsMoreOnHigherQuality_data();
    void spendsMoreOnHigherQuality();
    void changesTheSound_data();
    void changesTheSound();
    void mixesBackgroundSounds();
    void choosesProgramAndSound();

private:
    QByteArray tone(int hertz, double seconds) const;

    JudgedMedia m_media;
};

/// With an amplitude of 0.25.
QByteArray ConvertedStreams::tone(int hertz, double seconds) const
{
    return m_media.make(
        QString("tone%1-%2.wav").arg(hertz).arg(seconds),
        QString("-f lavfi -i aevalsrc=0.25*sin(2*PI*%1*t):s=48000:d=%2").arg(hertz).arg(seconds));
}

void ConvertedStreams::losesNothingOfPlainSound()
{
    const QStringList deep = {"-c:a", "pcm_s32le"};
    const QString output = m_media.path("exact.flac");
    for (const QString kind : {"pcm_s16le -ac 2", "pcm_s24le -af pan=quad|c0=c0|c3=0.3*c0"}) {
        const QByteArray input =
            m_media.make(kind.left(9) + ".wav", "-f lavfi -i anoisesrc=d=3:r=44100 -c:a " + kind);
        QCOMPARE(TestJob().convert(input, output), "complete");
        QCOMPARE(m_media.digest(output, "a", deep), m_media.digest(input, "a", deep));
        QCOMPARE(TestJob().convert(input, output, {}, 1510, 1000), "complete");
        QCOMPARE(m_media.digest(output, "a", deep),
                 m_media.digest(input, "a", deep + QStringList{"-af", "atrim=1.51:2.51"}));
    }
}

void ConvertedStreams::encodesAsAsked_data()
{
    QTest::addColumn<QString>("output");
    QTest::addColumn<QString>("entries");
    QTest::addColumn<QString>("expected");
    QTest::addColumn<SetUp>("setUp");
    const auto row = [](const char *output, const char *entries, const char *expected,
                        const SetUp &setUp) {
        QTest::addRow("%s: %s", output, expected) << output << entries << expected << setUp;
    };
    row("a.3gp", "stream=codec_name", "h264 aac", {});
    row("a.mp3", "stream=codec_name", "mp3", {});
    row("a.mp4", "stream=profile", "Constrained Baseline", [](Params p) {
        OrvConvSetVideoProfile(p, 66);
        OrvConvSetAudioCodec(p, OrvCodecNone);
    });
    row("a.avi", "stream=codec_tag_string", "XVID U[0][0][0]",
        [](Params p) { OrvConvSetVideoCodec(p, OrvCodecXvid); });
    row("a.mpg", "stream=avg_frame_rate", "24000/1001 0/0",
        [](Params p) { OrvConvSetVideoFrameRate(p, 15, 1); });
    row("a.mp3", "stream=sample_rate,channels,bit_rate", "22050 2 96000", [](Params p) {
        OrvConvSetAudioSampleRate(p, 21000);
        OrvConvSetAudioChannels(p, 2);
        OrvConvSetAudioBitRate(p, 96000);
    });
    row("a.flv", "stream=codec_name,sample_rate,channels", "flv1 pcm_mulaw 8000 1", [](Params p) {
        OrvConvSetAudioCodec(p, OrvCodecMuLaw);
        OrvConvSetAudioSampleRate(p, 8000);
        OrvConvSetAudioChannels(p, 1);
    });
    row("a.flac", "stream=bits_per_raw_sample", "24",
        [](Params p) { OrvConvSetAudioSampleFormat(p, OrvSampleS32); });
    row("a.mka", "stream=codec_name", "opus",
        [](Params p) { OrvConvSetAudioEncoderName(p, "libopus"); });
    row("a.mkv", "chapter=start_time,end_time:chapter_tags=title:format_tags=title",
        "0.000000 0.100000 Één 0.100000 0.400000 Two", [](Params p) {
            OrvConvAddChapter(p, 0, 100000, "Één");
            OrvConvAddChapter(p, 100000, 300000, "Two");
        });
}

void ConvertedStreams::encodesAsAsked()
{
    QFETCH(QString, output);
    QFETCH(QString, entries);
    QFETCH(QString, expected);
    QFETCH(SetUp, setUp);
    const QByteArray input =
        m_media.make("noise.mkv", kNoise + "-c:a flac -sample_fmt s16 -metadata title=Old");
    output = m_media.path(output);
    QCOMPARE(TestJob().convert(input, output, setUp, 0, 500), "complete");
    QCOMPARE(m_media.facts(output, entries), expected);
}

void ConvertedStreams::passesEffortAndQualityOn()
{
    // The encoder notes its settings in the stream.
    const QByteArray input = m_media.makeSignals("signals.mp4");
    const QString output = m_media.path("noted.mp4");
    const auto notes = [this](const char *search, const char *quality) {
        return m_media.read("noted.mp4").contains(search) &&
               m_media.read("noted.mp4").contains(quality);
    };
    const auto setUp = [](Params p) {
        OrvConvSetH26xOption(p, 2);
        OrvConvSetVideoQuality(p, 80);
        OrvConvSetVideoBitRate(p, 50000);
    };
    QCOMPARE(TestJob().convert(input, output, setUp, 0, 100), "complete");
    QVERIFY(notes(" subme=7 ", " crf=17.0 "));
    QCOMPARE(TestJob().convert(input, output, {}, 0, 100), "complete");
    QVERIFY(notes(" subme=2 ", " crf=24.0 "));
}

void ConvertedStreams::spendsMoreOnHigherQuality_data()
{
    QTest::addColumn<QString>("output");
    QTest::addColumn<int>("codec");
    QTest::addColumn<bool>("isVideo");
    const std::pair<const char *, OrvCodec> pictures[] = {
        {"h264.mp4", OrvCodecH264},   {"h265.mp4", OrvCodecH265},     {"vp8.webm", OrvCodecVp8},
        {"mpeg4.mp4", OrvCodecMpeg4}, {"theora.ogv", OrvCodecTheora}, {"mjpeg.mov", OrvCodecMjpeg}};
    for (const auto &[name, codec] : pictures)
        QTest::newRow(name) << name << int(codec) << true;
    for (const char *name : {"a.mp3", "a.aac", "a.ogg", "a.mp2", "a.wma"})
        QTest::newRow(name) << name << int(OrvCodecUsual) << false;
}

void ConvertedStreams::spendsMoreOnHigherQuality()
{
    QFETCH(QString, output);
    QFETCH(int, codec);
    QFETCH(bool, isVideo);
    const QByteArray input = m_media.make("noisy.mp4", kNoise + "-qp 5");
    const auto sizeWith = [&](void (*set)(Params, int), int value) {
        const auto setUp = [&](Params p) {
            OrvConvSetVideoCodec(p, isVideo ? codec : OrvCodecNone);
            OrvConvSetAudioCodec(p, isVideo ? OrvCodecNone : codec);
            set(p, value);
        };
        const bool isDone =
            TestJob().convert(input, m_media.path(output), setUp, 0, 800) == "complete";
        return isDone ? m_media.read(output).size() : qQNaN();
    };
    const auto quality = isVideo ? OrvConvSetVideoQuality : OrvConvSetAudioQuality;
    QVERIFY(sizeWith(quality, 90) > 1.4 * sizeWith(quality, 20));
    if (isVideo)
        QVERIFY(sizeWith(OrvConvSetVideoBitRate, 1500000) >
                1.4 * sizeWith(OrvConvSetVideoBitRate, 100000));
}

void ConvertedStreams::changesTheSound_data()
{
    QTest::addColumn<int>("volume");
    QTest::addColumn<int>("percent");  // of the speed
    QTest::addColumn<int>("pitch");
    QTest::addColumn<bool>("keepsPitch");
    QTest::addColumn<int>("hertz");
    QTest::newRow("louder") << 200 << 100 << 100 << true << 1000;
    QTest::newRow("faster") << 100 << 125 << 100 << true << 1000;
    QTest::newRow("faster and so higher") << 100 << 125 << 100 << false << 1250;
    QTest::newRow("higher") << 50 << 100 << 150 << true << 1500;
    QTest::newRow("slower and lower") << 100 << 25 << 80 << true << 800;
}

void ConvertedStreams::changesTheSound()
{
    QFETCH(int, volume);
    QFETCH(int, percent);
    QFETCH(int, pitch);
    QFETCH(bool, keepsPitch);
    QFETCH(int, hertz);
    const QString output = m_media.path("changed.wav");
    const auto setUp = [&](Params p) {
        OrvConvSetAudioEffectA(p, volume);
        OrvConvSetSpeedB(p, percent);
        OrvConvSetAudioEffectC(p, pitch);
        OrvConvSetAudioEffectFlag(p, keepsPitch);
    };
    QCOMPARE(TestJob().convert(tone(1000, 1), output, setUp), "complete");
    const QVector<float> sound = m_media.sound(output);
    QCOMPARE(sound.size(), 48000 * 100 / percent);
    QCOMPARE(qRound(toneIn(sound, hertz, 300, 400) * 40), volume / 10);
}

void ConvertedStreams::mixesBackgroundSounds()
{
    const std::unique_ptr<OrvPlayer, decltype(&OrvPlayerDestroy)> player(OrvPlayerCreate(2),
                                                                         OrvPlayerDestroy);
    QVERIFY(OrvPlayerOpenStream(player.get(), fileStream(tone(3000, 0.5)).get(), 0, 0, 0, 1));
    int mode = 1;
    const auto setUp = [&](Params p) {
        OrvConvSetAudioCodec(p, OrvCodecFlac);
        OrvConvSetAudioBgCount(p, 2);
        OrvConvSetAudioBgStream(p, fileStream(tone(400, 0.3)).get());
        OrvConvSetAudioBgVolume(p, 40);
        OrvConvSetAudioBgSwitch(p, 1);
        OrvConvSelectAudioBg(p, 1);
        OrvConvSetAudioBgMedia(p, player.get());
        OrvConvSetAudioBgMode(p, mode);
        const double frequencies[] = {3000, 100, 90000};
        const double gains[] = {-6.02, 9, 9};
        OrvConvSetAudioBgEqualizer(p, frequencies, gains, 3);
    };
    const QString output = m_media.path("mixed.mkv");
    const auto levels = [&](int fromMs) {  // in hundredths: the medium's, then the backgrounds'
        const QVector<float> sound = m_media.sound(output);
        QVector<int> found;
        for (const int hertz : {1000, 400, 3000})
            found << qRound(toneIn(sound, hertz, fromMs, fromMs + 400) * 100);
        return found;
    };
    QCOMPARE(TestJob().convert(tone(1000, 2), output, setUp), "complete");
    QCOMPARE(m_media.sound(output).size(), 2 * 48000);
    QCOMPARE(unless(levels(50), {25, 10, 13}, 1), "");
    QCOMPARE(unless(levels(1600), {25, 10, 0}, 1), "");

    const QByteArray silent = m_media.make("silent.mp4", "-f lavfi -i color=s=32x32:d=2");
    QCOMPARE(TestJob().convert(silent, output, setUp), "complete");
    QCOMPARE(m_media.sound(output).size(), 2 * 48000);
    QCOMPARE(unless(levels(1600), {0, 10, 0}, 1), "");

    mode = 0;
    QCOMPARE(TestJob().convert(tone(1000, 2), output, setUp), "complete");
    QCOMPARE(unless(levels(50), {0, 10, 13}, 1), "");

    // Less than one sample of the output: repeating it would fill nothing, for ever.
    const QByteArray click =
        m_media.make("click.wav", "-f lavfi -i sine=r=192000 -af atrim=end_sample=1");
    const auto repeatClick = [&click](Params p) {
        OrvConvSetAudioBgCount(p, 1);
        OrvConvSetAudioBgStream(p, fileStream(click).get());
        OrvConvSetAudioBgMode(p, 1);
        OrvConvSetAudioBgSwitch(p, 1);
    };
    QCOMPARE(TestJob().convert(tone(1000, 2), output, repeatClick), "complete");
}

void ConvertedStreams::choosesProgramAndSound()
{
    const QByteArray input =
        m_media.make("programs.ts",
                     "-f lavfi -i sine=500:d=1 -f lavfi -i sine=1000:d=1 -f lavfi -i sine=2000:d=1 "
                     "-map 0 -map 1 -map 2 -program st=0 -program st=1:st=2");
    const QByteArray output = m_media.path("chosen.wav").toUtf8();
    const auto hears = [&](int hertz, bool hasPrograms, int program, int choice) {
        const TestParams params;
        OrvConvSetProgramIndex(params, program);
        OrvConvSetSelectionB(params, choice);
        const TestJob job;
        (hasPrograms ? OrvConvOpenAltFileToFile : OrvConvOpenFileToFile)(job, input, output, "wav",
                                                                         params);
        return job.run() == "complete" && toneIn(m_media.sound(output), hertz, 200, 400) > 0.1;
    };
    QVERIFY(hears(1000, false, 1, 1));
    QVERIFY(hears(500, false, 1, 3));
    QVERIFY(hears(1000, true, 1, 0));
    QVERIFY(hears(2000, true, 1, 1));
    QVERIFY(hears(500, true, 2, 0));
}

static const RegisterTest<ConvertedStreams> s_registered("slow");

#include "ConvertedStreams.moc"
