#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestJob.h"

class ReversedClips : public QObject
{
    Q_OBJECT

private slots:
    void givesEachPictureOnce();
    void givesEachSampleOnce_data();
    void givesEachSampleOnce();
    void keepsPictureAndSoundInStep_data();
    void keepsPictureAndSoundInStep();

private:
    JudgedMedia m_media;
};

void ReversedClips::givesEachPictureOnce()
{
    // Numbered by their brightness. At the output's size some twenty of them make a stretch.
    const QByteArray input =
        m_media.make("numbered.mp4", "-f lavfi -i color=s=64x36:r=30000/1001:d=1.6,"
                                     "geq=lum=30+4*N:cb=128:cr=128 -qp 1 -g 30 -bf 2");
    const QString output = m_media.path("no extension");
    const auto large = [](Params p) {
        OrvConvSetVideoSize(p, 3840, 2160);
        OrvConvSetVideoCodec(p, OrvCodecMpeg4);
        OrvConvSetVideoQuality(p, 100);
    };
    QCOMPARE(TestJob().reverse(input, output, large), "complete");
    QVector<int> expected = m_media.brightnesses(input);
    QCOMPARE(expected.size(), 48);
    std::reverse(expected.begin(), expected.end());
    QCOMPARE(unless(m_media.brightnesses(output), expected, 1), "");
    QCOMPARE(m_media.facts(output, "packet=flags").count('K'), 48);
    QCOMPARE(m_media.facts(output, "format=format_name"), "matroska,webm");
}

void ReversedClips::givesEachSampleOnce_data()
{
    QTest::addColumn<QString>("name");
    QTest::newRow("exact times") << "noise.wav";
    QTest::newRow("times in milliseconds") << "noise.mka";
}

void ReversedClips::givesEachSampleOnce()
{
    QFETCH(QString, name);
    const QByteArray input = m_media.make(
        name, "-f lavfi -i anoisesrc=d=25:r=11025 -af pan=stereo|c0=c0|c1=-0.5*c0 -c:a pcm_s16le");
    const QString output = m_media.path("sound");
    QCOMPARE(TestJob().reverse(input, output), "complete");
    QCOMPARE(m_media.facts(output, "stream=codec_name"), "flac");
    const QByteArray all = m_media.run({"-i", input, "-af", "areverse", "-f", "s16le", "-"});
    const QByteArray reversed = m_media.run({"-i", output, "-f", "s16le", "-"});
    // Where times are rounded, the end is known only to a millisecond.
    const int slack = name.endsWith("wav") ? 0 : 12 * 4;
    QVERIFY(std::abs(reversed.size() - all.size()) <= slack);
    QVERIFY(reversed.contains(all.mid(slack, all.size() - 2 * slack)));
}

void ReversedClips::keepsPictureAndSoundInStep_data()
{
    QTest::addColumn<QByteArray>("input");
    QTest::addColumn<int>("startMs");
    QTest::addColumn<int>("durationMs");
    QTest::addColumn<QVector<int>>("signalsMs");
    const QByteArray whole = m_media.makeSignals("whole.mov", "-c:a pcm_s16le");
    QTest::newRow("whole") << whole << 0 << 0 << QVector<int>{800, 2800};
    QTest::newRow("trimmed") << whole << 500 << 1000 << QVector<int>{300};
    QTest::newRow("shorter pictures")
        << m_media.makeSignals("short.mkv", "-vf trim=0:3.4 -c:a flac") << 0 << 0
        << QVector<int>{800, 2800};
    QTest::newRow("shorter sound, no index")
        << m_media.makeSignals("short.ts", "-af atrim=0:3.4 -c:a s302m -ac 2 -strict -2") << 0 << 0
        << QVector<int>{800, 2800};
}

void ReversedClips::keepsPictureAndSoundInStep()
{
    QFETCH(QByteArray, input);
    QFETCH(int, startMs);
    QFETCH(int, durationMs);
    QFETCH(QVector<int>, signalsMs);
    const QString output = m_media.path("reversed");
    QCOMPARE(TestJob().reverse(input, output, {}, startMs, durationMs), "complete");
    QCOMPARE(unless(m_media.flashes(output), signalsMs, 1), "");
    QCOMPARE(unless(m_media.beeps(output), signalsMs, 2), "");
    QVERIFY(!(" " + m_media.facts(output, "packet=flags", "v")).contains(" _"));
}

static const RegisterTest<ReversedClips> s_registered;

#include "ReversedClips.moc"
