#include "CSubtitleEffect.h"
#include "CommaLocale.h"
#include "OddNumbers.h"
#include "RegisterTest.h"
#include "TextEffectCaller.h"

#include <QRegularExpression>
#include <QScopeGuard>
#include <QTest>

#include <functional>
#include <map>

using Caller = TextEffectCaller;
using Setup = std::function<void(ISubEff &)>;
Q_DECLARE_METATYPE(Setup)

namespace {

/// An effect's text with its ASCII characters decoded, and ¶ between its events.
QString readable(QByteArray text)
{
    for (int at = 0; at + 2 < text.size(); ++at) {
        if (text[at] == char(0xE0) && uchar(text[at + 1]) <= 0x81)
            text.replace(at, 3,
                         QByteArray(1, char((text[at + 1] & 1) << 6 | (text[at + 2] & 0x3F))));
    }
    return QString::fromUtf8(text).replace('\n', "¶");
}

/// Whether `text` is `pattern`, in which … stands for anything.
bool matches(const QString &text, const QString &pattern)
{
    QStringList pieces = pattern.split("…");
    for (QString &piece : pieces)
        piece = QRegularExpression::escape(piece);
    return text.contains(
        QRegularExpression(QRegularExpression::anchoredPattern(pieces.join(".*"))));
}

void addCase(
    const char *title, const char *name, int usingType, const char *text, const char *expected,
    const Setup &setup = [](ISubEff &) {})
{
    QTest::addRow("%s: %s", name, title)
        << QByteArray(name) << usingType << QByteArray(text) << expected << setup;
}

Setup lasting(quint64 duration)
{
    return [=](ISubEff &effect) {
        effect.SetDuration(duration);
    };
}

Setup with(const char *param, double value)
{
    return [=](ISubEff &effect) {
        effect.SetParam(param, value);
    };
}

/// A box of 96 x 28.8 script pixels in the middle of the picture.
Setup boxed(unsigned alignment, double angle)
{
    return [=](ISubEff &effect) {
        effect.SetPosition(0.5, 0.5);
        effect.SetTextRectWH(0.25, 0.1);
        effect.SetAlignment(alignment);
        effect.SetAngle(angle);
    };
}

void addTimeCases()
{
    addCase("no window is the whole line", "Expansion", 2, "a",
            R"(…\t(0,700,\fscy100)\t(4300,5000,\fscy0)}a)");
    addCase("the window follows the duration", "Expansion", 2, "a", R"(…\t(8300,9000,\fscy0)}a)",
            [](ISubEff &effect) {
                effect.ProcessString("a");
                effect.SetDuration(9000);
            });
    addCase("a late window", "Expansion", 2, "a", R"(…\t(900,999,\fscy100)\t(999,1000,\fscy0)}a)",
            [](ISubEff &effect) {
                effect.SetDuration(1000);
                effect.SetMotionTime(900, 1000);
                effect.SetParam("Enter Duration", 0.3);
            });
    addCase("an exit longer than its window", "Expansion", 2, "a", R"(…\t(0,300,\fscy0)}a)",
            [](ISubEff &effect) { effect.SetMotionTime(0, 300); });
    addCase("a negative time", "Expansion", 2, "a", R"(…\t(0,1,\fscy100)…)",
            with("Enter Duration", -2));
    addCase("frame rates", "Expansion", 1, "a", R"(…\t(35,700,\fscy100)\t(5000,5000,\fscy0)}a)",
            [](ISubEff &effect) {
                effect.SetFrameRate(30000, 1001);
                effect.SetFrameRate(0, 1);
                effect.SetFrameRate(-25, 1);
                effect.SetFrameRate(25, -1);
            });
    addCase("no entrance hands over at once", "Push", 3, "a", R"(…{\t(200,200,\alphaff)}a¶…)",
            [](ISubEff &effect) {
                effect.SetMotionTime(200, 5000);
                effect.SetTransitionDuration(0, 700);
            });
    const Setup combined = [](ISubEff &effect) {
        effect.SetIsCombined(true);
    };
    addCase("combined entrance", "Fade Singly", 1, "ab",
            R"(…\t(700,700,\alphaff)}a…\t(700,700,\alphaff)}b)", combined);
    addCase("combined exit", "Fade Singly", 2, "a",
            R"(…{\alphaff\t(700,700,\1a0\2a0\3a0\4a0)\t(4300,5000,\alphaff)}a)", combined);
    addCase("combined exit", "Push", 2, "a",
            R"(¶{\alphaff\t(700,700,\1a0\2a0\3a0\4a0)}…4300,5000)}a)", combined);
}

void addLookCases()
{
    addCase(
        "stops at one percent", "Narrow", 3, "abcdefghijkl",
        R"({\a10\pos(0,0)}{\fscx100.00\fscy100.00}a{\fscx90.00\fscy90.00}b…{\fscx10.00\fscy10.00}j{\fscx1.00\fscy1.00}k{\fscx1.00\fscy1.00}l)");
    addCase("wraps", "Static Color", 3, "abc",
            R"({\a10\pos(0,0)}{\1cffffff}a{\1c199999}b{\1c333333}c)");
    addCase("three", "Arcuate", 3, "abc",
            R"({\a6\org(0,0)}{\pos(0,-72)\frz74.0}a¶…\frz14.0}b¶…\frz-46.0}c)");
    addCase(
        "zigzag", "Curve", 3, "abcdefghi",
        R"(…}{\fay0.80}a{\fay0.40}b{\fay0.00}c{\fay-0.40}d{\fay-0.80}e{\fay-0.40}f{\fay0.00}g{\fay0.40}h{\fay0.80}i)");
    addCase("no turns", "Curve", 3, "ab", R"(…}{\fay0.00}a{\fay0.00}b)", with("Turn Count", 0));
    addCase("stray bytes", "Blur", 3,
            "\x80\xBF"
            "a",
            R"({\a10\pos(0,0)}{\blur1.0}a)");
}

void addWholeLineCases()
{
    addCase("defaults", "Left Roll", 1, "A", R"({\a10\move(385,0,-1,0,42,5000)}A)");
    addCase("defaults", "Brake", 3, "A",
            R"({\a10\move(-1,0,0,0,42,305)\t(305,634,0.2,\fsp10)\t(634,700,\fsp0)})"
            R"({\t(700,700,\alphaff)}A¶{\alphaff\t(700,700,\1a0\2a0\3a0\4a0)})"
            R"({\a10\t(4300,4650,0.2,\fsp-5)\t(4650,4720,\fsp5)\move(0,0,385,0,4650,5000)}A)");
    addCase("entrance alone", "Push", 1, "A", R"({\a10\clip(-1,0,1,288)\move(-2,0,0,0,42,700)}A)");
    addCase("a sixth", "Fade Slide Left", 2, "A",
            R"({\a10\move(64,0,-64,0,0,5000)\fade(255,0,255,0,2000,3000,5000)}A)");
    addCase("centre", "Left Insert", 1, "A", R"({\a10\clip(142,0,384,288)\move(93,144,…)",
            boxed(10, 0));
    addCase("right", "Left Insert", 1, "A", R"({\a11\clip(94,0,384,288)…)", boxed(11, 0));
    addCase("left, upside down", "Left Insert", 1, "A", R"({\a9\clip(94,0,384,288)…)",
            boxed(9, -540));
    addCase("left, turned back", "Left Insert", 1, "A", R"({\a9\clip(183,0,384,288)…)",
            boxed(9, -400));
    addCase("right, standing", "Up Scroll", 1, "A", R"({\a11\move(192,417,192,144,42,700)}A)",
            boxed(11, 90));
    addCase("beyond the picture", "Right Insert", 1, "A", R"({\a10\clip(-385,0,-382,288)…)",
            [](ISubEff &effect) { effect.SetPosition(-1, 0); });
    addCase("tilted", "Rotate Zoom In 1", 2, "A", R"(…\frz330.00\fscx50…\frz690.00)}A)",
            boxed(10, 30));
    addCase("level", "Clockwise Rotate Zoom In 1", 2, "A", R"(…\frz0.00\fscx50…\frz-360.00)}A)");
    addCase("a frame late", "Zoom In 2", 1, "A",
            R"({\a10\pos(0,0)\t(42,5042,\fscx1000\fscy1000)}A)");
    addCase("thirds", "Rotate Zoom In 2", 2, "A",
            R"({\sts(0,666)…}A¶{\sts(666,4334)…\t(666,1334,\fscx100\fscy100)}A)");
    addCase("fastest", "Beat", 2, "A",
            R"(…(0,0)\t(0,62,\fs28)\t(62,125,\fs20)\t(375,…4625,\fs20)}A)", with("Speed", 1));
    addCase("no period", "Beat", 2, "A", R"({\a10\pos(0,0)}A)", with("Speed", 1.5));
}

void addCharacterCases()
{
    addCase(
        "two", "Flash", 3, "ab",
        R"(…\t(42,252,…\t(252,568,…\t(4636,4860,\alphaff)}a…\t(174,384,…\t(4776,5000,\alphaff)}b)");
    addCase("leaves backwards", "Float", 3, "ab",
            R"(…\t(4440,5000,\alphaff\fay-1)}a…\t(4300,4860,\alphaff\fay-1)}b)");
    addCase(
        "words", "Pop Up Word", 2, "ab c d",
        R"(…\frx110\t(0,350,…}ab{…\t(175,525,…} c{…\t(350,700,…\t(4650,5000,\alphaff\frx90)} d)");
    addCase("one word", "Pop Up Word", 2, "ab",
            R"(…\frx110\t(0,700,…\t(4300,5000,\alphaff\frx90)}ab)");
    // The C library's numbers after seed 1 pick the slots 3, 2, 0, 4, 1.
    addCase(
        "order", "Random", 2, "abcde",
        R"(…\t(420,560,…}a{\alphaff\t(280,420,…}b{\alphaff\t(0,140,…}c{\alphaff\t(560,700,…}d{\alphaff\t(140,280,…}e)",
        with("Offset", 1));
}

void addClockCases()
{
    addCase("short", "Timing 1", 3, "", R"({\sts(0,1000)}{\a10\pos(0,0)}0)", lasting(999));
    addCase("short", "Count Down 1", 3, "", R"({\sts(0,1999)}{\a10\pos(0,0)}0¶)", lasting(999));
    addCase("a minute", "Timing 2", 3, "",
            R"(…}00:59¶{\sts(60000,1000)}…}01:00¶{\sts(61000,1000)}…}01:01)", lasting(61000));
    addCase("over an hour", "Timing 2", 3, "",
            R"(…}59:59¶{\sts(3600000,3640000)}{\a10\pos(0,0)}60:00)", lasting(4000000));
    addCase(
        "over a day", "Count Down 3", 3, "",
        R"({\sts(0,3601000)}{\a10\pos(0,0)}24:00:00¶{\sts(3601000,1000)}{\a10\pos(0,0)}23:59:59¶…)",
        lasting(90000000));
    addCase("over a day", "Count Down 1", 3, "", R"({\sts(0,3601000)}{\a10\pos(0,0)}86400¶…)",
            lasting(90000000));
}

void setOddValues(ISubEff &effect, OddNumbers &odd)
{
    effect.SetResXY(odd.whole(2000u), odd.whole(2000u));
    effect.SetCanvasWH(odd.whole(2000u), odd.whole(2000u));
    effect.SetFontSize(odd.whole(99u));
    effect.SetPosition(odd.real(1), odd.real(1));
    effect.SetScale(odd.whole(300u), odd.whole(300u));
    effect.SetSpace(odd.real(9), odd.real(9));
    effect.SetAngle(odd.real(360));
    effect.SetOutlineSize(odd.real(9));
    effect.SetTextRectWH(odd.real(1), odd.real(1));
    effect.SetAlignment(odd.whole(12u));
    effect.SetDuration(odd.whole<std::uint64_t>(9000));
    effect.SetMotionTime(odd.whole<std::uint64_t>(9000), odd.whole<std::uint64_t>(9000));
    effect.SetTransitionDuration(odd.whole<std::uint64_t>(900), odd.whole<std::uint64_t>(900));
    effect.SetFrameRate(odd.whole(60), odd.whole(2));
    effect.SetIsCombined(odd.pick({false, true}));
    effect.SetUsingType(SubtitleEffect::EffectUsingType(odd.whole(3)));
    for (int i = 0; i < 4; ++i)
        effect.SetParam(odd.whole(4), odd.real(1.5));
}

}  // namespace

