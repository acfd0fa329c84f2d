#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestPlayer.h"

#include <QtEndian>

namespace {

/// The sound of a medium where the library puts it, in milliseconds.
struct PlacedSound
{
    explicit PlacedSound(const QByteArray &path)
    {
        TestPlayer player(2);
        if (OrvPlayerOpenFile(player, path, 0, 0, 0, 1) != 1)
            return;
        qint64 end = 0;
        qint64 loudUntil = -kSecond;
        while (OrvFrame *frame = OrvPlayerReadAudioFrame(player)) {
            const qint64 time = OrvFrameGetTime(frame);
            breaks += length > 0 && time != end;
            end = time + OrvFrameGetDuration(frame);
            length += int(end - time);
            if (!OrvFrameCheckSilence(frame, 0.15)) {
                if (time - loudUntil > kSecond / 2)
                    beeps << int(time / 1000);
                loudUntil = end;
            }
            OrvFrameRelease(frame);
        }
        length /= 1000;
    }

    static constexpr qint64 kSecond = 1000000;

    QVector<int> beeps;  // when it turns loud, or up to 22 ms before
    int breaks = 0;      // where sound does not follow on the sound before
    int length = 0;      // without gaps
};

/// Makes the header of an AVI file say that its MP3 sound has so many bytes in each second.
QByteArray withConstantRate(QByteArray avi, quint32 bytesInSecond)
{
    const int header = avi.indexOf("auds");
    const int format = avi.indexOf("strf", header) + 8;
    const auto set = [&avi](int place, quint32 value) {
        qToLittleEndian(value, avi.data() + place);
    };
    set(header + 20, 1);  // seconds in `bytesInSecond` units
    set(header + 24, bytesInSecond);
    set(header + 44, 1);  // bytes in a unit
    set(format + 8, bytesInSecond);
    qToLittleEndian<quint16>(1, avi.data() + format + 12);
    return avi;
}

}  // namespace

/// Sound whose timestamps are uneven or begin anew, without a device.
class SoundTimes : public QObject
{
    Q_OBJECT

private slots:
    void staysWhole_data();
    void staysWhole();
    void followsWhatLasts_data();
    void followsWhatLasts();
    void staysInStepWhereJoined_data();
    void staysInStepWhereJoined();
    void joinsOgg_data();
    void joinsOgg();

private:
    JudgedMedia m_media;
};

void SoundTimes::staysWhole_data()
{
    QTest::addColumn<QByteArray>("path");
    m_media.makeSignals("even.webm", "-c:v libvpx -c:a libopus");
    m_media.makeSignals("even.mkv", "-c:a aac");
    const auto add = [this](const char *name, const char *original, const char *swing) {
        QTest::newRow(name) << m_media.make(
            name, QString("-i %1 -c copy -bsf:a setts=ts=TS+(%2)/TB").arg(original, swing));
    };
    add("even stamps.webm", "even.webm", "0");
    add("stamps by arrival.webm", "even.webm", "(random(0)-0.5)*0.04");
    add("stamps by arrival.mkv", "even.mkv", "(random(0)-0.5)*0.04");
    add("every other late.webm", "even.webm", "mod(N\\,2)*0.04");
    add("late for a while.mkv", "even.mkv", "lt(mod(N\\,60)\\,15)*0.06");
    m_media.makeSignals("variable.avi", "-c:v mpeg4 -ar 44100 -c:a libmp3lame -q:a 4");
    const QByteArray avi = m_media.read("variable.avi");
    for (const int rate : {5000, 16000})
        QTest::addRow("variable rate stated as %d", rate)
            << m_media.write(QString("stated%1.avi").arg(rate), withConstantRate(avi, rate));
}

void SoundTimes::staysWhole()
{
    QFETCH(QByteArray, path);
    const PlacedSound sound(path);
    QCOMPARE(sound.breaks, 0);
    QVERIFY2(qAbs(sound.length - 4000) < 60, QByteArray::number(sound.length));
    QCOMPARE(unless(sound.beeps, {1000, 3000}, 31), QString());
}

void SoundTimes::followsWhatLasts_data()
{
    QTest::addColumn<QString>("change");
    QTest::addColumn<int>("beep");
    QTest::addColumn<int>("breaks");
    const auto add = [](const char *name, const char *shift, int beep, int breaks) {
        QTest::newRow(name) << QString("setts=ts=TS+gte(TS*TB\\,2)*(%1)/TB").arg(shift) << beep
                            << breaks;
    };
    add("rounded", "0.02", 3000, 0);
    add("clocks apart", "0.08+mod(N\\,2)*0.01", 3080, 1);
    add("clocks apart, early", "-0.04-mod(N\\,2)*0.01", 2960, 1);
    add("gap", "0.3", 3300, 1);
    QTest::newRow("packets lost right before") << "noise=drop=between(n\\,132\\,135)" << 3000 << 1;
}

