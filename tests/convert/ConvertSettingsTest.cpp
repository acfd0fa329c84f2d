#include "ConvertSamples.h"
#include "RegisterTest.h"
#include "SubMedia.h"

using namespace SubMedia;
using namespace VX_MEDIA_COM;

/// Each setting of the encoding and of the sound shows in the output.
class ConvertSettingsTest : public QObject
{
    Q_OBJECT

    ConvertSamples m_samples;

private slots:
    void encoding_data()
    {
        QTest::addColumn<Change>("change");
        QTest::addColumn<QString>("entries");
        QTest::addColumn<QString>("expected");
        const auto video = [](const char *name, QVideoEncParam values, const char *entries,
                              const char *expected) {
            const Change change = [=](Info &info) {
                info.video = values;
                info.audio.codecId = OrvCodecNone;
            };
            QTest::newRow(name) << change << entries << expected;
        };
        const auto audio = [](const char *name, QAudioEncParam values, const char *entries,
                              const char *expected) {
            const Change change = [=](Info &info) {
                info.audio = values;
                info.video.codecId = OrvCodecNone;
            };
            QTest::newRow(name) << change << entries << expected;
        };
        video("size", {OrvCodecH264, 160, 120}, "profile,width,height",
              "Constrained Baseline 160 120");
        video("one side", {OrvCodecH265, 160, 0}, "profile,width,height", "Main 320 180");
        video("hundredths", {OrvCodecMpeg4, 0, 0, 1250, 10, 1}, "r_frame_rate", "25/2");
        video("fraction", {OrvCodecH264, 0, 0, 0, 30000, 1001}, "r_frame_rate", "30000/1001");
        audio("layout", {OrvCodecPcm16, 22050, 1}, "sample_rate,channels", "22050 1");
        audio("bit rate", {OrvCodecAc3, 0, 0, 96000, -1}, "bit_rate", "96000");
        audio("32 bits", {OrvCodecPcm16, 0, 0, 0, 0, 32}, "codec_name", "pcm_s32le");
        audio("24 bits", {OrvCodecAlac, 0, 0, 0, 0, 24}, "bits_per_raw_sample", "24");
        audio("16 bits", {OrvCodecAlac, 0, 0, 0, 0, 16}, "bits_per_raw_sample", "16");
    }

    void encoding()
    {
        QFETCH(Change, change);
        QFETCH(QString, entries);
        Info info = m_samples.job("out.mov");
        info.trim.duration = 600000;
        change(info);
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QTEST(m_samples.probe("out.mov", "stream=" + entries), "expected");
    }

    void qualityHoldsOverBitRate()
    {
        const auto bytes = [this](bool ofVideo, int quality, int bitRate) {
            Info info = m_samples.job("out.mkv");
            info.video = {ofVideo ? OrvCodecH264 : OrvCodecNone, 0, 0, 0, 0, 0, bitRate, quality};
            info.audio = {ofVideo ? OrvCodecNone : OrvCodecMp3, 0, 0, bitRate, quality};
            m_samples.convert(info);
            return m_samples.read("out.mkv").size();
        };
        for (const bool ofVideo : {true, false}) {
            QVERIFY(bytes(ofVideo, 0, 64000) * 2 < bytes(ofVideo, -1, 320000));
            QVERIFY(bytes(ofVideo, 5, 320000) < bytes(ofVideo, 100, 64000));
        }
    }

