#include "IVectorgraphManager.h"
#include "OddNumbers.h"
#include "OutsideCaller.h"
#include "QRectCloudImageDraw.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QImage>

#include <memory>

namespace {

IVectorgraphManager *manager()
{
    return OutsideCaller().find<IVectorgraphManager *()>("GetVectorgraphManager")();
}

/// An effect in a caller's hands.
class Shape
{
public:
    explicit Shape(const char *name, const QRectF &text = {300, 200, 100, 20}, int lineWidth = 0)
        : m_effect(manager()->CreateEffect(name),
                   [](auto *effect) { manager()->DestroyEffect(effect); })
    {
        m_effect->setImageGeometry(text.x(), text.y(), text.width(), text.height());
        m_effect->SetParam("Outline Thickness", (lineWidth + 0.5) * 100 / 35);
    }

    IVectorgraphEff *operator->() const { return m_effect.get(); }

    QByteArray file() const
    {
        const auto *bytes = reinterpret_cast<const char *>(m_effect->ProcessImage());
        return {bytes, m_effect->ImageDataLength()};
    }

    QImage image() const { return QImage::fromData(file()); }

    QRectF place() const
    {
        double x = 0, y = 0, width = 0, height = 0;
        m_effect->ProcessImage();
        m_effect->getImageGeometry(x, y, width, height);
        return {x, y, width, height};
    }

private:
    std::unique_ptr<IVectorgraphEff, void (*)(IVectorgraphEff *)> m_effect;
};

int countPixels(const QImage &image, const QRect &area, QRgb colour)
{
    int count = 0;
    for (int y = area.top(); y <= area.bottom(); ++y) {
        for (int x = area.left(); x <= area.right(); ++x)
            count += image.valid(x, y) && image.pixel(x, y) == colour;
    }
    return count;
}

}  // namespace

/// The shapes around a subtitle's text.
class VectorShapeTest : public QObject
{
    Q_OBJECT

private slots:
    void listsAndDescribesTheShapes();
    void takesTheRoomItNeeds_data();
    void takesTheRoomItNeeds();
    void surroundsTheText_data();
    void surroundsTheText();
    void pointsItsWay_data();
    void pointsItsWay();
    void paintsWithItsParameters();
    void keepsItsImageWhileOnlyThePlaceChanges();
    void givesNoImageThatIsTooLarge();
    void cloudIsTwiceAsWideAsHigh();
    void withstandsOddInput();
    void defaultsReachLaterEffectsOnly();

private:
    TestMedia m_media;
};

void VectorShapeTest::listsAndDescribesTheShapes()
{
    IVectorgraphManager &shapes = *manager();
    QCOMPARE(shapes.GetEffectCount(), 13);
    QCOMPARE(shapes.GetEffectName(3), "Arrow 1");
    QCOMPARE(shapes.GetEffectName(12), "Arrow 6");
    QVERIFY(!shapes.GetEffectName(13) && !shapes.GetEffectName(-1));
    QVERIFY(!shapes.CreateEffect("rectangle") && !shapes.CreateEffect(nullptr));
    shapes.DestroyEffect(nullptr);

    QVERIFY(shapes.GetEffectParamCount("Normal") == 0 && !shapes.GetEffectParamName("Normal", 0));
    QCOMPARE(shapes.GetEffectParamCount("Cloud"), 7);
    QCOMPARE(shapes.GetEffectParamName("Cloud", 5), "Outline Thickness");
    QCOMPARE(shapes.getEffectParamType("Cloud", 5), 6);
    QCOMPARE(shapes.GetEffectParamDefaultValue("Cloud", 1), 4017 / 4095.0);
    QCOMPARE(shapes.GetEffectParamMaxValue("Arrow 1", 3), 5.0);
    QCOMPARE(shapes.GetEffectParamMaxValue("Arrow 2", 3), 4.0);
    QVERIFY(shapes.getEffectParamType("Cloud", 7) == 0 &&
            !shapes.SetEffectParamMinValue("Cloud", 7, 1));
    QVERIFY(!shapes.SetEffectParamMaxValue(nullptr, 0, 1));
}

