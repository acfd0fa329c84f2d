#include "Tempo.h"

#include <algorithm>
#include <cstdio>

extern "C" {
#include <libavfilter/avfilter.h>
#include <libavfilter/buffersink.h>
#include <libavfilter/buffersrc.h>
}

namespace {

constexpr int kPortion = 512;  // frames fed at once

}  // namespace

Tempo::~Tempo()
{
    avfilter_graph_free(&m_graph);
}

bool Tempo::start(const SoundBuffer &sound, int64_t position, double speed)
{
    avfilter_graph_free(&m_graph);
    m_output.clear();
    m_position = position;
    m_graph = avfilter_graph_alloc();
    m_frame.reset(av_frame_alloc());
    if (!m_graph || !m_frame)
        return false;
    m_graph->nb_threads = 1;
    char layout[32];
    av_channel_layout_default(&m_frame->ch_layout, sound.channels());
    av_channel_layout_describe(&m_frame->ch_layout, layout, sizeof layout);
    char format[128];
    std::snprintf(format, sizeof format,
                  "sample_rate=%d:sample_fmt=flt:channel_layout=%s:time_base=1/%d", sound.rate(),
                  layout, sound.rate());
    char tempo[32];
    std::snprintf(tempo, sizeof tempo, "%d/100", int(speed * 100 + 0.5));
    AVFilterContext *filter = nullptr;
    return avfilter_graph_create_filter(&m_source, avfilter_get_by_name("abuffer"), nullptr, format,
                                        nullptr, m_graph) >= 0 &&
           avfilter_graph_create_filter(&filter, avfilter_get_by_name("atempo"), nullptr, tempo,
                                        nullptr, m_graph) >= 0 &&
           avfilter_graph_create_filter(&m_sink, avfilter_get_by_name("abuffersink"), nullptr,
                                        nullptr, nullptr, m_graph) >= 0 &&
           avfilter_link(m_source, 0, filter, 0) >= 0 && avfilter_link(filter, 0, m_sink, 0) >= 0 &&
           avfilter_graph_config(m_graph, nullptr) >= 0;
}

bool Tempo::feed(const SoundBuffer &sound)
{
    AVFrame *frame = m_frame.get();
    frame->format = AV_SAMPLE_FMT_FLT;
    frame->sample_rate = sound.rate();
    frame->nb_samples = kPortion;
    frame->pts = m_position;
    av_channel_layout_default(&frame->ch_layout, sound.channels());
    if (av_frame_get_buffer(frame, 0) < 0)
        return false;
    frame->nb_samples = sound.read(m_position, reinterpret_cast<float *>(frame->data[0]), kPortion);
    m_position += frame->nb_samples;
    const bool fed = frame->nb_samples > 0 && av_buffersrc_add_frame(m_source, frame) >= 0;
    av_frame_unref(frame);
    return fed;
}

int Tempo::read(const SoundBuffer &sound, float *samples, int frames)
{
    const size_t wanted = size_t(frames * sound.channels());
    while (m_output.size() < wanted && feed(sound)) {
        while (av_buffersink_get_frame(m_sink, m_frame.get()) >= 0) {
            const auto data = reinterpret_cast<const float *>(m_frame->data[0]);
            m_output.insert(m_output.end(), data, data + m_frame->nb_samples * sound.channels());
            av_frame_unref(m_frame.get());
        }
    }
    const size_t count = std::min(wanted, m_output.size());
    std::copy_n(m_output.begin(), count, samples);
    m_output.erase(m_output.begin(), m_output.begin() + ptrdiff_t(count));
    return int(count) / sound.channels();
}
