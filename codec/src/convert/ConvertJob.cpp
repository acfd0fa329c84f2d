#include "ConvertJob.h"

#include "ClipWriter.h"

#include <cstring>

namespace {

bool asksForReverse(const char *format)
{
    return format && std::strcmp(format, "framedump") == 0;
}

}  // namespace

bool ConvertJob::open(const InputAddress &input, const Target &target, const OrvConvParams &params)
{
    return launch([&] {
        if (input.medium.isSameFile(target.output))
            return false;
        if (m_copies)
            return prepareCopy(input, target, params);
        const auto openClip = [&](const Clip::Wishes &wishes) {
            return Clip::open(input, params.clip, wishes, m_control);
        };
        return prepareEncoding(openClip, target, params);
    });
}

bool ConvertJob::open(const std::vector<const OrvTrack *> &tracks, const Target &target,
                      const OrvConvParams &params)
{
    const auto openClip = [&](const Clip::Wishes &wishes) {
        return Clip::open(tracks, params.clip, wishes, m_control);
    };
    // Raw frames can be neither copied nor read again.
    return !m_copies && !asksForReverse(target.format) &&
           launch([&] { return prepareEncoding(openClip, target, params); });
}

bool ConvertJob::launch(const std::function<bool()> &prepare)
{
    const auto letGo = [this] {
        m_copy.reset();
        m_writer.reset();
        m_clip.reset();
    };
    if (!m_control.open(
            prepare, [this] { return work(); }, letGo))
        return false;
    setRange(m_range);  // the total is known now
    return true;
}

bool ConvertJob::prepareCopy(const InputAddress &input, const Target &target,
                             const OrvConvParams &params)
{
    const auto container = ContainerFormat::find(target.format, target.output.path);
    std::unique_ptr<MediaInput> medium = container ? input.open(m_control) : nullptr;
    if (!medium)
        return false;
    m_duration = medium->duration();
    m_copy = std::make_unique<StreamCopy>(std::move(medium), *container, m_control);
    return m_copy->open(target.output, params.output.chapters);
}

bool ConvertJob::prepareEncoding(const OpenClip &openClip, const Target &target,
                                 const OrvConvParams &params)
{
    m_reverses = asksForReverse(target.format);
    OutputSettings settings = params.output;
    if (m_reverses) {
        settings.pictures.keyFramesOnly = true;
        settings.sound.encoderName.clear();
        if (settings.sound.codec != OrvCodecNone)
            settings.sound.codec = OrvCodecFlac;
    }
    const auto container =
        ContainerFormat::find(m_reverses ? "matroska" : target.format, target.output.path);
    if (!container || readsFrom(params.clip, target.output) || readsFrom(settings, target.output))
        return false;
    m_clip = openClip({*container, settings});
    if (!m_clip)
        return false;
    m_duration = m_clip->duration;
    m_writer = std::make_unique<OutputWriter>(*container, m_control);
    return m_writer->open(target.output, settings, m_clip->inputs());
}

void ConvertJob::setRange(const TimeRange &range)
{
    const std::lock_guard lock(m_rangeMutex);
    if (m_control.isStarted())
        return;
    m_range = range;
    m_control.setTotal(range.lengthIn(m_duration));
}

bool ConvertJob::work()
{
    if (!m_control.proceed())
        return false;
    std::unique_lock lock(m_rangeMutex);
    const TimeRange range = m_range;
    lock.unlock();
    if (m_copy)
        return m_copy->run(range);
    m_clip->range = range;
    return range.end > range.start &&
           (!m_reverses || m_clip->reverse(m_writer->pictures(), m_control)) &&
           ClipWriter(*m_clip, *m_writer, {}, m_control).write() && m_writer->finish();
}