void VectorShapeTest::takesTheRoomItNeeds_data()
{
    QTest::addColumn<QSize>("size");
    const std::pair<const char *, QSize> sizes[] = {
        {"Normal", {100, 20}},  {"Arrow 1", {196, 58}},    {"Cloud", {142, 118}},
        {"Flower", {168, 168}}, {"Bubble 1", {158, 54}},   {"Bubble 2", {158, 54}},
        {"Arrow 3", {128, 28}}, {"Arrow 4", {128, 28}},    {"Arrow 5", {168, 56}},
        {"Arrow 6", {168, 56}}, {"RoundedRect", {120, 20}}};
    for (const auto &[name, size] : sizes)
        QTest::newRow(name) << size;
}

void VectorShapeTest::takesTheRoomItNeeds()
{
    QTEST(Shape(QTest::currentDataTag()).image().size(), "size");
}

void VectorShapeTest::surroundsTheText_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("lineWidth");
    for (int index = 1; index < manager()->GetEffectCount(); ++index) {
        const QByteArray name = manager()->GetEffectName(index);
        for (const int lineWidth : {0, 7, 21})
            QTest::addRow("%s, %d", name.constData(), lineWidth) << name << lineWidth;
    }
}

void VectorShapeTest::surroundsTheText()
{
    QFETCH(QByteArray, name);
    QFETCH(int, lineWidth);
    const QRectF text(300, 200, 100, 20);
    const Shape shape(name, text, lineWidth);
    shape->SetParam("Fill Color", 0xF00 / 4095.0);
    const QImage image = shape.image();
    const QRectF place = shape.place();
    QCOMPARE(image.size(), QSize(int(place.width()), int(place.height())));
    const QPointF offCentre = place.center() - text.center();
    QVERIFY(qAbs(offCentre.x()) <= 2 && qAbs(offCentre.y()) <= 2);
    QVERIFY(countPixels(image, text.translated(-place.topLeft()).toRect(), qRgb(240, 0, 0)) >=
            1900);
    QCOMPARE(countPixels(image, image.rect(), qRgb(240, 240, 240)) > 0, lineWidth > 0);

    if (lineWidth == 7) {
        // The fill lies over the outline's innermost pixel; the left bubble leaves less room.
        const QRect middleColumn(image.width() / 2, 0, 1, image.height() / 2);
        QCOMPARE(countPixels(image, middleColumn, qRgb(240, 240, 240)), name == "Bubble 1" ? 5 : 6);
        m_media.write("shape.bmp", shape.file());
        const QByteArray pixels(reinterpret_cast<const char *>(image.constBits()),
                                int(image.sizeInBytes()));
        QVERIFY(m_media.picturesOf(m_media.path("shape.bmp"), "bgra", image.size()).value(0) ==
                pixels);
    }
}

void VectorShapeTest::pointsItsWay_data()
{
    QTest::addColumn<bool>("right");
    for (const char *name : {"Arrow 1", "Arrow 3", "Arrow 5", "Bubble 2"})
        QTest::newRow(name) << true;
    for (const char *name : {"Arrow 2", "Arrow 4", "Arrow 6", "Bubble 1"})
        QTest::newRow(name) << false;
}

void VectorShapeTest::pointsItsWay()
{
    const QByteArray name = QTest::currentDataTag();
    const QImage image = Shape(name).image();
    // The tip of an arrow lies in the middle row, the tail of a bubble in the last rows.
    const int row = name.startsWith("Arrow") ? image.height() / 2 : image.height() - 3;
    int balance = 0;
    for (int x = 0; x < image.width(); ++x)
        balance += qAlpha(image.pixel(x, row)) * (x < image.width() / 2 ? -1 : 1);
    QVERIFY(qAbs(balance) > 255);
    QTEST(balance > 0, "right");
}

