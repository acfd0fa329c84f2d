#include "WatermarkImage.h"

#include "InputAddress.h"
#include "PictureGeometry.h"

#include <cmath>
#include <utility>

namespace {

constexpr AVPixelFormat kArgb = AV_PIX_FMT_RGB32;  // as ImagePixels, in this machine's byte order

ImagePixels pixelsIn(const MediaAddress &address)
{
    const StreamReference bytes = address.bytes();
    return bytes ? BackImage(bytes.get()).pixels() : ImagePixels();
}

ImagePixels pixelsIn(const FramePointer &frame)
{
    if (!frame)
        throw std::bad_alloc();
    ImagePixels image{frame->width, frame->height, {}};
    image.argb.resize(size_t(image.width) * size_t(image.height));
    av_image_copy_plane(reinterpret_cast<uint8_t *>(image.argb.data()), image.width * 4,
                        frame->data[0], frame->linesize[0], image.width * 4, image.height);
    return image;
}

/// The colour times a fraction, its alpha as it was.
uint32_t scaledColor(uint32_t argb, uint32_t numerator, uint32_t denominator)
{
    uint32_t scaled = argb & 0xFF000000;
    for (int shift = 0; denominator > 0 && shift < 24; shift += 8) {
        const uint32_t value = ((argb >> shift & 0xFF) * numerator + denominator / 2) / denominator;
        scaled |= std::min(value, 255u) << shift;
    }
    return scaled;
}

/// Where a length begins that is aligned at the start (0), in the middle (1) or at the end (2).
double aligned(int place, double length, int side, double margin)
{
    const double free = side - length;
    return std::round(place == 0 ? margin * side : place == 1 ? free / 2 : free - margin * side);
}

}  // namespace

bool WatermarkImage::open(const JobControl &control)
{
    if (m_settings.mask) {
        m_mask = pixelsIn(*m_settings.mask);
        if (m_mask.argb.empty())
            return false;
    }
    m_video = MediumPictures::open(InputAddress{*m_settings.source, {}}.open(control));
    const Picture first = m_video ? m_video->nextPicture() : Picture();
    if (!first)
        return false;
    m_next = m_video->nextPicture();
    if (!m_next && m_video->codec().codec_id == AV_CODEC_ID_BMP)
        m_pixels = pixelsIn(*m_settings.source);  // FFmpeg shows a wholly transparent one as black
    if (m_pixels.argb.empty())
        takePixels(*first.frame);
    return true;
}

void WatermarkImage::takePixels(const AVFrame &frame)
{
    const Orientation &orientation = m_video->facts().orientation;
    MediaInput::Size size = m_video->facts().shownSize();
    if (orientation.sideways())
        std::swap(size.width, size.height);
    FramePointer packed = m_reading.convert(frame, kArgb, size.width, size.height);
    if (packed && !orientation.upright())
        packed = orientation.apply(*packed);
    m_pixels = pixelsIn(packed);
}

bool WatermarkImage::advanceTo(int64_t time)
{
    Picture shown;
    while (m_next && m_next.time <= time)
        shown = std::exchange(m_next, m_video->nextPicture());
    if (shown)
        takePixels(*shown.frame);
    return bool(shown);
}

ImagePixels WatermarkImage::usedPart() const
{
    const PictureGeometry::Area area = pixelsOf(m_settings.part, {m_pixels.width, m_pixels.height});
    ImagePixels part{area.width, area.height, {}};
    part.argb.reserve(size_t(area.width) * size_t(area.height));
    for (size_t y = size_t(area.y); y < size_t(area.y + area.height); ++y) {
        const size_t maskLine = y * m_mask.height / m_pixels.height * m_mask.width;
        for (size_t x = size_t(area.x); x < size_t(area.x + area.width); ++x) {
            const uint32_t argb = m_pixels.argb[y * m_pixels.width + x];
            const uint32_t mask =
                m_mask.argb.empty()
                    ? 255
                    : m_mask.argb[maskLine + x * m_mask.width / m_pixels.width] >> 24;
            const uint32_t alpha = (argb >> 24) * mask * uint32_t(m_settings.opacity) / (255 * 255);
            part.argb.push_back(alpha << 24 | (argb & 0xFFFFFF));
        }
    }
    return part;
}

/// Drawing mixes only four pixels for each, which would make the lines of a large image ragged.
ImagePixels WatermarkImage::reduced(const ImagePixels &image, int width, int height)
{
    // Multiplied with alpha, or the colour of transparent pixels would tinge the edges.
    std::vector<uint32_t> weighted = image.argb;
    for (uint32_t &argb : weighted)
        argb = scaledColor(argb, argb >> 24, 255);
    weighted.resize(weighted.size() + AV_INPUT_BUFFER_PADDING_SIZE);  // scaling reads in blocks
    AVFrame frame = {};
    frame.format = kArgb;
    frame.width = image.width;
    frame.height = image.height;
    frame.data[0] = reinterpret_cast<uint8_t *>(weighted.data());
    frame.linesize[0] = image.width * 4;
    ImagePixels small = pixelsIn(m_reducing.convert(frame, kArgb, width, height));
    for (uint32_t &argb : small.argb)
        argb = scaledColor(argb, 255, argb >> 24);
    return small;
}

void WatermarkImage::describe(OverlaySettings &overlay, const PictureSize &picture)
{
    ImagePixels part = usedPart();
    const double width = std::round(part.width * (m_settings.scaleX / 100.0));
    const double height = std::round(part.height * (m_settings.scaleY / 100.0));
    if (width < 1 || height < 1)
        return;
    if (width < part.width || height < part.height) {
        part = reduced(part, int(std::min<double>(width, part.width)),
                       int(std::min<double>(height, part.height)));
    }

    const int degrees = (360 - m_settings.degrees) % 360;
    const Rectangle around = turnedBox(0, 0, width, height, degrees, picture).bounds(picture);
    const double aroundWidth = around.right - around.left;
    const double aroundHeight = around.bottom - around.top;
    double left = std::round(m_settings.x * picture.width + (width - aroundWidth) / 2);
    double top = std::round(m_settings.y * picture.height + (height - aroundHeight) / 2);
    if (m_settings.byAlignment) {
        overlay.align(m_settings.alignment);
        const int rowFromTop = 2 - (overlay.placement.anchor - 1) / 3;
        left = aligned(overlay.layout.column, aroundWidth, picture.width, m_settings.marginX);
        top = aligned(rowFromTop, aroundHeight, picture.height, m_settings.marginY);
    }
    overlay.placement.degrees = degrees;
    overlay.backImage = std::make_shared<BackImage>(std::move(part));
    overlay.backX = (left - around.left) / picture.width;
    overlay.backY = (top - around.top) / picture.height;
    overlay.backWidth = width / picture.width;
    overlay.backHeight = height / picture.height;
}
