#include "FilterCaller.h"
#include "RegisterTest.h"

#include <QTest>

#include <thread>

/// A frame in several bands, also at the same time.
class FilterBandsTest : public QObject
{
    Q_OBJECT

private slots:
    void bandsOnThreadsMakeOnePicture_data();
    void bandsOnThreadsMakeOnePicture();
    void writesOnlyItsRows();
    void sketchesABandWithoutTheRowsAround();
    void ripplesFramesOfTwoSizesWithOneBlock();

private:
    FilterCaller m_plugin;
};

namespace {

constexpr QSize kSize(67, 53);

/// Whether a row of a plane is the same in both frames.
bool sameRow(const TestFrame &one, const TestFrame &other, int plane, int y)
{
    return !memcmp(one.at(plane, 0, y), other.at(plane, 0, y),
                   one.size(plane).width() * one.pixelBytes());
}

}  // namespace

void FilterBandsTest::bandsOnThreadsMakeOnePicture_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<int>("level");
    QTest::addColumn<int>("negativeField");
    for (const QByteArray &filter : m_plugin.filters()) {
        for (const int level : {3100, 7300})
            QTest::addRow("%s %d", filter.constData(), level) << filter << level << -1;
    }
    QTest::newRow("negative scale") << QByteArray("Tile Scale") << 0 << 0;
    QTest::newRow("negative feather") << QByteArray("Focus Color") << 0 << 3;
}

void FilterBandsTest::bandsOnThreadsMakeOnePicture()
{
    QFETCH(QByteArray, filter);
    QFETCH(int, level);
    QFETCH(int, negativeField);
    const char *name = filter.constData();
    for (const TestFormat format : kAllFormats) {
        const auto block = m_plugin.block(name, level);
        if (negativeField >= 0)
            fieldsOf(block.get())[negativeField] = -1;
        const TestFrame src(format, kSize, 1), banded(format, kSize, 2), whole(format, kSize, 2);
        std::vector<std::thread> threads;
        for (const auto &band : {std::pair(40, 13), {26, 14}, {2, 24}, {0, 2}}) {
            threads.emplace_back([&, band] {
                m_plugin.run(banded, src, name, block.get(), band.first, band.second);
            });
        }
        for (std::thread &thread : threads)
            thread.join();
        m_plugin.run(whole, src, name, block.get());
        if (filter != "Sketch" && filter != "Ground Glass")
            QCOMPARE(banded.difference(whole), "");
    }
}

void FilterBandsTest::writesOnlyItsRows()
{
    const TestFrame src(kYuva420, kSize, 1), untouched(kYuva420, kSize, 2);
    for (const QByteArray &filter : m_plugin.filters()) {
        if (filter == "Comicbook")
            continue;
        // Without a block the band is copied. With one, no band at the top has come first.
        const auto block = m_plugin.block(filter, 5000);
        for (FilterParams *params : {block.get(), static_cast<FilterParams *>(nullptr)}) {
            const TestFrame dst(kYuva420, kSize, 2);
            m_plugin.run(dst, src, filter, params, 10, 6);
            for (int plane = 0; plane < 4; ++plane) {
                const int step = plane == 1 || plane == 2 ? 2 : 1;
                for (int y = 0; y < dst.size(plane).height(); ++y) {
                    const bool inBand = y * step >= 10 && y * step < 16;
                    QVERIFY2(sameRow(dst, untouched, plane, y) != inBand, filter);
                }
            }
        }
    }
}

void FilterBandsTest::sketchesABandWithoutTheRowsAround()
{
    const auto block = m_plugin.block("Sketch", 5000);
    for (const TestFormat format : {kYuv420, kBgra}) {
        const TestFrame src(format, kSize, 1), band(format, kSize, 2), whole(format, kSize, 2);
        m_plugin.run(band, src, "Sketch", block.get(), 10, 6);
        m_plugin.run(whole, src, "Sketch", block.get());
        QByteArray same;
        for (int y = 10; y < 16; ++y)
            same += sameRow(band, whole, 0, y) ? '=' : 'x';
        QCOMPARE(same, format == kYuv420 ? "x=====" : "x====x");
    }
}

void FilterBandsTest::ripplesFramesOfTwoSizesWithOneBlock()
{
    const auto shared = m_plugin.block("Ripple", 5000);
    const auto ripple = [&](QSize size, QByteArray *difference) {
        const TestFrame src(kBgra, size, 1), dst(kBgra, size, 2), expected(kBgra, size, 2);
        m_plugin.run(expected, src, "Ripple", m_plugin.block("Ripple", 5000).get());
        for (int y = 0; y < size.height(); ++y)
            m_plugin.run(dst, src, "Ripple", shared.get(), y, 1);
        *difference = dst.difference(expected);
    };
    QByteArray small, large;
    std::thread other(ripple, QSize(40, 200), &small);
    ripple({300, 200}, &large);
    other.join();
    QCOMPARE(small + large, "");
}

static const RegisterTest<FilterBandsTest> s_registered("asan tsan");

#include "FilterBandsTest.moc"
