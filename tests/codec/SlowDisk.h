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

    /// One packet gets through; then someone may wait for the next.
    void letOneThrough();

    // For the function that takes the place of FFmpeg's.
    static void waitHere();
    static bool goesOnAtEnd();

private:
    static std::atomic<bool> s_isHere;
    static std::atomic<bool> s_letsOneThrough;
    static std::atomic<int> s_endsLeft;  // to be told
    static std::atomic<bool> s_isWaitedFor;
};
