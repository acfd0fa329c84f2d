#pragma once

#include "BackImage.h"
#include "ConvertSettings.h"
#include "JobControl.h"
#include "MediumPictures.h"
#include "OverlaySettings.h"
#include "PictureMaker.h"
#include "TextBox.h"

/// The image of a watermark, or the pictures of a video in its place, as the back image of an
/// overlay: cut, masked, as transparent and as large as it is to be drawn.
class WatermarkImage
{
public:
    explicit WatermarkImage(const ImageWatermark &settings)
        : m_settings(settings)
    {
    }

    /// False when the image or its mask cannot be read.
    [[nodiscard]] bool open(const JobControl &control);

    /// Goes on to what shows at this time of the output. True when that is something new.
    bool advanceTo(int64_t time);

    /// Writes the image and its place into the settings of an overlay.
    void describe(OverlaySettings &overlay, const PictureSize &picture);

    bool hasFailed() const { return m_video && m_video->hasFailed(); }

private:
    void takePixels(const AVFrame &frame);
    ImagePixels usedPart() const;
    ImagePixels reduced(const ImagePixels &image, int width, int height);

    const ImageWatermark m_settings;
    std::unique_ptr<MediumPictures> m_video;  // null for a BMP file
    Picture m_next;
    PictureMaker m_reading;
    PictureMaker m_reducing;
    ImagePixels m_pixels;
    ImagePixels m_mask;  // empty without one
};
