#include "QBaseSubtitleInfo.h"

#include <QHashFunctions>
#include <QtMath>

#include <algorithm>
#include <cmath>
#include <iterator>

QString QBaseSubtitleInfo::s_defaultFontFile;
bool QBaseSubtitleInfo::s_bHaveDefFont = true;

namespace {

// Queued signals look the type up by name, which works only after its registration.
const int kTypeId = qRegisterMetaType<QBaseSubtitleInfo>("QBaseSubtitleInfo");

}  // namespace

void QBaseSubtitleInfo::setFontSize(double size, double)
{
    scaleX = scaleY = std::max(size, 0.00001) * 100.0 / 32.0;
    fontSize = scaleX * 32.0 / 100.0;
}

void QBaseSubtitleInfo::resizeFont(double size)
{
    const double heightOverWidth = scaleX > 0.0 && scaleY > 0.0 ? scaleY / scaleX : 1.0;
    setFontSize(size);
    scaleY *= heightOverWidth;
}

double QBaseSubtitleInfo::getFontSize(double)
{
    fontSize = scaleX * 32.0 / 100.0;
    return fontSize;
}

bool QBaseSubtitleInfo::hasRightToLeftLetters() const
{
    const QVector<uint> letters = text.toUcs4();
    return std::any_of(letters.begin(), letters.end(), [](uint letter) {
        const QChar::Direction direction = QChar::direction(letter);
        return direction == QChar::DirR || direction == QChar::DirAL;
    });
}

void QBaseSubtitleInfo::copyStyle(const QBaseSubtitleInfo &other)
{
    QBaseSubtitleInfo styled = other;
    styled.text = text;
    styled.beginsAtLeft = beginsAtLeft;
    styled.startTime = startTime;
    styled.duration = duration;
    styled.trackRow = trackRow;
    styled.layer = layer;
    styled.firstLook = firstLook;
    styled.bLayoutChanged = true;
    styled.bBgChanged = true;
    *this = std::move(styled);
}

void QBaseSubtitleInfo::setPosition(double x, double y)
{
    posX = x;
    posY = y;
    posAnchor = 7;
}

void QBaseSubtitleInfo::anchorToUpperEdge(double pictureShape)
{
    if (useAlignment || posAnchor != 7 || measuredWidth <= 0)
        return;
    const int column = alignment >= 1 && alignment <= 9 ? (alignment - 1) % 3 : 1;
    const double along = measuredWidth * column / 2;
    const double radians = qDegreesToRadians(double(angle));
    posX += along * std::cos(radians);
    posY += along * std::sin(radians) * pictureShape;
    posAnchor += column;
}

void QBaseSubtitleInfo::keepPlace(const QBaseSubtitleInfo &before)
{
    constexpr double kRounding = 1e-6;
    if (useAlignment || before.measuredHeight <= 0)
        return;
    const double wider = measuredWidth - before.measuredWidth;
    const double higher = measuredHeight - before.measuredHeight;
    if (std::abs(wider) < kRounding && std::abs(higher) < kRounding) {
        setPosition(before.posX, before.posY);
        measuredWidth = before.measuredWidth;
        measuredHeight = before.measuredHeight;
        return;
    }
    if (angle % 360 != 0)
        return;
    const bool wasInside =
        before.posX >= -kRounding && before.posX + before.measuredWidth <= 1 + kRounding;
    if (wasInside && measuredWidth <= 1)
        posX = std::clamp(posX, 0.0, 1 - measuredWidth);
    // More rows grow upwards when there is no room below.
    if (higher > 0 && posY + measuredHeight > 1)
        posY = std::max(posY - higher, 0.0);
}

uint QBaseSubtitleInfo::look() const
{
    const double values[] = {
        scaleX,
        scaleY,
        double(bold > 0),
        double(italic > 0),
        double(underline > 0),
        double(fontColor),
        double(outlineColor),
        double(backColor),
        double(boxColor),
        outlineWidth,
        double(angle),
        double(useAlignment),
        double(alignment),
        marginH,
        marginV,
        // Of an aligned line they are only where it was measured.
        useAlignment ? 0.0 : posX,
        useAlignment ? 0.0 : posY,
    };
    return qHashRange(std::begin(values), std::end(values), qHash(fontFamily));
}

void QBaseSubtitleInfo::keepFirstLook()
{
    firstLook = look();
}

bool QBaseSubtitleInfo::isRestyled() const
{
    static const uint kPlain = QBaseSubtitleInfo().look();
    return look() != (firstLook != 0 ? firstLook : kPlain);
}

QString QBaseSubtitleInfo::findSystemFontName(QStringList &families, QString name)
{
    if (name.isEmpty())
        return QString();
    for (const QString &family : qAsConst(families)) {
        if (family.compare(name, Qt::CaseInsensitive) == 0)
            return family;
    }
    return QString();
}
