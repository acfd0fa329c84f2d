#pragma once

#include "JobControl.h"
#include "PictureShaper.h"
#include "TimeRange.h"

#include <deque>

/// The pictures of a range from last to first, with times mirrored within it. Works from the end,
/// one stretch at a time: as many pictures as fit into a fixed amount of memory at the output's
/// size.
class ReversedPictures : public PictureSource
{
public:
    /// When the last picture of a source has had its time, or `limit` when that comes first.
    static int64_t endOf(PictureSource &source, int64_t guess, int64_t limit, JobControl &control);

    ReversedPictures(std::unique_ptr<PictureSource> source, const TimeRange &range);

    /// The pictures come out shaped like this.
    [[nodiscard]] bool open(const PictureCrop &crop, const PictureEffects &effects,
                            MediaInput::Size output);

    void aim(int64_t) override {}
    ReadStep next(Picture &picture) override;
    bool hasFailed() const override { return m_hasFailed || m_source->hasFailed(); }

private:
    void beginStretch();
    void collect();
    void keep(Picture picture);

    const std::unique_ptr<PictureSource> m_source;
    const TimeRange m_range;
    PictureShaper m_shaper;
    FramePool m_pool;
    size_t m_capacity = 1;       // pictures in a stretch
    std::deque<Picture> m_kept;  // in the order and with the times of the input
    int64_t m_border;            // all from this time of the input on has been handed out
    bool m_isCollecting = false;
    bool m_hasFailed = false;
};
