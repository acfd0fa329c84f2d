#include "RegisterTest.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <QImage>

#include <array>
#include <random>

namespace {

/// What red and blue weigh in the luma of a matrix.
struct Weights
{
    double red;
    double blue;
};

constexpr Weights kBt601{0.299, 0.114};
constexpr Weights kBt709{0.2126, 0.0722};
constexpr Weights kSmpte240{0.212, 0.087};
constexpr Weights kBt2020{0.2627, 0.0593};

/// Luma, Cb and Cr in limited range, by way of red, green and blue.
std::array<double, 3> changed(double y, double u, double v, const Weights &from, const Weights &to)
{
    const double luma = (y - 16) / 219;
    const double red = luma + 2 * (1 - from.red) * (v - 128) / 224;
    const double blue = luma + 2 * (1 - from.blue) * (u - 128) / 224;
    const double green = (luma - from.red * red - from.blue * blue) / (1 - from.red - from.blue);
    const double newLuma = to.red * red + (1 - to.red - to.blue) * green + to.blue * blue;
    return {16 + 219 * newLuma, 128 + 112 * (blue - newLuma) / (1 - to.blue),
            128 + 112 * (red - newLuma) / (1 - to.red)};
}

/// Planes of random bytes; with 10 bits each sample has two.
QByteArray noise(QSize size, int bits)
{
    const int half = (size.width() + 1) / 2 * ((size.height() + 1) / 2);
    std::mt19937 random(5);
    QByteArray bytes;
    for (int i = size.width() * size.height() + 2 * half; i > 0; --i) {
        const uint value = random() >> (32 - bits);
        bytes += char(value);
        if (bits > 8)
            bytes += char(value >> 8);
    }
    return bytes;
}

constexpr QRgb kRed = 0xFFEB2828;

bool isRed(QRgb color)
{
    return qAbs(qRed(color) - qRed(kRed)) <= 4 && qAbs(qGreen(color) - qGreen(kRed)) <= 4 &&
           qAbs(qBlue(color) - qBlue(kRed)) <= 4;
}

/// The planes of the first picture that the player shows; empty when it opens nothing.
QByteArray shownOf(const QByteArray &path)
{
    TestPlayer player;
    return player.open(path) ? player.last().bytes : QByteArray();
}

/// Frees the bitmap.
QRgb firstPixel(OrvBitmap *bitmap)
{
    const QImage image =
        QImage::fromData(reinterpret_cast<const uchar *>(bitmap), int(OrvSnapshotGetSize(bitmap)));
    OrvReaderFreeFrame(bitmap);
    return image.isNull() ? 0 : image.pixel(0, 0);
}

}  // namespace

Q_DECLARE_METATYPE(Weights)

/// What the player makes of decoded pictures.
class MadePictures : public QObject
{
    Q_OBJECT

private slots:
    void changesMatrices_data();
    void changesMatrices();
    void knowsTheColorsOfWideFilms_data();
    void knowsTheColorsOfWideFilms();
    void turnsPictures_data();
    void turnsPictures();

private:
    TestMedia m_media;
};

void MadePictures::changesMatrices_data()
{
    QTest::addColumn<QString>("tag");
    QTest::addColumn<int>("bits");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<Weights>("from");
    QTest::addColumn<Weights>("to");
    const QSize small(33, 17);
    const QSize high(31, 579);
    QTest::newRow("BT.709, small") << "bt709" << 8 << small << kBt709 << kBt601;
    QTest::newRow("SMPTE 240M, small") << "smpte240m" << 8 << small << kSmpte240 << kBt601;
    QTest::newRow("BT.2020, small") << "bt2020nc" << 8 << small << kBt2020 << kBt601;
    QTest::newRow("BT.601, high") << "smpte170m" << 8 << high << kBt601 << kBt709;
    QTest::newRow("SMPTE 240M, high") << "smpte240m" << 8 << high << kSmpte240 << kBt709;
    QTest::newRow("BT.2020, high") << "bt2020nc" << 8 << high << kBt2020 << kBt709;
    QTest::newRow("BT.2020 with 10 bits") << "bt2020nc" << 10 << high << kBt2020 << kBt709;
}

void MadePictures::changesMatrices()
{
    QFETCH(QString, tag);
    QFETCH(int, bits);
    QFETCH(QSize, size);
    QFETCH(Weights, from);
    QFETCH(Weights, to);
    const QByteArray planes = noise(size, bits);
    const QString name = QString("%1-%2-%3").arg(tag).arg(bits).arg(size.height());
    m_media.write(name, planes);
    const QString film = "-f rawvideo -s %1x%2 -pix_fmt %3 -i %4 -vf setparams=colorspace=%5 "
                         "-colorspace %5 -c:v ffv1";
    const QByteArray shown = shownOf(
        m_media.make(name + ".mkv", film.arg(size.width())
                                        .arg(size.height())
                                        .arg(bits > 8 ? "yuv420p10le" : "yuv420p", name, tag)));
    QCOMPARE(shown.size() * (bits > 8 ? 2 : 1), planes.size());

    const auto sample = [&](int index) {
        const auto bytes = reinterpret_cast<const uchar *>(planes.constData());
        return bits > 8 ? qFromLittleEndian<quint16>(bytes + 2 * index) / 4.0 : bytes[index];
    };
    const int columns = (size.width() + 1) / 2;
    const int blue = size.width() * size.height();
    const int red = blue + columns * ((size.height() + 1) / 2);
    double worst = 0;
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            const int places[] = {y * size.width() + x, blue + y / 2 * columns + x / 2,
                                  red + y / 2 * columns + x / 2};
            const std::array<double, 3> expected =
                changed(sample(places[0]), sample(places[1]), sample(places[2]), from, to);
            for (int i = 0; i < 3; ++i) {
                const double off =
                    uchar(shown[places[i]]) - qBound(0.0, expected[size_t(i)], 255.0);
                worst = qMax(worst, qAbs(off));
            }
        }
    }
    // With 10 bits FFmpeg dithers.
    QVERIFY2(worst < (bits > 8 ? 1.5 : 0.6), QByteArray::number(worst));
}

