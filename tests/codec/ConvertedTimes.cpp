#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestJob.h"

namespace {

const QString kEarlySound = "-g 5 -audio_preload 1500000";

// A picture stands for 0.4 s before the key frame at 0.8 s; the last one is at 2.8 s. AVI files
// have a picture for every tick, so they repeat it by empty ones.
const QString kStill =
    "-vf select=lt(n\\,10)+gte(n\\,20),noise=alls=30:allf=t -fps_mode vfr -g 100 "
    "-force_key_frames 0.8,2.8 -sc_threshold 1000000000 -c:a pcm_s16le";

}  // namespace

/// When pictures and sound come in the output of a conversion or a stream copy.
class ConvertedTimes : public QObject
{
    Q_OBJECT

private slots:
    void keepsPictureAndSoundInStep_data();
    void keepsPictureAndSoundInStep();
    void keepsUnevenTimes();
    void copiesExactly();
    void copiesWhatOtherContainersCanPlay_data();
    void copiesWhatOtherContainersCanPlay();
    void keepsCopiedSoundInPlace_data();
    void keepsCopiedSoundInPlace();
    void refusesCopiesThatPlayWrong_data();
    void refusesCopiesThatPlayWrong();
    void copiesFromAKeyFrame_data();
    void copiesFromAKeyFrame();
    void copiesFromAnOpenGroup_data();
    void copiesFromAnOpenGroup();
    void copiesFromRepeatedPictures_data();
    void copiesFromRepeatedPictures();
    void copiesATornStart();

private:
    JudgedMedia m_media;
};

void ConvertedTimes::keepsPictureAndSoundInStep_data()
{
    QTest::addColumn<QByteArray>("input");
    QTest::addColumn<QString>("output");
    QTest::addColumn<int>("percent");  // of the speed
    QTest::addColumn<int>("startMs");
    QTest::addColumn<int>("durationMs");
    QTest::addColumn<QVector<int>>("signalsMs");
    QTest::addColumn<int>("lengthMs");
    using Times = QVector<int>;
    const QByteArray mp4 = m_media.makeSignals("signals.mp4");
    QTest::newRow("whole") << mp4 << "a.mp4" << 100 << 0 << 0 << Times{1000, 3000} << 4000;
    QTest::newRow("trimmed within a picture")
        << mp4 << "a.mp4" << 100 << 2330 << 1000 << Times{670} << 1000;
    QTest::newRow("three times as fast")
        << mp4 << "a.mov" << 300 << 400 << 3300 << Times{200, 867} << 1100;
    QTest::newRow("slow, at a constant rate")
        << mp4 << "a.avi" << 40 << 2600 << 0 << Times{1000} << 3500;
    QTest::newRow("speed 0") << mp4 << "a.mp4" << 0 << 2000 << 0 << Times{1000} << 2000;
    QTest::newRow("from a stream without index")
        << m_media.makeSignals("signals.ts", "-c:v libx264 -c:a s302m -ac 2 -strict -2") << "a.mp4"
        << 100 << 2900 << 0 << Times{100} << 1100;
    QTest::newRow("sound that begins late and has a hole")
        << m_media.makeSignals("holes.mkv",
                               "-af aselect=between(t\\,0.5\\,1.5)+gt(t\\,2.5) -c:a pcm_s16le")
        << "a.mp4" << 100 << 0 << 0 << Times{1000, 3000} << 4000;
    QTest::newRow("pictures that begin late")
        << m_media.makeSignals("late.mkv", "-vf select=gt(t\\,0.5) -c:a flac") << "a.avi" << 100
        << 0 << 0 << Times{1000, 3000} << 4000;
    QTest::newRow("from an AVI file that repeats pictures")
        << m_media.makeSignals("still.avi", kStill + " -c:v mpeg4") << "a.mp4" << 100 << 1500 << 0
        << Times{1500} << 2500;
    QTest::newRow("sound that lies far before its pictures")
        << m_media.makeSignals("early.mkv", kEarlySound + " -c:a flac") << "a.mp4" << 100 << 2700
        << 0 << Times{300} << 1300;
}

