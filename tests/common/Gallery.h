#pragma once

#include <QGuiApplication>
#include <QScreen>
#include <QTest>
#include <QWidget>

/// With GALLERY=folder in the environment, tests keep pictures there, to be looked at.
class Gallery
{
public:
    /// As the widget draws itself.
    static void keep(const QString &name, QWidget *widget)
    {
        if (isOpen())
            save(name, widget->grab());
    }

    /// What the screen shows there.
    static void keep(const QString &name, const QRect &place)
    {
        if (!isOpen())
            return;
        QTest::qWait(200);
        save(name, QGuiApplication::primaryScreen()->grabWindow(0, place.x(), place.y(),
                                                                place.width(), place.height()));
    }

    /// With some of what lies behind it.
    static void keepWindow(const QString &name, const QWidget &window)
    {
        keep(name, window.frameGeometry().adjusted(-10, -10, 10, 10));
    }

private:
    static bool isOpen() { return qEnvironmentVariableIsSet("GALLERY"); }
    static void save(const QString &name, const QPixmap &picture)
    {
        QVERIFY(picture.save(qEnvironmentVariable("GALLERY") + '/' + name + ".png"));
    }
};
