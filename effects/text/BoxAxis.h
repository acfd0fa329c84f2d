#pragma once

/// How the turned box of a line lies along one axis of the picture. In script pixels, unless the
/// name says pixels of the picture.
struct BoxAxis
{
    /// Which point of the text is its anchor.
    enum class Column { Left = 1, Centre = 2, Right = 3 };

    Column column = Column::Centre;
    double resolution = 0;
    double anchor = 0;
    double scriptPerPixel = 0;
    double outline = 0;
    double lengthPx = 0;     // what the box's width adds to this axis; negative when reversed
    double thicknessPx = 0;  // what its height adds
    double size = 0;         // both, without the outline
    bool reversed = false;   // the text reads against the axis

    double fullSize() const { return size + 2 * outline; }
    double byColumn(double left, double centre, double right) const;

    /// The edges of the box with its outline.
    double lowEdge() const;
    double highEdge() const;

    /// Places of the anchor at which the box has just left the picture.
    double beforePicture() const;
    double afterPicture() const;

private:
    /// Whether the text lies on the high side of its anchor.
    bool followsAnchor() const { return (column == Column::Left) != reversed; }
    double shortReach() const;
    double longReach() const;
};