void ConvertedTimes::keepsPictureAndSoundInStep()
{
    QFETCH(QByteArray, input);
    QFETCH(QString, output);
    QFETCH(int, percent);
    QFETCH(int, startMs);
    QFETCH(int, durationMs);
    QFETCH(QVector<int>, signalsMs);
    QFETCH(int, lengthMs);
    output = m_media.path(output);
    const auto setUp = [&](Params p) {
        OrvConvSetSpeedA(p, percent);
        OrvConvSetSpeedB(p, percent);
        if (output.endsWith("avi"))  // it cannot say that MP3 sound begins early
            OrvConvSetAudioCodec(p, OrvCodecPcm16);
    };
    QCOMPARE(TestJob().convert(input, output, setUp, startMs, durationMs), "complete");
    QCOMPARE(unless(m_media.flashes(output), signalsMs, 1), "");
    // Another speed at the same pitch is made of overlapping pieces, which blurs a beginning.
    const int tolerance = percent > 0 && percent != 100 ? 20 + 2500 / percent : 2;
    QCOMPARE(unless(m_media.beeps(output), signalsMs, tolerance), "");
    QCOMPARE(unless({qRound(m_media.duration(output) * 1000)}, {lengthMs}, 40), "");
}

void ConvertedTimes::keepsUnevenTimes()
{
    const QByteArray input = m_media.make(
        "uneven.mkv", "-f lavfi -i testsrc2=s=160x90:r=25:d=2 -vf select=lt(mod(n\\,7)\\,3)");
    const QString output = m_media.path("uneven.mp4");
    QCOMPARE(TestJob().convert(input, output), "complete");
    QCOMPARE(m_media.pictureTimes(output), m_media.pictureTimes(input));

    QCOMPARE(
        TestJob().convert(input, output, [](Params p) { OrvConvSetVideoFrameRate(p, 1250, 100); }),
        "complete");
    QVector<qint64> even;
    for (int i = 0; i < 25; ++i)
        even << i * 80000;
    QCOMPARE(m_media.pictureTimes(output), even);
}

void ConvertedTimes::copiesExactly()
{
    const QByteArray upright = m_media.makeSignals("signals.mp4");
    const QByteArray input = m_media.turn("signals.mp4", 270, "turned.mp4");
    const auto setUp = [](Params p) {
        OrvConvAddChapter(p, 0, 1000000, "First");
        OrvConvSetVideoSize(p, 64, 64);
    };
    const QString between = m_media.path("copy.mkv");
    const QString output = m_media.path("copy.mov");
    QCOMPARE(TestJob(TestJob::Copying).convert(input, output, setUp), "complete");
    QCOMPARE(m_media.facts(output, "stream_side_data=rotation:chapter_tags=title"), "90 First");
    QCOMPARE(m_media.pictureTimes(output), m_media.pictureTimes(input));
    QCOMPARE(m_media.digest(output, "a"), m_media.digest(input, "a"));

    // Matroska does not say when a picture is decoded.
    QCOMPARE(TestJob(TestJob::Copying).convert(upright, between), "complete");
    QCOMPARE(TestJob(TestJob::Copying).convert(between.toUtf8(), output), "complete");
    QCOMPARE(unless(m_media.flashes(output), m_media.beeps(output), 2), "");
    for (const char *kind : {"v", "a"})
        QCOMPARE(m_media.digest(output, kind, {"-c", "copy"}),
                 m_media.digest(input, kind, {"-c", "copy"}));
}

void ConvertedTimes::copiesWhatOtherContainersCanPlay_data()
{
    QTest::addColumn<QString>("codec");
    QTest::addColumn<QString>("input");
    QTest::addColumn<QString>("output");
    for (const char *codec : {"libx264", "mpeg4"}) {
        for (const char *output : {"avi", "mpg", "ts"})
            QTest::addRow("%s to %s", codec, output) << codec << "mkv" << output;
    }
    QTest::newRow("pictures in slices to asf") << "libx264 -slices 2"
                                               << "mkv"
                                               << "asf";
    // Neither says when a picture is shown.
    QTest::newRow("libx264 from avi to asf") << "libx264"
                                             << "avi"
                                             << "asf";
}

void ConvertedTimes::copiesWhatOtherContainersCanPlay()
{
    QFETCH(QString, codec);
    QFETCH(QString, input);
    QFETCH(QString, output);
    const QByteArray source = m_media.makeSignals(codec + '.' + input, "-c:a mp2 -c:v " + codec);
    output = m_media.path("copy." + output);
    QCOMPARE(TestJob(TestJob::Copying).convert(source, output), "complete");
    for (const char *kind : {"v", "a"})
        QCOMPARE(m_media.digest(output, kind), m_media.digest(source, kind));
}

void ConvertedTimes::keepsCopiedSoundInPlace_data()
{
    QTest::addColumn<QString>("codec");
    QTest::addColumn<QString>("input");
    QTest::addColumn<QString>("output");
    const auto row = [](const char *codec, const char *input, const char *output) {
        QTest::addRow("%s from %s to %s", codec, input, output) << codec << input << output;
    };
    row("ac3", "avi", "avi");
    row("aac", "avi", "avi");
    row("adpcm_ms", "mkv", "avi");
    row("mp3", "wav", "caf");
    row("mlp -strict -2", "mkv", "mkv");  // more than one packet in a millisecond
    row("libopus", "mkv", "caf");
}

