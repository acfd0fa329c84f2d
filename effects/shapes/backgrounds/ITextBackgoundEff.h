#pragma once

#include <cstdint>

/// Raw pixels, rows from the top: blue, green, red and alpha, not premultiplied. All zero when
/// there is no image.
struct TextBackgoundImageData
{
    unsigned char *pixels = nullptr;  // the caller frees them with delete[]
    std::int32_t byteCount = 0;
    std::int32_t bytesPerLine = 0;
    std::int32_t depth = 0;
    std::int32_t width = 0;
    std::int32_t height = 0;
    std::int32_t reserved[2] = {};
};

/// Stretches a picture behind the rectangle of a subtitle's text. Rectangles are in fractions of
/// the frame. One thread at a time.
///
/// Callers outside the program rely on the order of the operations.
class ITextBackgoundEff
{
public:
    virtual ~ITextBackgoundEff() = default;

    /// The frame, in pixels.
    virtual void setResolution(unsigned int width, unsigned int height) = 0;
    /// Of the margins; 0 at first.
    virtual void setScale(double x, double y) = 0;
    /// The rectangle of the text.
    virtual bool setImageGeometry(double x, double y, double width, double height) = 0;
    /// Where the last image is to be placed.
    virtual bool getImageGeometry(double &x, double &y, double &width, double &height) = 0;
    virtual TextBackgoundImageData ProcessImageInfo() = 0;
    /// A PNG file, or null. It belongs to the effect and lives until the image is drawn anew.
    virtual unsigned char *ProcessImage() = 0;
    virtual int ImageDataLength() = 0;
    /// Counts one more owner.
    virtual ITextBackgoundEff *Refrence() = 0;
    /// The last owner's call deletes the effect.
    virtual void Release() = 0;
};
