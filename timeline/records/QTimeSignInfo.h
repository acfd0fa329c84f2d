#pragma once

#include <QImage>
#include <QString>

class QFont;

/// A marker: a point in time with two texts. Copied by value.
class QTimeSignInfo
{
public:
    QString title;
    qint64 time = -1;  // microseconds, on the timeline or in the media of a block
    QString note;
    qint64 pressTime = -1;  // where a drag began
    bool selected = false;  // held by the mouse

    /// A copy, which the mouse does not hold.
    QTimeSignInfo unselected() const;
    /// Equal texts and times.
    bool operator==(const QTimeSignInfo &other) const;
    bool operator!=(const QTimeSignInfo &other) const { return !(*this == other); }

    /// Title, time and note on lines of their own; long texts are cut.
    QString tipText(const QFont &font) const;

    /// The built-in tag: four states side by side, at double pixel density.
    static QImage signBtnImage();
};