void ConvertedTimes::keepsCopiedSoundInPlace()
{
    QFETCH(QString, codec);
    QFETCH(QString, input);
    QFETCH(QString, output);
    const QString path = m_media.path("sound." + output);
    const QByteArray source =
        m_media.makeSignals(codec.section(' ', 0, 0) + '.' + input, "-map 1 -c:a " + codec);
    QCOMPARE(TestJob(TestJob::Copying).convert(source, path), "complete");
    QCOMPARE(unless(m_media.beeps(path), {1000, 3000}, 30), "");
}

void ConvertedTimes::refusesCopiesThatPlayWrong_data()
{
    QTest::addColumn<QByteArray>("input");
    QTest::addColumn<QString>("output");
    m_media.makeSignals("upright.mp4");
    const QByteArray turned = m_media.turn("upright.mp4", 270, "aside.mp4");
    for (const char *output : {"mkv", "avi", "ts"})
        QTest::addRow("turned to %s", output) << turned << output;
    for (const char *codec : {"pcm_u8", "pcm_s16le"}) {
        QTest::addRow("%s at 8 kHz to flv", codec)
            << m_media.make(QString(codec) + ".wav",
                            QString("-f lavfi -i sine=d=1:r=8000 -c:a ") + codec)
            << "flv";
    }
    const std::pair<const char *, const char *> untimed[] = {
        {"dca", "avi"},  {"eac3", "avi"}, {"libvorbis", "avi"}, {"flac", "asf"},
        {"flac", "wtv"}, {"aac", "rm"},   {"libspeex", "wav"},  {"libspeex", "avi"}};
    for (const auto &[codec, output] : untimed) {
        const QByteArray input = m_media.make(
            QString(codec) + ".mka",
            QString("-f lavfi -i sine=d=1:r=44100 -ar 32000 -strict -2 -c:a ") + codec);
        QTest::addRow("%s to %s", codec, output) << input << output;
    }
    QTest::newRow("pictures of which nobody says when they are shown")
        << m_media.makeSignals("order.avi", "-c:v libx264") << "mkv";
}

void ConvertedTimes::refusesCopiesThatPlayWrong()
{
    QFETCH(QByteArray, input);
    QFETCH(QString, output);
    output = m_media.path("wrong." + output);
    QCOMPARE(TestJob(TestJob::Copying).convert(input, output), "refused");
    QVERIFY(!QFile::exists(output));
}

void ConvertedTimes::copiesFromAKeyFrame_data()
{
    QTest::addColumn<QString>("container");
    QTest::addColumn<QString>("arguments");
    QTest::addColumn<int>("keyMs");  // of the last key frame before the start
    for (const char *container : {"mp4", "mkv", "ts", "flv"})
        QTest::newRow(container) << container << "" << 2400;
    QTest::newRow("sound that lies far before its pictures") << "mkv" << kEarlySound << 2600;
}

void ConvertedTimes::copiesFromAKeyFrame()
{
    QFETCH(QString, container);
    QFETCH(QString, arguments);
    QFETCH(int, keyMs);
    const QByteArray input =
        m_media.makeSignals(QString("keys%1.%2").arg(keyMs).arg(container),
                            "-c:v libx264 -sc_threshold 0 -c:a aac " + arguments);
    const QString output = m_media.path("trimmed.mp4");
    const auto setUp = [](Params p) {
        OrvConvAddChapter(p, 0, 500000, "First");
        OrvConvAddChapter(p, 500000, 400000, "Second");
    };
    QCOMPARE(TestJob(TestJob::Copying).convert(input, output, setUp, 2700, 900), "complete");
    QCOMPARE(unless(m_media.flashes(output), {3000 - keyMs}, 1), "");
    QCOMPARE(unless(m_media.beeps(output), {3000 - keyMs}, 2), "");
    QCOMPARE(unless({qRound(m_media.duration(output) * 1000)}, {3680 - keyMs}, 100), "");
    QVector<int> chapters;
    for (const QString &time : m_media.facts(output, "chapter=start,end").split(' '))
        chapters << time.toInt();
    // Some inputs begin with what makes the decoder of the sound ready.
    QCOMPARE(unless(chapters, {0, 3200 - keyMs, 3200 - keyMs, 3600 - keyMs}, 25), "");
    QCOMPARE(TestJob(TestJob::Copying).convert(input, output, {}, 5000), "failed");
}

