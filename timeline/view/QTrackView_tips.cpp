#include "PlainText.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLMediaBlockEvent.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"

#include <QToolTip>

namespace {

constexpr int kToolTipDelayMs = 200;
constexpr int kToolTipTimeMs = 4000;

/// Effects know their place in the block, not that on the timeline.
qint64 startOnTimeline(const QTLMediaChunk &chunk)
{
    const QEffectBlockChunk *effect = nullptr;
    if (chunk.getMediaType() == MediaHeadTail) {
        effect = dynamic_cast<const QEffectBlockChunk *>(&chunk);
    } else if (chunk.getMediaType() == MediaTransition) {
        const auto *bridge = dynamic_cast<const QTransitionBridgeChunk *>(&chunk);
        effect = bridge ? bridge->getTransitionNote(true, false) : nullptr;
        if (bridge && !effect)
            effect = bridge->getTransitionNote(false, false);
    } else {
        return chunk.getBlockStartTime();
    }
    const QTLMediaChunk *block = effect ? effect->getParentMediaChunk() : nullptr;
    return block ? block->getBlockStartTime() + effect->getBlockStartTime() : 0;
}

}  // namespace

void QTrackView::updateToolTipChunk(const QPoint &position)
{
    constexpr int kBody = 3;
    QTrackItemChunk *track = nullptr;
    QMediaBlockChunk *block = nullptr;
    QEffectHeadTailChunk *effect = nullptr;
    QTLMediaChunk *hit = nullptr;
    if (m_blockEvent->mouseBlockDown(position, &track, &block, &effect) == kBody)
        hit = effect ? static_cast<QTLMediaChunk *>(effect) : block;
    setToolTipChunk(hit);
}

void QTrackView::setToolTipChunk(QTLMediaChunk *chunk)
{
    if (chunk == m_toolTipChunk)
        return;
    m_toolTipChunk = chunk;
    if (!chunk) {
        m_toolTipTimer.stop();
        QToolTip::hideText();
    } else if (m_showToolTip) {
        m_toolTipTimer.start(kToolTipDelayMs, this);
    }
}

void QTrackView::showToolTip()
{
    if (!m_toolTipChunk)
        return;
    // Subtitles may hold tags.
    QToolTip::showText(QCursor::pos(), PlainText::inToolTip(toolTipText(*m_toolTipChunk)),
                       viewport(), QRect(), kToolTipTimeMs);
}

QString QTrackView::toolTipText(QTLMediaChunk &chunk) const
{
    // The callbacks know blocks only, not the effects on them.
    auto *block = dynamic_cast<QMediaBlockChunk *>(&chunk);
    if (block && m_toolTipText)
        return m_toolTipText(block);
    const QString type = block && m_mediaTypeText
                             ? m_mediaTypeText(block)
                             : QTLMediaBlockEvent::getTypeString(chunk.getMediaType());
    const QString line = QStringLiteral("%1%2\n");
    return line.arg(tr("Name: "), QString::fromStdString(chunk.GetTitle())) +
           line.arg(tr("Start Time: "),
                    QTimelinePrivate::timeConvertSting(startOnTimeline(chunk))) +
           line.arg(tr("Duration: "),
                    QTimelinePrivate::timeConvertSting(chunk.getBlockDuration())) +
           QStringLiteral("%1%2").arg(tr("Media Type: "), type);
}

void QTrackView::showBlockTip(bool show, const QPoint &position, const QString &text)
{
    m_blockEvent->showBlockTip(show, position, text);
}

void QTrackView::setResizeTipEnable(bool enable)
{
    m_blockEvent->setResizeTipEnable(enable);
}

bool QTrackView::getResizeTipEnable() const
{
    return m_blockEvent->getResizeTipEnable();
}

QBlockTipsWgt *QTrackView::blockResizeTipsWgt() const
{
    return m_blockEvent->blockResizeTipsWgt();
}
