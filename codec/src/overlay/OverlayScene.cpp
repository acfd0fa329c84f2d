#include "OverlayScene.h"

#include "Libass.h"
#include "TextRenderer.h"

#include <algorithm>
#include <cmath>

namespace {

// Without video, texts are measured for this picture.
constexpr PictureSize kNoPicture = {1280, 720, 1.0};

// Layers that are kept although they do not show now: enough to step back and forth.
constexpr size_t kMostDrawn = 8;

double validAspect(double pixelAspect)
{
    return pixelAspect > 0.01 && pixelAspect < 100.0 ? pixelAspect : 1.0;
}

OverlayLayer makeLayer(const OverlaySettings &settings, double shift, int format,
                       const PictureSize &picture)
{
    const double shiftY = shift / picture.height;
    const TextBox back =
        turnedBox(settings.backX, settings.backY + shiftY, settings.backWidth * picture.width,
                  settings.backHeight * picture.height, settings.placement.degrees, picture);
    OverlayLayer layer;
    const auto compose = [&](const ASS_Image *text) {
        Rectangle area = boundsOf(text);
        if (settings.backImage)
            area.unite(back.bounds(picture));
        layer = OverlayLayer(area, format, picture, [&](OverlayCanvas &strip) {
            if (settings.backImage)
                strip.add(settings.backImage->pixels(), back, picture);
            for (const ASS_Image *map = text; map; map = map->next)
                strip.add(*map);
        });
    };

    const BoxSize size = TextRenderer::forMeasuring().measure(settings.layout, picture);
    if (size.isEmpty()) {
        compose(nullptr);
        return layer;
    }
    const TextBox box = placedBox(settings, size, picture);
    TextRenderer::forDrawing().draw(settings, box.x * picture.width,
                                    (box.y + shiftY) * picture.height, picture, compose);
    return layer;
}

}  // namespace

OverlayScene::OverlayScene() = default;
OverlayScene::~OverlayScene() = default;

void OverlayScene::setPictureSize(int width, int height, double pixelAspect)
{
    const PictureSize picture = {std::max(width, 0), std::max(height, 0), validAspect(pixelAspect)};
    const std::lock_guard lock(m_mutex);
    if (picture == m_picture)
        return;
    m_picture = picture;
    ++m_revision;
}

bool OverlayScene::draw(PictureView &view, int64_t time)
{
    const PictureSize picture = {view.width, view.height, validAspect(view.pixelAspect)};
    if (picture.width < 1 || picture.height < 1)
        return false;
    const std::lock_guard drawLock(m_drawMutex);
    try {
        if (m_shownRevision != m_revision || !(m_shown.picture() == picture)) {
            std::unique_lock lock(m_mutex);
            std::vector<OverlayItem> items = m_list.shown();
            const uint64_t revision = m_revision;
            lock.unlock();
            m_shown = OverlaySequence(std::move(items), picture);
            m_shownRevision = revision;
        }
        ++m_drawCount;
        const std::vector<size_t> showing = m_shown.showingAt(time);
        // All that can be used again, before new layers take the place of old ones.
        for (size_t index : showing)
            findLayer(m_shown.item(index).settings, m_shown.shift(index), view.format, picture);
        bool hasDrawn = false;
        for (size_t index : showing) {
            const OverlayLayer &layer =
                layerFor(m_shown.item(index).settings, m_shown.shift(index), view.format, picture);
            layer.blend(view.planes, view.lineSizes);
            hasDrawn |= !layer.isEmpty();
        }
        return hasDrawn;
    } catch (const std::exception &) {  // no memory: the picture goes on without texts
        return false;
    }
}

/// Null when the object has not been drawn like this.
const OverlayLayer *OverlayScene::findLayer(const std::shared_ptr<const OverlaySettings> &settings,
                                            double shift, int format, const PictureSize &picture)
{
    for (Drawn &drawn : m_drawn) {
        if (drawn.settings == settings && drawn.shift == shift && drawn.format == format &&
            drawn.picture == picture) {
            drawn.lastUse = m_drawCount;
            return &drawn.layer;
        }
    }
    return nullptr;
}

