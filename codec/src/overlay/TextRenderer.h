#pragma once

#include "Libass.h"

#include <functional>
#include <map>
#include <mutex>
#include <unordered_map>

/// Lays texts out and draws them with libass, one at a time. Locks itself.
class TextRenderer
{
public:
    /// Two for the whole process, made by their first use, so that a caller who measures does not
    /// wait for a picture and no picture waits for a caller.
    static TextRenderer &forMeasuring();
    static TextRenderer &forDrawing();

    /// The layout box: full line heights and advance widths, whatever the letters cover of them.
    /// Empty when the text has nothing to lay out. Sizes are remembered.
    BoxSize measure(const TextLayout &layout, const PictureSize &picture);

    /// Draws the text with its top left corner at this place of the picture, turned about it. `use`
    /// receives the list of one-coloured coverage maps, valid only during the call.
    void draw(const OverlaySettings &settings, double x, double y, const PictureSize &picture,
              const std::function<void(const ASS_Image *)> &use);

private:
    struct Closer;
    struct MeasureKey
    {
        TextLayout layout;
        PictureSize picture;

        bool operator==(const MeasureKey &other) const
        {
            return layout == other.layout && picture == other.picture;
        }
    };
    struct HashMeasureKey
    {
        size_t operator()(const MeasureKey &key) const;
    };

    TextRenderer();
    void close();

    BoxSize boxWithin(int width, int height, const TextLayout &layout, const PictureSize &picture);
    ASS_Style &style();
    void setFrame(int width, int height, double pixelAspect);
    void setLayout(const TextLayout &layout, const PictureSize &picture);
    const ASS_Image *render(const std::string &tags, const std::string &text);
    std::string familyOf(const std::string &fontFile);
    void loadFonts();

    std::mutex m_mutex;
    AssLibraryPointer m_library;
    AssRendererPointer m_renderer;
    AssTrackPointer m_track;  // one style and one event, written for each text; null once closed
    std::map<std::string, std::string> m_fontFiles;  // path to family, of the files added so far
    std::unordered_map<MeasureKey, BoxSize, HashMeasureKey> m_sizes;
};

/// Begins to load the system's fonts on another thread, so that the first text does not wait.
void prepareFonts();
