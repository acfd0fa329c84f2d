#include "TextRenderer.h"

#include "FontFile.h"

#include <charconv>
#include <new>
#include <thread>

namespace {

constexpr size_t kMostSizes = 20000;   // remembered sizes of text boxes
constexpr int kLongestSide = 1 << 24;  // of a text box, in pixels: libass counts 1/64 of them

/// The text as libass has to be given it to draw every character as it stands.
std::string literalText(const std::string &text)
{
    std::string result;
    result.reserve(text.size() + 16);
    for (const char character : text) {
        const auto byte = uint8_t(character);
        if (character == '\n') {
            result += "\\N";
        } else if (character == '{' || character == '}' || character == '\\') {
            // In this needlessly long form libass draws the character but reads no tag in it.
            result += {char(0xE0), char(0x80 | byte >> 6), char(0x80 | (byte & 0x3F))};
        } else if (byte >= 0x20 || character == '\t') {
            result += character;
        }
    }
    return result;
}

/// With a point in every locale: a comma would begin the next number of a tag.
std::string plainNumber(double value)
{
    char text[40];
    const auto end =
        std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, 6).ptr;
    return std::string(text, end);
}

/// libass wants 0xRRGGBBTT, where TT is the transparency.
uint32_t assColor(uint32_t argb)
{
    return argb << 8 | (255 - (argb >> 24));
}

}  // namespace

/// Gives libass's memory back when the process ends. The renderer itself stays: other threads may
/// still ask for texts then, and get none.
struct TextRenderer::Closer
{
    TextRenderer *renderer;
    ~Closer() { renderer->close(); }
};

TextRenderer &TextRenderer::forMeasuring()
{
    static const Closer s_closer{new TextRenderer};
    return *s_closer.renderer;
}

TextRenderer &TextRenderer::forDrawing()
{
    static const Closer s_closer{new TextRenderer};
    return *s_closer.renderer;
}

TextRenderer::TextRenderer()
    : m_library(newAssLibrary())
    , m_renderer(m_library ? ass_renderer_init(m_library.get()) : nullptr)
    , m_track(m_renderer ? ass_new_track(m_library.get()) : nullptr)
{
    if (!m_track)
        throw std::bad_alloc();
    // Glyphs: as libass thinks fit; bitmaps: megabytes.
    ass_set_cache_limits(m_renderer.get(), 0, 32);
    loadFonts();

    m_track->track_type = ASS_Track::TRACK_TYPE_ASS;
    m_track->ScaledBorderAndShadow = 1;
    m_track->WrapStyle = 0;
    const int newStyle = ass_alloc_style(m_track.get());
    const int newEvent = ass_alloc_event(m_track.get());
    if (newStyle < 0 || newEvent < 0)
        throw std::bad_alloc();
    m_track->events[newEvent].Style = newStyle;
    m_track->events[newEvent].Duration = 1000;
    setAssString(style().Name, "Default");
    style().ScaleY = 1.0;
}

void TextRenderer::close()
{
    const std::lock_guard lock(m_mutex);
    m_track.reset();
    m_renderer.reset();
    m_library.reset();
}

BoxSize TextRenderer::measure(const TextLayout &layout, const PictureSize &picture)
{
    if (layout.text.empty() || layout.lineHeight() <= 0.0)
        return {};
    const std::lock_guard lock(m_mutex);
    if (!m_track)
        return {};
    const MeasureKey key{layout, picture};
    const auto known = m_sizes.find(key);
    if (known != m_sizes.end())
        return known->second;

    // libass cuts the box at the frame, and a text may be higher or wider than the picture. One
    // that even three pictures do not hold is measured a side at a time, in a frame that holds all
    // of that side and one pixel of the other. That is slow: in each new frame libass begins anew.
    const int width = 3 * picture.width;
    const int height = 3 * picture.height;
    BoxSize size = boxWithin(width, height, layout, picture);
    if (size.width >= width)
        size.width = boxWithin(kLongestSide, 1, layout, picture).width;
    if (size.height >= height)
        size.height = boxWithin(1, kLongestSide, layout, picture).height;
    if (m_sizes.size() >= kMostSizes)
        m_sizes.clear();
    m_sizes.emplace(key, size);
    return size;
}

/// The layout box in the upper left corner of a frame, as libass draws it behind the text when
/// asked to. The letters are turned to a place far outside the frame, which spares libass drawing
/// them.
BoxSize TextRenderer::boxWithin(int width, int height, const TextLayout &layout,
                                const PictureSize &picture)
{
    setFrame(width, height, picture.pixelAspect);
    setLayout(layout, picture);
    ASS_Style &style = this->style();
    style.MarginR += width - picture.width;  // rows wrap as in the picture
    style.BorderStyle = 4;
    style.Outline = 0.0;
    style.BackColour = 0;
    const ASS_Image *box = render("\\pos(0,0)\\org(-1000000,0)\\frz180", layout.text);
    return box ? BoxSize{box->w, box->h} : BoxSize();
}

