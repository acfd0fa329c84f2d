#include "QUiAnyUtiliy.h"

#include "ChangedVariables.h"

#include <QApplication>
#include <QFile>
#include <QFont>
#include <QScreen>

#include <algorithm>
#include <memory>
#include <vector>

namespace {

/// What is changed until the application object exists.
std::unique_ptr<ChangedVariables> s_changed;

bool isSet(const char *variable)
{
    return !qEnvironmentVariableIsEmpty(variable);
}

/// One that was started from a console calls itself "tty".
bool isWaylandSession()
{
    return isSet("WAYLAND_DISPLAY") || qgetenv("XDG_SESSION_TYPE") == "wayland";
}

/// Desktops and users choose the look of all programs with these, and they win over what this one
/// asks for: typed text would be white on white, and a theme that does not expect to be loaded
/// crashes the dialogs for files and colours.
void leaveTheme(ChangedVariables &changed)
{
    changed.unset("QT_QPA_PLATFORMTHEME");
    changed.unset("QT_STYLE_OVERRIDE");
}

/// Wayland lets no program place its windows, so dialogs would open in a corner. X programs run
/// there, too. Where they do not, Qt would still try only X in some sessions.
void preferX(ChangedVariables &changed)
{
    if (isWaylandSession() && !isSet("QT_QPA_PLATFORM"))
        changed.set("QT_QPA_PLATFORM", isSet("DISPLAY") ? "xcb;wayland" : "wayland");
}

/// Qt's own scale, and the largest whole one up to it at which the main window fits the primary
/// screen.
struct Scale
{
    qreal own = 1;
    int fitting = 1;
};

/// Only an application object knows the screens, so one is made that nobody notices.
Scale askScreen()
{
    ChangedVariables changed;
    changed.unset("SESSION_MANAGER");     // it would see a program come and go
    changed.unset("DESKTOP_STARTUP_ID");  // Qt takes it away for the first window
    changed.set("QT_XCB_GL_INTEGRATION", "none");
    changed.set("QT_IM_MODULE", "none");
    // Plasma forbids scaling to all programs there, since it scales those on Wayland itself.
    if (isWaylandSession())
        changed.unset("QT_AUTO_SCREEN_SCALE_FACTOR");

    // The command line may name another display. Qt takes out what it has understood.
    QFile commandLine(QStringLiteral("/proc/self/cmdline"));
    commandLine.open(QIODevice::ReadOnly);
    QList<QByteArray> arguments = commandLine.readAll().split('\0');
    std::vector<char *> argv;
    for (QByteArray &argument : arguments)
        argv.push_back(argument.data());
    argv.back() = nullptr;  // behind the last zero is nothing
    int argc = int(argv.size()) - 1;

    const QGuiApplication application(argc, argv.data());
    const QScreen *screen = QGuiApplication::primaryScreen();
    if (!screen || QGuiApplication::platformName() != QLatin1String("xcb"))
        return {};  // Wayland has a scale of its own
    const qreal own = screen->devicePixelRatio();
    const QSizeF area = QSizeF(screen->availableSize()) * own;
    const qreal largest = std::min({own, area.width() / QUiAnyUtiliy::kWindowSize.width(),
                                    area.height() / QUiAnyUtiliy::kWindowSize.height()});
    return {own, std::max(1, int(largest))};
}

/// To Qt, large text is a large scale: 1.5 becomes 2, and the window larger than the screen. What
/// the user has told Qt itself holds.
void fitScale(ChangedVariables &changed)
{
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    if (isSet("QT_SCREEN_SCALE_FACTORS") || isSet("QT_SCALE_FACTOR_ROUNDING_POLICY") ||
        isSet("QT_FONT_DPI"))
        return;
    if (isSet("QT_SCALE_FACTOR")) {
        changed.set("QT_FONT_DPI", "96");  // Qt would multiply the scale with that of the text
        return;
    }
    const Scale scale = askScreen();
    const bool isForbidden = qgetenv("QT_AUTO_SCREEN_SCALE_FACTOR") == "0";
    if (scale.own > 1 && scale.fitting == scale.own && !isForbidden)
        return;
    // A fixed one, since Qt's own follows the text and the variables while the program runs.
    QCoreApplication::setAttribute(Qt::AA_DisableHighDpiScaling);
    changed.set("QT_SCALE_FACTOR", QByteArray::number(scale.fitting));
    // Else the buttons in Qt's dialogs grow with the text, and leave no room for the values.
    QCoreApplication::setAttribute(Qt::AA_Use96Dpi, scale.own > 1);
}

}  // namespace

void QUiAnyUtiliy::QDpiScaleInit()
{
#ifndef Q_OS_MACOS
    // A dark desktop theme would put light text on the white fields of the drawn controls.
    QGuiApplication::setDesktopSettingsAware(false);
    s_changed = std::make_unique<ChangedVariables>();
    leaveTheme(*s_changed);
    preferX(*s_changed);
    fitScale(*s_changed);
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