/// The tag text of the subtitle effects.
class SubtitleEffectTest : public QObject
{
    Q_OBJECT

private slots:
    void everyEffectWritesItsTagsInAnyLocale();
    void writes_data();
    void writes();
    void unlistedGeneratorsWrite_data();
    void unlistedGeneratorsWrite();
    void keepsItsSettings();
    void namesItsBestMoment();
    void textNeverBecomesATag();
    void takesItsOwnResultAndEmptyTexts();
    void withstandsOddInput();
    void endlessLinesEnd();
};

void SubtitleEffectTest::everyEffectWritesItsTagsInAnyLocale()
{
    const CommaLocale locale;
    QVERIFY(locale.isActive());
    QFile file(TEST_DATA_DIR "/subtitle-effects.txt");
    QVERIFY(file.open(QIODevice::ReadOnly));
    for (const QByteArray &name : Caller::names()) {
        const Caller::Effect effect = Caller::create(name);
        effect->SetResXY(640, 360);
        effect->SetCanvasWH(1920, 1080);
        effect->SetPosition(0.4, 0.7);
        effect->SetScale(120, 90);
        effect->SetFontSize(24);
        effect->SetSpace(1.5, 0);
        Caller::setLook(*effect, 2, {0xE0112233, 0xD0445566, 0xC0778899, 0xB0AABBCC});
        effect->SetAngle(30);
        effect->SetTextRectWH(0.3, 0.08);
        effect->SetAlignment(9);
        effect->SetDuration(2900);
        effect->SetMotionTime(100, 2800);
        effect->SetTransitionDuration(900, 601);
        const QString expected = QString::fromUtf8(file.readLine());
        for (int call = 0; call < 2; ++call)
            QCOMPARE(name + '\t' + readable(effect->ProcessString("a é")) + '\n', expected);
    }
    QVERIFY(file.atEnd());
}

