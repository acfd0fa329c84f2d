#pragma once

#include "ConvertSettings.h"
#include "PictureSource.h"

/// Fitting into the crop frame, cutting, turning and fitting to the output, worked out as one step:
/// a part of the upright picture is scaled, turned and put at a place, and the rest is filled.
struct PictureGeometry
{
    /// In pixels.
    struct Area
    {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;

        bool isEmpty() const { return width < 1 || height < 1; }
    };

    Area taken;  // of the upright picture as it is stored
    Area place;  // in the output; begins at even pixels, as colour samples do

    /// The size of the cut and turned picture; nothing when the cut is empty.
    static std::optional<MediaInput::Size> cutSize(const PictureSource::Facts &input,
                                                   const PictureCrop &crop);

    /// Both areas are empty when only the fill colour is left.
    static PictureGeometry of(const PictureSource::Facts &input, const PictureCrop &crop,
                              MediaInput::Size output);
};

/// The pixels of a part, without what lies outside the picture; at least one unless that is all.
PictureGeometry::Area pixelsOf(const PicturePart &part, MediaInput::Size size);
