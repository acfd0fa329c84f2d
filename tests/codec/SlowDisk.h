#pragma once

#include <atomic>

/// While it lives, whoever reads a medium is kept waiting. One at a time.
class SlowDisk
{
public:
    /// Where it begins to be slow.
    enum Place { Here, FirstEnd, SecondEnd };

    explicit SlowDisk(Place place);
    ~SlowDisk();
    SlowDisk(const SlowDisk &) = delete;
    SlowDisk &operator=(const SlowDisk &) = delete;

    /// Someone has got there.
    bool isWaitedFor() const { return s_isWaitedFor; }

    // For the function that takes the place of FFmpeg's.
    static void waitHere();
    static bool goesOnAtEnd();

private:
    static std::atomic<bool> s_isHere;
    static std::atomic<int> s_endsLeft;  // to be told
    static std::atomic<bool> s_isWaitedFor;
};
