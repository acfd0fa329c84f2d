#pragma once

/// Draws a shape around the rectangle of a subtitle's text. One thread at a time.
///
/// Callers outside the program rely on the order of the operations.
class IVectorgraphEff
{
public:
    virtual ~IVectorgraphEff() = default;

    /// The rectangle of the text, in the caller's pixels.
    virtual bool setImageGeometry(double x, double y, double width, double height) = 0;
    /// Where the last image is to be placed.
    virtual bool getImageGeometry(double &x, double &y, double &width, double &height) = 0;
    virtual bool SetParam(const char *name, double value) = 0;
    /// A BMP file with alpha, or null when the image would be too large. It belongs to the effect
    /// and lives until a call finds another size or other parameters.
    virtual unsigned char *ProcessImage() = 0;
    virtual int ImageDataLength() = 0;
    virtual double GetParam(const char *name) = 0;
};
