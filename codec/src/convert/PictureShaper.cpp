#include "PictureShaper.h"

#include "FfmpegVersion.h"
#include "orv_global.h"

#include <cstring>

namespace {

/// What the decoder said of a picture must not steer filters and encoders: they would repeat its
/// key frames, for one.
void keepOnlyPixels(AVFrame &picture)
{
    picture.pict_type = AV_PICTURE_TYPE_NONE;
    picture.pts = 0;
    picture.repeat_pict = 0;
    clearFields(picture);
    picture.sample_aspect_ratio = {1, 1};
    picture.colorspace = AVCOL_SPC_UNSPECIFIED;
    picture.color_range = AVCOL_RANGE_UNSPECIFIED;
    while (picture.nb_side_data > 0)
        av_frame_remove_side_data(&picture, picture.side_data[0]->type);
}

/// Colour samples along this many pixels.
int halved(int pixels)
{
    return (pixels + 1) / 2;
}

}  // namespace

bool PictureShaper::open(const PictureSource::Facts &input, const PictureCrop &crop,
                         const PictureEffects &effects, MediaInput::Size output)
{
    m_geometry = PictureGeometry::of(input, crop, output);
    m_output = output;
    m_fillColor = crop.fillColor;
    m_maker.setSize(input.size.width, input.size.height);
    m_maker.setOrientation(input.orientation);
    MediaInput::Size upright = input.size;
    if (input.orientation.sideways())
        std::swap(upright.width, upright.height);
    return (m_geometry.place.isEmpty() || openScaling(upright, crop.turn)) && openEffects(effects);
}

bool PictureShaper::openScaling(MediaInput::Size upright, int turn)
{
    const PictureGeometry::Area &taken = m_geometry.taken;
    m_scaling.beginPictures(upright.width, upright.height);
    if (taken.width != upright.width || taken.height != upright.height) {
        m_scaling.add("crop", {{"x", taken.x},
                               {"y", taken.y},
                               {"w", taken.width},
                               {"h", taken.height},
                               {"exact", 1}});
    }
    int width = m_geometry.place.width;
    int height = m_geometry.place.height;
    if (turn % 180 != 0)
        std::swap(width, height);
    if (width != taken.width || height != taken.height)
        m_scaling.add("scale", {{"w", width}, {"h", height}, {"flags", "bicubic"}});
    if (turn == 180) {
        m_scaling.add("hflip");
        m_scaling.add("vflip");
    } else if (turn != 0) {
        m_scaling.add("transpose", {{"dir", turn == 90 ? "clock" : "cclock"}});
    }
    m_colors.set(matrixOfHeight(upright.height), matrixOfHeight(m_output.height));
    return m_scaling.open();
}

bool PictureShaper::openEffects(const PictureEffects &effects)
{
    m_effects.beginPictures(m_output.width, m_output.height);
    if (effects.contrast != 100 || effects.brightness != 0 || effects.saturation != 100 ||
        effects.gamma != 100) {
        m_effects.add("eq", {{"contrast", effects.contrast, 100},
                             {"brightness", effects.brightness, 100},
                             {"saturation", effects.saturation, 100},
                             {"gamma", effects.gamma, 100}});
    }
    if (effects.hue % 360 != 0)
        m_effects.add("hue", {{"h", effects.hue % 360}});
    return m_effects.open();
}

FramePointer PictureShaper::shape(const AVFrame &frame)
{
    if (m_geometry.place.isEmpty())
        return m_effects.apply(plain(m_pool, m_output, m_fillColor));
    FramePointer picture = m_maker.makePlanar(frame);
    if (!picture)
        return nullptr;
    keepOnlyPixels(*picture);
    picture = m_effects.apply(placed(m_colors.apply(m_scaling.apply(std::move(picture)))));
    if (picture)
        picture->sample_aspect_ratio = {1, 1};
    return picture;
}

/// Done here, since FFmpeg's filter knows only one matrix for the colour.
FramePointer PictureShaper::placed(FramePointer part)
{
    if (!part || (part->width == m_output.width && part->height == m_output.height))
        return part;
    FramePointer picture = plain(m_pool, m_output, m_fillColor);
    const PictureGeometry::Area &place = m_geometry.place;
    for (int plane = 0; picture && plane < 3; ++plane) {
        const auto samples = [plane](int pixels) {
            return plane ? halved(pixels) : pixels;
        };
        const int lineSize = picture->linesize[plane];
        uint8_t *corner =
            picture->data[plane] + ptrdiff_t(samples(place.y)) * lineSize + samples(place.x);
        av_image_copy_plane(corner, lineSize, part->data[plane], part->linesize[plane],
                            samples(place.width), samples(place.height));
    }
    return picture;
}

FramePointer PictureShaper::plain(FramePool &pool, MediaInput::Size size, uint32_t color)
{
    const bool is709 = matrixOfHeight(size.height) == SWS_CS_ITU709;
    const uint32_t yuv = OrvColorFromRgba(color, is709 ? OrvMatrixBt709 : OrvMatrixBt601, 0);
    const uint8_t values[] = {OrvColorGetY(yuv), OrvColorGetU(yuv), OrvColorGetV(yuv)};
    FramePointer picture = pool.frame(AV_PIX_FMT_YUV420P, size.width, size.height);
    for (int plane = 0; picture && plane < 3; ++plane) {
        const auto lines = size_t(plane ? halved(size.height) : size.height);
        std::memset(picture->data[plane], values[plane], lines * size_t(picture->linesize[plane]));
    }
    return picture;
}
