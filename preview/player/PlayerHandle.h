#pragma once

#include "orv_player.h"

/// The application passes player handles as `void *`.
inline OrvPlayer *asPlayer(void *handle)
{
    return static_cast<OrvPlayer *>(handle);
}
