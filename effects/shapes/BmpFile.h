#pragma once

#include <vector>

class QImage;

/// A complete BMP file with 32 bits per pixel and an alpha channel, the form in which the media
/// library takes images. `image` holds 32-bit ARGB, not premultiplied.
std::vector<unsigned char> bmpFile(const QImage &image);
