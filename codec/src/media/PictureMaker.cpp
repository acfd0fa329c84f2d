#include "PictureMaker.h"

#include "Library.h"

#include <algorithm>
#include <tuple>

namespace {

bool hasRgbOrAlpha(AVPixelFormat format)
{
    const AVPixFmtDescriptor *description = av_pix_fmt_desc_get(format);
    return description && (description->flags &
                           (AV_PIX_FMT_FLAG_RGB | AV_PIX_FMT_FLAG_ALPHA | AV_PIX_FMT_FLAG_PAL));
}

/// Formats that mean full range by their name; scaling warns about them.
AVPixelFormat withoutRange(AVPixelFormat format, bool &fullRange)
{
    const auto full = [&fullRange](AVPixelFormat plain) {
        fullRange = true;
        return plain;
    };
    switch (format) {
    case AV_PIX_FMT_YUVJ420P:
        return full(AV_PIX_FMT_YUV420P);
    case AV_PIX_FMT_YUVJ422P:
        return full(AV_PIX_FMT_YUV422P);
    case AV_PIX_FMT_YUVJ444P:
        return full(AV_PIX_FMT_YUV444P);
    case AV_PIX_FMT_YUVJ440P:
        return full(AV_PIX_FMT_YUV440P);
    case AV_PIX_FMT_YUVJ411P:
        return full(AV_PIX_FMT_YUV411P);
    default:
        return format;
    }
}

int matrixOf(const AVFrame &frame)
{
    switch (frame.colorspace) {
    case AVCOL_SPC_BT709:
        return SWS_CS_ITU709;
    case AVCOL_SPC_BT470BG:
    case AVCOL_SPC_SMPTE170M:
    case AVCOL_SPC_FCC:
        return SWS_CS_ITU601;
    case AVCOL_SPC_SMPTE240M:
        return SWS_CS_SMPTE240M;
    case AVCOL_SPC_BT2020_NCL:
    case AVCOL_SPC_BT2020_CL:
        return SWS_CS_BT2020;
    default:
        return matrixOfHeight(frame.height);
    }
}

}  // namespace

int matrixOfHeight(int height)
{
    return height > 576 ? SWS_CS_ITU709 : SWS_CS_ITU601;
}

AVColorSpace usualColorSpace(int width, int height)
{
    return width >= 1280 || height > 576 ? AVCOL_SPC_BT709 : AVCOL_SPC_SMPTE170M;
}

PictureMaker::Conversion::Conversion(const AVFrame &frame, AVPixelFormat to, int width, int height)
    : fromWidth(frame.width)
    , fromHeight(frame.height)
    , fullRange(frame.color_range == AVCOL_RANGE_JPEG)
    , to(to)
    , width(width)
    , height(height)
    , matrix(matrixOf(frame))
{
    from = withoutRange(AVPixelFormat(frame.format), fullRange);
}

bool PictureMaker::Conversion::operator==(const Conversion &other) const
{
    const auto all = [](const Conversion &c) {
        return std::tie(c.from, c.fromWidth, c.fromHeight, c.fullRange, c.to, c.width, c.height,
                        c.matrix);
    };
    return all(*this) == all(other);
}

void PictureMaker::setSize(int width, int height)
{
    m_width = width;
    m_height = height;
}

FramePointer PictureMaker::make(const AVFrame &frame)
{
    const Library &library = Library::instance();
    const auto format = AVPixelFormat(frame.format);
    return make(frame,
                library.deliversPacked && (hasRgbOrAlpha(format) || !library.deliversPlanar));
}

FramePointer PictureMaker::make(const AVFrame &frame, bool packed)
{
    const Conversion conversion(frame, packed ? AV_PIX_FMT_BGRA : AV_PIX_FMT_YUV420P, m_width,
                                m_height);
    const bool asItIs = conversion.from == conversion.to && frame.width == m_width &&
                        frame.height == m_height && (packed || !conversion.fullRange);
    FramePointer picture(asItIs ? av_frame_clone(&frame) : convert(frame, conversion).release());
    if (!packed) {
        m_colors.set(conversion.matrix,
                     matrixOfHeight(m_orientation.sideways() ? m_width : m_height));
        picture = m_colors.apply(std::move(picture));
    }
    if (picture && !m_orientation.upright())
        picture = m_orientation.apply(*picture, m_turned);
    return picture;
}

FramePointer PictureMaker::convert(const AVFrame &frame, AVPixelFormat format, int width,
                                   int height)
{
    return convert(frame, Conversion(frame, format, width, height));
}

FramePointer PictureMaker::convert(const AVFrame &frame, const Conversion &conversion)
{
    if (!prepare(conversion))
        return nullptr;
    FramePointer picture = m_pool.frame(conversion.to, conversion.width, conversion.height);
    if (!picture || sws_scale(m_scaler.get(), frame.data, frame.linesize, 0, frame.height,
                              picture->data, picture->linesize) <= 0)
        return nullptr;
    return picture;
}

bool PictureMaker::prepare(const Conversion &conversion)
{
    if (m_scaler && conversion == m_conversion)
        return true;
    m_conversion = conversion;
    const bool sameSize =
        conversion.fromWidth == conversion.width && conversion.fromHeight == conversion.height;
    // The range has to be known from the start: a scaler made without it only copies the planes.
    const std::pair<const char *, int> options[] = {
        {"srcw", conversion.fromWidth},
        {"srch", conversion.fromHeight},
        {"src_format", conversion.from},
        {"src_range", conversion.fullRange},
        {"dstw", conversion.width},
        {"dsth", conversion.height},
        {"dst_format", conversion.to},
        {"sws_flags", (sameSize ? SWS_BILINEAR : SWS_BICUBIC) | SWS_ACCURATE_RND}};
    m_scaler.reset(sws_alloc_context());
    for (const auto &[name, value] : options)
        av_opt_set_int(m_scaler.get(), name, value, 0);
    if (!m_scaler || sws_init_context(m_scaler.get(), nullptr, nullptr) < 0) {
        m_scaler.reset();
        return false;
    }
    constexpr int kUnchanged = 1 << 16;
    // Refused for pairs that have no matrix, such as RGB to RGB.
    const int *matrix = sws_getCoefficients(conversion.matrix);
    sws_setColorspaceDetails(m_scaler.get(), matrix, conversion.fullRange, matrix, 0, 0, kUnchanged,
                             kUnchanged);
    return true;
}
