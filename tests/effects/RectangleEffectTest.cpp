#include "QRectangleEffect.h"
#include "RegisterTest.h"

#include <QImage>
#include <QTest>

/// The image of a subtitle's box.
class RectangleEffectTest : public QObject
{
    Q_OBJECT

private slots:
    void makesACompleteFile_data();
    void makesACompleteFile();
    void keepsTheFileWhenAsked();
};

void RectangleEffectTest::makesACompleteFile_data()
{
    QTest::addColumn<uint>("colour");
    QTest::addColumn<QByteArray>("pixel");
    QTest::newRow("opaque") << 0xFF102030u << QByteArray::fromHex("302010FF");
    QTest::newRow("none") << 0u << QByteArray::fromHex("00000000");
    QTest::newRow("transparent red") << 0x00FF0000u << QByteArray::fromHex("00000000");
    QTest::newRow("half") << 0x80FF0000u << QByteArray::fromHex("0000FF80");
}

void RectangleEffectTest::makesACompleteFile()
{
    QFETCH(uint, colour);
    QFETCH(QByteArray, pixel);
    QRectangleEffect effect;
    bool same = true;  // says nothing while there is no file
    effect.setImageBgColor(int(colour), same);
    QCOMPARE(effect.ImageDataLength(), 0);
    const auto *data = reinterpret_cast<const char *>(effect.ProcessImage());
    const QByteArray file(data, effect.ImageDataLength());
    QCOMPARE(file.size(), 1722);
    QCOMPARE(file.mid(70, 4), QByteArray("Win "));
    QCOMPARE(file.mid(122), pixel.repeated(400));

    const QImage image = QImage::fromData(file);
    QCOMPARE(image.size(), QSize(20, 20));
    QCOMPARE(image.pixelColor(7, 3).alpha(), int(colour >> 24));
}

void RectangleEffectTest::keepsTheFileWhenAsked()
{
    QRectangleEffect effect;
    bool same = true;
    effect.setImageBgColor(int(0xFF102030), same);
    const unsigned char *first = effect.ProcessImage();
    effect.setImageBgColor(int(0xFF405060), same);
    QCOMPARE(effect.ProcessImage(), first);
    QCOMPARE(first[122], uchar(0x30));

    same = false;
    effect.setImageBgColor(int(0xFF405060), same);
    QCOMPARE(effect.ProcessImage()[122], uchar(0x60));
    effect.ReleaseDst();
    QCOMPARE(effect.ImageDataLength(), 0);
}

static const RegisterTest<RectangleEffectTest> s_registered("asan");

#include "RectangleEffectTest.moc"
