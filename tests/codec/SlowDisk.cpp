#include "SlowDisk.h"

#include <climits>
#include <thread>

#include <dlfcn.h>

struct AVFormatContext;
struct AVPacket;

std::atomic<bool> SlowDisk::s_isHere{false};
std::atomic<bool> SlowDisk::s_letsOneThrough{false};
std::atomic<int> SlowDisk::s_endsLeft{INT_MAX};
std::atomic<bool> SlowDisk::s_isWaitedFor{false};

SlowDisk::SlowDisk(Place place)
{
    s_isWaitedFor = false;
    s_isHere = place == Here;
    s_endsLeft = place == FirstEnd ? 0 : place == SecondEnd ? 1 : INT_MAX;
}

SlowDisk::~SlowDisk()
{
    s_isHere = false;
    s_endsLeft = INT_MAX;
}

void SlowDisk::letOneThrough()
{
    s_letsOneThrough = true;
    while (s_letsOneThrough)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    s_isWaitedFor = false;
}

void SlowDisk::waitHere()
{
    while (s_isHere && !s_letsOneThrough.exchange(false)) {
        s_isWaitedFor = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

bool SlowDisk::goesOnAtEnd()
{
    if (s_endsLeft-- > 0)
        return false;
    s_isWaitedFor = true;
    return true;
}

/// The linker prefers this to FFmpeg's.
extern "C" int av_read_frame(AVFormatContext *file, AVPacket *packet)
{
    constexpr int kEndOfFile = -0x20464F45;  // as FFmpeg tells it
    static const auto real =
        reinterpret_cast<decltype(&av_read_frame)>(dlsym(RTLD_NEXT, "av_read_frame"));
    SlowDisk::waitHere();
    const int result = real(file, packet);
    // An empty packet: whoever reads on can still be stopped.
    return result == kEndOfFile && SlowDisk::goesOnAtEnd() ? 0 : result;
}
