#include "ITextBackgoundManager.h"
#include "OddNumbers.h"
#include "OutsideCaller.h"
#include "RegisterTest.h"

#include <QImage>
#include <QTemporaryDir>
#include <QTest>

#include <memory>

namespace {

using Effect = std::unique_ptr<ITextBackgoundEff, void (*)(ITextBackgoundEff *)>;

constexpr QRgb kLeftHalf = 0xFFFF0000;
constexpr QRgb kRightHalf = 0x800000FF;

ITextBackgoundManager *manager()
{
    return OutsideCaller().find<ITextBackgoundManager *()>("GetTextBackgoundManager")();
}

QImage pngOf(const Effect &effect)
{
    const unsigned char *bytes = effect->ProcessImage();
    return QImage::fromData(bytes, effect->ImageDataLength(), "png");
}

QImage rawOf(const Effect &effect)
{
    const TextBackgoundImageData data = effect->ProcessImageInfo();
    const std::unique_ptr<unsigned char[]> pixels(data.pixels);
    if (data.depth != 32 || data.byteCount != data.bytesPerLine * data.height)
        return {};
    return QImage(data.pixels, data.width, data.height, data.bytesPerLine, QImage::Format_ARGB32)
        .copy();
}

QRectF placeOf(const Effect &effect)
{
    double x = 0, y = 0, width = 0, height = 0;
    effect->getImageGeometry(x, y, width, height);
    return {x, y, width, height};
}

}  // namespace

/// Pictures that are stretched behind a subtitle's text.
class TextBackgroundTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void registersEachNameOnce();
    void stretchesThePictureOverTextAndMargins();
    void givesTheCurrentImageInAnyOrderOfCalls();
    void keepsItsFileWhileOnlyThePlaceChanges();
    void givesNothingWhereThereIsNothingToDraw();
    void livesUntilItsLastOwnerLetsGo();
    void withstandsOddInput();

private:
    TextBackgoundEffInfo record() const
    {
        TextBackgoundEffInfo info;
        info.type = 1;
        info.name = "background " + std::to_string(manager()->GetEffectCount());
        info.picturePath = m_folder.filePath("bänner").toStdString();
        info.marginScale = 1;
        info.marginLeft = 0.02;
        info.marginRight = 0.04;
        info.marginTop = info.marginBottom = 0.01;
        return info;
    }

    static Effect create(const TextBackgoundEffInfo &info)
    {
        manager()->AddEffect(info.name.c_str(), &info);
        Effect effect(manager()->CreateEffect(info.name.c_str()),
                      [](auto *effect) { manager()->DestroyEffect(effect); });
        effect->setScale(1, 1);
        effect->setImageGeometry(0.3, 0.8, 0.4, 0.05);
        return effect;
    }

    QTemporaryDir m_folder;
};

void TextBackgroundTest::initTestCase()
{
    QCOMPARE(manager()->GetEffectCount(), 0);
    QImage picture(40, 8, QImage::Format_ARGB32);
    for (int pixel = 0; pixel < 40 * 8; ++pixel)
        picture.setPixel(pixel % 40, pixel / 40, pixel % 40 < 20 ? kLeftHalf : kRightHalf);
    QVERIFY(picture.save(QString::fromStdString(record().picturePath), "png"));
}

void TextBackgroundTest::registersEachNameOnce()
{
    const int before = manager()->GetEffectCount();
    const TextBackgoundEffInfo first = record();
    manager()->AddEffect("another name", &first);
    const char *name = manager()->GetEffectName(before);
    const TextBackgoundEffInfo second = record();
    manager()->AddEffect("another name", &first);
    manager()->AddEffect(name, &second);
    manager()->AddEffect(nullptr, &second);
    manager()->AddEffect("no record", nullptr);
    QCOMPARE(manager()->GetEffectCount(), before + 1);
    QVERIFY(!manager()->GetEffectName(before + 1) && !manager()->GetEffectName(-1));
    QVERIFY(!manager()->CreateEffect("another name") && !manager()->CreateEffect(nullptr));

    for (int more = 0; more < 50; ++more)
        create(record());
    QVERIFY(manager()->GetEffectName(before) == name);
    QCOMPARE(name, first.name.c_str());
}

