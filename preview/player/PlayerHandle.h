#pragma once

#include "orv_player.h"

/// How far from the wanted time a picture may lie while someone drags through the medium;
/// microseconds.
constexpr int64_t kAsyncSeekTolerance = 2000000;

/// The application passes player handles as `void *`.
inline OrvPlayer *asPlayer(void *handle)
{
    return static_cast<OrvPlayer *>(handle);
}
