#pragma once

#include "AssSections.h"

#include <optional>

/// Finds out from the header of a script, as libass does, whether its outlines are counted in its
/// own units or in pixels of the video.
class AssOutlineUnit
{
public:
    /// 0: there is no video.
    explicit AssOutlineUnit(int videoHeightPx);

    void readInformation(QStringView name, QStringView value);
    void readFormat(AssSection section, QStringView format);

    /// The height of the picture whose pixels the outlines count.
    int resolution(QStringView script, std::size_t styleCount, int playResY) const;

private:
    int m_videoHeightPx;
    std::optional<bool> m_isScaled;  // as the script says
    int m_layoutResX = 0;
    int m_layoutResY = 0;
    bool m_isLegacy = false;
    bool m_hasOwnFormat = false;
    bool m_saysMore = false;  // than its type and resolution
};