void SoundTimes::followsWhatLasts()
{
    QFETCH(QString, change);
    QFETCH(int, beep);
    QFETCH(int, breaks);
    m_media.makeSignals("pcm.mkv", "-c:a pcm_s16le");
    const PlacedSound sound(m_media.make(QString(QTest::currentDataTag()) + ".mkv",
                                         "-i pcm.mkv -c copy -bsf:a " + change));
    QCOMPARE(unless(sound.beeps, {1000, beep}, 25), QString());
    QCOMPARE(sound.breaks, breaks);
}

void SoundTimes::staysInStepWhereJoined_data()
{
    QTest::addColumn<double>("missing");  // sound at the end of each clip but the last, in seconds
    QTest::addColumn<double>("length");   // of the last clip
    QTest::newRow("a little, short") << 0.46 << 1.28;
    QTest::newRow("much, short") << 2.0 << 1.6;
    QTest::newRow("much") << 2.0 << 4.0;
}

void SoundTimes::staysInStepWhereJoined()
{
    QFETCH(double, missing);
    QFETCH(double, length);
    const QString name = QString("%1-%2.ts").arg(missing).arg(length);
    m_media.makeSignals("first" + name,
                        QString("-c:v libx264 -c:a aac -af atrim=0:%1").arg(4 - missing));
    m_media.makeSignals("last" + name, QString("-c:v libx264 -c:a aac -t %1").arg(length));
    const QByteArray path =
        m_media.write(name, m_media.read("first" + name).repeated(2) + m_media.read("last" + name));
    QVector<int> expected;
    for (const int clip : {0, 4000, 8000}) {
        expected << clip + 1000;
        if (clip < 8000 ? missing < 1 : length > 3)
            expected << clip + 3000;
    }
    QCOMPARE(unless(PlacedSound(path).beeps, expected, 45), QString());

    TestPlayer player;
    QVERIFY(player.open(path));
    for (const int beep : expected) {
        QVERIFY(uchar(player.seek((beep - 100) * 1000).bytes[0]) < 128);
        QVERIFY(uchar(player.seek((beep + 100) * 1000).bytes[0]) > 128);
    }
}

void SoundTimes::joinsOgg_data()
{
    QTest::addColumn<QString>("codec");
    QTest::addColumn<bool>("isSame");  // one clip again and again
    QTest::newRow("Vorbis") << "libvorbis" << false;
    QTest::newRow("Opus") << "libopus" << false;
    QTest::newRow("FLAC") << "flac" << false;
    QTest::newRow("the same clip") << "libvorbis" << true;
}

void SoundTimes::joinsOgg()
{
    QFETCH(QString, codec);
    QFETCH(bool, isSame);
    constexpr int kClips = 6;
    QByteArray content;
    QVector<int> expected;
    for (int i = 0; i < kClips; ++i) {
        const QString clip = QString("%1%2.ogg").arg(codec).arg(isSame ? 0 : i);
        // Vorbis of another bit rate cannot be decoded without its own headers.
        m_media.makeSignals(
            clip, QString("-map 1:a -t 2.4 -c:a %1 -b:a %2k").arg(codec).arg(64 + 16 * i));
        content += m_media.read(clip);
        expected << i * 2400 + 1000;
    }
    const QByteArray path = m_media.write("joined.ogg", content);
    const PlacedSound sound(path);
    QCOMPARE(unless(sound.beeps, expected, 45), QString());
    QVERIFY2(qAbs(sound.length - kClips * 2400) < 100, QByteArray::number(sound.length));

    TestPlayer player(2);
    QCOMPARE(OrvPlayerOpenFile(player, path, 0, 0, 0, 1), 1);
    QVERIFY(qAbs(OrvPlayerGetDuration(player) - kClips * 2400000) < 100000);
    QVERIFY(QFile::remove(path));  // what is open stays whole
    for (const int beep : {expected[4], expected[1]}) {
        OrvPlayerSeek(player, (beep + 60) * 1000);
        OrvFrame *const frame = OrvPlayerReadAudioFrame(player);
        QVERIFY(frame);
        QCOMPARE(OrvFrameGetTime(frame) / 1000, (beep + 60));
        QCOMPARE(OrvFrameCheckSilence(frame, 0.15), 0);
        OrvFrameRelease(frame);
    }
}

static const RegisterTest<SoundTimes> s_registered("asan");

#include "SoundTimes.moc"