void TextBackgroundTest::stretchesThePictureOverTextAndMargins()
{
    const Effect effect = create(record());
    const QImage image = pngOf(effect);
    QCOMPARE(placeOf(effect), QRectF(0.26, 0.79, 0.48, 0.07));
    QCOMPARE(image.size(), QSize(384, 42));
    QCOMPARE(image.pixel(15, 20), 0u);
    QCOMPARE(image.pixel(16, 0), kLeftHalf);
    QCOMPARE(image.pixel(190, 20), kLeftHalf);
    QCOMPARE(image.pixel(210, 20), kRightHalf);
    QCOMPARE(image.pixel(383, 41), kRightHalf);

    effect->setScale(0, 0);
    QCOMPARE(pngOf(effect).size(), QSize(320, 30));
    QCOMPARE(pngOf(effect).pixel(0, 0), kLeftHalf);

    // The margins grow with a wider frame.
    effect->setScale(1, 2);
    effect->setResolution(1600, 600);
    effect->ProcessImage();
    QCOMPARE(placeOf(effect), QRectF(0.22, 0.76, 0.56, 0.13));
}

void TextBackgroundTest::givesTheCurrentImageInAnyOrderOfCalls()
{
    const Effect effect = create(record());
    const QImage first = pngOf(effect);
    QCOMPARE(rawOf(effect), first);
    QCOMPARE(rawOf(effect), first);
    effect->setResolution(400, 300);
    const QImage second = rawOf(effect);
    QCOMPARE(second.size(), QSize(192, 21));
    QCOMPARE(pngOf(effect), second);
}

void TextBackgroundTest::keepsItsFileWhileOnlyThePlaceChanges()
{
    const Effect effect = create(record());
    constexpr unsigned char kMark = 1;
    effect->ProcessImage()[0] = kMark;
    effect->setResolution(800, 600);
    effect->setImageGeometry(0.5, 0.5, 0.4 + 1e-6, 0.05);
    QCOMPARE(effect->ProcessImage()[0], kMark);
    QCOMPARE(placeOf(effect).topLeft(), QPointF(0.46, 0.49));
    effect->setImageGeometry(0.5, 0.5, 0.4 + 1e-4, 0.05);
    QVERIFY(effect->ProcessImage()[0] != kMark);
}

void TextBackgroundTest::givesNothingWhereThereIsNothingToDraw()
{
    const auto isEmpty = [](const Effect &effect) {
        return !effect->ProcessImage() && effect->ImageDataLength() == 0 && rawOf(effect).isNull();
    };
    TextBackgoundEffInfo info = record();
    info.type = 3;
    QVERIFY(isEmpty(create(info)));
    info = record();
    info.picturePath += " is missing";
    QVERIFY(isEmpty(create(info)));

    info = record();
    info.type = 2;
    const Effect effect = create(info);
    effect->setImageGeometry(0, 0, 0, 0);
    QVERIFY(isEmpty(effect));
    for (const double width : {20.5, qQNaN()}) {
        effect->setImageGeometry(0, 0, 20, 0.01);
        QVERIFY(!isEmpty(effect));
        effect->setImageGeometry(0, 0, width, 0.01);
        QVERIFY(isEmpty(effect));
    }
}

void TextBackgroundTest::livesUntilItsLastOwnerLetsGo()
{
    const Effect effect = create(record());
    manager()->DestroyEffect(effect->Refrence());
    manager()->DestroyEffect(nullptr);
    QVERIFY(effect->ProcessImage());
}

void TextBackgroundTest::withstandsOddInput()
{
    OddNumbers odd;
    for (int round = 0; round < 600; ++round) {
        TextBackgoundEffInfo info = record();
        for (double *margin :
             {&info.marginLeft, &info.marginRight, &info.marginTop, &info.marginBottom})
            *margin = odd.real(0.1);
        const Effect effect = create(info);
        effect->setResolution(odd.whole(200u), odd.whole(200u));
        effect->setScale(odd.real(1), odd.real(1));
        effect->setImageGeometry(odd.real(1), odd.real(1), odd.real(1), odd.real(1));
        QCOMPARE(rawOf(effect), pngOf(effect));
    }
}

static const RegisterTest<TextBackgroundTest> s_registered("asan");

#include "TextBackgroundTest.moc"
