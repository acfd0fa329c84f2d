#pragma once

#include <QProcess>
#include <QTest>
#include <QWidget>

/// Whether the display gives the keys to the window, whatever Qt knows of it.
inline bool hasKeyboard(const QWidget &window)
{
    QProcess display;
    display.start(QStringLiteral("xdotool"), {"getwindowfocus"});
    return display.waitForFinished() && display.readAll().toULongLong() == window.winId();
}

/// Shows a window and waits until the window manager has given it the keyboard. Qt takes it for
/// active as soon as it has asked for that.
[[nodiscard]] inline bool showActive(QWidget *window)
{
    window->show();
    window->activateWindow();
    return QTest::qWaitForWindowActive(window) &&
           QTest::qWaitFor([window] { return hasKeyboard(*window); }, 30000);
}
