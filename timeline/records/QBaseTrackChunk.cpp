#include "QBaseTrackChunk.h"

#include "QTimelinePrivate.h"

namespace {

constexpr char s_minimumKey[] = "TRACK_B_MIN_LEN_KEY";
constexpr char s_maximumKey[] = "TRACK_B_MAX_LEN_KEY";
constexpr char s_tempCheckKey[] = "TRACK_TEMP_CHECK_KEY";
constexpr char s_draggingKey[] = "TRACK_B_DRAGING_KEY";
constexpr char s_pressStartKey[] = "TRACK_B_PRESS_START_KEY";
constexpr char s_pressLengthKey[] = "TRACK_B_PRESS_LENGTH_KEY";
constexpr char s_trimStartKey[] = "TRACK_B_TRIM_START_KEY";
constexpr char s_trimEndKey[] = "TRACK_B_TRIM_END_KEY";
constexpr char s_pressTrimStartKey[] = "TRACK_B_PRESS_TRIM_START_KEY";
constexpr char s_pressTrimEndKey[] = "TRACK_B_PRESS_TRIM_END_KEY";

constexpr qint64 s_shortestDuration = 1000;
constexpr int s_shortestLengthPx = 3;
constexpr int s_iconSizePx = 100;
constexpr int s_lowBits = 32;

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
    QBaseTrackChunk::setMinimumDuration(s_shortestDuration);
}

QBaseTrackChunk::~QBaseTrackChunk() = default;

void QBaseTrackChunk::setBlockIcon(const QImage &icon, bool scale)
{
    if (scale && !icon.isNull())
        m_icon =
            icon.scaled(s_iconSizePx, s_iconSizePx, Qt::KeepAspectRatio, Qt::SmoothTransformation);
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

void QBaseTrackChunk::setMinimumDuration(qint64 duration)
{
    setInt64Value(s_minimumKey, duration);
}

qint64 QBaseTrackChunk::getMinimumDuration() const
{
    return getInt64Value(s_minimumKey);
}

void QBaseTrackChunk::setMaximumDuration(qint64 duration)
{
    setInt64Value(s_maximumKey, duration);
}

qint64 QBaseTrackChunk::getMaximumDuration() const
{
    return getInt64Value(s_maximumKey);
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
    return qMax(length, s_shortestLengthPx);
}

void QBaseTrackChunk::copyBlockAttribute(const QBaseTrackChunk *source)
{
    m_lowAttribute = source->m_lowAttribute;
    m_highAttribute = source->m_highAttribute;
}

void QBaseTrackChunk::setTempCheckState(int state)
{
    setIntValue(s_tempCheckKey, state);
}

int QBaseTrackChunk::getTempCheckState() const
{
    return getIntValue(s_tempCheckKey);
}

void QBaseTrackChunk::setIsDraging(bool dragging)
{
    setBoolValue(s_draggingKey, dragging);
}

bool QBaseTrackChunk::getIsDraging() const
{
    return getBoolValue(s_draggingKey);
}

void QBaseTrackChunk::setAttribute(TL::BlockMediaAttribute attribute, bool on)
{
    if (attribute < s_lowBits) {
        m_lowAttribute = withBit(m_lowAttribute, attribute, on);
    } else {
        const int bit = attribute - s_lowBits;
        quint32 &word = m_highAttribute.at(bit / 32);
        word = withBit(word, bit % 32, on);
    }
}

bool QBaseTrackChunk::getAttribute(TL::BlockMediaAttribute attribute) const
{
    if (attribute < s_lowBits)
        return (m_lowAttribute >> attribute & 1u) != 0;
    return bkAttribute_helper(attribute);
}

bool QBaseTrackChunk::bkAttribute_helper(TL::BlockMediaAttribute attribute) const
{
    const int bit = attribute - s_lowBits;
    return (m_highAttribute.at(bit / 32) >> bit % 32 & 1u) != 0;
}

void QBaseTrackChunk::setPressStartPos(int x)
{
    setIntValue(s_pressStartKey, x);
}

int QBaseTrackChunk::getPressStartPos() const
{
    return getIntValue(s_pressStartKey);
}

void QBaseTrackChunk::setPressLength(int length)
{
    setIntValue(s_pressLengthKey, length);
}

int QBaseTrackChunk::getPressLength() const
{
    return getIntValue(s_pressLengthKey);
}

void QBaseTrackChunk::setTrimStartLength(int length)
{
    setIntValue(s_trimStartKey, length);
}

int QBaseTrackChunk::getTrimStartLength() const
{
    return getIntValue(s_trimStartKey);
}

void QBaseTrackChunk::setTrimEndLength(int length)
{
    setIntValue(s_trimEndKey, length);
}

int QBaseTrackChunk::getTrimEndLength() const
{
    return getIntValue(s_trimEndKey);
}

void QBaseTrackChunk::setPressTrimStartLength(int length)
{
    setIntValue(s_pressTrimStartKey, length);
}

int QBaseTrackChunk::getPressTrimStartLength() const
{
    return getIntValue(s_pressTrimStartKey);
}

void QBaseTrackChunk::setPressTrimEndLength(int length)
{
    setIntValue(s_pressTrimEndKey, length);
}

int QBaseTrackChunk::getPressTrimEndLength() const
{
    return getIntValue(s_pressTrimEndKey);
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
