#pragma once

#include "SoundReader.h"

constexpr int kMostChannels = 64;
constexpr int kHighestSampleRate = 768000;
constexpr int64_t kSilenceStep = 4096;  // samples at once, so that a long gap needs no memory

/// What sound is like, whatever form its samples have.
struct SoundShape
{
    int rate = 0;
    AVChannelLayout layout = {};  // never one that owns memory

    int channels() const { return layout.nb_channels; }

    static SoundShape usual(int rate, int channels)
    {
        SoundShape shape{rate};
        av_channel_layout_default(&shape.layout, channels);
        return shape;
    }
};

/// Where the sound of a conversion comes from; see PictureSource.
class SoundSource
{
public:
    struct Facts
    {
        SoundShape shape;
        bool isDeep = false;  // it has more than 16 bits to keep
        int64_t blur = 0;     // samples by which a position may be off, as timestamps are rounded
    };

    virtual ~SoundSource() = default;

    const Facts &facts() const { return m_facts; }

    /// Comes before the first run, which begins no later than the time if there is sound then.
    virtual void aim(int64_t time) = 0;
    virtual ReadStep next(SoundRun &run) = 0;
    virtual bool hasFailed() const = 0;

protected:
    Facts m_facts;
};
