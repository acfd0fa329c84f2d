#pragma once

#include <QImage>
#include <QPainterPath>
#include <QPixmap>
#include <QRect>

class QPainter;

/// Size of one corner of a nine-grid picture, in logical pixels.
struct rectSize
{
    int width = 0;
    int height = 0;
};

/// Draws the kit's pictures, which are made at double density: 2w x 2h pixels show as w x h.
/// Every function leaves the painter as it found it.
class QBaseImageDraw
{
public:
    /// Draws the part `source` of the picture, given in logical pixels, into `target`.
    static void drawImage(QPainter &painter, const QRect &target, const QRect &source,
                          const QImage &image);
    static void drawPixmap(QPainter &painter, const QRect &target, const QRect &source,
                           const QPixmap &pixmap);

    /// Fills `rect` with one whole picture. As a nine-grid the corners take a third of the smaller
    /// of picture and rectangle.
    static void drawBtnImageBg(QPainter &painter, const QRect &rect, const QImage &image,
                               bool nineGrid);

    /// Fills `rect` with the picture: corners unstretched, edges stretched along their length, the
    /// centre both ways. Where two corners of one side differ, the larger one counts for both.
    static void drawGridImage(QPainter &painter, const QRect &rect, const QImage &image,
                              const rectSize &leftTop, const rectSize &rightTop,
                              const rectSize &leftBottom, const rectSize &rightBottom);

    /// Closed path with round corners; the radius is at most half the smaller side.
    static QPainterPath GetRoundedRectanglePath(const QRectF &rect, double radius);

    /// One cell of a strip of equal cells side by side, with a device pixel ratio of 1.
    static QImage cellImage(const QImage &strip, int cell, int cells = 4);
};
