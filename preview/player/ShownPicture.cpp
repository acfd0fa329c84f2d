#include "ShownPicture.h"

#include "orv_media.h"

#include <QHash>

namespace {

constexpr int kRepeatedUntilDrawn = 10;

uint hashOf(const OrvFrame *frame)
{
    const bool isPacked = OrvFrameGetPixelFormat(frame) == OrvPixelBgra;
    uint hash = 0;
    for (int plane = 0; plane < (isPacked ? 1 : 3); ++plane) {
        const int shift = plane == 0 ? 0 : 1;  // planes of colour have half the size
        const int width = (OrvFrameGetWidth(frame) + shift) >> shift;
        const int height = (OrvFrameGetHeight(frame) + shift) >> shift;
        const uint8_t *line = OrvFrameGetPlane(frame, plane);
        for (int y = 0; y < height; ++y, line += OrvFrameGetLineSize(frame, plane))
            hash = qHashBits(line, std::size_t(width) * (isPacked ? 4 : 1), hash);
    }
    return hash;
}

}  // namespace

bool ShownPicture::isSame(const OrvFrame *frame)
{
    const qint64 time = OrvFrameGetTime(frame);
    if (time != m_time) {
        // Playing: every frame is new, and its hash is not worth its price.
        m_time = time;
        m_repeated = 0;
        return false;
    }
    const uint hash = hashOf(frame);
    const bool isSame = m_repeated++ > 0 && hash == m_hash;
    m_hash = hash;
    if (isSame && m_repeated <= kRepeatedUntilDrawn)
        return true;
    m_repeated = 1;
    return false;
}