void VectorShapeTest::paintsWithItsParameters()
{
    const Shape box("Rectangle", {10, 20, 100, 30}, 4);
    QCOMPARE(box.place(), QRectF(6, 16, 108, 38));
    QCOMPARE(Shape("RoundedRect", {10, 20, 100, 30}).place(), QRectF(-5, 20, 130, 30));
    QCOMPARE(box.image().pixel(4, 4), 0xFFB0B0B0);
    QCOMPARE(box.image().pixel(0, 0), 0xFFF0F0F0);  // the corner is mitred

    // The fill's colour is rounded, the outline's cut.
    box->SetParam("Fill Color", 0.5);
    box->SetParam("Outline Color", 0.5);
    QCOMPARE(box.image().pixel(50, 20), 0xFF800000);
    QCOMPARE(box.image().pixel(50, 3), 0xFF70F0F0);
    box->SetParam("Outline Style", 1);
    const int dashed = countPixels(box.image(), {0, 1, 108, 1}, 0xFF70F0F0);
    QVERIFY(dashed > 50 && dashed < 100);

    box->SetParam("Fill Style", 0.5);
    box->SetParam("Fill Opacity", 50);
    box->SetParam("Outline Opacity", 20);
    QCOMPARE(box.image().pixel(50, 5), 0xFFFFFFFF);
    QCOMPARE(qAlpha(box.image().pixel(50, 30)), 127);
    QCOMPARE(qAlpha(box.image().pixel(5, 1)), 51);

    QVERIFY(box->SetParam("Fill Opacity", 250) && box->GetParam("Fill Opacity") == 250);
    QVERIFY(!box->SetParam(nullptr, 1) && box->GetParam(nullptr) == 0);
    QCOMPARE(Shape("Normal").file().mid(122), QByteArray(100 * 20 * 4, 0));
    QCOMPARE(Shape("Rectangle", {}).file().size(), 122);
}

void VectorShapeTest::keepsItsImageWhileOnlyThePlaceChanges()
{
    const Shape shape("Rectangle");
    constexpr int kPixel = 122;
    constexpr unsigned char kMark = 1;
    shape->ProcessImage()[kPixel] = kMark;
    shape->setImageGeometry(5, 6, 100 + 1e-7, 20);
    QCOMPARE(shape->ProcessImage()[kPixel], kMark);
    QCOMPARE(shape.place().topLeft(), QPointF(5, 6));
    shape->setImageGeometry(5, 6, 100 + 1e-5, 20);
    QVERIFY(shape->ProcessImage()[kPixel] != kMark);
}

void VectorShapeTest::givesNoImageThatIsTooLarge()
{
    const Shape shape("RoundedRect");
    for (const double width : {16383.0, 1e6, qInf(), qQNaN()}) {
        shape->setImageGeometry(0, 0, 16382, 2);
        QCOMPARE(shape.image().width(), 16384);
        shape->setImageGeometry(0, 0, width, 2);
        QVERIFY(!shape->ProcessImage() && shape->ImageDataLength() == 0);
    }
}

void VectorShapeTest::cloudIsTwiceAsWideAsHigh()
{
    const QSizeF sizes[][2] = {{{100, 20}, {100, 50}}, {{100, 60}, {120, 60}}, {{4, 2}, {10, 5}}};
    for (const auto &[text, cloud] : sizes) {
        QRectCloudImageDraw drawer;
        drawer.calcRect({0, 0, text.width(), text.height()}, 0);
        QCOMPARE(drawer.getCloudRect().size(), cloud);
    }
}

void VectorShapeTest::withstandsOddInput()
{
    OddNumbers odd;
    for (int index = 0; index < manager()->GetEffectCount(); ++index) {
        const char *name = manager()->GetEffectName(index);
        const Shape shape(name);
        for (int round = 0; round < 60; ++round) {
            shape->setImageGeometry(odd.real(900), odd.real(900), odd.real(90), odd.real(40));
            for (const char *param : {"Fill Style", "Fill Color", "Outline Color"})
                shape->SetParam(param, odd.real(1));
            shape->SetParam("Outline Style", odd.real(20));
            shape->SetParam("Outline Thickness", odd.real(100));
            const QByteArray file = shape.file();
            const QSize size = QImage::fromData(file).size();
            QVERIFY2(file.isEmpty() || file.size() == 122 + size.width() * size.height() * 4, name);
        }
    }
}

void VectorShapeTest::defaultsReachLaterEffectsOnly()
{
    const Shape before("Cloud");
    QVERIFY(manager()->SetEffectParamDefaultValue("Cloud", 1, 0.0));
    QCOMPARE(Shape("Cloud").image().pixel(71, 59), 0xFF000000);
    QCOMPARE(before.image().pixel(71, 59), 0xFFF0B010);
}

static const RegisterTest<VectorShapeTest> s_registered("asan");

#include "VectorShapeTest.moc"