void SubtitleEffectTest::writes_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("usingType");
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<QString>("expected");
    QTest::addColumn<Setup>("setup");
    addTimeCases();
    addLookCases();
    addWholeLineCases();
    addCharacterCases();
    addClockCases();
}

void SubtitleEffectTest::writes()
{
    QFETCH(QByteArray, name);
    QFETCH(int, usingType);
    QFETCH(QByteArray, text);
    QFETCH(QString, expected);
    QFETCH(Setup, setup);
    const Caller::Effect effect = Caller::create(name, usingType);
    setup(*effect);
    const QByteArray first = effect->ProcessString(text);
    QVERIFY2(matches(readable(first), expected), qPrintable(readable(first).left(900)));
    QCOMPARE(QByteArray(effect->ProcessString(text)), first);
}

Q_DECLARE_METATYPE(SubtitleEffectRow)

void SubtitleEffectTest::unlistedGeneratorsWrite_data()
{
    QTest::addColumn<SubtitleEffectRow>("row");
    QTest::addColumn<QString>("expected");
    const auto add = [](const char *name, void (CSubtitleEffect::*generator)(const char *),
                        const std::map<const char *, double> &params, const char *expected) {
        SubtitleEffectRow row{EffType::Test, Animated, name, generator};
        for (const auto &[param, value] : params)
            row.params[row.paramCount++] = {param, 0, 0, value};
        QTest::newRow(name) << row << expected;
    };
    using E = CSubtitleEffect;
    add("transparent", &E::TransparentEffect, {{"Transparent", 128.9}},
        R"({\a10\pos(0,0)}{\1a80\4a80}ab)");
    add("shake", &E::ShakeEffect, {{"Speed", 0.5}, {kMotionDuration, 0.6}},
        R"({\a10\pos(-20,0)\frz-15\t(0,50,\frz15)\t(250,300,\frz-15)}a¶)"
        R"({\a10\pos(0,0)\frz15\t(0,50,\frz-15)\t(250,300,\frz15)}b¶)");
    add("no shake", &E::ShakeEffect, {{"Speed", 0}, {kMotionDuration, 2}},
        R"({\a10\pos(-20,0)\frz-15}a¶{\a10\pos(0,0)\frz15}b¶)");
    add("spiral", &E::SpiralDescentEffect, {},
        R"({\a10\be40\frz5\move(0,0,0,0,0,5000)\t(0,5000,0.2,\fry3600)\t(1250,5000,\frz1\be0)}ab)");
    add("no fade", &E::FadeEffect, {}, "ab");
    add("fade", &E::FadeEffect,
        {{"Begin Alpha", 255},
         {"Hold Alpha", 16},
         {"End Alpha", 200},
         {"Offset", 0.5},
         {"FadeInTime", 0.2},
         {"FadeOutTime", 0}},
        R"({\a10\pos(0,0)}{\alphaff\t(0,750,\1a0\2a0\3a0\4a0)\t(3750,3750,\alpha10)}a)"
        R"({\alphaff\t(1250,2000,\1a0\2a0\3a0\4a0)\t(5000,5000,\alpha10)}b)");
    add("float out", &E::FloatOutEffect, {},
        R"({\a10\pos(0,0)}{\r\t(1694,4999,\alphaff\fay-1)}a{\r\t(42,3347,\alphaff\fay-1)}b)");
    add("raster", &E::RasterEffect, {}, "");
}

