#include "FEAgorithmset.h"
#include "FilterCaller.h"
#include "PlainFilters.h"
#include "RegisterTest.h"

#include <QSet>
#include <QTest>

using Fields = QList<double>;
using Numbers = QList<int>;

/// The pictures that the filters make.
class FilterPixelsTest : public QObject
{
    Q_OBJECT

private slots:
    void equalsThePlainVersion_data();
    void equalsThePlainVersion();
    void swirlsALargePictureAsThePlainVersion();
    void copiesWhenTooWeak_data();
    void copiesWhenTooWeak();
    void changesAFlatPicture_data();
    void changesAFlatPicture();
    void takesPixelsFromTheirPlaces_data();
    void takesPixelsFromTheirPlaces();
    void blursAlongALine_data();
    void blursAlongALine();
    void scattersPixelsWithinTheRadius();
    void scattersBlocksWithTheirChroma();
    void rebuildsOnlyStaleRippleTables();
    void ripplesAPoint();

private:
    /// What differs between the plug-in's picture and the plain one.
    QByteArray againstPlain(const char *filter, const Fields &fields, const TestFrame &src,
                            TestFrame::Rows dstRows = TestFrame::Rows::Padded) const;

    FilterCaller m_plugin;
};

namespace {

/// Each pixel of each plane tells its place: packed ones hold column and row, planar ones `step`
/// times the row and the column.
TestFrame numbered(TestFormat format, QSize size, int step = 16)
{
    TestFrame frame(format, size, 1);
    for (int plane = 0; plane < frame.planeCount(); ++plane) {
        for (int y = 0; y < frame.size(plane).height(); ++y) {
            for (int x = 0; x < frame.size(plane).width(); ++x) {
                uint8_t *pixel = frame.at(plane, x, y);
                pixel[0] = frame.isPlanar() ? y * step + x : x;
                if (!frame.isPlanar())
                    pixel[1] = y;
            }
        }
    }
    return frame;
}

QPoint placeIn(const uint8_t *numberedPixel)
{
    return {numberedPixel[0], numberedPixel[1]};
}

}  // namespace

QByteArray FilterPixelsTest::againstPlain(const char *filter, const Fields &fields,
                                          const TestFrame &src, TestFrame::Rows dstRows) const
{
    const TestFrame expected(src.format(), src.size(), 2);
    plainFilter(filter, fields, expected, src);
    const TestFrame dst(src.format(), src.size(), 2, dstRows);
    if (m_plugin.run(dst, src, filter, m_plugin.blockWith(filter, fields).get()) != 0)
        return "refused";
    return dst.difference(expected);
}

