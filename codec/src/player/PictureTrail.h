#pragma once

#include "Picture.h"
#include "PictureMaker.h"

#include <mutex>
#include <optional>
#include <vector>

/// A few of the pictures that the decoder has passed, close together near the play head and ever
/// farther apart away from it. They stand in during a drag, above all one backwards, where the way
/// to each exact picture begins at a key frame. Keeps the decoder's own frames, so adding one costs
/// no copy. Any thread, but one at a time for `maker` and `nearest`.
class PictureTrail
{
public:
    /// Makes what `nearest` hands out.
    PictureMaker &maker() { return m_maker; }

    /// Where the play head is, and how many times faster than playing it is dragged; negative:
    /// backwards. Decides which pictures are worth keeping.
    void setFocus(int64_t time, double speed);

    void add(const Picture &picture);

    /// The picture nearest to the time; null unless it is less than `distance` away.
    Picture nearest(int64_t time, int64_t distance);

    /// The latest time from `from` back to `to` that has no picture within `width` before it.
    std::optional<int64_t> gapBefore(int64_t from, int64_t to, int64_t width) const;

private:
    // m_mutex is locked.
    size_t nearestTo(int64_t time) const;
    double worth(size_t index) const;
    void dropOne();

    PictureMaker m_maker;
    mutable std::mutex m_mutex;       // for what follows
    std::vector<Picture> m_pictures;  // by time
    size_t m_added = 0;
    int64_t m_focus = 0;
    double m_speed = 0;
};
