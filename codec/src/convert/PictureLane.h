#pragma once

#include "Clip.h"
#include "Lane.h"
#include "PictureShaper.h"

/// Each picture shows from its own time to that of the next. At a constant rate it is written for
/// every tick in between, which may be none; otherwise once.
class PictureLane : public Lane
{
public:
    /// The clip begins at `offset` in the output. It need not have pictures.
    PictureLane(Clip &clip, OutputWriter &writer, int64_t offset);

    ReadStep step() override;
    int64_t time() const override;
    ReadStep fill(int64_t until) override;
    bool hasFailed() const override { return m_hasFailed; }
    bool hasContent() const override { return m_hasContent; }

private:
    int64_t outputTime(int64_t time) const;
    int64_t ticksDue(int64_t until) const;
    void take(Picture next);
    void takeEnd(bool goesOn);
    ReadStep write(int64_t ticks);

    Clip &m_clip;
    OutputWriter &m_writer;
    PictureEncoder &m_encoder;
    const int64_t m_offset;
    PictureShaper m_shaper;
    FramePool m_pool;  // for black

    Picture m_shown;
    FramePointer m_shaped;  // m_shown for the output, while it is needed again
    int64_t m_until;        // m_shown has to be written up to this time
    Picture m_following;    // takes over then
    bool m_isSourceDone = false;
    bool m_hasContent = false;
    bool m_hasFailed = false;
};
