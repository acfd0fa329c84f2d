#pragma once

#include <QProcess>
#include <QRect>
#include <QTest>

/// While it lives, the window manager sees two monitors side by side on the virtual display. For Qt
/// it stays one screen.
class TwoMonitors
{
public:
    static constexpr QRect kLeft{0, 0, 1280, 1600};
    static constexpr QRect kRight{1280, 0, 1280, 1600};

    TwoMonitors()
    {
        add("left", kLeft, "screen");
        add("right", kRight, "none");
    }
    ~TwoMonitors()
    {
        run({"--delmonitor", "right"});
        run({"--delmonitor", "left"});
    }
    Q_DISABLE_COPY(TwoMonitors)

private:
    static void add(const QString &name, const QRect &place, const QString &output)
    {
        const QString form = QStringLiteral("%1/300x%2/400+%3+%4");
        run({"--setmonitor", name,
             form.arg(place.width()).arg(place.height()).arg(place.x()).arg(place.y()), output});
    }

    static void run(const QStringList &arguments)
    {
        QCOMPARE(QProcess::execute(QStringLiteral("xrandr"), arguments), 0);
    }
};
