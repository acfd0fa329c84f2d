#include "PictureTrail.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kFewestPictures = 2;  // held anyway: the one shown and the one decoded last
constexpr int kMostPictures = 32;
constexpr int64_t kMediumBytes = 370 << 20;  // of all the pictures of one medium
constexpr int kHeldElsewhere = 30;           // pictures, by the decoder and its threads above all

// Decoded pictures for each one more that is kept. The decoder has to replace it with memory that
// is new to the process; all at once, that would make the first seek take twice as long.
constexpr int kGrowth = 4;

constexpr int64_t kWidestGap = 2000000;  // a wider one makes a picture no more precious
constexpr double kNear = 200000;         // within this distance all pictures count alike
constexpr double kSoon = 500000;         // and so do those that a drag reaches within this time
constexpr double kWorthBehind = 0.25;    // of pictures that a drag has passed

size_t roomFor(const AVFrame &frame)
{
    const int bytes =
        av_image_get_buffer_size(AVPixelFormat(frame.format), frame.width, frame.height, 1);
    return size_t(std::clamp<int64_t>(kMediumBytes / std::max(bytes, 1) - kHeldElsewhere,
                                      kFewestPictures, kMostPictures));
}

}  // namespace

void PictureTrail::setFocus(int64_t time, double speed)
{
    const std::lock_guard lock(m_mutex);
    m_focus = time;
    m_speed = speed;
}

void PictureTrail::add(const Picture &picture)
{
    const std::lock_guard lock(m_mutex);
    const auto place =
        std::partition_point(m_pictures.begin(), m_pictures.end(),
                             [&picture](const Picture &kept) { return kept.time < picture.time; });
    if (place != m_pictures.end() && place->time == picture.time)
        *place = picture;
    else
        m_pictures.insert(place, picture);
    const size_t room = std::min(roomFor(*picture.frame), kFewestPictures + ++m_added / kGrowth);
    while (m_pictures.size() > room)
        dropOne();
}

size_t PictureTrail::nearestTo(int64_t time) const
{
    const auto nearest = std::min_element(m_pictures.begin(), m_pictures.end(),
                                          [time](const Picture &a, const Picture &b) {
                                              return a.distanceTo(time) < b.distanceTo(time);
                                          });
    return size_t(nearest - m_pictures.begin());
}

/// The gap that the picture would leave, as large as it looks from the play head.
double PictureTrail::worth(size_t index) const
{
    const bool inner = index > 0 && index + 1 < m_pictures.size();
    const int64_t gap =
        inner ? std::min(m_pictures[index + 1].time - m_pictures[index - 1].time, kWidestGap)
              : kWidestGap;
    const auto way = double(m_pictures[index].time - m_focus);
    const double looks = double(gap) / (std::abs(way) + kNear + std::abs(m_speed) * kSoon);
    return way * m_speed < 0 ? looks * kWorthBehind : looks;
}

void PictureTrail::dropOne()
{
    const size_t kept = nearestTo(m_focus);
    size_t least = kept == 0 ? 1 : 0;
    for (size_t index = least + 1; index < m_pictures.size(); ++index) {
        if (index != kept && worth(index) < worth(least))
            least = index;
    }
    m_pictures.erase(m_pictures.begin() + ptrdiff_t(least));
}

Picture PictureTrail::nearest(int64_t time, int64_t distance)
{
    std::unique_lock lock(m_mutex);
    if (m_pictures.empty())
        return {};
    Picture picture = m_pictures[nearestTo(time)];
    lock.unlock();
    if (picture.distanceTo(time) >= distance)
        return {};
    picture.frame = m_maker.make(*picture.frame);
    return picture;
}

std::optional<int64_t> PictureTrail::gapBefore(int64_t from, int64_t to, int64_t width) const
{
    const std::lock_guard lock(m_mutex);
    int64_t time = from;
    for (auto picture = m_pictures.rbegin(); picture != m_pictures.rend(); ++picture) {
        if (picture->time <= time && picture->distanceTo(time) <= width)
            time = picture->time - 1;
    }
    return time >= to ? std::optional(time) : std::nullopt;
}
