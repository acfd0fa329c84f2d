#pragma once

#include <atomic>
#include <cstdint>

/// What is set for the whole process. Every function may be called from any thread.
class Library
{
public:
    /// Made ready by the first use.
    static Library &instance();

    /// For each decoder; 0: chosen from the processor count.
    std::atomic<int> decoderThreads{0};

    // What the frame callback may deliver; never both false.
    std::atomic<bool> deliversPlanar{true};
    std::atomic<bool> deliversPacked{true};

private:
    Library();
};
