#pragma once

/// Sizes and places on the picture, in fractions of it.
namespace MEDIA {

struct DSize
{
    double width = 0;
    double height = 0;
};

struct DPoint
{
    double x = 0;
    double y = 0;
};

}  // namespace MEDIA