void FilterPixelsTest::equalsThePlainVersion_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<Fields>("fields");
    const auto rows = [](const char *filter, const QList<Fields> &settings) {
        for (int i = 0; i < settings.size(); ++i)
            QTest::addRow("%s %d", filter, i) << QByteArray(filter) << settings[i];
    };
    // Multiples of pi turn some pixels onto a border, where an estimate does not do.
    rows("Swirl", {{0.5, 0.5, 1, 180},
                   {0.3, 0.6, 0.4, 360},
                   {0.5, 0.5, 1, 1e-5},
                   {0.5, 0.5, 0.6, 1e5},
                   {0.5, 0.5, 1e16, 45 * M_PI},
                   {0.5, 0.5, 1, 120 * M_PI},
                   {0.5, 0.5, 0.5, 1440 * M_PI},
                   {0.5, 0.5, 1, 11520 * M_PI}});
    rows("Pinch", {{0.5, 0.5, 1, 0.5}, {0.2, 0.9, 0.3, 1}, {-0.2, 0.5, 2, 3}});
    rows("Bulge", {{0.5, 0.5, 0.5, 0.5}, {0.7, 0.1, 0.05, 1}, {0.5, 1.2, 2, 3}});
    rows("Ripple", {{0, 0, 0, 90, 20, 0}, {0, 0, 0, 90, 20, 37.3}, {0, 0, 0, 10.5, 300, -7}});
    for (const char *mirror : {"Mirror Move X", "Mirror Move Y"})
        rows(mirror, {{0}, {0.3}, {1}, {1.4}, {-0.25}, {-1.02}, {-1.7}, {7.77}, {-10}});
    rows("Tile Scale", {{0.05}, {0.3}, {0.525}, {0.99}, {1.01}, {1.6}, {40}});
    rows("Zoom Blur", {{0.5, 0.5, 4}, {0.5, 0.5, 0.1}, {0.1, 1.3, 1.7}, {0.4, 0.4, 60}});
    rows("Motion Blur", {{4, 0}, {0.3, 0}, {4, 90}, {2.5, -36}, {3, 180}, {40, 20}});
    rows("Vignette",
         {{0.5, 0.5, 0.4, 1.8}, {0.2, 0.6, 0.1, 0.5}, {0.5, 0.5, 0, 0}, {0, 0, 0.6, 0.2}});
    rows("Focus Color", {{0.5, 0.5, 0.25, 0.5},
                         {0.1, 0.8, 0.5, 0},
                         {0.9, 0.2, -0.1, 1},
                         {-0.3, 1.2, 0.6, 1},
                         {1.5, 0.5, 1, 1},
                         {0.5, 0.5, 0.3, -1}});
    rows("Emboss", {{0.1}, {0.5}, {1}, {30}, {90}, {1e7}});
    rows("Sketch", {{0}, {0.37}, {1}, {-3}, {500}});
    rows("Comicbook", {{}});
}

void FilterPixelsTest::equalsThePlainVersion()
{
    QFETCH(QByteArray, filter);
    QFETCH(Fields, fields);
    using Rows = TestFrame::Rows;
    const std::tuple<QSize, Rows, Rows> frames[] = {{{64, 48}, Rows::Padded, Rows::Tight},
                                                    {{49, 37}, Rows::Tight, Rows::Padded},
                                                    {{23, 50}, Rows::BottomUp, Rows::Tight},
                                                    {{2, 3}, Rows::BottomUp, Rows::BottomUp},
                                                    {{1, 1}, Rows::Tight, Rows::Tight}};
    for (const TestFormat format : kAllFormats) {
        for (const auto &[size, srcRows, dstRows] : frames)
            QCOMPARE(againstPlain(filter, fields, TestFrame(format, size, 1, srcRows), dstRows),
                     "");
    }
}

void FilterPixelsTest::swirlsALargePictureAsThePlainVersion()
{
    const TestFrame src(kYuv420, {1921, 1081}, 1);
    QCOMPARE(againstPlain("Swirl", {0.5, 0.5, 1, 360}, src), "");
}

void FilterPixelsTest::copiesWhenTooWeak_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<int>("level");
    for (const char *filter : {"Ground Glass", "Swirl", "Emboss", "Pinch", "Bulge", "Zoom Blur",
                               "Motion Blur", "Tile Scale"}) {
        for (const int level : {0, -3000})
            QTest::addRow("%s %d", filter, level) << QByteArray(filter) << level;
    }
    QTest::newRow("a radius of half the height") << QByteArray("Ground Glass") << 7500;
}

void FilterPixelsTest::copiesWhenTooWeak()
{
    QFETCH(QByteArray, filter);
    QFETCH(int, level);
    for (const TestFormat format : {kYuva420, kRgb24, kBgr0}) {
        const TestFrame src(format, {49, 31}, 1);
        const TestFrame dst(format, src.size(), 2, TestFrame::Rows::BottomUp);
        m_plugin.run(dst, src, filter, m_plugin.block(filter, level).get());
        QCOMPARE(dst.difference(src), "");
    }
}