void SubtitleEffectTest::unlistedGeneratorsWrite()
{
    QFETCH(SubtitleEffectRow, row);
    SubtitleEffectRow &borrowed = *kSubtitleEffects.row("Test");
    const auto giveBack = qScopeGuard([&borrowed, before = borrowed] { borrowed = before; });
    borrowed = row;
    const Caller::Effect effect = Caller::create(row.name);
    QTEST(readable(effect->ProcessString("ab")), "expected");

    OddNumbers odd;
    for (int round = 0; round < 50; ++round) {
        setOddValues(*effect, odd);
        effect->ProcessString("abc");
    }
}

void SubtitleEffectTest::keepsItsSettings()
{
    const Caller::Effect blur = Caller::create("Blur");
    QCOMPARE(blur->GetParam("Edge Blur"), 1.0);
    QVERIFY(blur->GetParam("Offset") == -65535 && blur->GetParam(-1) == -65535);
    QVERIFY(!blur->SetParam(1, 3.0) && !blur->SetParam(nullptr, 3.0));
    QVERIFY(!blur->SetTransitionDuration(700, 700));
    QVERIFY(blur->SetAlignment(11) && !blur->SetAlignment(4) && !blur->SetAlignment(13));
    QCOMPARE(blur->GetAlignment(), 11u);
    QVERIFY(blur->GetAlignmentEnable() && !Caller::create("Bounce")->GetAlignmentEnable());

    const Caller::Effect fade = Caller::create("Fade All");
    Caller::setLook(*fade, 0, {0x80FF0000, 0xFF00FF00, 0xFF0000FF, 0});
    std::array<std::uint32_t, 4> colours;
    fade->GetColor(colours[0], colours[1], colours[2], colours[3]);
    QVERIFY((colours == std::array<std::uint32_t, 4>{0x0000FF, 0x00FF00, 0xFF0000, 0}));
    QCOMPARE(fade->GetOutlineSize(), 0.5);
    QVERIFY(QByteArray(fade->ProcessString("a")).contains(R"(\1a7f\2a0\3aff\4aff)"));

    std::uint64_t enter = 0;
    std::uint64_t exit = 0;
    QVERIFY(fade->SetTransitionDuration(250, 1500));
    fade->GetTransitionDuration(enter, exit);
    QVERIFY(enter == 250 && exit == 1500);

    CSubtitleEffect unbound(EffType(3), SubtitleEffect::UseEnter);
    QVERIFY(!unbound.ProcessString("a") && !unbound.SetParam(0, 1) &&
            !unbound.GetAlignmentEnable());
}

