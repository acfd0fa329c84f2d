#pragma once

#include <QTest>
#include <QWidget>

/// Shows a window and waits until the window manager has given it the keyboard.
[[nodiscard]] inline bool showActive(QWidget *window)
{
    window->show();
    window->activateWindow();
    return QTest::qWaitForWindowActive(window);
}
