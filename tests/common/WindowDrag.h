#pragma once

#include "RealInput.h"

#include <QDeadlineTimer>
#include <QObject>
#include <QWindow>

/// Moves or resizes a window by the mouse. The window manager does that, from where the pointer is
/// when the window sees the press, and nothing tells when it has taken the pointer, nor when it has
/// let go of it after the last time. So the hand moves to and fro at the start until the window
/// sees it, and at the end until the window is as expected.
class WindowDrag : public QObject
{
public:
    static void run(const QWidget &window, const QPoint &from, const QPoint &way,
                    const QRect &expected)
    {
        const QPoint start = window.mapToGlobal(from);
        WindowDrag drag;
        window.windowHandle()->installEventFilter(&drag);
        hover(window, start, 1, [&] { return drag.m_last == QEvent::MouseMove; });
        RealInput::press();
        QTRY_COMPARE(drag.m_last, QEvent::MouseButtonPress);
        // A window that has to stay gets its time to move, too.
        hover(window, start + way, 6, [&] { return isOnScreenAt(window, expected); });
        RealInput::release();
    }

private:
    /// A window is told of its new place only after the release.
    static bool isOnScreenAt(const QWidget &window, const QRect &place)
    {
        QProcess xdotool;
        xdotool.start("xdotool", {"getwindowgeometry", "--shell", QString::number(window.winId())});
        xdotool.waitForFinished();
        return xdotool.readAllStandardOutput().contains(QString("X=%1\nY=%2\nWIDTH=%3\nHEIGHT=%4\n")
                                                            .arg(place.x())
                                                            .arg(place.y())
                                                            .arg(place.width())
                                                            .arg(place.height())
                                                            .toLatin1());
    }

    template <class State>
    static void hover(const QWidget &window, const QPoint &place, int times, const State &isReached)
    {
        const QDeadlineTimer patience(30000);
        do {
            for (const QPoint &step : {QPoint(1, 1), QPoint()}) {
                RealInput::moveTo(&window, window.mapFromGlobal(place - step));
                QTest::qWait(30);
            }
        } while (--times > 0 || (!isReached() && !patience.hasExpired()));
    }

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::MouseMove || event->type() == QEvent::MouseButtonPress)
            m_last = event->type();
        return false;
    }

    QEvent::Type m_last = QEvent::None;
};
