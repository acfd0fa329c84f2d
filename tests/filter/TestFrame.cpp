#include "TestFrame.h"

#include <QString>

#include <algorithm>
#include <random>

extern "C" {
#include <libswscale/swscale.h>
}

namespace {

AVPixelFormat todaysNumber(TestFormat format)
{
    switch (format) {
    case kYuv420:
        return AV_PIX_FMT_YUV420P;
    case kRgb24:
        return AV_PIX_FMT_RGB24;
    case kBgr24:
        return AV_PIX_FMT_BGR24;
    case kRgba:
        return AV_PIX_FMT_RGBA;
    case kBgra:
        return AV_PIX_FMT_BGRA;
    case kYuva420:
        return AV_PIX_FMT_YUVA420P;
    case kRgb0:
        return AV_PIX_FMT_RGB0;
    case kBgr0:
        return AV_PIX_FMT_BGR0;
    }
    return AV_PIX_FMT_NONE;
}

}  // namespace

TestFrame::TestFrame(TestFormat format, QSize size, unsigned seed, Rows rows)
    : m_format(format)
    , m_size(size)
    , m_frame(av_frame_alloc(), [](AVFrame *frame) { av_frame_free(&frame); })
{
    m_frame->width = size.width();
    m_frame->height = size.height();
    m_frame->format = todaysNumber(format);
    if (rows == Rows::Padded && av_frame_get_buffer(get(), 0) < 0)
        qFatal("no memory for a frame");
    m_frame->format = format;

    std::minstd_rand random(seed);
    for (int plane = 0; plane < planeCount(); ++plane) {
        const int rowBytes = this->size(plane).width() * pixelBytes();
        const int height = this->size(plane).height();
        if (rows != Rows::Padded) {
            uint8_t *memory = m_memory.emplace_back(size_t(rowBytes) * height).data();
            m_frame->data[plane] = rows == Rows::Tight ? memory : memory + (height - 1) * rowBytes;
            m_frame->linesize[plane] = rows == Rows::Tight ? rowBytes : -rowBytes;
        }
        for (int y = 0; y < height; ++y)
            std::generate_n(at(plane, 0, y), rowBytes, [&] { return random() >> 8; });
    }
}

QSize TestFrame::size(int plane) const
{
    if (plane == 1 || plane == 2)
        return {(m_size.width() + 1) / 2, (m_size.height() + 1) / 2};
    return m_size;
}

uint8_t *TestFrame::at(int plane, int x, int y) const
{
    x = std::clamp(x, 0, size(plane).width() - 1);
    y = std::clamp(y, 0, size(plane).height() - 1);
    return m_frame->data[plane] + y * m_frame->linesize[plane] + x * pixelBytes();
}

void TestFrame::fill(int plane, const QList<int> &pixel)
{
    for (int y = 0; y < size(plane).height(); ++y) {
        for (int x = 0; x < size(plane).width(); ++x)
            std::copy(pixel.begin(), pixel.end(), at(plane, x, y));
    }
}

TestFrame TestFrame::converted(TestFormat format) const
{
    TestFrame result(format, m_size, 1);
    SwsContext *scaler = sws_getContext(m_size.width(), m_size.height(), todaysNumber(m_format),
                                        m_size.width(), m_size.height(), todaysNumber(format),
                                        SWS_BILINEAR, nullptr, nullptr, nullptr);
    sws_scale(scaler, m_frame->data, m_frame->linesize, 0, m_size.height(), result.get()->data,
              result.get()->linesize);
    sws_freeContext(scaler);
    return result;
}

QByteArray TestFrame::difference(const TestFrame &expected) const
{
    for (int plane = 0; plane < planeCount(); ++plane) {
        for (int y = 0; y < size(plane).height(); ++y) {
            const uint8_t *row = at(plane, 0, y);
            const uint8_t *end = row + size(plane).width() * pixelBytes();
            const auto [own, other] = std::mismatch(row, end, expected.at(plane, 0, y));
            if (own != end) {
                return QString::asprintf("format %d, %dx%d, plane %d, row %d, byte %d: %d, not %d",
                                         m_format, m_size.width(), m_size.height(), plane, y,
                                         int(own - row), *own, *other)
                    .toLatin1();
            }
        }
    }
    return {};
}
