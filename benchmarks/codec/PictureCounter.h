#pragma once

#include "orvane.h"

#include <condition_variable>
#include <mutex>

/// Counts the pictures that a player shows: the context of `countPicture`.
struct PictureCounter
{
    std::mutex mutex;
    std::condition_variable changed;
    int count = 0;
};

inline int countPicture(void *context, OrvFrame *)
{
    auto counter = static_cast<PictureCounter *>(context);
    const std::lock_guard lock(counter->mutex);
    ++counter->count;
    counter->changed.notify_all();
    return 1;
}