void FilterPixelsTest::changesAFlatPicture_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<int>("level");
    QTest::addColumn<int>("format");
    QTest::addColumn<QPoint>("place");
    QTest::addColumn<Numbers>("before");
    QTest::addColumn<Numbers>("after");
    int count = 0;
    const auto row = [&](const char *filter, int level, int format, QPoint place,
                         const Numbers &before, const Numbers &after) {
        QTest::addRow("%d %s", ++count, filter)
            << QByteArray(filter) << level << format << place << before << after;
    };
    row("Comicbook", 0, kBgra, {}, {10, 20, 30, 9}, {2, 3, 7, 9});
    row("Comicbook", 0, kRgba, {}, {255, 255, 255, 0}, {255, 255, 255, 0});
    row("Motion Blur", 5000, kYuv420, {}, {10, 250, 99}, {16, 240, 99});
    row("Zoom Blur", 10000, kRgb24, {}, {0, 77, 255}, {0, 77, 255});
    row("Vignette", 0, kBgra, {}, {200, 100, 0, 9}, {190, 95, 0, 9});
    row("Vignette", 0, kRgb24, {}, {200, 100, 0}, {156, 78, 0});
    row("Vignette", 10000, kYuv420, {}, {200, 30, 220}, {0, 128, 128});
    row("Vignette", 10000, kYuv420, {960, 540}, {200, 30, 220}, {200, 30, 220});
    // 25 pixels into a ring of 275; the gray of this red is 76.
    row("Focus Color", 0, kBgra, {1260, 540}, {0, 0, 255, 9}, {6, 6, 238, 9});
    row("Focus Color", 0, kRgba, {}, {255, 0, 0, 9}, {29, 29, 29, 9});
    row("Focus Color", 0, kBgra, {}, {255, 255, 255, 9}, {254, 254, 254, 9});
    row("Emboss", 3333, kRgb24, {}, {1, 77, 255}, {1, 77, 255});
    row("Emboss", 7777, kYuv420, {}, {250, 77, 3}, {235, 77, 16});
    row("Sketch", 5000, kYuv420, {}, {100, 1, 2}, {200, 128, 128});
    row("Sketch", 10000, kYuv420, {}, {100, 1, 2}, {235, 128, 128});
    row("Sketch", 0, kBgr24, {}, {100, 1, 2}, {100, 1, 2});
}

void FilterPixelsTest::changesAFlatPicture()
{
    QFETCH(QByteArray, filter);
    QFETCH(int, level);
    QFETCH(int, format);
    QFETCH(QPoint, place);
    QFETCH(Numbers, before);
    TestFrame src(TestFormat(format), {1920, 1080}, 1);
    const TestFrame dst(src.format(), src.size(), 2);
    for (int plane = 0; plane < src.planeCount(); ++plane)
        src.fill(plane, src.isPlanar() ? Numbers{before[plane]} : before);
    m_plugin.run(dst, src, filter, m_plugin.block(filter, level).get(), place.y(), 2);

    Numbers found;
    for (int plane = 0; plane < dst.planeCount(); ++plane) {
        const QPoint at = plane == 0 ? place : place / 2;
        std::copy_n(dst.at(plane, at.x(), at.y()), dst.pixelBytes(), std::back_inserter(found));
    }
    QTEST(found, "after");
}

void FilterPixelsTest::takesPixelsFromTheirPlaces_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<Fields>("fields");
    QTest::addColumn<QPoint>("place");
    QTest::addColumn<QPoint>("source");
    int count = 0;
    const auto row = [&](const char *filter, const Fields &fields, QPoint place, QPoint source) {
        QTest::addRow("%d %s", ++count, filter) << QByteArray(filter) << fields << place << source;
    };
    row("Swirl", {0.5, 0.5, 1, 360}, {50, 50}, {50, 50});
    row("Swirl", {0.5, 0.5, 1, 360}, {75, 50}, {44, 74});    // turned by 4.5 radians
    row("Swirl", {0.5, 0.5, 0.1, 360}, {29, 57}, {29, 57});  // 29.0 / 100 * 100 is below 29
    row("Pinch", {0.5, 0.5, 1, 1}, {53, 50}, {55, 50});
    row("Pinch", {0.5, 0.5, 1, 1}, {0, 50}, {0, 50});
    row("Bulge", {0.5, 0.5, 0.5, 1}, {55, 55}, {50, 50});
    row("Ripple", {0, 0, 0, 90, 20, 0}, {50, 50}, {50, 50});
    row("Mirror Move X", {1}, {3, 7}, {96, 7});
    row("Mirror Move X", {2}, {3, 7}, {3, 7});
    row("Mirror Move X", {-0.25}, {0, 7}, {24, 7});
    row("Mirror Move X", {-0.25}, {99, 7}, {76, 7});
    row("Mirror Move Y", {0.5}, {7, 0}, {7, 49});
    row("Mirror Move Y", {0.5}, {7, 99}, {7, 49});
    row("Tile Scale", {0.3}, {5, 35}, {0, 0});
    row("Tile Scale", {0.3}, {95, 68}, {0, 10});
    row("Tile Scale", {0.3}, {34, 35}, {97, 0});
}