void MadePictures::knowsTheColorsOfWideFilms_data()
{
    QTest::addColumn<QSize>("size");
    QTest::addColumn<int>("matrix");
    QTest::newRow("720p in the format of the cinema") << QSize(1280, 536) << int(OrvMatrixBt709);
    QTest::newRow("DVD") << QSize(720, 576) << int(OrvMatrixBt601);
}

/// Of those that don't tell their matrix.
void MadePictures::knowsTheColorsOfWideFilms()
{
    QFETCH(QSize, size);
    QFETCH(int, matrix);
    const int count = size.width() * size.height();
    const uint32_t filmed = OrvColorFromRgba(kRed, matrix, 0);
    m_media.write("planes", QByteArray(count, char(OrvColorGetY(filmed))) +
                                QByteArray(count / 4, char(OrvColorGetU(filmed))) +
                                QByteArray(count / 4, char(OrvColorGetV(filmed))));
    const QByteArray path =
        m_media.make(QString("red%1.mkv").arg(size.width()),
                     QString("-f rawvideo -s %1x%2 -pix_fmt yuv420p -i planes -c:v ffv1")
                         .arg(size.width())
                         .arg(size.height()));

    TestPlayer player;
    QVERIFY(player.open(path));
    const QByteArray shown = player.last().bytes;
    const uint32_t expected = OrvColorFromRgba(kRed, OrvMatrixBt601, 0);
    QVERIFY(qAbs(uchar(shown[0]) - OrvColorGetY(expected)) <= 1);
    QVERIFY(qAbs(uchar(shown[count]) - OrvColorGetU(expected)) <= 1);
    QVERIFY(qAbs(uchar(shown[count * 5 / 4]) - OrvColorGetV(expected)) <= 1);

    const QRgb snapshot = firstPixel(OrvPlayerTakeSnapshot(player, 0, 0, 0));
    QVERIFY2(isRed(snapshot), QByteArray::number(snapshot, 16));
    OrvReader *reader = OrvReaderCreate(-1);
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);
    const QRgb read = firstPixel(OrvReaderDecodeVideoFrame(reader, 0, 1, 0, 0, 32));
    OrvReaderDestroy(reader);
    QVERIFY2(isRed(read), QByteArray::number(read, 16));
}

void MadePictures::turnsPictures_data()
{
    QTest::addColumn<int>("turn");
    QTest::addColumn<bool>("mirrored");
    QTest::addColumn<QByteArray>("pixels");
    QTest::addColumn<QByteArray>("colors");  // of two by two pixels each
    const auto row = [](int turn, bool mirrored, QByteArray pixels, QByteArray colors) {
        QTest::addRow("%d%s", turn, mirrored ? ", mirrored" : "")
            << turn << mirrored << pixels.replace(" ", "") << colors.replace(" ", "");
    };
    row(0, false, "abcde fghij klmno", "pqr stu");
    row(90, false, "kfa lgb mhc nid oje", "sp tq ur");
    row(180, false, "onmlk jihgf edcba", "uts rqp");
    row(270, false, "ejo din chm bgl afk", "ru qt ps");
    row(0, true, "edcba jihgf onmlk", "rqp uts");
    row(90, true, "oje nid mhc lgb kfa", "ur tq sp");
    row(180, true, "klmno fghij abcde", "stu pqr");
    row(270, true, "afk bgl chm din ejo", "ps qt ru");
}

void MadePictures::turnsPictures()
{
    QFETCH(int, turn);
    QFETCH(bool, mirrored);
    QFETCH(QByteArray, pixels);
    QFETCH(QByteArray, colors);
    const auto packed = [](const QByteArray &letters) {
        QByteArray bytes;
        for (const char letter : letters)
            bytes += QByteArray(4, letter);
        return bytes;
    };
    m_media.write("planar", "abcdefghijklmno"
                            "pqrstu"
                            "pqrstu");
    m_media.write("packed", packed("abcdefghijklmno"));
    const QString film = "-f rawvideo -s 5x3 -pix_fmt %1 -i %2 -c:v ffv1";
    m_media.make("planar.mov", film.arg("yuv420p", "planar"));
    m_media.make("packed.mov", film.arg("bgra", "packed"));
    QCOMPARE(shownOf(m_media.turn("planar.mov", turn, "turned.mov", mirrored)),
             pixels + colors + colors);
    QCOMPARE(shownOf(m_media.turn("packed.mov", turn, "turned.mov", mirrored)), packed(pixels));
}

static const RegisterTest<MadePictures> s_registered("asan");

#include "MadePictures.moc"
