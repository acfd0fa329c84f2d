#include "FailingDisk.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <random>

namespace {

/// Without pictures that wait for later ones: where reading fails, these would be left out.
const QString kMoving = "-f lavfi -i testsrc2=s=320x180:r=25:d=12 -f lavfi -i sine=d=12 "
                        "-pix_fmt yuv420p -g 50 -bf 0 -c:v libx264 -c:a aac ";

}  // namespace

/// Films on a disk or in a network that fails while they play.
class UnreadableMedia : public QObject
{
    Q_OBJECT

private slots:
    void playsOnAfterAFailure_data();
    void playsOnAfterAFailure();
    void showsAnotherPictureOnlyMeanwhile();
    void stepsBackByOnePicture();
    void keepsWhatItCannotRead();
    void tellsThatSubtitlesBreakOff_data();
    void tellsThatSubtitlesBreakOff();

private:
    TestMedia m_media;
};

void UnreadableMedia::playsOnAfterAFailure_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<int>("failures");
    for (const char *name : {"film.mkv", "film.mp4", "film.ts"}) {
        for (const int failures : {1, 6})
            QTest::addRow("%s, %d", name, failures) << name << failures;
    }
}

/// Every picture comes, and those that are asked for meanwhile come late.
void UnreadableMedia::playsOnAfterAFailure()
{
    QFETCH(QString, name);
    QFETCH(int, failures);
    const QByteArray path = m_media.make(name, kMoving);
    const QVector<qint64> times = m_media.pictureTimes(name);
    TestPlayer player;
    QVERIFY(player.open(path));
    const int64_t duration = OrvPlayerGetDuration(player);
    {
        const FailingDisk disk(path, failures, 0.4, 1);
        OrvPlayerSetSpeed(player, 0);
        player.clear();
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerIsAtEnd(player));
        QVERIFY(disk.isOver());
    }
    QCOMPARE(OrvPlayerGetDuration(player), duration);
    QVector<qint64> shown;
    for (const ShownPicture &picture : player.shown()) {
        if (shown.isEmpty() || picture.time > shown.last())
            shown << picture.time;
    }
    QCOMPARE(shown, times);

    OrvPlayerPause(player);
    OrvPlayerSetSpeed(player, 100);
    std::mt19937 random(2);
    for (int i = 0; i < 8; ++i) {
        const int number = 1 + int(random() % uint(times.size() - 3));
        {
            const FailingDisk disk(path, failures);
            OrvPlayerSeek(player, times[number] + 1000);
            QVERIFY2(player.waitForTime(times[number]), QByteArray::number(i));
            OrvPlayerStepFrame(player, 1);
            QVERIFY2(player.waitForTime(times[number + 1]), QByteArray::number(i));
        }
        const FailingDisk disk(path, failures);
        for (const int earlier : {0, 1}) {
            OrvPlayerStepFrame(player, -1);
            QVERIFY2(player.waitForTime(times[number - earlier]), QByteArray::number(i));
        }
    }
    const FailingDisk disk(path, failures);
    OrvPlayerStop(player);
    QVERIFY(player.waitForTime(times.first()));
}

/// The one before the failure stands there for longer than playing would wait.
void UnreadableMedia::showsAnotherPictureOnlyMeanwhile()
{
    const QByteArray path = m_media.make("onekey.mp4", kMoving + "-g 999 -an");
    const QVector<qint64> times = m_media.pictureTimes("onekey.mp4");
    const qint64 target = times[290];
    for (const bool plays : {false, true}) {
        TestPlayer player;
        QVERIFY(player.open(path));
        const FailingDisk disk(path, 13, 0.5, 0.9);
        if (plays)
            OrvPlayerPlay(player);
        const qint64 meanwhile = player.seek(target).time;
        QVERIFY(meanwhile > 0 && meanwhile < target);
        if (plays) {
            QTRY_VERIFY(OrvPlayerIsAtEnd(player));
            OrvPlayerPause(player);
        }
        QVERIFY(player.waitForTime(target));
        QVERIFY(disk.isOver());
    }
}

