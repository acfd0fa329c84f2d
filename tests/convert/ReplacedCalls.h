#pragma once

#include "orv_types.h"

#include <functional>

/// While one lives, each of its functions that is set is called in place of the media library's.
/// Set them before a thread may call them.
struct ReplacedCalls
{
    ReplacedCalls();
    ~ReplacedCalls();
    ReplacedCalls(const ReplacedCalls &) = delete;
    ReplacedCalls &operator=(const ReplacedCalls &) = delete;

    static int realConvStart(OrvConv *job);

    std::function<int(OrvConv *)> convStart;
    std::function<int64_t(OrvStream *, void *, int64_t)> streamRead;
    std::function<int(OrvRecognizer *)> recognizerStart;
    std::function<int(OrvRecognizer *)> recognizerGetState;
    std::function<int(OrvRecognizer *, OrvTrack *, OrvTrack *, OrvTrack *)> recognizerOpenTrack;
};
