#pragma once

#include <QFontDatabase>
#include <QSize>
#include <QString>
#include <QStringList>

/// Small services for start-up, fonts and files.
class QUiAnyUtiliy
{
public:
    /// The main window as it opens, where the screen has room for it.
    static constexpr QSize kWindowSize{1041, 736};
    /// It holds the bars, and the picture and the timeline at their least heights.
    static constexpr QSize kLeastWindowSize{1000, 642};

    /// Prepares scaling, style and fonts for the fixed pixel layouts. The first call of `main`,
    /// before the application object exists; later it has no effect.
    static void QDpiScaleInit();

    /// Gives the environment variables that `QDpiScaleInit` has changed for the application object
    /// their old values back, for the programs that this one starts.
    static void restoreVariables();

    /// Installed font families for a writing system.
    static QStringList familieNames(QFontDatabase::WritingSystem writingSystem);

    /// Path + "." + suffix, or the first free one with " (1)", " (2)" and so on before the dot.
    static QString uniqueFilePath(const QString &pathWithoutSuffix, const QString &suffix);
};
