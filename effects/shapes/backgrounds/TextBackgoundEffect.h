#pragma once

#include "ITextBackgoundEff.h"
#include "TextBackgoundEffInfo.h"

#include <QByteArray>
#include <QImage>
#include <QRectF>

/// The background of one record. It keeps its image while only the text's place changes.
class TextBackgoundEffect : public ITextBackgoundEff
{
public:
    explicit TextBackgoundEffect(const TextBackgoundEffInfo &info);

    void setResolution(unsigned int width, unsigned int height) override;
    void setScale(double x, double y) override;
    bool setImageGeometry(double x, double y, double width, double height) override;
    bool getImageGeometry(double &x, double &y, double &width, double &height) override;
    TextBackgoundImageData ProcessImageInfo() override;
    unsigned char *ProcessImage() override;
    int ImageDataLength() override;
    ITextBackgoundEff *Refrence() override;
    void Release() override;

    /// Places the image, draws it if need be and stores it in the form that was last asked for.
    void fillRectEffect();
    void sudokuRectEffect() { fillRectEffect(); }
    void saveImageData(QImage *image);
    void releaseImageData() { m_png.clear(); }

private:
    void build();
    /// The factor of the margins, which makes up for a frame that is not 4:3.
    double marginFactor() const;
    QImage drawn(const QPointF &inset) const;

    int m_references = 1;
    const TextBackgoundEffInfo m_info;
    const QImage m_picture;
    unsigned int m_frameWidthPx = 800;
    unsigned int m_frameHeightPx = 600;
    double m_scaleX = 0;
    double m_scaleY = 0;
    QRectF m_text;
    QRectF m_imageRect;
    QImage m_image;
    bool m_imageIsCurrent = false;
    bool m_rawMode = false;
    QByteArray m_png;
    QImage m_raw;
};