const OverlayLayer &OverlayScene::layerFor(const std::shared_ptr<const OverlaySettings> &settings,
                                           double shift, int format, const PictureSize &picture)
{
    if (const OverlayLayer *layer = findLayer(settings, shift, format, picture))
        return *layer;
    if (m_drawn.size() >= kMostDrawn) {
        const auto oldest =
            std::min_element(m_drawn.begin(), m_drawn.end(),
                             [](const Drawn &a, const Drawn &b) { return a.lastUse < b.lastUse; });
        if (oldest->lastUse < m_drawCount)  // else it shows now, together with many others
            m_drawn.erase(oldest);
    }
    m_drawn.push_back({settings, picture, format, shift,
                       makeLayer(*settings, shift, format, picture), m_drawCount});
    return m_drawn.back().layer;
}

bool OverlayScene::corners(double *x, double *y)
{
    std::unique_lock lock(m_mutex);
    const std::shared_ptr<const OverlaySettings> settings = m_list.selected();
    const PictureSize picture = measuredPicture();
    lock.unlock();
    if (!settings || !x || !y)
        return false;
    const BoxSize size = TextRenderer::forMeasuring().measure(settings->layout, picture);
    if (size.isEmpty())
        return false;

    const TextBox box = placedBox(*settings, size, picture);
    const double alongX = box.alongX / picture.width;
    const double alongY = box.alongY / picture.height;
    const double downX = box.downX / picture.width;
    const double downY = box.downY / picture.height;
    const double cornersX[4] = {box.x, box.x + alongX, box.x + downX, box.x + alongX + downX};
    const double cornersY[4] = {box.y, box.y + alongY, box.y + downY, box.y + alongY + downY};
    std::copy_n(cornersX, 4, x);
    std::copy_n(cornersY, 4, y);
    return true;
}

bool OverlayScene::shift(OrvOverlay *object, double *y)
{
    const std::lock_guard shiftLock(m_shiftMutex);
    std::unique_lock lock(m_mutex);
    const PictureSize picture = measuredPicture();
    if (m_draftsRevision != m_list.draftRevision() || !(m_drafts.picture() == picture)) {
        std::vector<OverlayItem> items = m_list.drafts();
        const uint64_t revision = m_list.draftRevision();
        lock.unlock();
        m_drafts = OverlaySequence(std::move(items), picture);
        m_draftsRevision = revision;
    } else {
        lock.unlock();
    }
    const ptrdiff_t index = m_drafts.find(object);
    if (index < 0 || !y)
        return false;
    *y = m_drafts.shift(size_t(index)) / picture.height;
    return true;
}

/// m_mutex is held.
PictureSize OverlayScene::measuredPicture() const
{
    return m_picture.width > 0 && m_picture.height > 0 ? m_picture : kNoPicture;
}

void OverlayScene::setAudioCount(int count)
{
    static std::atomic<uintptr_t> s_lastHandle{0};  // never given out twice, as in OverlayList
    const std::lock_guard lock(m_mutex);
    const size_t size = size_t(std::max(count, 0));
    m_audioList.resize(std::min(size, m_audioList.size()));
    while (m_audioList.size() < size)
        m_audioList.push_back(reinterpret_cast<OrvAudioOverlay *>(++s_lastHandle));
}

OrvAudioOverlay *OverlayScene::audioAt(int index)
{
    const std::lock_guard lock(m_mutex);
    return index >= 0 && size_t(index) < m_audioList.size() ? m_audioList[size_t(index)] : nullptr;
}

void OverlayScene::moveAudioToBack(OrvAudioOverlay *object, OrvAudioOverlay *other)
{
    const std::lock_guard lock(m_mutex);
    const auto from = std::find(m_audioList.begin(), m_audioList.end(), object);
    const auto previous = std::find(m_audioList.begin(), m_audioList.end(), other);
    if (from == m_audioList.end() || object == other || (other && previous == m_audioList.end()))
        return;
    m_audioList.erase(from);
    const auto behind = std::find(m_audioList.begin(), m_audioList.end(), other);
    m_audioList.insert(behind == m_audioList.end() ? behind : behind + 1, object);
}
