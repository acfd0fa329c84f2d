#include "TextBackgoundEffect.h"

#include "ImageLimit.h"
#include "NeutralResult.h"
#include "QBaseRectImageDraw.h"
#include "Saturation.h"

#include <QBuffer>
#include <QPainter>

#include <cmath>
#include <cstring>

namespace {

bool isSameLength(double a, double b)
{
    return std::abs(a - b) <= 1e-05;
}

}  // namespace

TextBackgoundEffect::TextBackgoundEffect(const TextBackgoundEffInfo &info)
    : m_info(info)
    , m_picture(QString::fromStdString(info.picturePath))
{
}

void TextBackgoundEffect::setResolution(unsigned int width, unsigned int height)
{
    if (width != m_frameWidthPx || height != m_frameHeightPx)
        m_imageIsCurrent = false;
    m_frameWidthPx = width;
    m_frameHeightPx = height;
}

void TextBackgoundEffect::setScale(double x, double y)
{
    m_scaleX = x;
    m_scaleY = y;
}

bool TextBackgoundEffect::setImageGeometry(double x, double y, double width, double height)
{
    m_text = {x, y, width, height};
    return true;
}

bool TextBackgoundEffect::getImageGeometry(double &x, double &y, double &width, double &height)
{
    m_imageRect.getRect(&x, &y, &width, &height);
    return true;
}

TextBackgoundImageData TextBackgoundEffect::ProcessImageInfo()
{
    m_rawMode = true;
    m_raw = {};
    return neutralWithoutMemory([this] {
        build();
        TextBackgoundImageData data;
        if (m_raw.isNull())
            return data;
        data.byteCount = int(m_raw.sizeInBytes());
        data.pixels = new unsigned char[data.byteCount];
        std::memcpy(data.pixels, m_raw.constBits(), data.byteCount);
        data.bytesPerLine = m_raw.bytesPerLine();
        data.depth = m_raw.depth();
        data.width = m_raw.width();
        data.height = m_raw.height();
        return data;
    });
}

unsigned char *TextBackgoundEffect::ProcessImage()
{
    m_rawMode = false;
    return neutralWithoutMemory([this] {
        build();
        return m_png.isEmpty() ? nullptr : reinterpret_cast<unsigned char *>(m_png.data());
    });
}

int TextBackgoundEffect::ImageDataLength()
{
    return m_png.size();
}

ITextBackgoundEff *TextBackgoundEffect::Refrence()
{
    ++m_references;
    return this;
}

void TextBackgoundEffect::Release()
{
    if (--m_references == 0)
        delete this;
}

void TextBackgoundEffect::build()
{
    const bool hasText = m_text.x() != 0 || m_text.y() != 0 || !m_text.isNull();
    const bool draws = m_info.type == TextBackgoundEffInfo::FillRect ||
                       m_info.type == TextBackgoundEffInfo::SudokuRect;
    if (hasText && draws)
        fillRectEffect();
}

double TextBackgoundEffect::marginFactor() const
{
    return m_info.marginScale * 1200.0 * m_frameWidthPx / m_frameHeightPx / 1600.0;
}

void TextBackgoundEffect::fillRectEffect()
{
    if (m_picture.isNull()) {
        releaseImageData();
        return;
    }
    // The larger margin of each axis is left on both sides, so the text stands in the middle.
    const double factor = marginFactor();
    const double left = m_info.marginLeft * factor * m_scaleX;
    const double top = m_info.marginTop * factor * m_scaleY;
    const double beside = std::max(left, m_info.marginRight * factor * m_scaleX);
    const double above = std::max(top, m_info.marginBottom * factor * m_scaleY);
    const QRectF rect(m_text.x() - beside, m_text.y() - above, 2 * beside + m_text.width(),
                      2 * above + m_text.height());
    if (!isSameLength(rect.width(), m_imageRect.width()) ||
        !isSameLength(rect.height(), m_imageRect.height()))
        m_imageIsCurrent = false;
    m_imageRect = rect;

    if (!m_imageIsCurrent) {
        releaseImageData();
        m_image = drawn({beside - left, above - top});
        m_imageIsCurrent = !m_image.isNull();
    }
    if (m_rawMode || m_png.isEmpty())
        saveImageData(&m_image);
}

QImage TextBackgoundEffect::drawn(const QPointF &inset) const
{
    const double widthPx = m_frameWidthPx * m_imageRect.width();
    const double heightPx = m_frameHeightPx * m_imageRect.height();
    if (!isImageSide(widthPx) || !isImageSide(heightPx))
        return {};
    QImage image = QBaseRectImageDraw::creatImage(truncInt(widthPx), truncInt(heightPx));
    if (image.isNull())
        return {};

    const double factor = marginFactor();
    const double width =
        (m_info.marginLeft + m_info.marginRight) * factor * m_scaleX + m_text.width();
    const double height =
        m_text.height() + m_scaleY * (m_info.marginTop + m_info.marginBottom) * factor;
    const QRectF target(truncInt(inset.x() * m_frameWidthPx), truncInt(inset.y() * m_frameHeightPx),
                        truncInt(width * m_frameWidthPx), truncInt(height * m_frameHeightPx));
    if (!target.isEmpty()) {
        QPainter painter(&image);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(target, m_picture);
    }
    return image;
}

void TextBackgoundEffect::saveImageData(QImage *image)
{
    if (!image || image->isNull()) {
        releaseImageData();
    } else if (m_rawMode) {
        m_raw = *image;
    } else {
        QBuffer file;
        m_png = image->save(&file, "png") ? file.data() : QByteArray();
    }
}
