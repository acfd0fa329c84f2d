#include "QVectorgrapEffect.h"

#include "BmpFile.h"
#include "ImageLimit.h"
#include "NeutralResult.h"
#include "Saturation.h"

#include <QLinearGradient>
#include <QPen>

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr double kThickestLinePx = 35;

/// Each four bits become the high half of their component, so white is 240.
QColor colourOf(int bits, double opacity)
{
    return {bits >> 4 & 0xF0, bits & 0xF0, (bits & 0x0F) * 16, truncInt(opacity * 255.0 / 100.0)};
}

Qt::PenStyle penStyleOf(double outlineStyle)
{
    const int style = truncInt(outlineStyle) + 1;
    return style >= Qt::NoPen && style <= Qt::CustomDashLine ? Qt::PenStyle(style) : Qt::SolidLine;
}

QBrush fromWhiteTo(const QColor &colour)
{
    QLinearGradient gradient(0.1, 0.1, 0.1, 0.5);
    gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
    gradient.setColorAt(0, Qt::white);
    gradient.setColorAt(1, colour);
    return gradient;
}

/// Whether an image can come of this. Qt's unions of paths are not made for other numbers.
bool isInRange(const V_EFFECT::vEffectRect &text, int lineWidth)
{
    return std::abs(text.x) < kLargestInt && std::abs(text.y) < kLargestInt &&
           isImageSide(text.width) && isImageSide(text.height) && isImageSide(lineWidth);
}

}  // namespace

bool equalDoubleEff(double a, double b)
{
    return std::abs(a - b) < 1e-6;
}

QVectorgrapEffect::QVectorgrapEffect(VectorEffType type)
    : m_type(type)
{
    Init();
}

void QVectorgrapEffect::Init()
{
    m_row = kVectorEffects.find([this](const VectorEffInfo &row) { return row.type == m_type; });
    m_values = {};
    for (int index = 0; m_row && index < m_row->paramCount; ++index)
        m_values[index] = m_row->params[index].defaultValue;
    // An image of other values would pass for current from now on.
    if (m_values != m_previousValues)
        ReleaseDst();
    m_previousValues = m_values;
}

bool QVectorgrapEffect::setImageGeometry(double x, double y, double width, double height)
{
    m_rect = {x, y, width, height};
    return true;
}

bool QVectorgrapEffect::getImageGeometry(double &x, double &y, double &width, double &height)
{
    m_imageRect.getRect(&x, &y, &width, &height);
    return true;
}

bool QVectorgrapEffect::SetParam(const char *name, double value)
{
    const int index = kVectorEffects.paramIndex(m_row, name);
    if (index >= 0)
        m_values[index] = value;
    return index >= 0;
}

double QVectorgrapEffect::GetParam(const char *name)
{
    return GetParamValue(name);
}

int QVectorgrapEffect::GetParamIndex(const char *name) const
{
    const int index = kVectorEffects.paramIndex(m_row, name);
    return index >= 0 ? index : m_row ? m_row->paramCount : 0;
}

double QVectorgrapEffect::GetParamValue(const char *name) const
{
    const int index = kVectorEffects.paramIndex(m_row, name);
    return index >= 0 ? m_values[index] : 0;
}

unsigned char *QVectorgrapEffect::ProcessImage()
{
    if (!isCompareSame())
        ReleaseDst();
    if (m_row)
        neutralWithoutMemory([this] { std::invoke(m_row->draw, this); });
    m_previousRect = m_rect;
    m_previousValues = m_values;
    return m_file.empty() ? nullptr : m_file.data();
}

int QVectorgrapEffect::ImageDataLength()
{
    return int(m_file.size());
}

void QVectorgrapEffect::ReleaseDst()
{
    m_file = std::vector<unsigned char>();
}

bool QVectorgrapEffect::isCompareSame() const
{
    return equalDoubleEff(m_rect.width, m_previousRect.width) &&
           equalDoubleEff(m_rect.height, m_previousRect.height) &&
           std::equal(m_values.begin(), m_values.end(), m_previousValues.begin(), equalDoubleEff);
}

int QVectorgrapEffect::getLineWidth() const
{
    return std::max(truncInt(GetParamValue(kOutlineThickness) * kThickestLinePx / 100.0), 0);
}

void QVectorgrapEffect::InitDraw(QPen *pen, QBrush *brush, bool &gradient) const
{
    if (!pen && !brush)
        return;
    gradient = GetParamValue(kFillStyle) != 0;
    if (brush) {
        const QColor fill = colourOf(truncInt(GetParamValue(kFillColor) * kAllShapeColours + 0.5),
                                     GetParamValue(kFillOpacity));
        if (gradient)
            *brush = fromWhiteTo(fill);
        else
            brush->setColor(fill);
    }
    if (pen) {
        const int lineWidth = getLineWidth();
        pen->setColor(colourOf(truncInt(GetParamValue(kOutlineColor) * kAllShapeColours),
                               GetParamValue(kOutlineOpacity)));
        pen->setWidthF(lineWidth);
        pen->setStyle(lineWidth == 0 ? Qt::NoPen : penStyleOf(GetParamValue(kOutlineStyle)));
        pen->setJoinStyle(Qt::MiterJoin);
    }
}

void QVectorgrapEffect::saveImageData(QImage *image)
{
    if (image)
        m_file = bmpFile(*image);
}

void QVectorgrapEffect::draw(QBaseRectImageDraw &&drawer, int outlineAmount, int fillAmount)
{
    const bool inRange = isInRange(m_rect, getLineWidth());
    m_imageRect = inRange ? drawer.calcRect(m_rect, getLineWidth()) : QRectF();
    if (inRange && isCompareSame() && !m_file.empty())
        return;
    ReleaseDst();
    if (!inRange || !isImageSide(m_imageRect.width()) || !isImageSide(m_imageRect.height()))
        return;
    const QSize size(truncInt(m_imageRect.width()), truncInt(m_imageRect.height()));
    QImage image = QBaseRectImageDraw::creatImage(size.width(), size.height());
    if (image.isNull() && !size.isEmpty())
        return;  // out of memory

    QPen pen;
    QBrush brush(Qt::SolidPattern);
    bool gradient = false;
    InitDraw(&pen, &brush, gradient);
    QPen noPen(Qt::NoPen);
    QBrush noBrush;
    drawer.drawImage(&image, outlineAmount, pen, noBrush);
    drawer.drawImage(&image, fillAmount, noPen, brush);
    saveImageData(&image);
}
