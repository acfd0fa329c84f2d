#pragma once

#include <QColor>
#include <QImage>
#include <QPixmap>
#include <QRect>

class QPainter;

/// What the row painter tells the painters of the blocks in the row.
class QTrackOptionItem
{
public:
    bool acceptHeadTail = false;  // show where a dragged head or tail effect may be dropped
    QColor rowColor{Qt::white};
    int frameRoundWidth = 4;
    int frameWidth = 1;
    int frameSelectWidth = 1;

    /// A rounded rectangle with its frame. What lies outside of the corners gets their colour, or
    /// is transparent with `clearCorners`.
    static QImage createImage(const QRect &rect, int radius, int frameWidth,
                              const QColor &frameColor, const QColor &cornerColor,
                              const QColor &fillColor, bool clearCorners);
    /// Fills `rect` with a pixmap of double density.
    static void drawBtnPixmapBg(QPainter &painter, const QRect &rect, const QPixmap &pixmap,
                                bool nineGrid);
};
