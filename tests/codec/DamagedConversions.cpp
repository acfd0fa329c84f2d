#include "FailingDisk.h"
#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestJob.h"

#include <random>

namespace {

const QString kMoving = "-f lavfi -i testsrc2=s=96x54:r=25:d=2 -f lavfi -i sine=d=2:r=22050 "
                        "-pix_fmt yuv420p -g 12 ";

}  // namespace

class DamagedConversions : public QObject
{
    Q_OBJECT

private slots:
    void convertsWhatIsThere_data();
    void convertsWhatIsThere();
    void convertsWhatIsReadable();
    void refusesWhatCannotBeDecoded();
    void endsWithAnything_data();
    void endsWithAnything();
    void bearsAbsurdSettings();

private:
    JudgedMedia m_media;
};

void DamagedConversions::convertsWhatIsThere_data()
{
    QTest::addColumn<QString>("container");
    for (const char *container : {"mp4", "mkv", "ts"})
        QTest::newRow(container) << container;
}

void DamagedConversions::convertsWhatIsThere()
{
    QFETCH(QString, container);
    m_media.make("whole." + container, kMoving + "-movflags +faststart -c:v libx264 -c:a aac");
    const QByteArray whole = m_media.read("whole." + container);
    const QByteArray cut = m_media.write("cut." + container, whole.left(whole.size() * 2 / 3));
    const int count = m_media.pictureTimes(cut).size();
    QVERIFY(count > 20 && count < 45);
    const QString output = m_media.path("out.mkv");
    QCOMPARE(TestJob().convert(cut, output), "complete");
    QCOMPARE(m_media.pictureTimes(output).size(), count);
    QCOMPARE(TestJob().reverse(cut, output), "complete");
    QCOMPARE(m_media.pictureTimes(output).size(), count);
    QVERIFY(m_media.duration(output) < 1.8);
    QCOMPARE(TestJob(TestJob::Copying).convert(cut, output), "complete");
    QCOMPARE(m_media.pictureTimes(output).size(), count);
}

/// A film that begins late is first read near its end, to learn its length.
void DamagedConversions::convertsWhatIsReadable()
{
    const QByteArray input = m_media.make(
        "scratched.mkv", "-f lavfi -i testsrc2=s=320x180:r=25:d=20 -f lavfi -i sine=d=20 "
                         "-g 50 -pix_fmt yuv420p -c:a pcm_s16le -output_ts_offset 1");
    const FailingDisk scratched(input, INT_MAX, 0.9, 0.97);
    const QString output = m_media.path("readable.mkv");
    const QString beginning = TestJob(TestJob::Copying).convert(input, output, {}, 0, 1000);
    const QString whole = TestJob(TestJob::Copying).convert(input, output);
    QCOMPARE(beginning, "complete");
    QCOMPARE(whole, "failed");
}

void DamagedConversions::refusesWhatCannotBeDecoded()
{
    m_media.make("index.mp4", kMoving + "-movflags +faststart");
    QByteArray content = m_media.read("index.mp4");
    std::mt19937 random(1);
    for (int i = content.indexOf("mdat") + 4; i < content.size(); ++i)
        content[i] = char(random());
    const QString output = m_media.path("none.mp4");
    QVERIFY(TestJob().convert(m_media.write("noise.mp4", content), output) != "complete");
    QVERIFY(!QFile::exists(output));
}

void DamagedConversions::endsWithAnything_data()
{
    QTest::addColumn<QString>("container");
    for (const char *container : {"mp4", "mkv", "ts", "avi", "flv", "ogv", "wmv", "mpg"})
        QTest::newRow(container) << container;
}

