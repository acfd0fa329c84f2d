#include "Merger.h"

#include "ClipWriter.h"

namespace {

bool haveSameKinds(const OutputWriter::Inputs &one, const OutputWriter::Inputs &other)
{
    return bool(one.pictures) == bool(other.pictures) && bool(one.sound) == bool(other.sound);
}

}  // namespace

bool Merger::open(const MediaAddress &output, const char *format, const OutputSettings &settings)
{
    return m_control.open([&] { return prepare(output, format, settings); },
                          [this] { return work(); }, [] {});
}

/// What depends on the segments is found out only when they are written.
bool Merger::prepare(const MediaAddress &output, const char *format, const OutputSettings &settings)
{
    const auto container = ContainerFormat::find(format, output.path);
    if (!container || readsFrom(settings, output) || !PendingFile().open(output.path))
        return false;
    const Clip::Wishes wishes(*container, settings);
    if ((!wishes.pictures && !wishes.sound) ||
        (wishes.pictures && !container->encoderFor(settings.pictures)) ||
        (wishes.sound && !container->encoderFor(settings.sound)))
        return false;
    m_output = output;
    m_container = container;
    m_settings = settings;
    return true;
}

std::unique_ptr<Clip> Merger::openClip(const Segment &segment) const
{
    std::unique_ptr<Clip> clip =
        Clip::open(segment.input, segment.settings, {*m_container, m_settings}, m_control);
    if (clip)
        clip->range = segment.range;
    return clip;
}

bool Merger::add(const InputAddress &input, const TimeRange &range, const ClipSettings &settings)
{
    if (!m_container || input.medium.isSameFile(m_output) || readsFrom(settings, m_output))
        return false;
    Segment segment{input, settings, range, 0};
    const std::unique_ptr<Clip> clip = openClip(segment);
    if (!clip)
        return false;
    segment.length = range.lengthIn(clip->duration);
    const OutputWriter::Inputs brought = clip->inputs();

    const std::lock_guard lock(m_mutex);
    m_segments.push_back(std::move(segment));
    if (!m_control.takeUp()) {
        m_segments.pop_back();
        return false;
    }
    if (!m_inputs.pictures && brought.pictures) {
        m_inputs.pictures = brought.pictures;
        m_inputs.pictures->keepsTimes = false;
    }
    if (!m_inputs.sound)
        m_inputs.sound = brought.sound;
    m_control.setTotal(int64_t(m_control.total()) + m_segments.back().length);
    m_control.tellNews();
    return true;
}

/// Ends only by a failure or a stop, since a further segment may always come.
bool Merger::work()
{
    while (m_control.proceed()) {
        if (!hasWork())
            m_control.awaitNews();
        else if (writeAll() == Pass::Failed)
            break;
    }
    return false;
}

bool Merger::hasWork()
{
    const std::lock_guard lock(m_mutex);
    return m_segments.size() > m_completed;
}

Merger::Pass Merger::writeAll()
{
    std::unique_lock lock(m_mutex);
    const OutputWriter::Inputs inputs = m_inputs;
    lock.unlock();
    OutputWriter writer(*m_container, m_control);
    if (!writer.open(m_output, m_settings, inputs))
        return inputs.pictures || inputs.sound ? Pass::Failed : passWithoutStreams();

    ClipWriter::Place place{0, 0, true};
    size_t count = 0;
    for (lock.lock(); count < m_segments.size(); lock.lock()) {
        if (!haveSameKinds(inputs, m_inputs))
            return Pass::Outdated;
        const Segment segment = m_segments[count++];
        lock.unlock();
        const std::unique_ptr<Clip> clip = openClip(segment);
        const std::optional<int64_t> end =
            clip ? ClipWriter(*clip, writer, place, m_control).write() : std::nullopt;
        if (!end)
            return Pass::Failed;
        place.offset = *end;
        place.doneBefore += segment.length;
    }
    lock.unlock();
    if (!writer.finish())
        return Pass::Failed;

    lock.lock();
    m_completed = count;
    if (count == m_segments.size())
        m_control.reportComplete();
    return Pass::Complete;
}

/// The next segment may bring a stream, and it must not matter whether that one is already there.
Merger::Pass Merger::passWithoutStreams()
{
    const std::lock_guard lock(m_mutex);
    if (m_inputs.pictures || m_inputs.sound)
        return Pass::Outdated;
    m_completed = m_segments.size();
    m_control.reportEmpty();
    return Pass::Complete;
}
