#include "FilterCaller.h"
#include "RegisterTest.h"

#include <QTest>

#include <cmath>
#include <functional>
#include <sys/resource.h>

/// Names, frames, bands and blocks that no careful caller would give.
class FilterOddInputTest : public QObject
{
    Q_OBJECT

private slots:
    void refusesWhatIsNoFilter();
    void leavesUnfitFramesUnwritten();
    void takesAHigherDestinationUnlessItMirrors();
    void cutsTheBandToThePicture();
    void takesAForeignBlockForNone();
    void keepsToACroppedPicture();
    void staysInsideWithAnyField();
    void reportsALackOfMemory();

private:
    FilterCaller m_plugin;
};

namespace {

constexpr QSize kSize(27, 23);

TestFrame tight(TestFormat format, unsigned seed, QSize size = kSize)
{
    return {format, size, seed, TestFrame::Rows::Tight};
}

}  // namespace

void FilterOddInputTest::refusesWhatIsNoFilter()
{
    const TestFrame src = tight(kBgra, 1), dst = tight(kBgra, 2);
    for (const char *name : {"Stretch", "Flip Roll Up", "", static_cast<const char *>(nullptr)})
        QCOMPARE(m_plugin.run(dst, src, name, nullptr), -1);
    QCOMPARE(dst.difference(tight(kBgra, 2)), "");
}

void FilterOddInputTest::leavesUnfitFramesUnwritten()
{
    using Frame = AVFrame *&;
    const std::pair<const char *, std::function<void(Frame, Frame)>> flaws[] = {
        {"no destination",
         [](Frame dst, Frame) {
             dst = nullptr;
         }},
        {"no source",
         [](Frame, Frame src) {
             src = nullptr;
         }},
        {"one frame",
         [](Frame dst, Frame src) {
             src = dst;
         }},
        {"one picture",
         [](Frame dst, Frame src) {
             src->data[0] = dst->data[0];
         }},
        {"no width",
         [](Frame dst, Frame src) {
             dst->width = src->width = 0;
         }},
        {"negative height",
         [](Frame, Frame src) {
             src->height = -4;
         }},
        {"huge width",
         [](Frame dst, Frame src) {
             dst->width = src->width = INT_MAX;
         }},
        {"narrower",
         [](Frame dst, Frame) {
             --dst->width;
         }},
        {"wider",
         [](Frame, Frame src) {
             --src->width;
         }},
        {"lower",
         [](Frame dst, Frame) {
             --dst->height;
         }},
        {"two formats",
         [](Frame dst, Frame) {
             dst->format = kRgba;
         }},
        {"unknown format",
         [](Frame dst, Frame src) {
             dst->format = src->format = 26;
         }},
        {"no alpha or pixels",
         [](Frame dst, Frame) {
             dst->data[dst->data[3] ? 3 : 0] = nullptr;
         }},
        {"no V or pixels",
         [](Frame, Frame src) {
             src->data[src->data[2] ? 2 : 0] = nullptr;
         }},
        {"short source rows",
         [](Frame, Frame src) {
             --src->linesize[src->data[1] ? 1 : 0];
         }},
        {"short rows upward",
         [](Frame dst, Frame) {
             dst->linesize[0] = 1 - dst->linesize[0];
         }},
    };
    for (const QByteArray &filter : m_plugin.filters()) {
        const auto block = m_plugin.block(filter, 5000);
        for (const TestFormat format : {kYuva420, kBgra}) {
            const TestFrame src = tight(format, 1), dst = tight(format, 2);
            for (const auto &[flaw, spoil] : flaws) {
                AVFrame heads[] = {*dst.get(), *src.get()};
                AVFrame *to = &heads[0], *from = &heads[1];
                spoil(to, from);
                QCOMPARE(m_plugin.videoFrame(to, from, filter, block.get(), nullptr, 0, 23), 0);
                QCOMPARE(m_plugin.videoFrame(to, from, filter, nullptr, nullptr, 0, 23), 0);
                QVERIFY2(dst.difference(tight(format, 2)).isEmpty(), filter + ": " + flaw);
            }
        }
    }
}

void FilterOddInputTest::takesAHigherDestinationUnlessItMirrors()
{
    const QSize higher = kSize + QSize(0, 2);
    for (const QByteArray &filter : m_plugin.filters()) {
        const TestFrame dst = tight(kBgra, 2, higher), untouched = tight(kBgra, 2, higher);
        m_plugin.run(dst, tight(kBgra, 1), filter, m_plugin.block(filter, 5000).get());
        QCOMPARE(dst.difference(untouched).isEmpty(), filter.startsWith("Mirror"));
        QVERIFY(!memcmp(dst.at(0, 0, 23), untouched.at(0, 0, 23), 2 * 27 * 4));
    }
}

