#pragma once

#include <QPaintEvent>
#include <QWidget>

#include <algorithm>
#include <functional>

/// Notes what a widget is asked to paint, which is where the time goes.
class PaintLog : public QObject
{
public:
    explicit PaintLog(QWidget *widget) { widget->installEventFilter(this); }

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::Paint)
            return false;
        ++paints;
        const QRegion &asked = static_cast<QPaintEvent *>(event)->region();
        region += asked;
        for (const QRect &rect : asked)
            widest = std::max(widest, rect.width());
        if (painted)
            painted();
        return false;
    }

    int paints = 0;
    QRegion region;  // of all of them
    int widest = 0;  // rectangle in any one of them
    std::function<void()> painted;
};
