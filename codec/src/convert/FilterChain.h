#pragma once

#include "Ffmpeg.h"

#include <string>
#include <vector>

struct AVFilterContext;
struct AVFilterGraph;

/// Filters in a row, for pictures or for sound. They are made one by one and their options set by
/// name, so nothing is ever parsed as a description of a graph. Needs a PlainLocale.
class FilterChain
{
public:
    /// Values are whole numbers, fractions and fixed words; never a text from outside.
    struct Option
    {
        const char *name;
        std::string value;

        Option(const char *name, const char *word);
        Option(const char *name, int64_t number);
        Option(const char *name, int64_t numerator, int64_t denominator);
    };

    /// For planar 4:2:0 pictures, or for interleaved float samples. A failure of these calls and of
    /// `add` is told by `open`.
    void beginPictures(int width, int height);
    void beginSound(int rate, const AVChannelLayout &layout);
    void add(const char *filter, const std::vector<Option> &options = {});

    [[nodiscard]] bool open();

    /// No filter was added.
    bool isEmpty() const { return m_count == 0; }

    /// For sound. Null ends the input.
    [[nodiscard]] bool push(FramePointer frame);

    /// Null when no frame is ready, and after a failure.
    FramePointer pull();
    bool hasFailed() const { return m_hasFailed; }

    /// For filters that give one picture for each; null on failure.
    FramePointer apply(FramePointer picture);

private:
    struct FreeGraph
    {
        void operator()(AVFilterGraph *graph) const;
    };

    void makeGraph();
    AVFilterContext *append(const char *filter, const std::vector<Option> &options);

    std::vector<Option> m_input;
    // For pictures only with a filter, since it starts threads.
    std::unique_ptr<AVFilterGraph, FreeGraph> m_graph;
    AVFilterContext *m_source = nullptr;
    AVFilterContext *m_last = nullptr;  // the sink, once it is open
    int m_count = 0;
    bool m_isForSound = false;
    bool m_hasFailed = false;
};

/// As filters want to be told of it.
std::string layoutName(const AVChannelLayout &layout);
