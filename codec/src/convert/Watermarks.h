#pragma once

#include "OverlayScene.h"
#include "WatermarkImage.h"

/// The images and texts that lie over every picture of an output.
class Watermarks
{
public:
    /// False when an image cannot be read.
    [[nodiscard]] bool open(const std::vector<WatermarkSlot> &slots, const JobControl &control);

    bool isEmpty() const { return m_count == 0; }

    /// Into a planar picture, the caller's own; times of the output, which never go back.
    [[nodiscard]] bool draw(AVFrame &picture, int64_t time);

private:
    struct Image
    {
        std::unique_ptr<WatermarkImage> content;
        OrvOverlay *overlay;
        bool isDescribed = false;
    };

    OrvOverlay *addOnTop(const OverlaySettings &settings);

    OverlayScene m_scene;
    int m_count = 0;  // of its overlays
    std::vector<Image> m_images;
};
