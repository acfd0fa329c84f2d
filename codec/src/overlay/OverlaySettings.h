#pragma once

#include <cstdint>
#include <memory>
#include <string>

class BackImage;

/// Text, font and wrapping: all that decides how large the text box becomes.
struct TextLayout
{
    std::string text;      // UTF-8
    std::string family;    // empty: the default family
    std::string fontFile;  // when set, its first face is used instead of the family
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool beginsAtLeft = false;  // each row; else where its first letter says
    int baseSize = 72;          // see lineHeight
    int64_t scaleX = 36000;
    int64_t scaleY = 36000;
    int64_t scaleUnit = 57600;
    double sideMargin = 0.0;  // in picture widths, at both sides
    int column = 1;           // where the lines stand in the box: 0 left, 1 centred, 2 right

    /// In picture heights; 0 when nothing can be drawn.
    double lineHeight() const;
    /// Width of the letters over their normal width.
    double stretch() const { return double(scaleX) / double(scaleY); }

    bool operator==(const TextLayout &other) const;
};

/// Where the text box stands. Points of a box are numbered as on a numeric keypad: 7 is top left.
struct TextPlacement
{
    bool byAlignment = true;
    int anchor = 2;           // the point that is placed, and about which the text turns
    double edgeMargin = 0.0;  // by alignment: from the top or bottom edge, in picture heights
    double x = 0.0;           // by position: the anchor, in picture widths and heights
    double y = 0.0;
    int degrees = 0;  // counter-clockwise, 0 to 359

    bool operator==(const TextPlacement &other) const;
};

/// Everything that is drawn for one overlay object.
struct OverlaySettings
{
    int64_t start = 0;
    int64_t duration = 0;
    int layer = 0;  // higher ones are drawn above lower ones
    bool hidden = false;

    TextLayout layout;
    TextPlacement placement;
    uint32_t color = 0xFFFFFFFF;  // 0xAARRGGBB
    uint32_t outlineColor = 0xFF000000;
    double outline = 0.0;  // in 1/576 of the picture height

    std::shared_ptr<const BackImage> backImage;
    double backX = 0.0;  // its top left corner and its size, in picture widths and heights
    double backY = 0.0;
    double backWidth = 0.0;
    double backHeight = 0.0;

    /// See OrvTextSetAlignment.
    void align(int code);

    bool operator==(const OverlaySettings &other) const;
};

/// A place or a length from a caller, as one that can be reckoned with.
double bounded(double value);

/// The place named by the next position; see OrvTextSetAnchor.
struct NextAnchor
{
    int anchor = 7;
    int column = 1;
    double sideMargin = 0.0;
};
