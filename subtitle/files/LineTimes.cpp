#include "LineTimes.h"

#include "SubTiTleInfoTransform.h"
#include "SubtitleFileReader.h"

#include <algorithm>

bool LineTimes::read(qint64 start, qint64 end, qint64 &duration)
{
    constexpr qint64 kLast = SubtitleFileReader::kMaxTimeMs;
    if (start < 0 || start >= kLast || end > kLast)
        return false;
    if (end > start) {
        duration = end - start;
        return true;
    }
    if (m_commonDuration == 0)
        m_commonDuration = SubTiTleInfoTransform::getCommomDuration();
    duration = std::min(m_commonDuration, kLast - start);
    return true;
}
