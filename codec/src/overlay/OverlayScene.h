#ifndef OVERLAYSCENE_H
#define OVERLAYSCENE_H

#include "OverlayList.h"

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
    std::mutex m_mutex;
    OverlayList m_list;
    std::vector<OrvAudioOverlay *> m_audioList;
    std::atomic<uint64_t> m_revision{1};
};

/// The scene of the player behind a handle; null for null.
OverlayScene *overlaySceneOf(OrvPlayer *player);

#endif