void FilterOddInputTest::cutsTheBandToThePicture()
{
    // First row and count as given, then as they lie in the picture.
    const int bands[][4] = {{-4, 10, 0, 6}, {20, 99, 20, 3},     {2, INT_MAX, 2, 21},
                            {23, 2, 0, 0},  {4, -2, 0, 0},       {INT_MAX, INT_MAX, 0, 0},
                            {-9, 4, 0, 0},  {INT_MIN, -1, 0, 0}, {21, 7, 21, 2},
                            {1, 23, 1, 22}};
    for (const QByteArray &filter : m_plugin.filters()) {
        const auto block = m_plugin.block(filter, 5000);
        for (const TestFormat format : {kYuva420, kBgra}) {
            for (const auto &band : bands) {
                const TestFrame src = tight(format, 1), dst = tight(format, 2),
                                cut = tight(format, 2);
                std::srand(1);
                QCOMPARE(m_plugin.run(dst, src, filter, block.get(), band[0], band[1]), 0);
                std::srand(1);
                m_plugin.run(cut, src, filter, block.get(), band[2], band[3]);
                QCOMPARE(dst.difference(cut), "");
            }
            // The last row of an even height has no chroma row to begin at.
            m_plugin.run(tight(format, 2, {26, 22}), tight(format, 1, {26, 22}), filter,
                         block.get(), 21, 1);
        }
    }
}

void FilterOddInputTest::takesAForeignBlockForNone()
{
    const TestFrame src = tight(kBgra, 1);
    for (const QByteArray &filter : m_plugin.filters()) {
        const auto foreign = m_plugin.block(filter == "Emboss" ? "Sketch" : "Emboss", 5000);
        const TestFrame dst = tight(kBgra, 2);
        QCOMPARE(m_plugin.run(dst, src, filter, foreign.get()), 0);
        QCOMPARE(dst.difference(src).isEmpty(), filter != "Comicbook");
    }
}

/// FFmpeg crops by moving the planes' pointers: the rows keep the length of the whole frame.
void FilterOddInputTest::keepsToACroppedPicture()
{
    constexpr int kLeft = 8, kTop = 6;  // and as much to the right and below
    const QSize whole = kSize + QSize(2 * kLeft, 2 * kTop);
    const auto cropped = [](const TestFrame &frame) {
        AVFrame view = *frame.get();
        view.width = kSize.width();
        view.height = kSize.height();
        for (int plane = 0; plane < frame.planeCount(); ++plane) {
            const int part = frame.size(plane) == frame.size() ? 1 : 2;
            view.data[plane] = frame.at(plane, kLeft / part, kTop / part);
        }
        return view;
    };
    for (const QByteArray &filter : m_plugin.filters()) {
        for (const int level : {0, 5000}) {
            const auto block = m_plugin.block(filter, level);
            for (const TestFormat format : {kYuva420, kBgra}) {
                const TestFrame src = tight(format, 1, whole), dst = tight(format, 2, whole),
                                expected = tight(format, 2, whole);
                AVFrame from = cropped(src), to = cropped(dst), kept = cropped(expected);
                QCOMPARE(m_plugin.videoFrame(&to, &from, filter, block.get(), nullptr, 0, INT_MAX),
                         0);
                // Only the picture itself may have changed.
                for (int plane = 0; plane < dst.planeCount(); ++plane) {
                    const QSize size = tight(format, 1).size(plane);
                    for (int y = 0; y < size.height(); ++y)
                        std::copy_n(to.data[plane] + y * to.linesize[plane],
                                    size.width() * dst.pixelBytes(),
                                    kept.data[plane] + y * kept.linesize[plane]);
                }
                QVERIFY2(dst.difference(expected).isEmpty(),
                         filter + ": " + dst.difference(expected));
            }
        }
    }
}

/// The sanitizers are the judges, with the alpha plane to show that the filter has run.
void FilterOddInputTest::staysInsideWithAnyField()
{
    const double values[] = {NAN, INFINITY, -INFINITY, 1e300, -1e300, 3e9, -3e9, 1e-300, 101, 0};
    for (const QByteArray &filter : m_plugin.filters()) {
        const auto usual = m_plugin.block(filter, 5000);
        if (!usual)
            continue;
        std::vector<FilterCaller::Block> blocks;
        blocks.push_back(m_plugin.block(filter, INT_MIN));
        blocks.push_back(m_plugin.block(filter, INT_MAX));
        FilterParams *same = usual.get();
        unsigned size = 0;
        m_plugin.getParams(filter, 5000, &same, &size);
        for (int field = 0; field <= fieldsText(same, size).count(' '); ++field) {
            for (const double value : values) {
                blocks.push_back(m_plugin.block(filter, 5000));
                fieldsOf(blocks.back().get())[field] = value;
            }
        }
        for (FilterCaller::Block &block : blocks) {
            for (const TestFormat format : {kRgb24, kBgra, kYuva420}) {
                const TestFrame src = tight(format, 1), dst = tight(format, 2);
                QCOMPARE(m_plugin.run(dst, src, filter, block.get()), 0);
                if (format == kYuva420 && filter != "Tile Scale")
                    QVERIFY2(!memcmp(dst.at(3, 0, 0), src.at(3, 0, 0), 27 * 23), filter);
            }
            block.reset();
        }
    }
}

void FilterOddInputTest::reportsALackOfMemory()
{
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    QSKIP("a sanitizer ends the program when memory runs out");
#endif
    const QSize wide(1 << 24, 1);
    const TestFrame src = tight(kYuv420, 1, wide), dst = tight(kYuv420, 2, wide);
    const auto block = m_plugin.block("Pinch", 5000);
    rlimit usual{};
    getrlimit(RLIMIT_AS, &usual);
    const rlimit none{1, usual.rlim_max};
    setrlimit(RLIMIT_AS, &none);
    const int result = m_plugin.run(dst, src, "Pinch", block.get());
    setrlimit(RLIMIT_AS, &usual);
    QCOMPARE(result, -1);
}

static const RegisterTest<FilterOddInputTest> s_registered("asan");

#include "FilterOddInputTest.moc"
