#include "QUiAnyUtiliy.h"

#include <QApplication>
#include <QFile>
#include <QFont>

void QUiAnyUtiliy::QDpiScaleInit()
{
#ifndef Q_OS_MACOS
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    QCoreApplication::setAttribute(Qt::AA_UseHighDpiPixmaps);
    // All controls ask for this family. The layouts are fixed in pixels for its narrow letters, and
    // Liberation Sans has the same widths; the usual fallbacks are up to 14 per cent wider.
    QFont::insertSubstitutions(QStringLiteral("helvetica neue"),
                               {QStringLiteral("Liberation Sans"), QStringLiteral("Arial"),
                                QStringLiteral("DejaVu Sans")});
    // A dark desktop theme would put light text on the white fields of the drawn controls.
    QGuiApplication::setDesktopSettingsAware(false);
    QApplication::setStyle(QStringLiteral("fusion"));
#endif
}

QStringList QUiAnyUtiliy::familieNames(QFontDatabase::WritingSystem writingSystem)
{
    return QFontDatabase().families(writingSystem);
}

QString QUiAnyUtiliy::uniqueFilePath(const QString &pathWithoutSuffix, const QString &suffix)
{
    QString path = pathWithoutSuffix + QLatin1Char('.') + suffix;
    for (int number = 1; QFile::exists(path); ++number) {
        path = pathWithoutSuffix + QLatin1String(" (") + QString::number(number) +
               QLatin1String(").") + suffix;
    }
    return path;
}
