#include "QBaseTrackChunk.h"

#include "QTimelinePrivate.h"

#include <algorithm>

namespace {

constexpr char kMinimumKey[] = "TRACK_B_MIN_LEN_KEY";
constexpr char kMaximumKey[] = "TRACK_B_MAX_LEN_KEY";
constexpr char kTempCheckKey[] = "TRACK_TEMP_CHECK_KEY";
constexpr char kDraggingKey[] = "TRACK_B_DRAGING_KEY";
constexpr char kPressStartKey[] = "TRACK_B_PRESS_START_KEY";
constexpr char kPressLengthKey[] = "TRACK_B_PRESS_LENGTH_KEY";
constexpr char kTrimStartKey[] = "TRACK_B_TRIM_START_KEY";
constexpr char kTrimEndKey[] = "TRACK_B_TRIM_END_KEY";
constexpr char kPressTrimStartKey[] = "TRACK_B_PRESS_TRIM_START_KEY";
constexpr char kPressTrimEndKey[] = "TRACK_B_PRESS_TRIM_END_KEY";

constexpr qint64 kShortestDuration = 1000;
constexpr int kShortestLengthPx = 3;
constexpr int kIconSizePx = 100;
constexpr int kLowBits = 32;

void warnWithoutScale(const char *operation, blockMediaType type)
{
    qWarning("Warning:%s TimelineInfo() is empty %d", operation, int(type));
}

quint32 withBit(quint32 word, int bit, bool on)
{
    const quint32 mask = 1u << bit;
    return on ? word | mask : word & ~mask;
}

}  // namespace

QBaseTrackChunk::QBaseTrackChunk()
{
    QBaseTrackChunk::setIsFile(true);
    QBaseTrackChunk::setMinimumDuration(kShortestDuration);
}

QBaseTrackChunk::~QBaseTrackChunk() = default;

