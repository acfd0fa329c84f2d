#include "RegisterTest.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <cmath>

/// What reaches the sound device, which is a file here.
class PlayedSound : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void keepsItsPitch_data();
    void keepsItsPitch();
    void beginsWhereThePictureIs_data();
    void beginsWhereThePictureIs();

private:
    QVector<float> heard() const;

    TestMedia m_media;
};

void PlayedSound::initTestCase()
{
    qputenv("SDL_AUDIODRIVER", "disk");
    qputenv("SDL_DISKAUDIOFILE", m_media.path("device").toUtf8());
}

/// Without silence: on a busy machine the device runs out of sound, which then goes on where it
/// was.
QVector<float> PlayedSound::heard() const
{
    constexpr int kLongestPassage = 4;  // samples of a tone that are next to nothing
    const QByteArray bytes = m_media.read("device");
    QVector<float> all(bytes.size() / int(sizeof(float)));
    memcpy(all.data(), bytes.constData(), size_t(all.size()) * sizeof(float));
    QVector<float> samples;
    for (auto from = all.cbegin(); from != all.cend();) {
        const auto to =
            std::find_if(from, all.cend(), [](float sample) { return std::fabs(sample) > 1e-4f; });
        if (to - from <= kLongestPassage)
            std::copy(from, to, std::back_inserter(samples));
        if (to == all.cend())
            break;
        samples << *to;
        from = to + 1;
    }
    return samples;
}

void PlayedSound::keepsItsPitch_data()
{
    QTest::addColumn<int>("speed");
    QTest::addColumn<int>("volume");
    QTest::newRow("normal") << 100 << 100;
    QTest::newRow("half as fast") << 50 << 100;
    QTest::newRow("twice as fast") << 200 << 100;
    QTest::newRow("quiet") << 100 << 25;
    QTest::newRow("cut at full scale") << 100 << 1000;
}

void PlayedSound::keepsItsPitch()
{
    QFETCH(int, speed);
    QFETCH(int, volume);
    {
        TestPlayer player;
        // An eighth of full scale, 1000 Hz.
        QVERIFY(player.open(m_media.make("tone.wav", "-f lavfi -i sine=f=1000:r=48000:d=10")));
        OrvPlayerSetSpeed(player, speed);
        OrvPlayerSetVolume(player, uint32_t(volume));
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > speed * 10000);
    }
    QVector<float> samples;
    QTRY_VERIFY((samples = heard()).size() > 40000);
    samples = samples.mid(4000, 32000);  // the first piece at another speed fades in
    int rises = 0;
    float steepest = 0;
    float loudest = 0;
    for (int i = 1; i < samples.size(); ++i) {
        rises += samples[i - 1] < 0 && samples[i] >= 0;
        steepest = qMax(steepest, std::fabs(samples[i] - samples[i - 1]));
        loudest = qMax(loudest, samples[i]);
    }
    const double frequency = rises * 48000.0 / samples.size();
    QVERIFY2(qAbs(frequency - 1000) < 15, qPrintable(QString::number(frequency)));
    // A tone that has lost a piece breaks off and goes on at another height.
    const double slope = volume / 800.0 * 2 * M_PI * 1000 / 48000;
    QVERIFY2(steepest < slope * 1.5, qPrintable(QString::number(steepest / slope)));
    const double expected = qMin(volume / 800.0, 1.0);
    QVERIFY2(qAbs(loudest - expected) < expected * 0.1, qPrintable(QString::number(loudest)));
}

void PlayedSound::beginsWhereThePictureIs_data()
{
    QTest::addColumn<int>("second");
    QTest::addColumn<int>("draggedFrom");
    for (const int second : {4, 1, 3})
        QTest::addRow("seek to %d", second) << second << second;
    QTest::newRow("drag back") << 2 << 5;
    QTest::newRow("drag onwards") << 4 << 1;
}

void PlayedSound::beginsWhereThePictureIs()
{
    QFETCH(int, second);
    QFETCH(int, draggedFrom);
    // One tone in each second, higher by 200 Hz every time.
    const QByteArray path = m_media.make(
        "steps.mp4", "-f lavfi -i testsrc2=s=640x360:r=25:d=6 -f lavfi -i "
                     "aevalsrc=0.5*sin(2*PI*t*(400+200*floor(t))):s=48000:d=6 -pix_fmt yuv420p");
    {
        TestPlayer player;
        player.keepsBytes = false;
        QVERIFY(player.open(path));
        const int64_t target = second * 1000000 + 100000;
        if (draggedFrom != second) {
            OrvPlayerBeginAsyncSeek(player, 2000000);
            for (int left = 30; left > 0; --left) {
                OrvPlayerSeek(player, target + (draggedFrom - second) * 1000000 * left / 30);
                QTest::qSleep(1);
            }
            OrvPlayerEndAsyncSeek(player);
        }
        player.seek(target);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > target + 1300000);
    }
    QVector<float> samples;
    QTRY_VERIFY((samples = heard()).size() > 57600);
    // The tone changes after 0.9 s, unless the sound began late.
    for (const auto &[first, tone] : {std::pair(0, second), {32640, second}, {44160, second + 1}}) {
        int rises = 0;
        for (int i = first + 1; i < first + 9600; ++i)
            rises += samples[i - 1] < 0 && samples[i] >= 0;
        const int frequency = rises * 5;
        QVERIFY2(qAbs(frequency - (400 + 200 * tone)) <= 10,
                 qPrintable(QString::number(frequency)));
    }
}

static const RegisterTest<PlayedSound> s_registered("tsan");

#include "PlayedSound.moc"
