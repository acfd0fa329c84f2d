#include "RegisterTest.h"
#include "TestDevice.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <QElapsedTimer>

#include <cmath>
#include <random>

/// What reaches the sound device.
class PlayedSound : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void keepsItsPitch_data();
    void keepsItsPitch();
    void playsWhatNoDeviceTakes();
    void beginsWhereThePictureIs_data();
    void beginsWhereThePictureIs();
    void comesBeforeTheFirstPicture_data();
    void comesBeforeTheFirstPicture();
    void isInStepWithTheClock_data();
    void isInStepWithTheClock();
    void changesSpeedAtOnce();
    void comesBackWithTheDevice();
    void opensAnotherDevice();

private:
    QVector<float> played() const;
    QByteArray countingSound() const;
    bool getsInStep(OrvPlayer *player, qint64 tolerance = 50000) const;

    TestMedia m_media;
    TestDevice &m_device = TestDevice::instance();
};

/// Also after a test that has failed while the device behaved badly.
void PlayedSound::init()
{
    m_device.present = true;
    m_device.asks = true;
    m_device.pulledOut = false;
    m_device.held = 0;
    m_device.clear();
}

/// Without silence: on a busy machine the device runs out of sound, which then goes on where it
/// was.
QVector<float> PlayedSound::played() const
{
    constexpr int kLongestPassage = 4;  // samples of a tone that are next to nothing
    const QVector<float> all = m_device.played();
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
    const double slope = volume / 800.0 * 2 * M_PI * 1000 / 48000;
    QVector<float> samples;
    float steepest = 0;
    // A tone that has lost a piece breaks off and goes on at another height. On a busy machine a
    // device that comes too late loses some, but not each time.
    for (int attempt = 0; attempt < 10 && (attempt == 0 || steepest >= slope * 1.5); ++attempt) {
        m_device.clear();
        {
            TestPlayer player;
            // An eighth of full scale, 1000 Hz.
            QVERIFY(player.open(m_media.make("tone.wav", "-f lavfi -i sine=f=1000:r=48000:d=10")));
            OrvPlayerSetSpeed(player, speed);
            OrvPlayerSetVolume(player, uint32_t(volume));
            OrvPlayerPlay(player);
            QTRY_VERIFY((samples = played()).size() > 40000);
        }
        samples = samples.mid(4000, 32000);  // the first piece at another speed fades in
        steepest = 0;
        for (int i = 1; i < samples.size(); ++i)
            steepest = qMax(steepest, std::fabs(samples[i] - samples[i - 1]));
    }
    QVERIFY2(steepest < slope * 1.5, qPrintable(QString::number(steepest / slope)));
    int rises = 0;
    for (int i = 1; i < samples.size(); ++i)
        rises += samples[i - 1] < 0 && samples[i] >= 0;
    const double frequency = rises * 48000.0 / samples.size();
    QVERIFY2(qAbs(frequency - 1000) < 15, qPrintable(QString::number(frequency)));
    const float loudest = *std::max_element(samples.cbegin(), samples.cend());
    const double expected = qMin(volume / 800.0, 1.0);
    QVERIFY2(qAbs(loudest - expected) < expected * 0.1, qPrintable(QString::number(loudest)));
}

/// Studios record at higher rates.
void PlayedSound::playsWhatNoDeviceTakes()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("studio.wav", "-f lavfi -i sine=r=384000:d=10")));
    OrvPlayerPlay(player);
    QTRY_VERIFY(!played().isEmpty());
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
    QTRY_VERIFY((samples = played()).size() > 57600);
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

/// Every sample tells its time: a hundredth of the seconds.
QByteArray PlayedSound::countingSound() const
{
    return m_media.make("counting.wav",
                        "-f lavfi -i aevalsrc=t/100:s=8000:d=90 -c:a pcm_f32le -ac 1");
}

/// What is heard stays near the player's time for a while. On a busy machine that may take some
/// attempts.
bool PlayedSound::getsInStep(OrvPlayer *player, qint64 tolerance) const
{
    constexpr int kReadings = 50;
    int good = 0;
    for (int i = 0; i < 6000 && good < kReadings; ++i) {
        const qint64 before = OrvPlayerGetCurrentTime(player);
        const qint64 heard = qRound64(m_device.heard() * 1e8);
        const qint64 after = OrvPlayerGetCurrentTime(player);
        const bool near = heard > before - tolerance && heard < after + tolerance;
        good = near && heard > 0 ? good + 1 : 0;
        QTest::qSleep(5);
    }
    return good == kReadings;
}

void PlayedSound::comesBeforeTheFirstPicture_data()
{
    QTest::addColumn<QString>("cut");
    QTest::newRow("late.mkv") << "";
    QTest::newRow("late.mov") << "";
    QTest::newRow("late.wmv") << "";
    // The pictures lie before all sound in the file.
    QTest::newRow("fragments.mov") << "-movflags dash+delay_moov";
    // Here pictures come at once, but no key frame.
    QTest::newRow("headless.mkv") << "-copyinkf";
    QTest::newRow("headless.avi") << "-copyinkf";
}

