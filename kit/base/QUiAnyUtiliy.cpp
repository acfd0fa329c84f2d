#include "QUiAnyUtiliy.h"

#include "ChangedVariables.h"

#include <QApplication>
#include <QCursor>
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

/// LXQt and MATE set the variable for all programs, but not without GTK's or the size of text.
bool isScaleOfUser()
{
    return isSet("QT_SCALE_FACTOR") && !isSet("GDK_SCALE") && !isSet("QT_FONT_DPI");
}

/// What "eDP-1=2;HDMI-1=1" or "2;1" says about the primary screen, which is the first; else 0.
qreal listedScale(const QString &list, const QString &screen)
{
    const QStringList scales = list.split(QLatin1Char(';'));
    const QString name = screen + QLatin1Char('=');
    for (const QString &scale : scales) {
        if (scale.startsWith(name))
            return scale.midRef(name.size()).toDouble();
    }
    return scales.first().toDouble();
}

/// At which the main window fits.
qreal largestScale(const QScreen &screen)
{
    const QSizeF room = QSizeF(screen.availableSize()) * screen.devicePixelRatio();
    return std::min(room.width() / QUiAnyUtiliy::kLeastWindowSize.width(),
                    room.height() / QUiAnyUtiliy::kLeastWindowSize.height());
}

/// The scale to set, or 0 if Qt finds the right one. Only an application object knows the screens,
/// so one is made that nobody notices.
qreal askScreen()
{
    const QString list = qEnvironmentVariable("QT_SCREEN_SCALE_FACTORS");
    const bool isForbidden = qgetenv("QT_AUTO_SCREEN_SCALE_FACTOR") == "0";
    ChangedVariables changed;
    changed.unset("QT_SCREEN_SCALE_FACTORS");  // Qt would multiply all later scales with them
    changed.unset("SESSION_MANAGER");          // it would see a program come and go
    changed.unset("DESKTOP_STARTUP_ID");       // Qt takes it away for the first window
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
    const QScreen *primary = QGuiApplication::primaryScreen();
    if (!primary || QGuiApplication::platformName() != QLatin1String("xcb"))
        return 0;  // Wayland has a scale of its own
    const qreal own = primary->devicePixelRatio();
    const qreal listed = listedScale(list, primary->name());
    const qreal asked = listed > 0 ? listed : own;
    // Some window managers open it there, others where the mouse is.
    const QScreen *current = QGuiApplication::screenAt(QCursor::pos());
    const qreal largest =
        std::min(largestScale(*primary), largestScale(current ? *current : *primary));
    if (asked > largest)
        return std::max(1, int(largest));
    if (listed == 1 && own > 1)
        return 1;  // Qt passes over a list that says nothing else
    return listed > 0 || (own > 1 && !isForbidden) ? 0 : own;
}

/// What the desktop asks of all programs, by whichever variable or by the size of text, holds while
/// the main window fits the screen at its least size. Else the largest whole scale does at which it
/// fits: between whole ones lines are of uneven width, which only those get who ask for it. What
/// the user asks of this program alone always holds.
void fitScale(ChangedVariables &changed)
{
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    // Else the buttons in Qt's dialogs grow with the text, and leave no room for the values.
    QCoreApplication::setAttribute(Qt::AA_Use96Dpi);
    const bool isOfUser = isScaleOfUser();
    if (isSet("QT_SCALE_FACTOR") && !isSet("QT_SCREEN_SCALE_FACTORS") && !isSet("QT_FONT_DPI"))
        changed.set("QT_FONT_DPI", "96");  // Qt would multiply the scale with that of the text
    const qreal scale = isOfUser ? 0 : askScreen();
    if (scale == 0)
        return;
    // A fixed one, since Qt's own follows the text and the variables while the program runs.
    QCoreApplication::setAttribute(Qt::AA_DisableHighDpiScaling);
    changed.set("QT_SCALE_FACTOR", QByteArray::number(scale));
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
