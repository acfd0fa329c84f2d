#pragma once

#include <QColor>

class QImage;
class QPainter;
class QRect;

/// The rounded frame of a block or of an effect on it. Pictures of frames are kept, because a row
/// has thousands of frames, but only a few kinds. GUI thread only.
class RoundFrame
{
public:
    int radius = 4;
    int width = 1;  // half of it lies within the rectangle
    QColor color;
    QColor cornerColor;  // outside of the rounding
    QColor fillColor{Qt::transparent};
    bool clearCorners = false;  // what lies below shows instead

    /// The radius that suits a block of this width. 0 and less stay.
    static int radiusFor(int radius, int blockWidth);

    void draw(QPainter &painter, const QRect &rect) const;

private:
    const QImage &picture(int pictureWidth, int pictureHeight, int density) const;
};
