#include "RegisterTest.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <random>

namespace {

const QString Moving = "-f lavfi -i testsrc2=s=320x180:r=25:d=%1 -f lavfi -i sine=d=%1 "
                       "-pix_fmt yuv420p -g 50 -c:a aac ";

}  // namespace

/// Media as they come from cameras, broken downloads and bad tools.
class DamagedMedia : public QObject
{
    Q_OBJECT

private slots:
    void playsWhatIsThere_data();
    void playsWhatIsThere();
    void refusesAnMp4WithoutIndex();
    void joinsRecordings_data();
    void joinsRecordings();
    void scalesToTheFirstSize();
    void convertsPictures_data();
    void convertsPictures();
    void survivesAnything();

private:
    TestMedia m_media;
};

void DamagedMedia::playsWhatIsThere_data()
{
    QTest::addColumn<QString>("container");
    QTest::addColumn<double>("kept");  // of the bytes
    QTest::addColumn<int>("damaged");  // bytes overwritten in the middle
    QTest::newRow("cut mkv") << "mkv" << 0.5 << 0;
    QTest::newRow("cut ts") << "ts" << 0.5 << 0;
    QTest::newRow("cut mp4") << "mp4" << 0.5 << 0;
    QTest::newRow("damaged mkv") << "mkv" << 1.0 << 3000;
    QTest::newRow("damaged ts") << "ts" << 1.0 << 3000;
    QTest::newRow("damaged mp4") << "mp4" << 1.0 << 3000;
}

void DamagedMedia::playsWhatIsThere()
{
    QFETCH(QString, container);
    QFETCH(double, kept);
    QFETCH(int, damaged);
    m_media.make("whole." + container, Moving.arg(8) + "-movflags +faststart");
    QByteArray content = m_media.read("whole." + container);
    content.truncate(int(content.size() * kept));
    std::mt19937 random(3);
    for (int i = 0; i < damaged; ++i)
        content[content.size() / 2 + i] = char(random());

    TestPlayer player;
    QVERIFY(player.open(m_media.write("broken." + container, content)));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    const qint64 last = player.last().time;
    if (kept < 1)
        QVERIFY2(last > 2000000 && last < 7000000, qPrintable(QString::number(last)));
    else
        QVERIFY2(last > 7800000, qPrintable(QString::number(last)));
    // The end is where the last picture ends, whatever the container promised.
    QVERIFY(qAbs(OrvPlayerGetDuration(player) - last) < 200000);
    QVERIFY(player.shown().size() > last / 40000 * 8 / 10);
    OrvPlayerPause(player);
    const qint64 found = player.seek(1000000).time;
    QVERIFY2(found > 960000 && found <= 1000000, qPrintable(QString::number(found)));
}

void DamagedMedia::refusesAnMp4WithoutIndex()
{
    m_media.make("whole.mp4", Moving.arg(8) + "-movflags +faststart");
    m_media.make("late.mp4", "-i whole.mp4 -c copy");
    QByteArray content = m_media.read("late.mp4");
    content.truncate(content.size() * 9 / 10);
    const QByteArray path = m_media.write("unindexed.mp4", content);
    TestPlayer player;
    QCOMPARE(OrvPlayerOpenFile(player, path, 0, 0, 0, 0), 0);
    QCOMPARE(OrvPlayerGetDuration(player), int64_t(0));
}

void DamagedMedia::joinsRecordings_data()
{
    QTest::addColumn<QStringList>("parts");
    QTest::newRow("begins anew") << QStringList{"one.ts", "two.ts"};
    QTest::newRow("leaps ahead") << QStringList{"one.ts", "later.ts"};
    QTest::newRow("far back") << QStringList{"later.ts", "one.ts", "two.ts"};
}

void DamagedMedia::joinsRecordings()
{
    QFETCH(QStringList, parts);
    m_media.make("one.ts", Moving.arg(8));
    m_media.make("two.ts", "-f lavfi -i testsrc=s=320x180:r=25:d=6 -f lavfi -i sine=d=6 "
                           "-pix_fmt yuv420p -g 50 -c:a aac");
    m_media.make("later.ts", "-i two.ts -c copy -output_ts_offset 5000");
    QByteArray content;
    QVector<QByteArray> expected;
    for (const QString &part : parts) {
        content += m_media.read(part);
        expected += m_media.picturesOf(part, "yuv420p", {320, 180});
    }
    TestPlayer player;
    QVERIFY(player.open(m_media.write("joined.ts", content)));
    const double length = expected.size() / 25.0;
    QVERIFY2(qAbs(OrvPlayerGetDuration(player) / 1e6 - length) < 0.3,
             qPrintable(QString::number(OrvPlayerGetDuration(player))));
    for (const int number : {330, 60, 220, 150, 10, 340, 260}) {
        if (number >= expected.size())
            continue;
        const ShownPicture shown = player.seek(number * 40000 + 20000);
        // The pieces meet within a few pictures.
        const int found = expected.indexOf(shown.bytes);
        QVERIFY2(found >= 0 && qAbs(found - number) <= 3,
                 qPrintable(QString("%1, not %2").arg(found).arg(number)));
    }
}

