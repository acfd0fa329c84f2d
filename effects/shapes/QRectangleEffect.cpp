#include "QRectangleEffect.h"

#include "BmpFile.h"
#include "QBaseRectImageDraw.h"

#include <QColor>
#include <QPainter>

namespace {

constexpr int kSide = 20;

}  // namespace

QRectangleEffect::QRectangleEffect(QObject *parent)
    : QObject(parent)
{
}

void QRectangleEffect::setImageBgColor(int colour, bool &same)
{
    m_colour = quint32(colour);
    m_same = same;
}

unsigned char *QRectangleEffect::ProcessImage()
{
    RectangleEffect();
    return m_file.empty() ? nullptr : m_file.data();
}

void QRectangleEffect::ReleaseDst()
{
    m_file = {};
}

void QRectangleEffect::RectangleEffect()
{
    if (m_same && !m_file.empty())
        return;
    QImage image = QBaseRectImageDraw::creatImage(kSide, kSide);
    QPainter(&image).fillRect(image.rect(), QColor::fromRgba(m_colour));
    saveImageData(&image);
}

void QRectangleEffect::saveImageData(QImage *image)
{
    if (image)
        m_file = bmpFile(*image);
}
