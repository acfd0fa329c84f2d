#include "Watermarks.h"

#include <utility>

namespace {

// Font size times scale in percent. Letters are drawn whole, also where they lie outside the
// picture, so much larger ones would take gigabytes.
constexpr int64_t kWholeHeight = 256 * 100;
constexpr int64_t kLargestLetters = 2 * kWholeHeight;

OverlaySettings lastingOverlay()
{
    OverlaySettings overlay;
    overlay.duration = INT64_MAX;
    return overlay;
}

OverlaySettings overlayOf(const TextWatermark &text)
{
    OverlaySettings overlay = lastingOverlay();
    TextLayout &layout = overlay.layout;
    layout.text = text.text;
    layout.family = text.family;
    layout.baseSize = 576;  // one picture height
    layout.scaleUnit = kWholeHeight;
    layout.scaleX = std::min(int64_t(text.fontSize) * text.scaleX, kLargestLetters);
    layout.scaleY = std::min(int64_t(text.fontSize) * text.scaleY, kLargestLetters);
    const uint32_t alpha = (text.color >> 24) * uint32_t(text.opacity) / 255;
    overlay.color = alpha << 24 | (text.color & 0xFFFFFF);
    if (text.byAlignment) {
        overlay.align(text.alignment);
        layout.sideMargin = text.marginX;
        overlay.placement.edgeMargin = text.marginY;
    } else {
        const NextAnchor usual;
        layout.column = usual.column;
        overlay.placement = {false, usual.anchor, 0.0, text.x, text.y};
    }
    return overlay;
}

}  // namespace

bool Watermarks::open(const std::vector<WatermarkSlot> &slots, const JobControl &control)
{
    for (const WatermarkSlot &slot : slots) {
        if (slot.image.source) {
            m_images.push_back(
                {std::make_unique<WatermarkImage>(slot.image), addOnTop(lastingOverlay())});
            if (!m_images.back().content->open(control))
                return false;
        }
        if (!slot.text.text.empty())
            addOnTop(overlayOf(slot.text));
    }
    return true;
}

OrvOverlay *Watermarks::addOnTop(const OverlaySettings &settings)
{
    OrvOverlay *overlay = nullptr;
    m_scene.change([&](OverlayList &list) {
        list.setCount(++m_count);
        overlay = list.at(m_count - 1);
        list.moveToFront(overlay, nullptr);
        list.select(overlay);
        *list.edit() = settings;
    });
    return overlay;
}

bool Watermarks::draw(AVFrame &picture, int64_t time)
{
    for (Image &image : m_images) {
        const bool isNew = image.content->advanceTo(time);
        if (image.content->hasFailed())
            return false;
        if (std::exchange(image.isDescribed, true) && !isNew)
            continue;
        m_scene.change([&](OverlayList &list) {
            list.select(image.overlay);
            image.content->describe(*list.edit(), {picture.width, picture.height, 1.0});
        });
    }
    PictureView view = {OrvPixelYuv420, picture.width, picture.height, {}, {}, 1.0};
    std::copy_n(picture.data, 3, view.planes);
    std::copy_n(picture.linesize, 3, view.lineSizes);
    m_scene.draw(view, time);
    return true;
}
