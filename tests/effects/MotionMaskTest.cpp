#include "ArcTangent.h"
#include "MotionFrame.h"
#include "PlainMasks.h"
#include "RegisterTest.h"
#include "UnlistedRows.h"

#include <QRandomGenerator>
#include <QTest>

#include <climits>

using PlainMasks::Pixel;

namespace {

void placeAtRandom(WM_MN::WMMotionChangeParam &state, QRandomGenerator &random)
{
    state.left = random.bounded(1.0) - 0.2;
    state.top = random.bounded(1.0) - 0.2;
    state.width = random.bounded(1.2);
    state.height = random.bounded(1.2);
    state.angle = random.bounded(2) ? random.bounded(-100, 400) : 0;
}

/// Round moments, at which edges fall on whole pixels and rays on the axes, and any others.
double randomProgress(QRandomGenerator &random)
{
    const double nearEnds[] = {0, 0.00005, 0.99995, 1};
    switch (random.bounded(5)) {
    case 0:
        return nearEnds[random.bounded(4)];
    case 1:
    case 2:
        return random.bounded(41) * 25'000 / 1e6;
    default:
        return random.bounded(1'000'000) / 1e6;
    }
}

int written(const Pixel &pixel, int old, bool isLater, bool inOverlap)
{
    if (pixel.kind == Pixel::Kept)
        return old;
    if (inOverlap && (pixel.kind == Pixel::Soft || pixel.kind == Pixel::SoftSingle))
        return 255;
    if (pixel.kind == Pixel::Painted || (!isLater && pixel.kind != Pixel::Blended))
        return int(pixel.level);
    const int t = pixel.kind == Pixel::SoftSingle ? int(float(old) * float(pixel.level))
                                                  : int(old * pixel.level);
    return (t + (t >> 8)) >> 8;
}

/// Runs the row and tells where its bytes first differ from those of the plain version.
QString differenceToPlain(const QByteArray &name, MotionFrame &frame, double p)
{
    const WM_MN::WMMotionChangeParam before = frame.state;
    const bool enters = frame.timing.isEnter;
    const double k = frame.timing.easing;
    const PlainMasks::Scene scene{
        before, before.maskWidth,        before.maskHeight, enters ? 255 : 0, enters ? 0 : 255,
        p,      (1 - k) * p + k * p * p, MotionFrame::kSpan};
    const PlainMasks::Polygon overlap(before, enters ? nullptr : frame.param.nextParam);
    const bool wholeCorners =
        name == "Alpha" || name == "Ripple" || name == "Test Transform Filter";
    const PlainMasks::Rule &rule = PlainMasks::rules().at(name);

    std::vector<std::uint8_t> expected = frame.bytes;
    for (int y = 0; y < scene.h; ++y) {
        for (int x = 0; x < scene.w; ++x) {
            std::uint8_t &byte = expected[std::size_t(y * before.maskStride + x)];
            byte =
                std::uint8_t(written(rule(scene, x, y), byte, before.maskWritten,
                                     overlap.contains(x, y, wholeCorners, name == "Linear Wipe")));
        }
    }
    frame.run(name, p);
    const auto [want, got] = std::mismatch(expected.begin(), expected.end(), frame.bytes.begin());
    if (want == expected.end())
        return {};
    const int place = int(want - expected.begin());
    return QString::asprintf(
        "%d x %d, enter %d, later %d, p %.6f, easing %g: (%d, %d) is %d, not %d", scene.w, scene.h,
        enters, before.maskWritten, p, k, place % before.maskStride, place / before.maskStride,
        *got, *want);
}

void addAllRows()
{
    QTest::addColumn<QByteArray>("name");
    for (int row = 0; row < motioners().GetWKMotionerCount(); ++row) {
        const QByteArray name = motioners().GetWKMotionerName(row);
        QTest::addRow("%d %s", row, name.data()) << name;
    }
}

bool paddingIsIntact(const MotionFrame &frame)
{
    const auto &s = frame.state;
    for (int i = 0; i < int(frame.bytes.size()); ++i) {
        const bool isPixel = s.maskWidth > 0 && s.maskHeight > 0 && i % s.maskStride < s.maskWidth;
        if (!isPixel && frame.bytes[std::size_t(i)] != MotionFrame::kPadding)
            return false;
    }
    return true;
}

}  // namespace

/// The masks of all transitions and motions: their bytes, and that nothing else is written.
class MotionMaskTest : public QObject
{
    Q_OBJECT

private slots:
    void equalsThePlainVersion_data();
    void equalsThePlainVersion();
    void raysEqualThePlainVersionAtEveryDegree();
    void insideMasksEqualThePlainVersion_data();
    void insideMasksEqualThePlainVersion();
    void staysInsideMasksOfAnySize_data() { addAllRows(); }
    void staysInsideMasksOfAnySize();
    void survivesAbsurdRecords_data() { addAllRows(); }
    void survivesAbsurdRecords();
    void doesNothingWithoutAUsableMask();
    void arcTangentEqualsTheLibrarys();

private:
    UnlistedRows m_unlisted;
};

