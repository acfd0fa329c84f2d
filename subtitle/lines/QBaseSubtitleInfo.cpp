#include "QBaseSubtitleInfo.h"

#include <algorithm>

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

void QBaseSubtitleInfo::copyStyle(const QBaseSubtitleInfo &other)
{
    QBaseSubtitleInfo styled = other;
    styled.text = text;
    styled.startTime = startTime;
    styled.duration = duration;
    styled.trackRow = trackRow;
    styled.layer = layer;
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
