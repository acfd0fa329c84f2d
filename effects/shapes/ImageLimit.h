#pragma once

/// A square of this side still has fewer bytes than an `int` counts.
constexpr int kLargestImageSide = 16384;

/// Whether an image may have a side of this many pixels, of which a fraction is cut off. False for
/// what is not a number.
constexpr bool isImageSide(double pixels)
{
    return pixels > -kLargestImageSide - 1 && pixels < kLargestImageSide + 1;
}
