#include "AudioLevels.h"

#include <algorithm>
#include <cstdlib>

bool VX_MEDIA_COM::TransData(const unsigned short *samples, int count, unsigned int *levels,
                             int bars, int units, bool flatTest)
{
    constexpr int kFlatDifference = 10;
    bool quiet = true;
    for (int bar = 0; bar < bars; ++bar) {
        const int begin = int(qint64(bar) * count / bars);
        const int end = std::max(int(qint64(bar + 1) * count / bars), begin + 1);
        quint64 sum = 0;
        for (int i = begin; i < end; ++i) {
            sum += samples[i];
            if (flatTest && std::abs(samples[i] - samples[0]) > kFlatDifference)
                quiet = false;
        }
        const auto mean = unsigned(sum / quint64(end - begin));
        if (!flatTest && mean > 0)
            quiet = false;
        levels[bar] = units >= 1 ? (mean * unsigned(units)) >> 16 : mean;
    }
    return quiet;
}
