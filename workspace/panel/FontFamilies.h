#pragma once

#include <QStringList>

/// The font families of the system, as the panel's list shows them. Asked for once.
QStringList &systemFontFamilies();

/// The entry of `families` that differs from `name` in case at most; empty when there is none.
QString findSystemFontName1(QStringList &families, QString name);

/// `family` as the system writes it. An empty one, and one that the system lacks, gives the family
/// that is drawn instead.
QString correctDefaultFamilyName(const QString &family);