/// Copies that were cut begin like that. Their sound is there each time, not only after the
/// opening.
void PlayedSound::comesBeforeTheFirstPicture()
{
    QFETCH(QString, cut);
    countingSound();
    m_media.make("pictures.avi", "-f lavfi -i testsrc2=s=64x64:r=25:d=12 -c:v mpeg4 -g 100 "
                                 "-sc_threshold 1000000000");
    TestPlayer player;
    QVERIFY(player.open(
        m_media.make(QTest::currentDataTag(),
                     "-i pictures.avi -itsoffset 1 -i counting.wav -ss 1 -t 10 -c copy " + cut)));
    std::mt19937 random(5);
    for (int i = 0; i < 8; ++i) {
        const qint64 target = i == 0 ? 0 : qint64(random() % 2900000);
        if (i == 0)
            OrvPlayerStop(player);
        else
            OrvPlayerSeek(player, target);
        OrvPlayerPlay(player);
        QTRY_VERIFY(!played().isEmpty());
        const qint64 first = qRound64(played().first() * 1e8);
        QVERIFY2(qAbs(first - target) < 30000,
                 qPrintable(QString("%1, not %2").arg(first).arg(target)));
        OrvPlayerPause(player);
        QTRY_COMPARE(m_device.heard(), 0.0f);
        m_device.clear();
    }
}

void PlayedSound::isInStepWithTheClock_data()
{
    QTest::addColumn<int>("heldMs");
    QTest::addColumn<int>("speed");
    QTest::newRow("at once") << 0 << 100;
    QTest::newRow("200 ms later") << 200 << 100;
    QTest::newRow("more than is decoded ahead") << 600 << 100;
    QTest::newRow("half as fast") << 600 << 50;
    QTest::newRow("twice as fast") << 600 << 200;
}

void PlayedSound::isInStepWithTheClock()
{
    QFETCH(int, heldMs);
    QFETCH(int, speed);
    // Sound at another speed is put together from pieces, whose order is a little off.
    const qint64 tolerance = speed == 100 ? 50000 : 150000;
    m_device.held = heldMs * 8;
    TestPlayer player;
    QVERIFY(player.open(countingSound()));
    OrvPlayerSetSpeed(player, speed);
    OrvPlayerPlay(player);
    QVERIFY(getsInStep(player, tolerance));
    OrvPlayerPause(player);
    OrvPlayerSeek(player, 30000000);
    OrvPlayerPlay(player);
    QVERIFY(getsInStep(player, tolerance));
    QVERIFY(OrvPlayerGetCurrentTime(player) > 30000000);
}

/// What the device holds is heard once, and the picture goes on meanwhile.
void PlayedSound::changesSpeedAtOnce()
{
    m_device.held = 600 * 8;
    TestPlayer player;
    QVERIFY(player.open(countingSound()));
    OrvPlayerPlay(player);
    for (const int speed : {200, 50, 100}) {
        QVERIFY(getsInStep(player, 150000));
        const int64_t time = OrvPlayerGetCurrentTime(player);
        OrvPlayerSetSpeed(player, speed);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > time + 1000000);
    }
    QVERIFY(getsInStep(player));
    int repeated = 0;  // samples; some are only quieter, as sound at another speed fades in
    float latest = 0;
    for (const float sample : played()) {
        repeated += sample < latest - 0.0005f;
        latest = qMax(latest, sample);
    }
    QVERIFY2(repeated < 3000, QByteArray::number(repeated));
}

void PlayedSound::comesBackWithTheDevice()
{
    constexpr int kPatienceMs = 2500;  // a little less than that with a device that begins
    m_device.held = 200 * 8;
    TestPlayer player;
    QVERIFY(player.open(countingSound()));
    m_device.asks = false;
    QElapsedTimer timer;
    timer.start();
    OrvPlayerPlay(player);
    // It is waited for, but not for ever.
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 0);
    QVERIFY(timer.elapsed() > kPatienceMs);
    // Only once. A busy machine has time for one of the attempts.
    int64_t place = 0;
    do {
        place += 2000000;
        QVERIFY(place <= 20000000);
        timer.start();
        OrvPlayerSeek(player, place);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > place);
    } while (timer.elapsed() > kPatienceMs);
    m_device.asks = true;
    QVERIFY(getsInStep(player));

    m_device.asks = false;
    const int64_t time = OrvPlayerGetCurrentTime(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > time + 1000000);
    m_device.asks = true;
    QVERIFY(getsInStep(player));
}

void PlayedSound::opensAnotherDevice()
{
    TestPlayer player;
    QVERIFY(player.open(countingSound()));
    m_device.present = false;
    OrvPlayerPlay(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 100000);
    OrvPlayerPause(player);
    m_device.present = true;
    OrvPlayerPlay(player);
    QVERIFY(getsInStep(player));

    m_device.pulledOut = true;
    const int64_t time = OrvPlayerGetCurrentTime(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > time + 1000000);
    m_device.pulledOut = false;
    OrvPlayerPause(player);
    OrvPlayerPlay(player);
    QVERIFY(getsInStep(player));
}

static const RegisterTest<PlayedSound> s_registered("tsan");

#include "PlayedSound.moc"
