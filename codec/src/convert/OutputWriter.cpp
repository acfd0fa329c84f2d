#include "OutputWriter.h"

OutputWriter::OutputWriter(const ContainerFormat &container, JobControl &control)
    : m_control(control)
    , m_muxer(container)
{
}

bool OutputWriter::open(const MediaAddress &output, const OutputSettings &settings, Inputs inputs)
{
    if (!m_watermarks.open(settings.watermarks, m_control) ||
        !openBackgrounds(settings.backgrounds) || !m_muxer.open(output))
        return false;
    if (!inputs.sound && hasBackground())
        inputs.sound = m_backgrounds.front()->facts();
    const ContainerFormat &container = m_muxer.container();
    if (inputs.pictures && container.wants(settings.pictures) &&
        !m_pictures.emplace(m_muxer).open(settings.pictures, *inputs.pictures))
        return false;
    if (inputs.sound && container.wants(settings.sound) &&
        !m_sound.emplace(m_muxer).open(settings.sound, *inputs.sound))
        return false;
    return m_muxer.begin(settings.chapters);
}

bool OutputWriter::openBackgrounds(const std::vector<BackgroundSettings> &backgrounds)
{
    for (const BackgroundSettings &settings : backgrounds) {
        if (!settings.source)
            continue;
        m_backgrounds.push_back(std::make_unique<BackgroundSound>(settings));
        if (!m_backgrounds.back()->open(m_control))
            return false;
    }
    return true;
}

FramePointer OutputWriter::writable(FramePointer picture)
{
    if (av_frame_is_writable(picture.get()))
        return picture;
    FramePointer copy = m_copies.frame(AV_PIX_FMT_YUV420P, picture->width, picture->height);
    return copy && av_frame_copy(copy.get(), picture.get()) >= 0 ? std::move(copy) : nullptr;
}

bool OutputWriter::writePicture(FramePointer picture, const OverlayLayer *subtitle, int64_t ticks)
{
    const bool hasSubtitle = subtitle && !subtitle->isEmpty();
    if (picture && (hasSubtitle || !m_watermarks.isEmpty()))
        picture = writable(std::move(picture));
    if (!picture)
        return false;
    if (hasSubtitle)
        subtitle->blend(picture->data, picture->linesize);
    return m_watermarks.draw(*picture, m_pictures->timeOf(m_pictures->position())) &&
           m_pictures->write(std::move(picture), ticks);
}

bool OutputWriter::writeSound(std::vector<float> &samples)
{
    const auto replaces = [](const auto &background) {
        return background->replacesMedium();
    };
    if (std::any_of(m_backgrounds.begin(), m_backgrounds.end(), replaces))
        std::fill(samples.begin(), samples.end(), 0.0f);
    for (const std::unique_ptr<BackgroundSound> &background : m_backgrounds) {
        if (!background->addTo(samples, m_sound->shape()))
            return false;
    }
    return m_sound->write(samples);
}

bool OutputWriter::drain(StreamEncoder &encoder)
{
    auto drained = StreamEncoder::Drained::Partly;
    while (drained == StreamEncoder::Drained::Partly && m_control.proceed())
        drained = encoder.drain();
    return drained == StreamEncoder::Drained::Wholly;
}

bool OutputWriter::finish()
{
    return (!m_sound || (m_sound->finish() && drain(m_sound->stream()))) &&
           (!m_pictures || drain(m_pictures->stream())) && m_muxer.finish() &&
           m_control.proceed() && m_muxer.commit();
}