void TextRenderer::draw(const OverlaySettings &settings, double x, double y,
                        const PictureSize &picture,
                        const std::function<void(const ASS_Image *)> &use)
{
    if (settings.layout.text.empty() || settings.layout.lineHeight() <= 0.0)
        return;
    const std::lock_guard lock(m_mutex);
    if (!m_track)
        return;
    setFrame(picture.width, picture.height, picture.pixelAspect);
    setLayout(settings.layout, picture);
    ASS_Style &style = this->style();
    style.BorderStyle = 1;
    style.Outline = settings.outline * picture.height / 576.0;
    style.PrimaryColour = style.SecondaryColour = assColor(settings.color);
    style.OutlineColour = assColor(settings.outlineColor);
    style.BackColour = 0xFF;
    // libass makes letters narrower on wide pixels, but not their outlines.
    use(render("\\pos(" + plainNumber(x) + ',' + plainNumber(y) + ")\\frz" +
                   std::to_string(settings.placement.degrees) + "\\xbord" +
                   plainNumber(style.Outline / picture.pixelAspect),
               settings.layout.text));
}

size_t TextRenderer::HashMeasureKey::operator()(const MeasureKey &key) const
{
    return std::hash<std::string>()(key.layout.text) ^ size_t(key.layout.scaleY) * 31 ^
           size_t(key.picture.width);
}

void TextRenderer::setFrame(int width, int height, double pixelAspect)
{
    ass_set_frame_size(m_renderer.get(), width, height);
    ass_set_storage_size(m_renderer.get(), width, height);
    // Letters must look the same on wide pixels, so they become narrower in the picture.
    ass_set_pixel_aspect(m_renderer.get(), 1.0 / pixelAspect);
    m_track->PlayResX = width;
    m_track->PlayResY = height;
}

void TextRenderer::setLayout(const TextLayout &layout, const PictureSize &picture)
{
    std::string family = layout.fontFile.empty() ? std::string() : familyOf(layout.fontFile);
    if (family.empty())
        family = layout.family.empty() ? kDefaultFamily : layout.family;
    ASS_Style &style = this->style();
    setAssString(style.FontName, family);
    style.FontSize = layout.lineHeight() * picture.height;
    style.ScaleX = layout.stretch();
    style.Bold = layout.bold;
    style.Italic = layout.italic;
    style.Underline = layout.underline;
    style.Encoding = layout.beginsAtLeft ? 1 : -1;  // -1: each row by its first letter
    style.MarginL = style.MarginR = int(layout.sideMargin * picture.width + 0.5);
    style.Justify = layout.column == 0   ? ASS_JUSTIFY_LEFT
                    : layout.column == 2 ? ASS_JUSTIFY_RIGHT
                                         : ASS_JUSTIFY_CENTER;
}

ASS_Style &TextRenderer::style()
{
    return m_track->styles[m_track->events[0].Style];  // the track has a default one before it
}

const ASS_Image *TextRenderer::render(const std::string &tags, const std::string &text)
{
    setAssString(m_track->events[0].Text, "{\\an7" + tags + '}' + literalText(text));
    return ass_render_frame(m_renderer.get(), m_track.get(), 0, nullptr);
}

std::string TextRenderer::familyOf(const std::string &fontFile)
{
    const auto known = m_fontFiles.find(fontFile);
    if (known != m_fontFiles.end())
        return known->second;

    const std::string ownName = "Font file " + std::to_string(m_fontFiles.size() + 1);
    const FontFile font = FontFile::read(fontFile, ownName);
    if (font.family.empty())
        return {};
    ass_add_font(m_library.get(), fontFile.c_str(), font.bytes.data(), int(font.bytes.size()));
    loadFonts();
    m_fontFiles[fontFile] = font.family;
    return font.family;
}

void TextRenderer::loadFonts()
{
    ass_set_fonts(m_renderer.get(), nullptr, kDefaultFamily, ASS_FONTPROVIDER_FONTCONFIG, nullptr,
                  1);
}

void prepareFonts()
{
    // Joined when the process ends, so that it does not end in the middle of fontconfig's work.
    struct Loader
    {
        std::thread thread;
        ~Loader() { thread.join(); }
    };
    const auto load = [] {
        try {
            TextRenderer::forMeasuring();
            TextRenderer::forDrawing();
        } catch (const std::exception &) {  // tried again by the first text
        }
    };
    try {
        static Loader s_loader{std::thread(load)};
    } catch (const std::exception &) {  // no thread to be had: the first text loads them
    }
}
