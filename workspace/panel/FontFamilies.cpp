#include "FontFamilies.h"

#include "QBaseSubtitleInfo.h"
#include "QUiAnyUtiliy.h"

#include <QFontInfo>
#include <QRegularExpression>

namespace {

/// Qt adds the foundry where two offer one family: "Name [foundry]". Nothing else, neither the
/// media library nor another player, would find a font by that name.
QStringList familiesWithoutFoundry()
{
    QStringList families = QUiAnyUtiliy::familieNames(QFontDatabase::Any);
    static const QRegularExpression kFoundry(QStringLiteral(" \\[[^\\]]*\\]$"));
    families.replaceInStrings(kFoundry, QString());
    families.removeDuplicates();
    return families;
}

}  // namespace

QStringList &systemFontFamilies()
{
    static QStringList families = familiesWithoutFoundry();
    return families;
}

QString findSystemFontName1(QStringList &families, QString name)
{
    return QBaseSubtitleInfo::findSystemFontName(families, name);
}

QString installedFamilyName(const QString &family)
{
    const QString known = findSystemFontName1(systemFontFamilies(), family);
    if (!known.isEmpty() || !QFontDatabase().hasFamily(family))
        return known;
    return findSystemFontName1(systemFontFamilies(), QFontInfo(QFont(family)).family());
}

QString correctDefaultFamilyName(const QString &family)
{
    const QString known = installedFamilyName(family);
    return known.isEmpty() ? QStringLiteral("Arial Unicode MS") : known;
}
