#pragma once

#include "Clip.h"

/// Stretches of files one after the other in one output; see OrvMergerSetOutput. A segment is open
/// only while it is checked and while it is written, so there may be any number of them.
class Merger
{
public:
    ~Merger() { m_control.close(); }

    [[nodiscard]] bool open(const MediaAddress &output, const char *format,
                            const OutputSettings &settings);
    [[nodiscard]] bool add(const InputAddress &input, const TimeRange &range,
                           const ClipSettings &settings);

    JobControl &control() { return m_control; }

private:
    struct Segment
    {
        InputAddress input;
        ClipSettings settings;
        TimeRange range;
        int64_t length;  // in microseconds of input
    };

    enum class Pass { Complete, Outdated, Failed };

    bool prepare(const MediaAddress &output, const char *format, const OutputSettings &settings);
    std::unique_ptr<Clip> openClip(const Segment &segment) const;
    bool work();
    Pass writeAll();
    Pass passWithoutStreams();
    bool hasWork();

    JobControl m_control;

    // Set once, by the open call.
    MediaAddress m_output;
    std::optional<ContainerFormat> m_container;
    OutputSettings m_settings;

    std::mutex m_mutex;  // for what follows; taken before the control's
    std::vector<Segment> m_segments;
    OutputWriter::Inputs m_inputs;  // of the first segment with each kind of stream
    size_t m_completed = 0;         // segments that the last complete pass dealt with
};
