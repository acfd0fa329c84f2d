#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestJob.h"

namespace {

struct Segment
{
    QByteArray input;
    qint64 startMs = 0;
    qint64 durationMs = 0;
    SetUp setUp = {};
};

class TestMerger
{
public:
    operator OrvMerger *() const { return m_merger.get(); }

    bool start(const QString &output, const SetUp &setUp = {}) const
    {
        return OrvMergerSetOutput(*this, output.toUtf8(), nullptr, TestParams(setUp)) &&
               OrvMergerStart(*this);
    }

    bool add(const Segment &segment) const
    {
        return OrvMergerAddSegment(*this, segment.input, segment.startMs * 1000,
                                   segment.durationMs * 1000, TestParams(segment.setUp));
    }

    bool completes() const
    {
        return comesTrue([this] { return OrvMergerIsFinished(*this); }) &&
               !OrvMergerHasFailed(*this);
    }

private:
    std::unique_ptr<OrvMerger, decltype(&OrvMergerDestroy)> m_merger{OrvMergerCreate(-1),
                                                                     OrvMergerDestroy};
};

}  // namespace

class MergedMedia : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void joinsUnlikeSegmentsWheneverTheyCome();
    void beginsWithASegmentThatGivesNoStream();
    void staysInStepOverManySegments();
    void keepsTheCompletedFileAfterAStop();
    void failsForGood();

private:
    JudgedMedia m_media;
    QByteArray m_signals;
};

void MergedMedia::initTestCase()
{
    m_signals = m_media.makeSignals("signals.mov", "-c:a pcm_s16le");
}

void MergedMedia::joinsUnlikeSegmentsWheneverTheyCome()
{
    const Segment segments[] = {{m_media.makeSignals("sound.flac", "-vn -ar 32000"), 500, 1000},
                                {m_signals, 2600, 1000},
                                {m_media.makeSignals("mute.mkv", "-an -r 50 -s 90x90"), 0, 1600},
                                {m_signals, 0, 2000,
                                 [](Params p) {
                                     OrvConvSetSpeedA(p, 200);
                                     OrvConvSetAudioEffectA(p, 0);
                                 }},
                                {m_signals, 800, 0}};
    const auto lossless = [](Params p) {
        OrvConvSetAudioCodec(p, OrvCodecFlac);
    };
    const QString atOnce = m_media.path("at-once.mkv");
    const QString oneByOne = m_media.path("one-by-one.mkv");
    const TestMerger first;
    const TestMerger second;
    QVERIFY(first.start(atOnce, lossless) && second.start(oneByOne, lossless));
    QVERIFY(OrvMergerIsRunning(first) && !OrvMergerIsFinished(first));
    for (const Segment &segment : segments)
        QVERIFY(first.add(segment));
    for (const Segment &segment : segments)
        QVERIFY(second.add(segment) && second.completes());
    QVERIFY(first.completes());
    QCOMPARE(OrvMergerGetProgressTotal(first), 8800000u);
    QCOMPARE(OrvMergerGetProgressDone(first), 8800000u);

    QCOMPARE(m_media.facts(atOnce, "stream=width,height,r_frame_rate,sample_rate:format=duration"),
             "160 90 25/1 32000 0/0 8.800000");
    QCOMPARE(unless(m_media.flashes(atOnce), {1400, 3000, 4100, 5800, 7800}, 20), "");
    QCOMPARE(unless(m_media.beeps(atOnce), {500, 1400, 5800, 7800}, 2), "");
    for (const char *kind : {"v", "a"})
        QCOMPARE(m_media.digest(oneByOne, kind), m_media.digest(atOnce, kind));
}

