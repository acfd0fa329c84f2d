#include "OverlayScene.h"

#include <algorithm>

OverlayScene::OverlayScene() = default;
OverlayScene::~OverlayScene() = default;

void OverlayScene::setPictureSize(int, int, double) {}

bool OverlayScene::draw(PictureView &, int64_t)
{
    return false;
}

bool OverlayScene::corners(double *, double *)
{
    return false;
}

bool OverlayScene::shift(OrvOverlay *, double *)
{
    return false;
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

// Until the player brings its own.
__attribute__((weak)) OverlayScene *overlaySceneOf(OrvPlayer *)
{
    return nullptr;
}