void ConvertedTimes::copiesFromAnOpenGroup_data()
{
    QTest::addColumn<QString>("codec");
    QTest::addColumn<QString>("input");
    QTest::addColumn<QString>("output");
    QTest::addColumn<int>("flashMs");
    QTest::addColumn<int>("beepMs");
    const QString h264 = "libx264 -x264-params open-gop=1:scenecut=0";
    const QString mpeg2 = "mpeg2video -bf 2 -g 12";
    QTest::newRow("H.264 from mp4 to ts") << h264 << "mp4"
                                          << "ts" << 200 << 200;
    QTest::newRow("H.264 from mkv to mpg") << h264 << "mkv"
                                           << "mpg" << 200 << 200;
    // It counts pictures as they are decoded, two before they are shown.
    QTest::newRow("H.264 from mp4 to avi") << h264 << "mp4"
                                           << "avi" << 280 << 200;
    QTest::newRow("MPEG-2 from mkv to mpg") << mpeg2 << "mkv"
                                            << "mpg" << 520 << 520;
    // It begins when the first picture is decoded.
    QTest::newRow("MPEG-2 from mkv to asf") << mpeg2 << "mkv"
                                            << "asf" << 640 << 640;
}

/// The first picture is no clean start: others that are shown before it need earlier groups.
void ConvertedTimes::copiesFromAnOpenGroup()
{
    QFETCH(QString, codec);
    QFETCH(QString, input);
    QFETCH(QString, output);
    QFETCH(int, flashMs);
    QFETCH(int, beepMs);
    const QByteArray source = m_media.makeSignals("open-" + codec.section(' ', 0, 0) + '.' + input,
                                                  "-c:a mp2 -c:v " + codec);
    output = m_media.path("open-copy." + output);
    QCOMPARE(TestJob(TestJob::Copying).convert(source, output, {}, 900, 2500), "complete");
    QCOMPARE(unless(m_media.flashes(output), {flashMs, flashMs + 2000}, 1), "");
    QCOMPARE(unless(m_media.beeps(output), {beepMs, beepMs + 2000}, 25), "");
}

void ConvertedTimes::copiesFromRepeatedPictures_data()
{
    QTest::addColumn<QString>("codec");
    QTest::addColumn<int>("startMs");
    QTest::addColumn<int>("first");  // picture of the copy, in the input
    // The second cannot be asked for its key frames.
    for (const char *codec : {"mpeg4", "msmpeg4v2"}) {
        QTest::addRow("%s, just before a key frame", codec) << codec << 2760 << 10;
        QTest::addRow("%s, on a key frame", codec) << codec << 2800 << 60;
        QTest::addRow("%s, just after a key frame", codec) << codec << 2840 << 60;
        QTest::addRow("%s, between key frames", codec) << codec << 3100 << 60;
    }
}

void ConvertedTimes::copiesFromRepeatedPictures()
{
    QFETCH(QString, codec);
    QFETCH(int, startMs);
    QFETCH(int, first);
    const QByteArray input = m_media.makeSignals(codec + ".avi", kStill + " -c:v " + codec);
    const QString output = m_media.path("repeated.mkv");
    QCOMPARE(TestJob(TestJob::Copying).convert(input, output, {}, startMs), "complete");
    const QVector<QByteArray> all = m_media.picturesOf(input, "yuv420p", {160, 90});
    QCOMPARE(all.size(), 90);
    const QVector<QByteArray> copied = m_media.picturesOf(output, "yuv420p", {160, 90});
    QCOMPARE(copied.size(), 90 - first);
    QVERIFY(copied == all.mid(first));
    QCOMPARE(unless(m_media.flashes(output), m_media.beeps(output), 2), "");
}

/// Recordings may begin within a picture. What is left of that has no time.
void ConvertedTimes::copiesATornStart()
{
    // FFmpeg 7 finds no pictures at all unless a slice begins in what is left.
    m_media.makeSignals("whole.vob", "-vf noise=alls=30:allf=t -c:v libx264 -slices 4 -c:a mp2");
    const QByteArray input = m_media.write("torn.vob", m_media.read("whole.vob").mid(5000));
    const QString output = m_media.path("torn.mkv");
    QCOMPARE(TestJob(TestJob::Copying).convert(input, output), "complete");
    const QVector<int> flashes = m_media.flashes(input);
    QCOMPARE(flashes.size(), 2);
    QCOMPARE(unless(m_media.flashes(output), flashes, 1), "");
    QCOMPARE(unless(m_media.beeps(output), flashes, 25), "");
}

static const RegisterTest<ConvertedTimes> s_registered("slow");

#include "ConvertedTimes.moc"