/// Neither the picture that stands for another nor a later attempt to read takes the time along.
void UnreadableMedia::stepsBackByOnePicture()
{
    const QByteArray path = m_media.make("onekey.mp4", kMoving + "-g 999 -an");
    const QVector<qint64> times = m_media.pictureTimes("onekey.mp4");
    TestPlayer player;
    QVERIFY(player.open(path));
    QCOMPARE(player.seek(times[290]).time, times[290]);
    {
        const FailingDisk disk(path, 2, 0.5, 0.9);
        OrvPlayerStepFrame(player, -1);
        QVERIFY(player.waitForTime(times[289]));
        QVERIFY(disk.isOver());
        QTRY_COMPARE(OrvPlayerGetCurrentTime(player), times[289]);
    }

    const FailingDisk disk(path, INT_MAX, 0.5, 0.9);
    const qint64 last = player.seek(times[280]).time;
    QVERIFY(last > 0 && last < times[280]);
    OrvPlayerStepFrame(player, -1);
    QVERIFY(player.waitForTime(times[times.indexOf(last) - 1]));
    OrvPlayerPlay(player);
    QTRY_VERIFY(OrvPlayerIsAtEnd(player));
    const int64_t end = OrvPlayerGetCurrentTime(player);
    QVERIFY(end > last);
    player.clear();
    OrvPlayerPause(player);
    QVERIFY(player.waitFor(1));
    QCOMPARE(OrvPlayerGetCurrentTime(player), end);
}

/// Playing ends there, as the user sees, but the film keeps its length.
void UnreadableMedia::keepsWhatItCannotRead()
{
    const QByteArray path = m_media.make("film.mkv", kMoving);
    const QVector<qint64> times = m_media.pictureTimes("film.mkv");
    TestPlayer player;
    QVERIFY(player.open(path));
    const int64_t duration = OrvPlayerGetDuration(player);
    qint64 place = 0;
    {
        const FailingDisk disk(path);
        OrvPlayerPlay(player);
        QTRY_VERIFY_WITH_TIMEOUT(OrvPlayerIsAtEnd(player), 30000);
        place = OrvPlayerGetCurrentTime(player);
        QVERIFY(place < duration / 2);
        QCOMPARE(OrvPlayerGetDuration(player), duration);

        place = times[200];
        OrvPlayerSeek(player, place);
        QTRY_VERIFY_WITH_TIMEOUT(OrvPlayerIsAtEnd(player), 30000);
        OrvPlayerPause(player);
        QCOMPARE(OrvPlayerGetCurrentTime(player), place);
    }
    QVERIFY(player.waitForTime(place));
    OrvPlayerPlay(player);
    QVERIFY(player.waitForTime(times.last()));
}

void UnreadableMedia::tellsThatSubtitlesBreakOff_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<double>("place");
    QTest::newRow("at once") << "subtitled.mkv" << 0.015;  // what the opening looks at
    QTest::newRow("later") << "subtitled.mkv" << 0.4;
    QTest::newRow("with an index") << "subtitled.mp4" << 0.4;
}

void UnreadableMedia::tellsThatSubtitlesBreakOff()
{
    QFETCH(QString, name);
    QFETCH(double, place);
    QByteArray lines;
    for (const char *second : {"00", "02", "04", "06", "08", "10"})
        lines += QByteArray("1\n00:00:SS,000 --> 00:00:SS,900\nline\n\n").replace("SS", second);
    m_media.write("lines.srt", lines);
    const QByteArray path = m_media.make(name, "-i lines.srt " + kMoving + "-qp 4 -c:s " +
                                                   (name.endsWith("mp4") ? "mov_text" : "srt"));
    OrvReader *reader = OrvReaderCreate(-1);
    const auto count = [&] {
        int events = 0;
        while (OrvReaderReadSubtitle(reader, nullptr, nullptr, nullptr))
            ++events;
        return events;
    };
    {
        const FailingDisk disk(path, INT_MAX, place, place + 0.2);
        QCOMPARE(OrvReaderOpenFile(reader, path), 1);
        const int events = count();
        QVERIFY2(events > 0 && events < 6, QByteArray::number(events));
        QCOMPARE(OrvReaderHasFailed(reader), 1);
    }
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);
    QCOMPARE(count(), 6);
    QCOMPARE(OrvReaderHasFailed(reader), 0);
    OrvReaderDestroy(reader);
}

static const RegisterTest<UnreadableMedia> s_registered("asan tsan");

#include "UnreadableMedia.moc"