void FilterPixelsTest::takesPixelsFromTheirPlaces()
{
    QFETCH(QByteArray, filter);
    QFETCH(Fields, fields);
    QFETCH(QPoint, place);
    const TestFrame src = numbered(kBgra, {100, 100});
    const TestFrame dst(kBgra, src.size(), 2);
    m_plugin.run(dst, src, filter, m_plugin.blockWith(filter, fields).get());
    QTEST(placeIn(dst.at(0, place.x(), place.y())), "source");
}

void FilterPixelsTest::blursAlongALine_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<Fields>("fields");
    QTest::addColumn<QPoint>("step");
    QTest::newRow("zoom") << QByteArray("Zoom Blur") << Fields{0.5, 0.5, 4} << QPoint(4, 0);
    QTest::newRow("across") << QByteArray("Motion Blur") << Fields{4, 0} << QPoint(4, 0);
    QTest::newRow("down") << QByteArray("Motion Blur") << Fields{4, 90} << QPoint(0, 4);
}

void FilterPixelsTest::blursAlongALine()
{
    QFETCH(QByteArray, filter);
    QFETCH(Fields, fields);
    QFETCH(QPoint, step);
    const QPoint place(20, 20);  // 100 columns left of the centre
    Numbers weights;
    for (int tap = -4; tap <= 4; ++tap) {
        TestFrame src(kRgb24, {240, 40}, 1);
        const TestFrame dst(kRgb24, src.size(), 2);
        src.fill(0, {0, 0, 0});
        *src.at(0, place.x() + tap * step.x(), place.y() + tap * step.y()) = 128;
        m_plugin.run(dst, src, filter, m_plugin.blockWith(filter, fields).get());
        weights << *dst.at(0, place.x(), place.y());
    }
    QCOMPARE(weights, Numbers({19, 15, 11, 6, 26, 19, 15, 11, 6}));
}

void FilterPixelsTest::scattersPixelsWithinTheRadius()
{
    const auto block = m_plugin.blockWith("Ground Glass", {3.9});
    for (const TestFormat format : {kRgb24, kBgra}) {
        const TestFrame src = numbered(format, {61, 47});
        const TestFrame dst(format, src.size(), 2);
        m_plugin.run(dst, src, "Ground Glass", block.get());
        QSet<QPair<int, int>> offsets;
        for (int y = 0; y < 47; ++y) {
            for (int x = 0; x < 61; ++x) {
                const QPoint from = placeIn(dst.at(0, x, y));
                QVERIFY(std::abs(from.x() - x) <= 3 && std::abs(from.y() - y) <= 3);
                QVERIFY(!memcmp(dst.at(0, x, y), src.at(0, from.x(), from.y()), src.pixelBytes()));
                offsets.insert({from.x() - x, from.y() - y});
            }
        }
        QCOMPARE(offsets.size(), 36);  // from -3 to 2 both ways

        const TestFrame next(format, src.size(), 2);
        m_plugin.run(next, src, "Ground Glass", block.get());
        QVERIFY(!next.difference(dst).isEmpty());
    }
}

