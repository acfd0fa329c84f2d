#include "PushedTrack.h"

#include "TimeRange.h"

#include <optional>

namespace {

constexpr int64_t kUsualDuration = kSecond / 25;
constexpr int kJitter = 33;  // 1/33 s: smaller gaps are rounded times, not silence

class PushedPictures final : public PictureSource
{
public:
    PushedPictures(const OrvTrack &track, JobControl &control, MediaInput::Size size)
        : m_track(track, control)
    {
        m_facts.size = size;
    }

    void aim(int64_t) override {}
    bool hasFailed() const override { return false; }

    /// Pushed pictures have no duration; each is taken to last as long as the one before it.
    ReadStep next(Picture &picture) override
    {
        const ReadStep step = m_track.take(picture);
        if (step != ReadStep::Ready)
            return step;
        picture.time = std::clamp(picture.time, -kEndless, kEndless);
        picture.duration = picture.time > m_previous ? picture.time - m_previous : kUsualDuration;
        m_previous = picture.time;
        return step;
    }

private:
    PushedTrack m_track;
    int64_t m_previous = kEndless;
};

class PushedSound final : public SoundSource
{
public:
    PushedSound(const OrvTrack &track, JobControl &control, const SoundShape &shape)
        : m_track(track, control)
    {
        m_facts.shape = shape;
    }

    void aim(int64_t) override {}
    bool hasFailed() const override { return false; }

    /// Nothing that was pushed is lost: a run that claims to be early follows on the one before.
    ReadStep next(SoundRun &run) override
    {
        const ReadStep step = m_track.take(run);
        if (step != ReadStep::Ready)
            return step;
        if (run.channels != m_facts.shape.channels())
            rearrange(run);
        run.position = std::clamp(run.position, -kEndless, kEndless);
        if (m_expected && run.position < *m_expected + m_facts.shape.rate / kJitter)
            run.position = *m_expected;
        m_expected = run.end();
        return step;
    }

private:
    /// For a frame with other channels than its track has announced.
    void rearrange(SoundRun &run) const
    {
        SoundRun fitted{run.position, m_facts.shape.channels(), {}};
        for (int64_t i = 0; i < run.length(); ++i) {
            for (int channel = 0; channel < fitted.channels; ++channel)
                fitted.samples.push_back(run.samples[i * run.channels + channel % run.channels]);
        }
        run = std::move(fitted);
    }

    PushedTrack m_track;
    std::optional<int64_t> m_expected;
};

}  // namespace

PushedTrack::PushedTrack(const OrvTrack &track, JobControl &control)
    : m_queue(track.queue)
{
    m_queue->setWatcher([&control] { control.tellNews(); });
}

PushedTrack::~PushedTrack()
{
    m_queue->setWatcher({});
}

std::unique_ptr<PictureSource> PushedTrack::pictures(const OrvTrack &track, JobControl &control)
{
    const TrackQueue::Description frames = track.queue->description();
    if (std::min(frames.width, frames.height) < 1 ||
        std::max(frames.width, frames.height) > MediaInput::kLongestSide)
        return nullptr;
    return std::make_unique<PushedPictures>(track, control,
                                            MediaInput::Size{frames.width, frames.height});
}

std::unique_ptr<SoundSource> PushedTrack::sound(const OrvTrack &track, JobControl &control)
{
    const TrackQueue::Description frames = track.queue->description();
    if (frames.sampleRate < 1 || frames.sampleRate > kHighestSampleRate ||
        frames.channels > kMostChannels)
        return nullptr;
    const int channels = frames.channels > 0 ? frames.channels : 2;
    return std::make_unique<PushedSound>(track, control,
                                         SoundShape::usual(frames.sampleRate, channels));
}