void MotionMaskTest::equalsThePlainVersion_data()
{
    QTest::addColumn<QByteArray>("name");
    for (const auto &rule : PlainMasks::rules())
        QTest::newRow(rule.first) << rule.first;
}

void MotionMaskTest::equalsThePlainVersion()
{
    QFETCH(QByteArray, name);
    QRandomGenerator random(qHash(name, 0));
    for (int round = 0; round < 120; ++round) {
        const int longest = round % 3 ? 130 : 14;
        const int width = random.bounded(1, longest);
        MotionFrame frame(width, random.bounded(1, longest), round % 4 * 7);
        frame.fill([&] { return random.bounded(256); });
        frame.state.maskWritten = std::uint8_t(random.bounded(2));
        frame.timing.isEnter = std::uint8_t(random.bounded(2));
        frame.timing.easing = random.bounded(3) ? 0 : random.bounded(-4, 5) / 2.0;
        WM_MN::WMMotionChangeParam next;
        placeAtRandom(next, random);
        placeAtRandom(frame.state, random);
        if (round % 2) {  // so that the overlap is the whole watermark, and meets more bands
            next.left = next.top = -1;
            next.width = next.height = 3;
        }
        frame.param.nextParam = round % 5 ? &next : nullptr;
        QCOMPARE(differenceToPlain(name, frame, randomProgress(random)), QString());
    }
}

// Each of them changes its way of drawing at certain angles.
void MotionMaskTest::raysEqualThePlainVersionAtEveryDegree()
{
    for (const char *name : {"Sweep", "Scan", "Scan Clockwise", "Radar"}) {
        for (int step = 0; step <= 400; ++step) {
            MotionFrame frame(41, 30);
            QCOMPARE(differenceToPlain(name, frame, step * 2500 / 1e6), QString());
        }
    }
}

void MotionMaskTest::insideMasksEqualThePlainVersion_data()
{
    QTest::addColumn<QByteArray>("name");
    for (const QByteArray name : {"Evaporate", "Heart", "Evaporate Enter", "Evaporate Exit"})
        QTest::newRow(name) << name;
}

void MotionMaskTest::insideMasksEqualThePlainVersion()
{
    QFETCH(QByteArray, name);
    QRandomGenerator random(7);
    for (int round = 0; round < 100; ++round) {
        const int w = random.bounded(1, 90), h = random.bounded(1, 90);
        const int pw = random.bounded(1, 90), ph = random.bounded(1, 90), stride = pw + round % 3;
        std::vector<std::uint8_t> shape(std::size_t(stride * (ph - 1) + pw));
        std::generate(shape.begin(), shape.end(), [&] { return random.bounded(256); });
        MotionFrame frame(w, h);
        frame.useShape(shape, pw, ph, stride);
        frame.timing.isEnter = std::uint8_t(round % 2);
        WM_MN::WMMotionChangeParam next;
        placeAtRandom(next, random);
        placeAtRandom(frame.state, random);
        frame.param.nextParam = &next;
        const std::vector<std::uint8_t> mask = frame.bytes;
        const double p = randomProgress(random);
        frame.run(name, p);

        const auto &s = frame.state;
        const int cw = pw * h > ph * w ? ph * w / h : pw, ch = pw * h > ph * w ? ph : pw * h / w;
        QCOMPARE(QSize(s.insideMaskWidth, s.insideMaskHeight), QSize(cw, ch));
        QVERIFY(s.insideMaskStride == stride && s.maskWritten && frame.bytes == mask);
        const bool isMotion = name.contains(' ');
        const bool rises = isMotion ? name.endsWith("Enter") : frame.timing.isEnter;
        const PlainMasks::Polygon overlap(s, isMotion || rises ? nullptr : &next);
        for (int i = 0; i < cw * ch; ++i) {
            const int x = i % cw, y = i / cw;
            const int grey = shape[std::size_t((y + (ph - ch) / 2) * stride + x + (pw - cw) / 2)];
            const int t = std::clamp(255 - grey + int(p * 510 - 255), 0, 255);
            const int value = isMotion ? t : int(std::sqrt(t / 255.0) * 255);
            const double f = double(w) / cw;
            const bool opaque = overlap.contains(int(x * f), int(y * f), false, true);
            QCOMPARE(int(s.insideMaskBuffer[y * stride + x]), opaque  ? 255
                                                              : rises ? value
                                                                      : 255 - value);
        }
    }
}