void DamagedConversions::endsWithAnything()
{
    QFETCH(QString, container);
    m_media.make("sample." + container, kMoving);
    const QByteArray whole = m_media.read("sample." + container);
    const QString output = m_media.path("any.mkv");
    const auto quick = [](Params p) {
        OrvConvSetVideoCodec(p, OrvCodecMpeg4);
        OrvConvSetVideoSize(p, 32, 32);
        OrvConvSetVideoFrameRate(p, 10, 1);
        OrvConvSetAudioCodec(p, OrvCodecPcm16);
    };
    std::mt19937 random(7);
    for (int round = 0; round < 12; ++round) {
        // Headers and indexes lie at the two ends.
        QByteArray content =
            whole.left(round % 4 ? whole.size() : int(random() % whole.size()) + 1);
        for (int i = 0; i < 12; ++i) {
            const int place = int(random() % std::min(content.size(), i % 3 ? 2500 : INT_MAX));
            content[i % 2 ? place : content.size() - 1 - place] = char(i % 4 ? random() : 0xFF);
        }
        const QByteArray input = m_media.write("broken." + container, content);
        const int startMs = round % 2 * 700;
        QFile::remove(output);
        const QStringList files = m_media.files();
        const QString outcome = round % 3 == 0 ? TestJob().convert(input, output, quick, startMs)
                                : round % 3 == 1
                                    ? TestJob().reverse(input, output, quick, startMs)
                                    : TestJob(TestJob::Copying).convert(input, output, {}, startMs);
        QVERIFY2(outcome != "hangs", QByteArray::number(round));
        QCOMPARE(QFile::remove(output), outcome == "complete");
        QCOMPARE(m_media.files(), files);
    }
}

void DamagedConversions::bearsAbsurdSettings()
{
    const QByteArray input = m_media.make("sample.mp4", kMoving);
    const QByteArray subtitle =
        m_media.write("line.srt", "1\n00:00:00,000 --> 00:00:01,000\nLine\n");
    for (const int64_t huge : {INT64_MIN, int64_t(1), INT64_MAX}) {
        const int large = int(std::clamp<int64_t>(huge, INT_MIN, INT_MAX));
        const double real = huge == 1 ? qQNaN() : double(huge);
        const auto setUp = [&](Params p) {
            for (const auto set :
                 {OrvConvSetH26xOption, OrvConvSetVideoQuality, OrvConvSetAudioQuality,
                  OrvConvSetAudioSampleRate, OrvConvSetAudioSampleFormat, OrvConvSetAudioEffectA,
                  OrvConvSetAudioEffectC, OrvConvSetSpeedA, OrvConvSetSpeedB, OrvConvSetRotation,
                  OrvConvSetVideoEffectA, OrvConvSetVideoEffectB, OrvConvSetVideoEffectC,
                  OrvConvSetVideoEffectD, OrvConvSetVideoEffectE, OrvConvSetSelectionB})
                set(p, large);
            OrvConvAddChapter(p, uint64_t(huge), uint64_t(huge), nullptr);
            OrvConvSetVideoSize(p, 64, 64);
            OrvConvSetCropFrameSize(p, large, 7);
            OrvConvSetSubtitleFile(p, subtitle);
            OrvConvSetSubtitleTimeOffset(p, huge);
            OrvConvSetSubtitleStylePair(p, large, large);
            OrvConvSetWatermarkCount(p, 1);
            OrvConvSetImageWmStream(p, fileStream(input).get());
            OrvConvSetImageWmPairA(p, huge, 100);
            OrvConvSetImageWmAngle(p, large);
            OrvConvSetImageWmFixedRealPair(p, real, real);
            OrvConvSetTextWmText(p, "\xFF text");
            OrvConvSetTextWmFontSize(p, large);
            OrvConvSetTextWmPairA(p, huge, huge);
            OrvConvSetTextWmModeValue(p, large);
            OrvConvSetTextWmModeRealA(p, real);
            OrvConvSetAudioBgCount(p, 1);
            OrvConvSetAudioBgStream(p, fileStream(input).get());
            OrvConvSetAudioBgEqualizer(p, &real, &real, 1);
        };
        QCOMPARE(TestJob().convert(input, m_media.path("absurd.mov"), setUp, 0, 120), "complete");
    }
}

static const RegisterTest<DamagedConversions> s_registered("asan");

#include "DamagedConversions.moc"
