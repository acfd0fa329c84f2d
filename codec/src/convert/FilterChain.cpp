#include "FilterChain.h"

#include <algorithm>

extern "C" {
#include <libavfilter/avfilter.h>
#include <libavfilter/buffersink.h>
#include <libavfilter/buffersrc.h>
}

FilterChain::Option::Option(const char *name, const char *word)
    : name(name)
    , value(word)
{
}

FilterChain::Option::Option(const char *name, int64_t number)
    : name(name)
    , value(std::to_string(number))
{
}

FilterChain::Option::Option(const char *name, int64_t numerator, int64_t denominator)
    : name(name)
    , value(std::to_string(numerator) + '/' + std::to_string(denominator))
{
}

void FilterChain::FreeGraph::operator()(AVFilterGraph *graph) const
{
    avfilter_graph_free(&graph);
}

void FilterChain::beginPictures(int width, int height)
{
    m_input = {{"width", width},
               {"height", height},
               {"pix_fmt", "yuv420p"},
               {"pixel_aspect", 1, 1},
               {"time_base", 1, 1}};
}

void FilterChain::beginSound(int rate, const AVChannelLayout &layout)
{
    m_isForSound = true;
    m_input = {{"sample_rate", rate},
               {"sample_fmt", "flt"},
               {"channel_layout", layoutName(layout).c_str()},
               {"time_base", 1, rate}};
    makeGraph();
}

void FilterChain::makeGraph()
{
    m_graph.reset(avfilter_graph_alloc());
    if (m_graph && m_isForSound)
        m_graph->nb_threads = 1;
    m_source = append(m_isForSound ? "abuffer" : "buffer", m_input);
}

AVFilterContext *FilterChain::append(const char *filter, const std::vector<Option> &options)
{
    const AVFilter *kind = m_graph && !m_hasFailed ? avfilter_get_by_name(filter) : nullptr;
    AVFilterContext *added =
        kind ? avfilter_graph_alloc_filter(m_graph.get(), kind, filter) : nullptr;
    AVDictionary *values = nullptr;
    const auto note = [&values](const Option &option) {
        return av_dict_set(&values, option.name, option.value.c_str(), 0) >= 0;
    };
    m_hasFailed = !added || !std::all_of(options.begin(), options.end(), note) ||
                  avfilter_init_dict(added, &values) < 0 || av_dict_count(values) > 0 ||
                  (m_last && avfilter_link(m_last, 0, added, 0) < 0);
    av_dict_free(&values);
    return m_last = added;
}

void FilterChain::add(const char *filter, const std::vector<Option> &options)
{
    if (!m_graph)
        makeGraph();
    append(filter, options);
    ++m_count;
}

bool FilterChain::open()
{
    if (isEmpty() && !m_isForSound)
        return true;
    append(m_isForSound ? "abuffersink" : "buffersink", {});
    m_hasFailed = m_hasFailed || avfilter_graph_config(m_graph.get(), nullptr) < 0;
    return !m_hasFailed;
}

bool FilterChain::push(FramePointer frame)
{
    m_hasFailed = m_hasFailed || av_buffersrc_add_frame(m_source, frame.get()) < 0;
    return !m_hasFailed;
}

FramePointer FilterChain::pull()
{
    FramePointer frame(av_frame_alloc());
    const int result = frame ? av_buffersink_get_frame(m_last, frame.get()) : AVERROR(ENOMEM);
    if (result >= 0)
        return frame;
    m_hasFailed = m_hasFailed || (result != AVERROR(EAGAIN) && result != AVERROR_EOF);
    return nullptr;
}

FramePointer FilterChain::apply(FramePointer picture)
{
    if (!picture || isEmpty())
        return picture;
    return push(std::move(picture)) ? pull() : nullptr;
}

std::string layoutName(const AVChannelLayout &layout)
{
    char name[512] = "";
    av_channel_layout_describe(&layout, name, sizeof name);
    return name;
}
