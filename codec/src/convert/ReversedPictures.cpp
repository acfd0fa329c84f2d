#include "ReversedPictures.h"

namespace {

constexpr size_t kMostBytes = 256'000'000;
constexpr size_t kMostPictures = 2000;  // tiny ones cost more than their pixels

}  // namespace

int64_t ReversedPictures::endOf(PictureSource &source, int64_t guess, int64_t limit,
                                JobControl &control)
{
    source.aim(guess);
    int64_t end = 0;
    Picture picture;
    for (ReadStep step = ReadStep::Working;
         step != ReadStep::End && end < limit && control.proceed();) {
        step = source.next(picture);
        if (step == ReadStep::Ready)
            end = std::min(picture.time, limit) + picture.duration;
    }
    return std::min(end, limit);
}

ReversedPictures::ReversedPictures(std::unique_ptr<PictureSource> source, const TimeRange &range)
    : m_source(std::move(source))
    , m_range(range)
    , m_border(range.end)
{
}

bool ReversedPictures::open(const PictureCrop &crop, const PictureEffects &effects,
                            MediaInput::Size output)
{
    m_facts.size = output;
    m_facts.rate = m_source->facts().rate;
    const FramePointer sample = m_pool.frame(AV_PIX_FMT_YUV420P, output.width, output.height);
    if (!sample)
        return false;
    m_capacity = std::clamp<size_t>(kMostBytes / sample->buf[0]->size, 1, kMostPictures);
    return m_shaper.open(m_source->facts(), crop, effects, output);
}

ReadStep ReversedPictures::next(Picture &picture)
{
    if (m_hasFailed || m_border <= m_range.start)
        return ReadStep::End;
    if (!m_isCollecting && m_kept.empty())
        beginStretch();
    if (m_isCollecting) {
        collect();
        return ReadStep::Working;
    }
    picture = std::move(m_kept.back());
    m_kept.pop_back();
    const int64_t shownFrom = std::max(picture.time, m_range.start);
    picture.time = m_range.start + m_range.end - m_border;
    picture.duration = m_border - shownFrom;
    m_border = shownFrom;
    return ReadStep::Ready;
}

/// What lies before the aim is decoded only as far as later pictures need it, and never shaped.
void ReversedPictures::beginStretch()
{
    const int64_t length = av_rescale_q(int64_t(m_capacity), av_inv_q(m_facts.rate), kMicroseconds);
    m_source->aim(std::max(m_border - length, m_range.start));
    m_isCollecting = true;
}

void ReversedPictures::collect()
{
    Picture picture;
    const ReadStep step = m_source->next(picture);
    if (step == ReadStep::Ready && picture.time < m_border) {
        keep(std::move(picture));
    } else if (step != ReadStep::Working) {
        m_isCollecting = false;
        if (m_kept.empty())
            m_border = m_range.start;  // the first picture comes later than that
    }
}

void ReversedPictures::keep(Picture picture)
{
    if (m_kept.size() >= m_capacity)
        m_kept.pop_front();
    // A copy: what is shared with a decoder or a filter may be part of something much larger.
    const FramePointer shaped = m_shaper.shape(*picture.frame);
    FramePointer copy = m_pool.frame(AV_PIX_FMT_YUV420P, m_facts.size.width, m_facts.size.height);
    m_hasFailed = !shaped || !copy || av_frame_copy(copy.get(), shaped.get()) < 0;
    picture.frame = std::move(copy);
    m_kept.push_back(std::move(picture));
}
