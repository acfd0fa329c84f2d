#pragma once

#include <QCoreApplication>
#include <QProcess>
#include <QScreen>
#include <QTest>
#include <QWidget>

/// Mouse and keyboard of the virtual display. The events take the way of a user's: through the X
/// server with its grabs, the window manager and Qt's popup handling. They arrive some time after
/// the call, so look at what they bring about with QTRY_COMPARE.
class RealInput
{
public:
    static void moveTo(const QWidget *widget, const QPoint &position)
    {
        run(wayTo(widget, position));
    }
    static void moveTo(const QWidget *widget) { moveTo(widget, widget->rect().center()); }

    static void press(int button = 1) { run({"mousedown", QString::number(button)}); }
    static void release(int button = 1) { run({"mouseup", QString::number(button)}); }
    /// Short on a busy machine, too: a button held for longer repeats or drags.
    static void click(const QWidget *widget, const QPoint &position, int button = 1)
    {
        run(wayTo(widget, position) << "click" << QString::number(button));
    }
    static void click(const QWidget *widget) { click(widget, widget->rect().center()); }
    /// One notch up, without the pause that follows a click.
    static void turnWheel(const QWidget *widget, const QPoint &position)
    {
        run(wayTo(widget, position) + QStringList{"mousedown", "4", "mouseup", "4"});
    }
    /// With the pauses of a hand, in which the program and the window manager act.
    static void doubleClick(const QWidget *widget, const QPoint &position)
    {
        QStringList arguments = wayTo(widget, position);
        for (const char *action : {"mousedown", "mouseup", "mousedown", "mouseup"})
            arguments << action << "1"
                      << "sleep"
                      << "0.05";
        QProcess hand;
        hand.start(QStringLiteral("xdotool"), arguments);
        QTRY_COMPARE(hand.state(), QProcess::NotRunning);
        QCOMPARE(hand.exitCode(), 0);
    }

    /// Names as X knows them, with modifiers: "Return", "ctrl+z".
    static void key(const QString &name) { keys({name}); }
    /// One after the other.
    static void keys(const QStringList &names) { run(QStringList("key") + names); }
    /// For gestures with a modifier: held until `keyUp`.
    static void keyDown(const QString &name) { run({"keydown", name}); }
    static void keyUp(const QString &name) { run({"keyup", name}); }

private:
    static QStringList wayTo(const QWidget *widget, const QPoint &position)
    {
        const QPointF place =
            QPointF(widget->mapToGlobal(position)) * widget->screen()->devicePixelRatio();
        return {"mousemove", QString::number(qRound(place.x())),
                QString::number(qRound(place.y()))};
    }

    static void run(const QStringList &arguments)
    {
        QCOMPARE(QProcess::execute(QStringLiteral("xdotool"), arguments), 0);
        QCoreApplication::processEvents();
    }
};