    void sound_data()
    {
        QTest::addColumn<Change>("change");
        QTest::addColumn<double>("seconds");
        QTest::addColumn<int>("hertz");
        QTest::addColumn<double>("level");  // at the end, against the film's tone
        const auto row = [](const char *name, const Change &change, double seconds, int hertz,
                            double level) {
            QTest::newRow(name) << change << seconds << hertz << level;
        };
        row(
            "volume", [](Info &i) { i.audioEffect.volume = 50; }, 2, 440, 0.5);
        row(
            "speed", [](Info &i) { i.audioEffect.speed = 200; }, 1, 440, 1);
        row(
            "no speed", [](Info &i) { i.audioEffect.speed = 0; }, 2, 440, 1);
        row(
            "pitch", [](Info &i) { i.audioEffect.pitch = 150; }, 2, 660, 1);
        const QString two = m_samples.make(
            "two.ts", "-f lavfi -i sine=440:d=2 -f lavfi -i sine=800:d=2 -map 0 -map 1 "
                      "-program st=0 -program st=1");
        const auto selected = [=](bool isAlternative, int program, int stream) {
            return [=](Info &info) {
                info.inputPath = two;
                info.isAlternativeInput = isAlternative;
                info.selection = {program, stream, 0, 0, {}};
            };
        };
        row("second stream", selected(false, 0, 1), 2, 800, 1);
        row("second program", selected(true, 1, 0), 2, 800, 1);
        row("no programs", selected(false, 1, 0), 2, 440, 1);

        const QString tone = m_samples.make("tone.wav", "-f lavfi -i sine=1000:r=48000:d=0.5");
        using Sound = QAudioBackgroundSettings;
        const auto behind = [=](const std::function<void(Sound &)> &change) {
            return [=](Info &info) {
                addSound(info).audioPath = tone;  // is over long before the end
                Sound &sound = addSound(info);
                sound.audioPath = tone;
                sound.isRepeated = true;
                change(sound);
            };
        };
        row("background", behind([](Sound &s) { s.volume = 50; }), 2, 1000, 0.5);
        row("mixed", behind([](Sound &) {}), 2, 440, 1);
        row("once", behind([](Sound &s) { s.isRepeated = false; }), 2, 1000, 0);
        row("muted", behind([](Sound &s) { s.isMuted = true; }), 2, 1000, 0);
        const double band[] = {1000, -12};
        row("equalizer", behind([=](Sound &s) { s.setEqInfo(1, band, band + 1); }), 2, 1000, 0.25);
        const QString other = m_samples.make("other.wav", "-f lavfi -i sine=2000:r=48000:d=2");
        row("stream", behind([=](Sound &s) { s.audioStream = streamOfFile(other); }), 2, 2000, 1);
        row("player", behind([=](Sound &s) { s.audioPlayer = playerOf(other); }), 2, 2000, 1);
    }

    void sound()
    {
        QFETCH(Change, change);
        QFETCH(double, seconds);
        QFETCH(int, hertz);
        QFETCH(double, level);
        Info info = m_samples.job("out.wav");
        info.audio.channels = 1;
        change(info);
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        const QVector<float> sound = m_samples.sound("out.wav");
        QVERIFY2(qAbs(sound.size() / 48000.0 - seconds) < 0.06, QByteArray::number(sound.size()));
        const double found = amplitude(sound, hertz, seconds - 0.3, seconds - 0.2) * 8;
        QVERIFY2(qAbs(found - level) < 0.08, QByteArray::number(found));
    }

    void subMediaThatCannotBeReadFailTheJob()
    {
        const Change changes[] = {
            [](Info &info) { addImage(info).imagePath = "/nowhere.png"; },
            [](Info &info) {
                info.selection = {0, 0, 2, 0, "/nowhere.srt"};
            },
            [](Info &info) { addSound(info).audioPath = "/nowhere.wav"; },
        };
        for (const Change &change : changes) {
            Info info = m_samples.job("out.mkv");
            change(info);
            QCOMPARE(m_samples.convert(info), m_samples.kRefused);
            info.isCopyJob = true;
            info.video.width = info.video.height = 64;
            QCOMPARE(m_samples.convert(info), m_samples.kDone);
            QCOMPARE(m_samples.contentSum("out.mkv"), m_samples.contentSum("film.mkv"));
        }
    }
};

static RegisterTest<ConvertSettingsTest> registered("slow");

#include "ConvertSettingsTest.moc"
