#include "CommaLocale.h"
#include "RegisterTest.h"
#include "Saturation.h"
#include "SeededRandom.h"
#include "SpecialUtf8.h"
#include "TagText.h"

#include <QTest>

#include <cmath>
#include <cstdlib>

/// What the subtitle effects and the watermark motions share.
class EffectsCommonTest : public QObject
{
    Q_OBJECT

private slots:
    void drawsTheNumbersOfTheCLibrary();
    void writesNumbersAsPrintfDoesWithAPoint();
    void saturates();
    void walksBrokenText_data();
    void walksBrokenText();
};

void EffectsCommonTest::drawsTheNumbersOfTheCLibrary()
{
    for (const unsigned seed : {0u, 1u, 214u, 214u * 9999, 0x7FFFFFFFu, 0x80000001u, ~0u}) {
        SeededRandom random(seed);
        std::srand(seed);
        for (int i = 0; i < 1000; ++i)
            QCOMPARE(random.next(), std::rand());
    }
}

void EffectsCommonTest::writesNumbersAsPrintfDoesWithAPoint()
{
    const CommaLocale locale;
    QVERIFY(locale.isActive());
    TagText text;
    text.format("{\\a%d\\fad(%llu,%llu)", -3, UINT64_MAX, 2.9)
        .format("%x %x %02d:%02d ", 255, -65535.0, std::array{7, 59})
        .format("%.1lf %.2lf %.2lf %d}", 0.25, -0.001, 3, -1.9)
        .append("%d");
    QCOMPARE(text.str().c_str(),
             "{\\a-3\\fad(18446744073709551615,2)ff ffff0001 07:59 0.2 -0.00 3.00 -1}%d");
    QCOMPARE(TagText().format("%.2lf", -1.7e308).str().size(), std::size_t(313));
}

void EffectsCommonTest::saturates()
{
    QCOMPARE(truncInt(NAN), 0);
    QCOMPARE(truncInt(3e9), kLargestInt);
    QCOMPARE(truncInt(-INFINITY), -kLargestInt);
    QVERIFY(truncTime(NAN) == 0 && truncTime(-5) == 0 && truncTime(1e30) == kLargestTime);
    QVERIFY(timeMinus(3, 5) == 0 && timeMinus(5, 3) == 2);
    QVERIFY(timePlus(UINT64_MAX - 1, 2) == UINT64_MAX && timePlus(3, 5) == 8);
    QVERIFY(timeTimes(1ull << 63, 2) == UINT64_MAX && timeTimes(3, 5) == 15);
}

void EffectsCommonTest::walksBrokenText_data()
{
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<QByteArray>("characters");
    QTest::newRow("a tab is a space") << QByteArray("a\tb") << QByteArray("e081a1 e080a0 e081a2");
    QTest::newRow("not ASCII") << QByteArray("é😀") << QByteArray("c3a9 f09f9880");
    QTest::newRow("cut off") << QByteArray("\xF0\x9F{\xFF") << QByteArray("f09f e081bb ff");
    QTest::newRow("stray bytes") << QByteArray("\x80\x81\xC3\xA9\xA9") << QByteArray("c3a9a9");
    QTest::newRow("only stray bytes") << QByteArray("\x80\xBF") << QByteArray();
}

void EffectsCommonTest::walksBrokenText()
{
    QFETCH(QByteArray, text);
    const std::string encoded = specialUtf8(text.constData());
    QByteArrayList found;
    for (const std::string_view character : utf8Characters(encoded))
        found << QByteArray(character.data(), int(character.size())).toHex();
    QTEST(found.join(' '), "characters");
}

static const RegisterTest<EffectsCommonTest> s_registered("asan");

#include "EffectsCommonTest.moc"
