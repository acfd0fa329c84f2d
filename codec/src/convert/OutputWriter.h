#pragma once

#include "BackgroundSound.h"
#include "PictureEncoder.h"
#include "SoundEncoder.h"
#include "Watermarks.h"

/// One output that is encoded: it takes finished pictures and sound, adds watermarks and background
/// sounds, and writes them. Without `finish` it leaves no file.
class OutputWriter
{
public:
    /// What the inputs bring; the output has no stream of a kind that is missing here.
    struct Inputs
    {
        std::optional<PictureEncoder::Defaults> pictures;
        std::optional<SoundSource::Facts> sound;
    };

    OutputWriter(const ContainerFormat &container, JobControl &control);

    [[nodiscard]] bool open(const MediaAddress &output, const OutputSettings &settings,
                            Inputs inputs);

    /// Null without such a stream.
    PictureEncoder *pictures() { return m_pictures ? &*m_pictures : nullptr; }
    const SoundEncoder *sound() const { return m_sound ? &*m_sound : nullptr; }

    bool hasBackground() const { return !m_backgrounds.empty(); }

    /// Draws the subtitle, which may be null, into a copy where the picture is shared.
    [[nodiscard]] bool writePicture(FramePointer picture, const OverlayLayer *subtitle,
                                    int64_t ticks);

    /// Changes the samples.
    [[nodiscard]] bool writeSound(std::vector<float> &samples);

    /// Completes the output under its name. False also after a stop.
    [[nodiscard]] bool finish();

private:
    bool openBackgrounds(const std::vector<BackgroundSettings> &backgrounds);
    FramePointer writable(FramePointer picture);
    bool drain(StreamEncoder &encoder);

    JobControl &m_control;
    Muxer m_muxer;
    std::optional<PictureEncoder> m_pictures;
    std::optional<SoundEncoder> m_sound;
    Watermarks m_watermarks;
    FramePool m_copies;
    std::vector<std::unique_ptr<BackgroundSound>> m_backgrounds;
};
