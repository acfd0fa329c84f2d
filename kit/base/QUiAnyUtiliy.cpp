#include "QUiAnyUtiliy.h"

#include "ChangedVariables.h"

#include <QApplication>
#include <QFile>
#include <QFont>

#include <memory>

namespace {

/// What is changed until the application object exists.
std::unique_ptr<ChangedVariables> s_changed;

/// Desktops and users choose the look of all programs with these, and they win over what this one
/// asks for: typed text would be white on white, and a theme that does not expect to be loaded
/// crashes the dialogs for files and colours.
void leaveTheme(ChangedVariables &changed)
{
    changed.unset("QT_QPA_PLATFORMTHEME");
    changed.unset("QT_STYLE_OVERRIDE");
}

}  // namespace

void QUiAnyUtiliy::QDpiScaleInit()
{
#ifndef Q_OS_MACOS
    // A dark desktop theme would put light text on the white fields of the drawn controls.
    QGuiApplication::setDesktopSettingsAware(false);
    s_changed = std::make_unique<ChangedVariables>();
    leaveTheme(*s_changed);
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    QApplication::setStyle(QStringLiteral("fusion"));
    QCoreApplication::setAttribute(Qt::AA_UseHighDpiPixmaps);
    // All controls ask for this family. The layouts are fixed in pixels for its narrow letters, and
    // Liberation Sans has the same widths; the usual fallbacks are up to 14 per cent wider.
    QFont::insertSubstitutions(QStringLiteral("helvetica neue"),
                               {QStringLiteral("Liberation Sans"), QStringLiteral("Arial"),
                                QStringLiteral("DejaVu Sans")});
#endif
}

void QUiAnyUtiliy::restoreVariables()
{
    s_changed.reset();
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
