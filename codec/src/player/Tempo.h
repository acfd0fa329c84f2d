#pragma once

#include "SoundBuffer.h"

struct AVFilterContext;
struct AVFilterGraph;

/// Sound at another speed with the pitch it had. One thread at a time.
class Tempo
{
public:
    Tempo() = default;
    ~Tempo();
    Tempo(const Tempo &) = delete;
    Tempo &operator=(const Tempo &) = delete;

    /// Begins anew at this position of the sound; speed 0.5 to 2. False without the filter.
    [[nodiscard]] bool start(const SoundBuffer &sound, int64_t position, double speed);

    /// Answers how many frames there were.
    int read(const SoundBuffer &sound, float *samples, int frames);

private:
    bool feed(const SoundBuffer &sound);

    AVFilterGraph *m_graph = nullptr;  // owned, with the two filters
    AVFilterContext *m_source = nullptr;
    AVFilterContext *m_sink = nullptr;
    FramePointer m_frame;
    int64_t m_position = 0;       // of the next sample to feed
    std::vector<float> m_output;  // from the filter, not yet read
};