void MotionMaskTest::staysInsideMasksOfAnySize()
{
    QFETCH(QByteArray, name);
    const std::vector<std::uint8_t> shape(6 * 4, 100);
    const int sizes[] = {0, 1, 2, 3, 4, 5, 7, 8, 9, 13, 24, 33, 41};
    int round = 0;
    for (const int width : sizes) {
        for (const int height : sizes) {
            for (const double p : {0.0, 0.23, 0.5, 0.78, 1.0}) {
                MotionFrame frame(width, height, ++round % 3 * 20);
                frame.useShape(shape, 6, 4, 6);
                frame.timing.isEnter = std::uint8_t(round % 2);
                frame.state.maskWritten = std::uint8_t(round / 2 % 2);
                frame.state.left = frame.state.top = 0.3;
                frame.param.nextParam = &frame.param.source;
                frame.param.source.width = frame.param.source.height = 2;
                frame.run(name, p);
                QVERIFY(paddingIsIntact(frame));
                QVERIFY(std::isfinite(frame.state.left + frame.state.top));
            }
        }
    }
}

// The sanitizers are the judges here: of overflows and addresses.
void MotionMaskTest::survivesAbsurdRecords()
{
    QFETCH(QByteArray, name);
    QRandomGenerator random(11);
    const auto oneOf = [&random](auto first, auto... others) {
        const decltype(first) all[] = {first, decltype(first)(others)...};
        return all[random.bounded(int(std::size(all)))];
    };
    const auto fraction = [&] {
        return oneOf(0.0, 0.5, 1, -3, 1e7, -1e7, 1e300, -1e300, qInf(), qQNaN());
    };
    const auto time = [&] {
        return oneOf(UINT64_MAX, UINT64_MAX / 2, 0, 1, 40040, 500'000, 1'000'000);
    };
    const std::vector<std::uint8_t> shape(6 * 4, 100);
    for (int round = 0; round < 300; ++round) {
        MotionFrame frame(45, 42);
        frame.useShape(shape, 6, 4, 6);
        for (WM_MN::WMMotionChangeParam *s : {&frame.param.source, &frame.state}) {
            for (double *value : {&s->left, &s->top, &s->width, &s->height})
                *value = fraction();
            s->angle = oneOf(0, 30, INT_MAX, INT_MIN);
            s->alpha = oneOf(255, INT_MAX, INT_MIN);
            s->textState = s->playResX = s->playResY = s->colourPercent[1] = oneOf(UINT32_MAX, 0);
            s->text = oneOf("a\xF0", "\x80\x80", "\xFF", "\x80z\xE2\x82");
        }
        frame.param.nextParam = &frame.param.source;
        frame.state.maskWritten = std::uint8_t(round / 2 % 2);
        frame.timing.isEnter = std::uint8_t(round % 2);
        frame.timing.easing = fraction();
        for (std::uint64_t *value : {&frame.timing.duration, &frame.timing.offset,
                                     &frame.param.elapsed, &frame.param.frameValue})
            *value = time();
        frame.runAsSet(name);
        QVERIFY(paddingIsIntact(frame));
    }
}

void MotionMaskTest::doesNothingWithoutAUsableMask()
{
    using State = WM_MN::WMMotionChangeParam;
    const std::function<void(State &)> faults[] = {[](State &s) { s.maskBuffer = nullptr; },
                                                   [](State &s) { s.maskWidth = -60; },
                                                   [](State &s) { s.maskHeight = -60; },
                                                   [](State &s) {
                                                       s.maskStride = 59;
                                                   }};
    const std::vector<std::uint8_t> shape(6 * 4, 100);
    for (int row = 0; row < motioners().GetWKMotionerCount(); ++row) {
        const QByteArray name = motioners().GetWKMotionerName(row);
        if (!makeMotioner(name)->IsUseMask() || name == "Test Text Motion Enter")
            continue;
        for (int round = 0; round < 8; ++round) {
            MotionFrame frame(60, 60, 0);
            frame.useShape(shape, 6, 4, 6);
            frame.timing.isEnter = std::uint8_t(round % 2);
            faults[round / 2](frame.state);
            frame.run(name, 0.3);
            const State &s = frame.state;
            QVERIFY2(!s.maskWritten && !s.insideMaskBuffer && s.insideMaskRect.left == 0 &&
                         s.left == 0 && s.top == 0 && s.alpha == 255 && s.filterName.empty() &&
                         s.colourPercent[1] == 100 &&
                         std::count(frame.bytes.begin(), frame.bytes.end(), 255) == 3600,
                     name);
        }
    }
}

void MotionMaskTest::arcTangentEqualsTheLibrarys()
{
    for (int y = -700; y <= 700; y += 7) {
        for (int x = -1000; x <= 1000; ++x) {
            if (x != 0 || y != 0)
                QVERIFY(std::abs(ArcTangent::of(y, x) - std::atan(double(y) / x)) < 5e-16);
        }
    }
}

static const RegisterTest<MotionMaskTest> s_registered("asan");

#include "MotionMaskTest.moc"
