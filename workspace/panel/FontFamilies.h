#pragma once

#include <QStringList>

/// The font families of the system, as the panel's list shows them. Asked for once.
QStringList &systemFontFamilies();

/// The entry of `families` that differs from `name` in case at most; empty when there is none.
QString findSystemFontName1(QStringList &families, QString name);

/// `family` as the list names it; empty when the system lacks it. Many have a name for each script,
/// and the list has that for the language of the desktop.
QString installedFamilyName(const QString &family);

/// `family` as the system writes it. An empty one, and one that the system lacks, gives the default
/// family, "Arial Unicode MS". The system need not have that one: it chooses a font for it.
QString correctDefaultFamilyName(const QString &family);