void FilterPixelsTest::scattersBlocksWithTheirChroma()
{
    for (const int side : {15, 16}) {
        const TestFrame src = numbered(kYuva420, {side, side});
        const TestFrame dst(kYuva420, src.size(), 2, TestFrame::Rows::Tight);
        m_plugin.run(dst, src, "Ground Glass", m_plugin.blockWith("Ground Glass", {4}).get());
        QSet<int> offsets;
        for (int y = 0; y < side; ++y) {
            for (int x = 0; x < side; ++x) {
                const int corner = *dst.at(0, x & ~1, y & ~1);
                const QPoint from(corner % 16, corner / 16);
                QVERIFY(from.x() <= side - 2 && from.y() <= side - 2);
                QVERIFY(std::abs(from.x() - (x & ~1)) <= 4 && std::abs(from.y() - (y & ~1)) <= 4);
                QCOMPARE(*dst.at(0, x, y), *src.at(0, from.x() + x % 2, from.y() + y % 2));
                for (const int plane : {1, 2})
                    QCOMPARE(*dst.at(plane, x / 2, y / 2),
                             *src.at(plane, from.x() / 2, from.y() / 2));
                QCOMPARE(*dst.at(3, x, y), *src.at(3, x, y));
                if (from.x() < side - 2)
                    offsets << from.x() - (x & ~1);
            }
        }
        QCOMPARE(offsets, QSet<int>({-4, -2, 0, 2}));
    }
}

void FilterPixelsTest::rebuildsOnlyStaleRippleTables()
{
    auto block = m_plugin.block("Ripple", 0);
    const auto against = [&](const Fields &fields, QSize size) {
        std::copy(fields.begin(), fields.end(), fieldsOf(block.get()));
        const TestFrame src(kBgra, size, 1), dst(kBgra, size, 2), expected(kBgra, size, 2);
        m_plugin.run(dst, src, "Ripple", block.get());
        plainFilter("Ripple", fields, expected, src);
        return dst.difference(expected);
    };
    QCOMPARE(against({0, 0, 0, 0, 0.9, 0}, {80, 60}), "");  // what an empty record names, too
    QCOMPARE(against({0, 0, 0, 90, 0.9, 0}, {80, 60}), "");
    QCOMPARE(against({0, 0, 0, 90, 20, 0}, {80, 60}), "");

    // A mark in a row that no pixel reaches stays for as long as the table does.
    const auto mark = [&]() -> int32_t & {
        return atByte<int32_t *>(block.get(), 72)[1048575];
    };
    mark() = 77;
    QCOMPARE(against({0, 0, 0, 90, 20, 13}, {80, 60}), "");
    QCOMPARE(against({0, 0, 0, 90, 20, 13}, {40, 90}), "");
    block.reset(m_plugin.clone(block.get()));
    QCOMPARE(atByte<void *>(block.get(), 112), &atByte<char>(block.get(), 72));
    QCOMPARE(against({0, 0, 0, 90, 20, 50}, {40, 90}), "");
    QCOMPARE(mark(), 77);
    Numbers recorded;
    for (const int offset : {80, 96, 100, 104})
        recorded << atByte<int32_t>(block.get(), offset);
    QCOMPARE(recorded, Numbers({1048576, 90, 90, 20}));
}

void FilterPixelsTest::ripplesAPoint()
{
    const auto ripplePos = m_plugin.find<decltype(FEAgorithmSet::RipplePos)>(
        "_ZN13FEAgorithmSet9RipplePosERNS_6POINTFES0_S0_ffff");
    const auto moved = [&](float x, float y, float wavelength) {
        FEAgorithmSet::POINTF out{};
        ripplePos(out, {x, y}, {10, 20}, 10, wavelength, 0.5f, 0);
        return QString::asprintf("%.3f %.3f", out.x, out.y);
    };
    QCOMPARE(moved(18, 27, 20), "18.000 27.000");
    QCOMPARE(moved(10, 20, 20), "10.000 20.000");
    QCOMPARE(moved(13, 24, 20), "16.000 28.000");  // on a crest, halfway out
    QCOMPARE(moved(11, 20, 4), "11.450 20.000");   // at distance 1 the wavelength does not scale
}

static const RegisterTest<FilterPixelsTest> s_registered("asan");

#include "FilterPixelsTest.moc"
