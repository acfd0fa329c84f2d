#include "ConvertSamples.h"
#include "QVXMediaInterface.h"
#include "RegisterTest.h"

#include "orv_overlay.h"

using Media = QVXMediaInterface;

class MediaInterfaceTest : public QObject
{
    Q_OBJECT

    static QImage taken(QImage *image)
    {
        const std::unique_ptr<QImage> owner(image);
        return image ? *image : QImage();
    }

    /// The bytes of the file.
    QByteArray encipher(const QByteArray &content, uint key, bool header) const
    {
        OrvStream *const stream = Media::createCryptStream(m_samples.path("hidden"), key, header);
        OrvStreamWrite(stream, content.data(), content.size());
        OrvStreamRelease(stream);
        return m_samples.read("hidden");
    }

    QByteArray decipher(const QByteArray &file, uint key) const
    {
        const auto stream =
            StreamHandle::adopt(Media::createDecryptStream(m_samples.write("given", file), key));
        QByteArray content(1000, 0);
        OrvStreamSeek(stream.get(), 0);
        return stream ? content.left(int(OrvStreamRead(stream.get(), content.data(), 1000)))
                      : "refused";
    }

    ConvertSamples m_samples;

private slots:
    void initTestCase()
    {
        const vxMediaGlobalParam folder = {m_samples.path("")};
        Media::setMediaGlobalFunction(nullptr);
        Media::setMediaGlobalFunction(&folder);
        m_samples.film();
        m_samples.make("cover.png", "-f lavfi -i testsrc2=64x36 -frames:v 1");
    }

    void encipheredFiles()
    {
        const QByteArray text = "A text of more than twenty-four bytes";
        const QByteArray file = encipher(text, 0x01020304, true);
        QCOMPARE(file.left(24), QByteArray("ENCPFILE\1\0\0\0QVXMEDIA\4\3\2\1", 24));
        QVERIFY(file.size() == 24 + text.size() && !file.contains("text"));
        QCOMPARE(decipher(file, 99), text);
        QCOMPARE(decipher(QByteArray(file).replace(9, 3, "abc"), 0), text);
        QCOMPARE(decipher(QByteArray(file).replace(8, 1, "\2"), 0), "refused");
        for (const int spoilt : {0, 12, 19}) {
            const QByteArray foreign = QByteArray(file).replace(spoilt, 1, "x");
            QCOMPARE(decipher(foreign, 0), foreign);
        }
        QCOMPARE(decipher(file.left(23), 0), file.left(23));

        QCOMPARE(encipher(text, 0x01020304, false), file.mid(24));
        QCOMPARE(decipher(file.mid(24), 0x01020304), text);
        QCOMPARE(encipher(text, 0, false), text);

        QVERIFY(!Media::createDecryptStream("/nowhere", 0));
        QVERIFY(!Media::createCryptStream("/nowhere/a", 0, false));
        QVERIFY(!Media::createCryptStream("/dev/full", 1, true));
    }

    void madeUpKeysDifferAndHaveNoSmallByte()
    {
        QSet<QByteArray> keys;
        for (int i = 0; i < 100; ++i) {
            const QByteArray file = encipher("text", 0, true);
            QCOMPARE(decipher(file, 0), "text");
            keys << file.mid(20, 4);
            for (const char byte : file.mid(20, 4))
                QVERIFY(uchar(byte) >= 10);
        }
        QVERIFY(keys.size() > 95);
    }

    void thumbnail_data()
    {
        QTest::addColumn<QSize>("room");
        QTest::addColumn<double>("position");
        QTest::addColumn<double>("second");
        QTest::addColumn<QString>("size");
        QTest::newRow("the width binds") << QSize(160, 160) << 0.3 << 0.6 << "160:90";
        QTest::newRow("the height binds") << QSize(1000, 100) << 0.8 << 1.6 << "177:100";
        QTest::newRow("the width binds narrowly") << QSize(177, 100) << 0.8 << 1.6 << "177:99";
        QTest::newRow("no side vanishes") << QSize(1, 50) << 0.0 << 0.0 << "1:1";
        QTest::newRow("before the start") << QSize(160, 90) << -1e30 << 0.0 << "160:90";
        QTest::newRow("behind the end") << QSize(160, 90) << 1e30 << 1.96 << "160:90";
        QTest::newRow("no number") << QSize(160, 90) << qQNaN() << 0.0 << "160:90";
    }

