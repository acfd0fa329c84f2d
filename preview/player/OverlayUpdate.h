#pragma once

#include "PlayerHandle.h"
#include "orv_overlay.h"

/// While one lives, the picture keeps the overlays as they were; they may be nested.
class OverlayUpdate
{
public:
    explicit OverlayUpdate(void *player)
        : m_player(asPlayer(player))
    {
        OrvOverlayBeginUpdate(m_player);
    }
    ~OverlayUpdate() { OrvOverlayEndUpdate(m_player); }
    OverlayUpdate(const OverlayUpdate &) = delete;
    OverlayUpdate &operator=(const OverlayUpdate &) = delete;

private:
    OrvPlayer *m_player;
};
