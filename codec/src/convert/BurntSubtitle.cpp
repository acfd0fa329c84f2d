#include "BurntSubtitle.h"

#include "TimeRange.h"

#include <utility>

namespace {

// For a last event whose medium does not say how long it shows; others last until the next one.
constexpr int64_t kUsualDuration = 5 * kSecond;

int64_t milliseconds(int64_t time)
{
    return av_rescale_rnd(time, 1, 1000, AV_ROUND_DOWN);
}

}  // namespace

BurntSubtitle::BurntSubtitle(std::unique_ptr<MediaInput> input, const SubtitleSettings &settings)
    : m_input(std::move(input))
    , m_settings(settings)
    , m_reader(*m_input)
{
    const std::vector<SubtitleReader::Track> &tracks = m_reader.tracks();
    for (int i = 0; i < int(tracks.size()) && m_chosen < 0; ++i) {
        if (tracks[size_t(i)].codec && (settings.file || i == settings.stream))
            m_chosen = i;
    }
}

std::unique_ptr<BurntSubtitle> BurntSubtitle::open(std::unique_ptr<MediaInput> input,
                                                   const SubtitleSettings &settings)
{
    if (!input)
        return nullptr;
    std::unique_ptr<BurntSubtitle> subtitle(new BurntSubtitle(std::move(input), settings));
    return subtitle->m_chosen >= 0 ? std::move(subtitle) : nullptr;
}

bool BurntSubtitle::begin(MediaInput::Size size)
{
    m_library.reset(newAssLibrary());
    m_renderer.reset(m_library ? ass_renderer_init(m_library.get()) : nullptr);
    m_track.reset(m_renderer ? ass_new_track(m_library.get()) : nullptr);
    if (!m_track)
        return false;
    ass_set_extract_fonts(m_library.get(), 1);  // those that a script holds itself
    addAttachedFonts();
    std::string header = m_reader.tracks()[size_t(m_chosen)].header;
    ass_process_codec_private(m_track.get(), header.data(), int(header.size()));
    ass_set_check_readorder(m_track.get(), 0);  // no event comes twice, but many share a number
    changeStyles();

    m_picture = {size.width, size.height, 1.0};
    ass_set_frame_size(m_renderer.get(), size.width, size.height);
    ass_set_storage_size(m_renderer.get(), size.width, size.height);
    ass_set_cache_limits(m_renderer.get(), 0, 32);
    ass_set_fonts(m_renderer.get(), nullptr, kDefaultFamily, ASS_FONTPROVIDER_FONTCONFIG, nullptr,
                  1);
    m_reader.begin();
    m_ahead = nextEvent();
    return true;
}

void BurntSubtitle::addAttachedFonts()
{
    for (int i = 0; i < int(m_input->format()->nb_streams); ++i) {
        const AVCodecParameters &codec = *m_input->stream(i).codecpar;
        if (codec.codec_type == AVMEDIA_TYPE_ATTACHMENT && codec.extradata_size > 0) {
            ass_add_font(m_library.get(), "attached",
                         reinterpret_cast<const char *>(codec.extradata), codec.extradata_size);
        }
    }
}

void BurntSubtitle::changeStyles()
{
    for (int i = 0; i < m_track->n_styles; ++i) {
        ASS_Style &style = m_track->styles[i];
        style.ScaleX *= m_settings.scaleX / 100.0;
        style.ScaleY *= m_settings.scaleY / 100.0;
        if (!m_settings.family.empty())
            setAssString(style.FontName, m_settings.family);
    }
}

std::optional<SubtitleReader::Event> BurntSubtitle::nextEvent()
{
    SubtitleReader::Event event;
    while (m_reader.next(event)) {
        if (event.track == m_chosen && event.start < kEndless)
            return event;
    }
    return std::nullopt;
}

void BurntSubtitle::readUpTo(int64_t time)
{
    while (m_ahead && milliseconds(m_ahead->start) <= milliseconds(time)) {
        SubtitleReader::Event event = *std::exchange(m_ahead, nextEvent());
        if (event.duration <= 0)
            event.duration = m_ahead ? m_ahead->start - event.start : kUsualDuration;
        ass_process_chunk(m_track.get(), event.text.data(), int(event.text.size()),
                          milliseconds(event.start), milliseconds(event.duration));
    }
}

const OverlayLayer &BurntSubtitle::layerAt(int64_t time)
{
    time -= m_settings.offset;
    readUpTo(time);
    int hasChanged = 0;
    const ASS_Image *maps =
        ass_render_frame(m_renderer.get(), m_track.get(), milliseconds(time), &hasChanged);
    if (!maps) {
        m_layer = {};
    } else if (hasChanged || m_layer.isEmpty()) {
        m_layer =
            OverlayLayer(boundsOf(maps), OrvPixelYuv420, m_picture, [maps](OverlayCanvas &strip) {
                for (const ASS_Image *map = maps; map; map = map->next)
                    strip.add(*map);
            });
    }
    return m_layer;
}