    void thumbnail()
    {
        QFETCH(QSize, room);
        QFETCH(double, position);
        QFETCH(double, second);
        QFETCH(QString, size);
        const QImage image = taken(Media::getMediaImage(m_samples.film().toUtf8(), false,
                                                        room.width(), room.height(), position, 0));
        QCOMPARE(image.format(), QImage::Format_ARGB32);
        QVERIFY(worstDifference(image, m_samples.picture("film.mkv", second, "scale=" + size)) <
                12);
    }

    void fullSizeOfAnEncipheredFile()
    {
        encipher(m_samples.read("film.mkv"), 77, false);
        const QByteArray path = m_samples.path("hidden").toUtf8();
        const QImage image = taken(Media::getMediaImage(path, true, 10, 10, 0.5, 77));
        const QString colours = "scale=flags=bilinear+accurate_rnd,format=bgra";
        QVERIFY(worstDifference(image, m_samples.picture("film.mkv", 1, colours)) < 12);
        QVERIFY(!Media::getMediaImage(path, true, 10, 10, 0.5, 0));
        QVERIFY(!Media::getMediaImage(nullptr, true, 10, 10, 0.5, 0));
        QVERIFY(!Media::getStreamImage(nullptr, true, 10, 10, 0.5));
    }

    void coverStandsForItsMedium()
    {
        const QString withCover = " -i cover.png -map 1 -c copy -disposition:0 attached_pic ";
        const QByteArray song =
            m_samples.make("song.flac", "-i film.mkv" + withCover + "-map 0:a -c:a flac");
        const QImage cover(m_samples.path("cover.png"));
        QCOMPARE(worstDifference(taken(Media::getMediaImage(song, false, 8, 8, 0, 0)), cover), 0.0);
        QVERIFY(!Media::getMediaImage(song, true, 8, 8, 0, 0));

        m_samples.make("covered.mp4", "-i film.mkv -i cover.png -map 0:v -map 1 -c copy "
                                      "-disposition:1 attached_pic");
        const QByteArray turned = m_samples.turn("covered.mp4", 90, "turned.mp4");
        QVERIFY(worstDifference(taken(Media::getMediaImage(turned, false, 100, 64, 0.5, 0)),
                                cover.transformed(QTransform().rotate(90))) < 12);
        QCOMPARE(taken(Media::getMediaImage(turned, true, 0, 0, 0.5, 0)).size(), QSize(180, 320));
    }

    void pictureOfAPlayerHasNoOverlays()
    {
        const auto handle = PlayerHandle::adopt(OrvPlayerCreate(1));
        OrvPlayer *const player = handle.get();
        QVERIFY(!Media::getVideoImage(player, 160, 90));
        QVERIFY(OrvPlayerOpenFile(player, m_samples.film().toUtf8(), 0, 0, 0, 0));
        OrvOverlaySetCount(player, 1);
        OrvOverlaySelect(player, OrvOverlayGetAt(player, 0));
        OrvOverlaySetTimeRange(player, 0, 1000000);
        OrvTextSetString(player, "██████");
        const QImage expected = m_samples.picture("film.mkv", 0, "scale=160:90");
        QTRY_VERIFY(worstDifference(taken(Media::getVideoImage(player, 160, 90)), expected) < 12);
    }

    void realDurationIsThatOfThePackets()
    {
        const QByteArray whole = m_samples.read("film.mkv");
        QVERIFY(qAbs(Media::getMediaRealDuration(m_samples.film().toUtf8(), 0) - 2000000) < 2000);
        encipher(whole.left(whole.size() / 2), 5, false);
        QVERIFY(qAbs(Media::getMediaRealDuration(m_samples.path("hidden").toUtf8(), 5) - 1000000) <
                200000);
        QCOMPARE(Media::getMediaRealDuration(m_samples.path("cover.png").toUtf8(), 0), 0);
        QCOMPARE(Media::getMediaRealDuration("/nowhere", 0), 0);
        QCOMPARE(Media::getMediaRealDuration(nullptr, 0), 0);
    }
};

static RegisterTest<MediaInterfaceTest> registered("asan");

#include "MediaInterfaceTest.moc"