void SubtitleEffectTest::namesItsBestMoment()
{
    const std::pair<const char *, int> moments[] = {
        {"Normal", 0},       {"Zoom In 2", 0},      {"Eddy", 2000}, {"Brake", 2400},
        {"Left Roll", 2400}, {"Grow Shrink", 5000}, {"Test", 2400}};
    for (const auto &[name, moment] : moments) {
        const Caller::Effect effect = Caller::create(name);
        effect->SetMotionTime(0, 5000);
        effect->SetTransitionDuration(500, 700);
        QCOMPARE(int(effect->GetProperTime()), moment);
    }
    // Without a window of its own an effect lasts as long as the line, written already or not.
    const Caller::Effect brake = Caller::create("Brake");
    for (const int duration : {5000, 2000}) {
        brake->SetDuration(duration);
        for (int call = 0; call < 2; ++call) {
            QCOMPARE(int(brake->GetProperTime()), duration / 2);
            brake->ProcessString("a");
        }
    }
    std::uint64_t start = 1;
    std::uint64_t end = 1;
    brake->GetMotionTime(start, end);
    QVERIFY(start == 0 && end == 0);
}

void SubtitleEffectTest::textNeverBecomesATag()
{
    const auto asciiOf = [](QByteArray text) {
        text.resize(
            std::remove_if(text.begin(), text.end(), [](char byte) { return byte & 0x80; }) -
            text.begin());
        return text;
    };
    for (const QByteArray &name : Caller::names()) {
        const Caller::Effect effect = Caller::create(name);
        const QByteArray harmless = asciiOf(effect->ProcessString("ééééééééééééé"));
        QCOMPARE(asciiOf(effect->ProcessString("{\\p1}\\N\n%d\xF0{\xFF")), harmless);
    }
}