void DamagedMedia::scalesToTheFirstSize()
{
    m_media.make("small.ts", Moving.arg(2));
    m_media.make("large.ts", "-f lavfi -i testsrc2=s=640x360:r=25:d=2 -pix_fmt yuv420p "
                             "-output_ts_offset 2");
    const QByteArray path =
        m_media.write("growing.ts", m_media.read("small.ts") + m_media.read("large.ts"));
    TestPlayer player;
    QVERIFY(player.open(path));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    QVERIFY(player.shown().size() >= 95);
    for (const ShownPicture &picture : player.shown())
        QCOMPARE(picture.size, QSize(320, 180));
}

void DamagedMedia::convertsPictures_data()
{
    QTest::addColumn<QString>("format");
    QTest::addColumn<QString>("tags");
    QTest::addColumn<int>("delivered");
    for (const char *format : {"yuv422p", "yuv444p10le", "yuv420p10le", "gray", "yuvj420p"})
        QTest::newRow(format) << format << "" << 0;
    QTest::newRow("other matrix") << "yuv420p"
                                  << "-colorspace bt709" << 0;
    QTest::newRow("bgra") << "bgra"
                          << "" << 30;
    QTest::newRow("yuva420p") << "yuva420p"
                              << "" << 30;
}

void DamagedMedia::convertsPictures()
{
    QFETCH(QString, format);
    QFETCH(QString, tags);
    QFETCH(int, delivered);
    const QString file = format + QString::number(tags.size()) + ".mkv";
    const QByteArray path = m_media.make(file, "-f lavfi -i smptebars=s=320x180:r=25:d=0.2 -vf "
                                               "scale=out_color_matrix=" +
                                                   QString(tags.isEmpty() ? "bt601" : "bt709") +
                                                   ",format=" + format + " -c:v ffv1 " + tags);
    TestPlayer player;
    QVERIFY(player.open(path));
    const ShownPicture shown = player.last();
    QCOMPARE(shown.format, delivered);
    // The yellow bar, or its gray.
    const auto byte = [&shown](int offset) {
        return int(uchar(shown.bytes[offset]));
    };
    QVector<int> found;
    QVector<int> expected;
    if (delivered == OrvPixelBgra) {
        const int offset = (20 * 320 + 70) * 4;
        found = {byte(offset), byte(offset + 1), byte(offset + 2), byte(offset + 3)};
        expected = {0, 191, 191, 255};
    } else {
        const int chroma = 320 * 180 + 10 * 160 + 35;
        found = {byte(20 * 320 + 70), byte(chroma), byte(chroma + 160 * 90)};
        expected = format == "gray" ? QVector<int>{162, 128, 128} : QVector<int>{162, 44, 142};
    }
    for (int i = 0; i < found.size(); ++i)
        QVERIFY2(qAbs(found[i] - expected[i]) <= 3,
                 qPrintable(QString("%1: %2, not %3").arg(i).arg(found[i]).arg(expected[i])));
}

void DamagedMedia::survivesAnything()
{
    // Files with random faults, and random calls on them; what counts is that nothing breaks or
    // hangs.
    std::mt19937 random(11);
    const auto number = [&random](int limit) {
        return int(random() % uint(limit));
    };
    QElapsedTimer timer;
    timer.start();
    for (int round = 0; timer.elapsed() < 6000; ++round) {
        const QString container = QStringList{"mkv", "ts", "mp4"}[round % 3];
        m_media.make("whole." + container, Moving.arg(8) + "-movflags +faststart");
        QByteArray content = m_media.read("whole." + container);
        for (int i = number(60); i > 0; --i)
            content[number(content.size())] = char(random());
        if (number(3) == 0)
            content.truncate(number(content.size()));
        const QByteArray path = m_media.write("random." + container, content);

        TestPlayer player;
        player.keepsBytes = false;
        if (OrvPlayerOpenFile(player, path, 0, 0, 0, 0) == 0)
            continue;
        for (int i = 0; i < 12; ++i) {
            switch (number(8)) {
            case 0:
                OrvPlayerPlay(player);
                break;
            case 1:
                OrvPlayerPause(player);
                break;
            case 2:
                OrvPlayerStop(player);
                break;
            case 3:
                OrvPlayerSetSpeed(player, QVector<int>{0, 50, 100, 200}[number(4)]);
                break;
            case 4:
                OrvPlayerStepFrame(player, number(2) ? 1 : -1);
                break;
            case 5:
                OrvPlayerRefreshFrame(player);
                break;
            default:
                OrvPlayerBeginAsyncSeek(player, 2000000);
                for (int seek = number(5); seek >= 0; --seek) {
                    OrvPlayerSeek(player, number(8000000));
                    QTest::qSleep(1 + number(15));
                }
                OrvPlayerEndAsyncSeek(player);
            }
        }
    }
}

static const RegisterTest<DamagedMedia> s_registered("asan tsan slow");

#include "DamagedMedia.moc"