void MergedMedia::beginsWithASegmentThatGivesNoStream()
{
    const Segment mute = {m_media.makeSignals("soundless.mkv", "-an"), 0, 700};
    const QString output = m_media.path("late-sound.flac");
    const TestMerger merger;
    QVERIFY(merger.start(output));
    for (int i = 0; i < 2; ++i) {
        QVERIFY(merger.add(mute));
        QVERIFY(!merger.completes() && OrvMergerHasFailed(merger) && !QFile::exists(output));
    }
    QVERIFY(merger.add({m_signals, 800, 600}) && merger.completes());
    QCOMPARE(m_media.facts(output, "format=duration"), "2.000000");
    QCOMPARE(unless(m_media.beeps(output), {1600}, 2), "");
}

void MergedMedia::staysInStepOverManySegments()
{
    // None of them is a whole number of pictures or of sound frames long.
    const QString output = m_media.path("many.mp4");
    const TestMerger merger;
    QVERIFY(merger.start(output, [](Params p) {
        OrvConvSetVideoSize(p, 64, 36);
        OrvConvSetVideoFrameRate(p, 30000, 1001);
        OrvConvSetAudioSampleRate(p, 44100);
    }));
    QVERIFY(OrvMergerPause(merger) && OrvMergerIsPaused(merger));
    QVector<int> expected;
    for (int i = 0; i < 12; ++i) {
        QVERIFY(merger.add({m_signals, 890, 413}));
        expected << 110 + i * 413;
    }
    QVERIFY(!QFile::exists(output));
    QVERIFY(OrvMergerStart(merger) && merger.completes());
    QCOMPARE(unless(m_media.flashes(output), expected, 17), "");
    QCOMPARE(unless(m_media.beeps(output), expected, 2), "");
}

void MergedMedia::keepsTheCompletedFileAfterAStop()
{
    const QString output = m_media.path("stopped.mp4");
    const TestMerger merger;
    QVERIFY(merger.start(output) && merger.add({m_signals, 0, 400}) && merger.completes());
    QVERIFY(!merger.add({output.toUtf8()}) && !merger.add({"/none.mp4"}));
    QVERIFY(OrvMergerIsFinished(merger));
    const QByteArray completed = m_media.read("stopped.mp4");
    const QStringList files = m_media.files();

    // Takes far too long to come to an end here.
    QVERIFY(merger.add(
        {m_media.make("hours.mkv", "-f lavfi -i color=s=32x32:r=1/5:d=50000 -c:v ffv1")}));
    QVERIFY(!OrvMergerIsFinished(merger));
    QVERIFY(comesTrue([&] { return OrvMergerGetProgressDone(merger) > 1000000; }));
    OrvMergerStop(merger);
    QVERIFY(comesTrue([&] { return OrvMergerIsStopped(merger); }));
    QVERIFY(!OrvMergerIsFinished(merger) && !merger.add({m_signals}) && !OrvMergerStart(merger));
    QVERIFY(QFile::remove(m_media.path("hours.mkv")));
    QCOMPARE(m_media.files(), files);
    QCOMPARE(m_media.read("stopped.mp4"), completed);
}

void MergedMedia::failsForGood()
{
    const QStringList files = m_media.files();
    const QString output = m_media.path("failed.mp4");
    const TestMerger merger;
    QVERIFY(!merger.add({m_signals}));
    QVERIFY(!merger.start(m_media.path("none/failed.mp4")));
    QVERIFY(!merger.start(output, [](Params p) { OrvConvSetVideoCodec(p, OrvCodecWmv3); }));
    QVERIFY(merger.start(output) && OrvMergerPause(merger));
    QVERIFY(merger.add({m_signals, 0, 400}));
    QVERIFY(OrvMergerAddSegmentAlt(merger, m_signals, 9000000, 0, nullptr));  // holds nothing
    QVERIFY(OrvMergerStart(merger));
    QVERIFY(!merger.completes() && OrvMergerHasFailed(merger));
    QVERIFY(!merger.add({m_signals}));
    QCOMPARE(m_media.files(), files);
}

static const RegisterTest<MergedMedia> s_registered("asan tsan");

#include "MergedMedia.moc"