void SubtitleEffectTest::takesItsOwnResultAndEmptyTexts()
{
    const Caller::Effect normal = Caller::create("Normal");
    QCOMPARE(normal->ProcessString(normal->ProcessString("a\tb")),
             "\xE0\x81\xA1\xE0\x80\xA0\xE0\x81\xA2");
    QCOMPARE(normal->GetNormalAssTypeString(normal->GetNormalAssTypeString("{a")),
             R"({\a10\pos(0,0)}{\a10\pos(0,0)}{a)");
    QVERIFY(!normal->GetNormalAssTypeString(nullptr));

    for (const QByteArray &name : Caller::names()) {
        const Caller::Effect effect = Caller::create(name);
        const bool isClock = name.startsWith("Timing") || name.startsWith("Count Down");
        QVERIFY2(effect->ProcessString("a") && !effect->ProcessString(nullptr), name);
        for (const char *empty : {"", "\x80\xBF"})
            QVERIFY2((effect->ProcessString(empty) != nullptr) == isClock, name);
        effect->SetDuration(0);
        QVERIFY2((effect->ProcessString("a") == nullptr) == isClock, name);
    }
}

void SubtitleEffectTest::withstandsOddInput()
{
    OddNumbers odd;
    const QRegularExpression wrapped(R"([(,]\d{20}[,)])");
    for (const QByteArray &name : Caller::names()) {
        const Caller::Effect effect = Caller::create(name);
        // The clocks write a whole day for every odd duration.
        const int rounds = name.startsWith("Timing") || name.startsWith("Count Down") ? 8 : 150;
        for (int round = 0; round < rounds; ++round) {
            setOddValues(*effect, odd);
            const char *text = odd.pick({"a", "a b\xF0", "\x80\xFF\xFF", " \xE0\x80", "\xC3"});
            const QByteArray tags = QByteArray(effect->ProcessString(text)).left(2000);
            QVERIFY2(!QString::fromLatin1(tags).contains(wrapped), tags);
            QVERIFY2(effect->GetProperTime() < 1ull << 62, name);
        }
    }
}

void SubtitleEffectTest::endlessLinesEnd()
{
    for (const char *name : {"Timing 1", "Beat"}) {
        const Caller::Effect effect = Caller::create(name);
        effect->SetDuration(UINT64_MAX);
        effect->SetParam(kMotionDuration, 1e30);
        const std::size_t length = std::strlen(effect->ProcessString("a"));
        QVERIFY2(length > 1'000'000 && length < 20'000'000, name);
    }
}

static const RegisterTest<SubtitleEffectTest> s_registered("asan");

#include "SubtitleEffectTest.moc"
