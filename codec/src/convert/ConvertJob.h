#pragma once

#include "Clip.h"
#include "StreamCopy.h"

/// One input into one output: encoded, forwards or backwards, or copied.
class ConvertJob
{
public:
    /// Where it writes to, and in which format; see OrvConvOpenFileToFile.
    struct Target
    {
        MediaAddress output;
        const char *format;
    };

    explicit ConvertJob(bool copies)
        : m_copies(copies)
    {
    }
    ~ConvertJob() { m_control.close(); }

    [[nodiscard]] bool open(const InputAddress &input, const Target &target,
                            const OrvConvParams &params);
    [[nodiscard]] bool open(const std::vector<const OrvTrack *> &tracks, const Target &target,
                            const OrvConvParams &params);

    /// No effect once the job has started.
    void setRange(const TimeRange &range);

    JobControl &control() { return m_control; }

private:
    using OpenClip = std::function<std::unique_ptr<Clip>(const Clip::Wishes &)>;

    bool launch(const std::function<bool()> &prepare);
    bool prepareCopy(const InputAddress &input, const Target &target, const OrvConvParams &params);
    bool prepareEncoding(const OpenClip &openClip, const Target &target,
                         const OrvConvParams &params);
    bool work();

    const bool m_copies;
    JobControl m_control;
    int64_t m_duration = 0;  // of the input

    std::mutex m_rangeMutex;
    TimeRange m_range;

    // Made by the open call; from then on the thread's, which frees them.
    std::unique_ptr<StreamCopy> m_copy;
    std::unique_ptr<Clip> m_clip;
    std::unique_ptr<OutputWriter> m_writer;
    bool m_reverses = false;
};
