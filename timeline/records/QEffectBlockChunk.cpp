#include "QEffectBlockChunk.h"

#include "QTimelinePrivate.h"

#include <algorithm>

namespace {

constexpr int kShortestLengthPx = 4;
constexpr int kShortestRestPx = 2;  // between the start of a tail and the end of its block

}  // namespace

QEffectBlockChunk::QEffectBlockChunk()
{
    setMediaType(MediaHeadTail);
}

QEffectBlockChunk::~QEffectBlockChunk() = default;

void QEffectBlockChunk::setEffectType(blockEffectType type)
{
    m_effectType = type;
}

blockEffectType QEffectBlockChunk::getEffectType() const
{
    return m_effectType;
}

void QEffectBlockChunk::setParentMediaChunk(QTLMediaChunk *chunk)
{
    m_parentMediaChunk = chunk;
}

QTLMediaChunk *QEffectBlockChunk::getParentMediaChunk() const
{
    return m_parentMediaChunk;
}

void QEffectBlockChunk::setEffectMediaType(int type)
{
    m_effectMediaType = type;
}

int QEffectBlockChunk::getEffectMediaType() const
{
    return m_effectMediaType;
}

qint64 QEffectBlockChunk::startAtEdge(bool head) const
{
    return head || !m_parentMediaChunk
               ? 0
               : m_parentMediaChunk->getBlockDuration() - getBlockDuration();
}

int QEffectBlockChunk::visibleStartAtEdge(const QTimelinePrivate *scale, bool head,
                                          bool pressed) const
{
    if (!m_parentMediaChunk)
        return 0;
    const double start = getPhysicalStartX(scale, pressed);
    if (head)
        return QTimelinePrivate::visiblePixel(start);
    const double blockStart = m_parentMediaChunk->getPhysicalStartX(scale, false);
    const int x = QTimelinePrivate::visiblePixel(blockStart + start) -
                  m_parentMediaChunk->getVisibleStartX(scale, false);
    return std::min(x, int(m_parentMediaChunk->getPhysicalLength(scale, false)) - kShortestRestPx);
}

int QEffectBlockChunk::visibleLengthAtEdge(const QTimelinePrivate *scale, bool pressed) const
{
    if (!m_parentMediaChunk)
        return 0;
    const double end = m_parentMediaChunk->getPhysicalStartX(scale, false) +
                       getPhysicalStartX(scale, pressed) + getPhysicalLength(scale, pressed);
    const int start =
        m_parentMediaChunk->getVisibleStartX(scale, false) + getVisibleStartX(scale, pressed);
    return std::max(QTimelinePrivate::visiblePixel(end) - start, kShortestLengthPx);
}