void QBaseTrackChunk::setBlockIcon(const QImage &icon, bool scale)
{
    if (scale && !icon.isNull())
        m_icon =
            icon.scaled(kIconSizePx, kIconSizePx, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    else
        m_icon = icon;
}

void QBaseTrackChunk::setBlockStartTime(qint64 time)
{
    VXTLMediaTimeInfo times = m_time;
    times.start = time;
    setTimes(times);
}

void QBaseTrackChunk::setBlockDuration(qint64 duration)
{
    VXTLMediaTimeInfo times = m_time;
    times.duration = duration;
    setTimes(times);
}

void QBaseTrackChunk::setTimes(const VXTLMediaTimeInfo &times)
{
    const bool moved = times.start != m_time.start || times.duration != m_time.duration;
    m_time = times;
    setSortValue(double(times.start));
    QTreeNode *track = moved ? getParent() : nullptr;
    if (track)
        track->childChanged(this, ChildChange::Value);
}

VXTLMediaTimeInfo QBaseTrackChunk::timesBetween(const VXTLMediaTimeInfo &from, qint64 start,
                                                qint64 end) const
{
    if (stretchEnable())
        return {start, end - start, 0, 0, from.rightAppend};
    VXTLMediaTimeInfo times{start, end - start, 0, 0, 0};
    // A reversed block may hide the end of its media although a length is appended.
    const qint64 hidden = from.rightAppend > 0 ? from.trimRight : 0;
    const qint64 length = from.mediaLength() - hidden;
    // Behind its media a block shows none of it.
    times.trimLeft = std::min(from.trimLeft + start - from.start, length);
    times.fitRightEnd(length);
    times.trimRight += hidden;
    return times;
}

void QBaseTrackChunk::setMinimumDuration(qint64 duration)
{
    setInt64Value(kMinimumKey, duration);
}

qint64 QBaseTrackChunk::getMinimumDuration() const
{
    return getInt64Value(kMinimumKey);
}

void QBaseTrackChunk::setMaximumDuration(qint64 duration)
{
    setInt64Value(kMaximumKey, duration);
}

qint64 QBaseTrackChunk::getMaximumDuration() const
{
    return getInt64Value(kMaximumKey);
}

void QBaseTrackChunk::setMediaType(blockMediaType type)
{
    m_mediaType = type;
    const bool plays = (type & (MediaVideo | MediaAudio)) != 0;
    setStretchEnable(!plays);
    setHaveAudioEnable(plays);
    setHaveVideoEnable((type & (MediaVideo | MediaTemplate)) != 0);
}

double QBaseTrackChunk::getPhysicalStartX(const QTimelinePrivate *scale, bool pressed) const
{
    return timeConvertPos(scale, pressed ? m_press.start : getBlockStartTime());
}

double QBaseTrackChunk::getPhysicalLength(const QTimelinePrivate *scale, bool pressed) const
{
    return timeConvertPos(scale, pressed ? m_press.duration : getBlockDuration());
}

int QBaseTrackChunk::getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const
{
    return QTimelinePrivate::visiblePixel(getPhysicalStartX(scale, pressed));
}

int QBaseTrackChunk::getVisibleLength(const QTimelinePrivate *scale, bool pressed) const
{
    const double end = getPhysicalStartX(scale, pressed) + getPhysicalLength(scale, pressed);
    const int length = QTimelinePrivate::visiblePixel(end) - getVisibleStartX(scale, pressed);
    return std::max(length, kShortestLengthPx);
}

void QBaseTrackChunk::copyBlockAttribute(const QBaseTrackChunk *source)
{
    m_lowAttribute = source->m_lowAttribute;
    m_highAttribute = source->m_highAttribute;
}

void QBaseTrackChunk::setTempCheckState(int state)
{
    setIntValue(kTempCheckKey, state);
}

int QBaseTrackChunk::getTempCheckState() const
{
    return getIntValue(kTempCheckKey);
}

void QBaseTrackChunk::setIsDraging(bool dragging)
{
    setBoolValue(kDraggingKey, dragging);
}

bool QBaseTrackChunk::getIsDraging() const
{
    return getBoolValue(kDraggingKey);
}

void QBaseTrackChunk::setAttribute(TL::BlockMediaAttribute attribute, bool on)
{
    if (attribute < kLowBits) {
        m_lowAttribute = withBit(m_lowAttribute, attribute, on);
    } else {
        const int bit = attribute - kLowBits;
        quint32 &word = m_highAttribute.at(bit / 32);
        word = withBit(word, bit % 32, on);
    }
}

bool QBaseTrackChunk::getAttribute(TL::BlockMediaAttribute attribute) const
{
    if (attribute < kLowBits)
        return (m_lowAttribute >> attribute & 1u) != 0;
    return bkAttribute_helper(attribute);
}

bool QBaseTrackChunk::bkAttribute_helper(TL::BlockMediaAttribute attribute) const
{
    const int bit = attribute - kLowBits;
    return (m_highAttribute.at(bit / 32) >> bit % 32 & 1u) != 0;
}

void QBaseTrackChunk::setPressStartPos(int x)
{
    setIntValue(kPressStartKey, x);
}

int QBaseTrackChunk::getPressStartPos() const
{
    return getIntValue(kPressStartKey);
}

void QBaseTrackChunk::setPressLength(int length)
{
    setIntValue(kPressLengthKey, length);
}

int QBaseTrackChunk::getPressLength() const
{
    return getIntValue(kPressLengthKey);
}

void QBaseTrackChunk::setTrimStartLength(int length)
{
    setIntValue(kTrimStartKey, length);
}

int QBaseTrackChunk::getTrimStartLength() const
{
    return getIntValue(kTrimStartKey);
}

void QBaseTrackChunk::setTrimEndLength(int length)
{
    setIntValue(kTrimEndKey, length);
}

int QBaseTrackChunk::getTrimEndLength() const
{
    return getIntValue(kTrimEndKey);
}

void QBaseTrackChunk::setPressTrimStartLength(int length)
{
    setIntValue(kPressTrimStartKey, length);
}

int QBaseTrackChunk::getPressTrimStartLength() const
{
    return getIntValue(kPressTrimStartKey);
}

void QBaseTrackChunk::setPressTrimEndLength(int length)
{
    setIntValue(kPressTrimEndKey, length);
}

int QBaseTrackChunk::getPressTrimEndLength() const
{
    return getIntValue(kPressTrimEndKey);
}

double QBaseTrackChunk::timeConvertPos(const QTimelinePrivate *scale, qint64 time) const
{
    if (scale)
        return scale->timeConvertPos(time);
    warnWithoutScale("timeConvertPos", getMediaType());
    return 0.0;
}

qint64 QBaseTrackChunk::PosConvertTime(const QTimelinePrivate *scale, int x) const
{
    if (scale)
        return scale->PosConvertTime(x);
    warnWithoutScale("PosConvertTime", getMediaType());
    return 0;
}
