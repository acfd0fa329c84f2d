#pragma once

#include "OverlayLayer.h"
#include "OverlaySequence.h"

#include <atomic>
#include <mutex>

/// A picture that texts are drawn into; it belongs to the caller.
struct PictureView
{
    int format;  // OrvPixelYuv420 or OrvPixelBgra
    int width;
    int height;
    uint8_t *planes[4];
    int lineSizes[4];    // bytes
    double pixelAspect;  // width of a pixel over its height
};

/// The overlays of one player and their drawing. Every function may be called from any thread; none
/// keeps the others waiting while a text is laid out.
class OverlayScene
{
public:
    OverlayScene();
    ~OverlayScene();
    OverlayScene(const OverlayScene &) = delete;
    OverlayScene &operator=(const OverlayScene &) = delete;

    /// The picture that texts are measured for; 0 x 0 without video.
    void setPictureSize(int width, int height, double pixelAspect);

    /// Changes whenever what is drawn may have changed.
    uint64_t revision() const { return m_revision; }

    /// Draws what shows at this time. True when there was something.
    bool draw(PictureView &picture, int64_t time);

    /// Runs change(OverlayList &) and shows the result unless an update is open.
    template <class Change>
    void change(Change change)
    {
        const std::lock_guard lock(m_mutex);
        change(m_list);
        if (m_list.publish())
            ++m_revision;
    }

    /// See OrvTextGetCorners and OrvOverlayGetShift.
    bool corners(double *x, double *y);
    bool shift(OrvOverlay *object, double *y);

    // Audio overlays have no source yet; only their number and order are kept.
    void setAudioCount(int count);
    OrvAudioOverlay *audioAt(int index);
    void moveAudioToBack(OrvAudioOverlay *object, OrvAudioOverlay *other);

private:
    /// An object drawn as it was when it was last needed.
    struct Drawn
    {
        std::shared_ptr<const OverlaySettings> settings;
        PictureSize picture;
        int format;
        double shift;
        OverlayLayer layer;
        uint64_t lastUse;  // m_drawCount then
    };

    PictureSize measuredPicture() const;
    const OverlayLayer *findLayer(const std::shared_ptr<const OverlaySettings> &settings,
                                  double shift, int format, const PictureSize &picture);
    const OverlayLayer &layerFor(const std::shared_ptr<const OverlaySettings> &settings,
                                 double shift, int format, const PictureSize &picture);

    std::mutex m_mutex;  // held only for moments
    OverlayList m_list;
    std::vector<OrvAudioOverlay *> m_audioList;
    PictureSize m_picture;  // 0 x 0 without video
    std::atomic<uint64_t> m_revision{1};

    std::mutex m_shiftMutex;  // taken before m_mutex, as is the next one
    OverlaySequence m_drafts;
    uint64_t m_draftsRevision = 0;

    std::mutex m_drawMutex;
    OverlaySequence m_shown;
    uint64_t m_shownRevision = 0;
    std::vector<Drawn> m_drawn;
    uint64_t m_drawCount = 0;
};

/// The scene of the player behind a handle; null for null.
OverlayScene *overlaySceneOf(OrvPlayer *player);
