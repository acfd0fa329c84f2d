#pragma once

#include "ConvertSettings.h"
#include "Libass.h"
#include "OverlayLayer.h"
#include "SubtitleReader.h"

/// A text stream of a medium or a subtitle file, drawn with all its styles and tags. Events are
/// read as the pictures come to need them.
class BurntSubtitle
{
public:
    /// The input is the subtitle's alone. Null when it has no such stream, or one of pictures; for
    /// a file the first text stream is taken.
    static std::unique_ptr<BurntSubtitle> open(std::unique_ptr<MediaInput> input,
                                               const SubtitleSettings &settings);

    /// Comes before the first layer; loads the fonts.
    [[nodiscard]] bool begin(MediaInput::Size size);

    /// What shows at this time of the input; valid until the next call.
    const OverlayLayer &layerAt(int64_t time);

    bool hasFailed() const { return m_input->failed() || m_input->aborted(); }

private:
    BurntSubtitle(std::unique_ptr<MediaInput> input, const SubtitleSettings &settings);
    void addAttachedFonts();
    void changeStyles();
    void readUpTo(int64_t time);
    std::optional<SubtitleReader::Event> nextEvent();

    const std::unique_ptr<MediaInput> m_input;
    const SubtitleSettings m_settings;
    SubtitleReader m_reader;
    int m_chosen = -1;                             // among the reader's tracks
    std::optional<SubtitleReader::Event> m_ahead;  // read, not yet given to libass

    AssLibraryPointer m_library;
    AssRendererPointer m_renderer;
    AssTrackPointer m_track;
    PictureSize m_picture;
    OverlayLayer m_layer;
};
