#pragma once

/// The geometry of a box that lies on a frame. Places and sizes are fractions of the frame; where
/// the frame's size in pixels is given and has a side of 0, places are (0, 0).
class QMediaGeometryInterface
{
public:
    /// From the box's centre, measured from that of the frame, to its top left corner; and back.
    static void convertToSource(double x, double y, double w, double h, int frameWidth,
                                int frameHeight, double &outX, double &outY);
    static void convertToRelative(double x, double y, double w, double h, int frameWidth,
                                  int frameHeight, double &outX, double &outY);

    static void leftTopToCenter(double x, double y, double w, double h, double &cx, double &cy);
    static void centerToLeftTop(double cx, double cy, double w, double h, double &x, double &y);

    /// From fractions to pixels of the frame enlarged by `factor` (0 counts as 1); and back.
    static void getResolutionSourcePos(double rx, double ry, int factor, int width, int height,
                                       int &px, int &py);
    static void getResolutionRelativePos(int px, int py, int factor, int width, int height,
                                         double &rx, double &ry);

    /// The percentage of the frame that the scaled box takes in the direction where that is more; 0
    /// when a size is missing. Box and frame are in one unit.
    static double getMediaScale(double width, double height, double frameWidth, double frameHeight,
                                double scaleX, double scaleY);

    /// A size at one scale as it is at another (0 counts as 1). It stays when it or the frame has a
    /// side of 0.
    static void changeMediaScale(double x, double y, double oldScale, double newScale, int width,
                                 int height, double &outX, double &outY);
};
