#include "PictureGeometry.h"

#include <cmath>

namespace {

using Size = MediaInput::Size;

/// Along one side of a picture.
struct Span
{
    double from = 0.0;
    double to = 1.0;

    double length() const { return to - from; }
    Span reversed() const { return {1 - to, 1 - from}; }
    Span within(const Span &other) const
    {
        return {std::max(from, other.from), std::min(to, other.to)};
    }

    /// From the place in `before` to the same place in `after`.
    Span moved(const Span &before, const Span &after) const
    {
        const double scale = after.length() / before.length();
        return {after.from + (from - before.from) * scale, after.from + (to - before.from) * scale};
    }
};

struct Box
{
    Span x;
    Span y;

    Box moved(const Box &before, const Box &after) const
    {
        return {x.moved(before.x, after.x), y.moved(before.y, after.y)};
    }
};

Size turned(Size size, int turn)
{
    return turn % 180 == 0 ? size : Size{size.height, size.width};
}

/// Of a box in fractions of a picture that is turned clockwise.
Box turned(Box box, int turn)
{
    for (; turn > 0; turn -= 90)
        box = {box.y.reversed(), box.x};
    return box;
}

/// The largest box of this shape in the middle of a frame, in fractions of the frame.
Box fitted(Size shape, Size frame)
{
    const double wider = double(shape.width) / shape.height * frame.height / frame.width;
    const double width = std::min(wider, 1.0);
    const double height = std::min(1 / wider, 1.0);
    return {{(1 - width) / 2, (1 + width) / 2}, {(1 - height) / 2, (1 + height) / 2}};
}

/// The first pixel and the count, at multiples of `step` or at the edge; at least one step.
std::pair<int, int> pixelsOf(Span span, int side, int step)
{
    span = span.within({});
    if (!(span.length() > 0))
        return {};
    const auto nearest = [=](double place) {
        return place * side > side - 0.5 ? side : int(std::lround(place * side / step)) * step;
    };
    const int first = std::min(nearest(span.from), (side - 1) / step * step);
    return {first, std::min(std::max(nearest(span.to), first + step), side) - first};
}

PictureGeometry::Area pixelsOf(const Box &box, Size size, int step)
{
    const auto [x, width] = pixelsOf(box.x, size.width, step);
    const auto [y, height] = pixelsOf(box.y, size.height, step);
    return {x, y, width, height};
}

Size frameSize(const PictureSource::Facts &input, const PictureCrop &crop)
{
    return crop.frame.width > 0 && crop.frame.height > 0 ? crop.frame : input.shownSize();
}

}  // namespace

PictureGeometry::Area pixelsOf(const PicturePart &part, Size size)
{
    return pixelsOf(Box{{part.x, part.x + part.width}, {part.y, part.y + part.height}}, size, 1);
}

std::optional<Size> PictureGeometry::cutSize(const PictureSource::Facts &input,
                                             const PictureCrop &crop)
{
    const Area cut = pixelsOf(crop.part, frameSize(input, crop));
    if (cut.isEmpty())
        return std::nullopt;
    return turned(Size{cut.width, cut.height}, crop.turn);
}

PictureGeometry PictureGeometry::of(const PictureSource::Facts &input, const PictureCrop &crop,
                                    Size output)
{
    const Size frame = frameSize(input, crop);
    const Size unturned = turned(output, crop.turn);
    Area cut = pixelsOf(crop.part, frame);
    // Losing the last pixel of an odd side does less harm than scaling all the others.
    if (cut.width / 2 * 2 == unturned.width && cut.height / 2 * 2 == unturned.height)
        cut = {cut.x, cut.y, unturned.width, unturned.height};

    // In fractions of the crop frame.
    const Box picture = fitted(input.shownSize(), frame);
    const Box window = {{double(cut.x) / frame.width, double(cut.x + cut.width) / frame.width},
                        {double(cut.y) / frame.height, double(cut.y + cut.height) / frame.height}};
    const Box seen = {picture.x.within(window.x), picture.y.within(window.y)};

    const Box target = crop.keepsAspect ? fitted({cut.width, cut.height}, unturned) : Box();
    const Size stored = turned(input.size, input.orientation.turn);
    const PictureGeometry geometry = {
        pixelsOf(seen.moved(picture, Box()), stored, 1),
        pixelsOf(turned(seen.moved(window, target), crop.turn), output, 2)};
    return geometry.taken.isEmpty() || geometry.place.isEmpty() ? PictureGeometry() : geometry;
}
