#pragma once

#include <QByteArray>
#include <QList>
#include <QSize>

#include <memory>
#include <vector>

extern "C" {
#include <libavutil/frame.h>
}

/// The plug-in's format numbers, as a caller has to write them down.
enum TestFormat {
    kYuv420 = 0,
    kRgb24 = 2,
    kBgr24 = 3,
    kRgba = 28,
    kBgra = 30,
    kYuva420 = 35,
    kRgb0 = 296,
    kBgr0 = 298
};

constexpr TestFormat kAllFormats[] = {kYuv420, kRgb24,   kBgr24, kRgba,
                                      kBgra,   kYuva420, kRgb0,  kBgr0};

/// One of FFmpeg's frames that bears the plug-in's format number.
class TestFrame
{
public:
    /// `Padded` rows are FFmpeg's own. The others fill their memory exactly, so that the address
    /// sanitizer sees every step outside.
    enum class Rows { Padded, Tight, BottomUp };

    /// Filled with random bytes; the same `seed` gives the same picture.
    TestFrame(TestFormat format, QSize size, unsigned seed, Rows rows = Rows::Padded);

    AVFrame *get() const { return m_frame.get(); }
    TestFormat format() const { return m_format; }
    bool isPlanar() const { return m_format == kYuv420 || m_format == kYuva420; }
    int planeCount() const { return m_format == kYuva420 ? 4 : isPlanar() ? 3 : 1; }
    int pixelBytes() const { return isPlanar() ? 1 : m_format <= kBgr24 ? 3 : 4; }
    QSize size(int plane = 0) const;

    /// The pixel's bytes; beside the plane, those of the nearest pixel.
    uint8_t *at(int plane, int x, int y) const;

    /// Gives every pixel of the plane these bytes.
    void fill(int plane, const QList<int> &pixel);

    /// The same picture in a new frame, converted by FFmpeg where the format is another.
    TestFrame converted(TestFormat format) const;

    /// The first byte in which the pictures differ, in words; empty when there is none.
    QByteArray difference(const TestFrame &expected) const;

private:
    TestFormat m_format;
    QSize m_size;
    std::unique_ptr<AVFrame, void (*)(AVFrame *)> m_frame;
    std::vector<std::vector<uint8_t>> m_memory;  // of the planes that are not FFmpeg's
};
