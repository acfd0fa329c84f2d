// The mouse on volume lines and fade handles.
#include "QTLAudioEventFilter.h"

#include "QTLAudioController.h"
#include "QTLAudioDelegate.h"
#include "QTimelinePrivate.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLChangeFadeOutCommand.h"
#include "VXTLChangeVolumeCommand.h"

#include <QMouseEvent>
#include <QScrollBar>

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int kHandleReachPx = 5;  // at least, to both sides of a fade handle
constexpr int kLineReachPx = 2;
constexpr int kTipOffsetPx = 5;
constexpr double kFullVolumePercent = 200;

qint64 fadeOf(QMediaBlockChunk *block, bool fadeIn, bool pressed = false)
{
    const QTLAudioController *audio = block->getAudioController();
    return fadeIn ? audio->getFadeInTime(pressed) : audio->getFadeOutTime(pressed);
}

}  // namespace

void QTLAudioEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    mouseLeave();
}

void QTLAudioEventFilter::mouseLeave()
{
    highlightVolumeOf(nullptr);
    showFadeHandlesOf(nullptr);
}

void QTLAudioEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (final && block == m_activeVolumeBlock)
        highlightVolumeOf(nullptr);
    if (final && block == m_fadeShowBlock)
        showFadeHandlesOf(nullptr);
}

QMediaBlockChunk *QTLAudioEventFilter::soundBlockAt(const QPoint &position) const
{
    if (!isSoundDrawn())
        return nullptr;
    for (const BlockPlace &place : blocksAt(position)) {
        if (place.block->getHaveAudioEnable())
            return place.block;
    }
    return nullptr;
}

QMediaBlockChunk *QTLAudioEventFilter::mouseMoveShowAudioBtn(QMouseEvent *event) const
{
    return soundBlockAt(event->pos());
}

QTLAudioEventFilter::Grip QTLAudioEventFilter::gripAt(const QPoint &position, bool withFades) const
{
    QMediaBlockChunk *block = soundBlockAt(position);
    if (!block)
        return {};
    const QRect area = getAudioRect(drawRect(trackView()->indexAt(position)), block);
    if (const Grip fade = withFades ? fadeGripAt(position, block, area) : Grip(); fade.block)
        return fade;
    const QRect volumeArea = audioDelegate()->audioVolumeRect(area);
    const int span = volumeSpan(volumeArea);
    const int lineTop =
        volumeArea.top() + span - int(block->getAudioController()->getAudioVolume(false) * span);
    const int offset = position.y() - lineTop;
    const int lineWidth = audioDelegate()->audioDrawAttribute().volumeLineWidth;
    if (offset <= -kLineReachPx || offset > lineWidth + kLineReachPx)
        return {};
    return {Handle::Volume, block, offset};
}

QTLAudioEventFilter::Grip QTLAudioEventFilter::fadeGripAt(const QPoint &position,
                                                          QMediaBlockChunk *block,
                                                          const QRect &area) const
{
    const int depth = position.y() - area.top();
    if (depth <= 0 || depth > audioDelegate()->fadeBtnHeight() + 1)
        return {};
    const int reach = std::max(kHandleReachPx, audioDelegate()->fadeBtnWidth() / 2);
    const int fromIn = position.x() - fadeHandleX(block, area, true);
    const int fromOut = position.x() - fadeHandleX(block, area, false);
    // By their outer ends, so that both can be taken where they lie on one another.
    const bool fadeIn = std::abs(fromIn + reach) < std::abs(fromOut - reach);
    const int offset = fadeIn ? fromIn : fromOut;
    if (std::abs(offset) > reach)
        return {};
    return {fadeIn ? Handle::FadeIn : Handle::FadeOut, block, offset};
}

int QTLAudioEventFilter::fadeHandleX(QMediaBlockChunk *block, const QRect &area, bool fadeIn) const
{
    const int length = TimelineInfo()->timeConvertVisiblePos(fadeOf(block, fadeIn));
    return fadeIn ? area.left() + length : area.right() + 1 - length;
}

/// The way of the line from silence to the full volume, in pixels.
int QTLAudioEventFilter::volumeSpan(const QRect &volumeArea) const
{
    return volumeArea.bottom() - volumeArea.top() -
           audioDelegate()->audioDrawAttribute().volumeLineWidth;
}

bool QTLAudioEventFilter::fineOpearteChunk(const QPoint &position, QMediaBlockChunk **volumeBlock,
                                           QMediaBlockChunk **fadeBlock, bool &fadeInSide,
                                           QRect &rect) const
{
    const Grip grip = gripAt(position, fadeBlock != nullptr);
    if (!grip.block)
        return false;
    rect = getAudioRect(drawRect(trackView()->indexAt(position)), grip.block);
    if (grip.handle == Handle::Volume) {
        *volumeBlock = grip.block;
        rect = audioDelegate()->audioVolumeRect(rect);
    } else {
        *fadeBlock = grip.block;
        fadeInSide = grip.handle == Handle::FadeIn;
    }
    return true;
}

bool QTLAudioEventFilter::mousePress(QMouseEvent *event)
{
    const Grip grip = gripAt(event->pos(), true);
    if (!grip.block)
        return false;
    beginGesture();
    m_grip = grip;
    m_pressIndex = trackView()->indexAt(event->pos());
    m_pointer = event->pos();
    grip.block->getAudioController()->savePressValue();
    if (grip.handle == Handle::Volume)
        setCursor(Qt::ClosedHandCursor);
    showAudioOperateTipsInfo();
    return true;
}

Qt::Orientations QTLAudioEventFilter::dragDirections() const
{
    return m_grip.handle == Handle::Volume ? Qt::Vertical : Qt::Horizontal;
}

bool QTLAudioEventFilter::mouseMove(QMouseEvent *event)
{
    if (!isInGesture())
        return event->buttons() == Qt::NoButton && hover(event);
    m_pointer = event->pos();
    // Not that of the press: the wheel may have scrolled since.
    const QRect area = getAudioRect(drawRect(m_pressIndex), m_grip.block);
    if (m_grip.handle == Handle::Volume)
        dragVolume(audioDelegate()->audioVolumeRect(area));
    else
        dragFade(area);
    showAudioOperateTipsInfo();
    return true;
}

bool QTLAudioEventFilter::mouseRelease(QMouseEvent *event)
{
    if (!isInGesture())
        return false;
    finishGesture();
    endGesture();
    QMediaBlockChunk *onLine = gripAt(event->pos(), false).block;
    highlightVolumeOf(onLine);
    if (onLine)
        setCursor(Qt::OpenHandCursor);
    return true;
}

void QTLAudioEventFilter::dragVolume(const QRect &volumeArea)
{
    const int span = volumeSpan(volumeArea);
    if (span <= 0)
        return;
    const int height = volumeArea.top() + span - (m_pointer.y() - m_grip.offset);
    setMediaVolume(m_grip.block, double(std::clamp(height, 0, span)) / span, true);
}

void QTLAudioEventFilter::dragFade(const QRect &area)
{
    QMediaBlockChunk *block = m_grip.block;
    const bool fadeIn = m_grip.handle == Handle::FadeIn;
    const int x = m_pointer.x() - m_grip.offset;
    const int otherX = fadeHandleX(block, area, !fadeIn);
    const int lengthPx = fadeIn
                             ? std::min(x, trackView()->viewHScrollBar()->pageStep()) - area.left()
                             : area.right() + 1 - std::max(x, 0);
    // A change of speed can leave the other fade longer than the block.
    const qint64 longest = std::max<qint64>(block->getBlockDuration() - fadeOf(block, !fadeIn), 0);
    const bool meetsOther = fadeIn ? x > otherX : x < otherX;
    qint64 length = fadeOf(block, fadeIn, true);
    if (lengthPx != TimelineInfo()->timeConvertVisiblePos(length))  // else nothing has moved
        length = meetsOther
                     ? longest
                     : std::clamp<qint64>(TimelineInfo()->PosConvertTime(lengthPx), 0, longest);
    if (fadeIn)
        setMediaFadeInTime(block, length, true);
    else
        setMediaFadeOutTime(block, length, true);
}

bool QTLAudioEventFilter::hover(QMouseEvent *event)
{
    showFadeHandlesOf(mouseMoveShowAudioBtn(event));
    const Grip grip = m_fadeShowBlock ? gripAt(event->pos(), true) : Grip();
    const bool onLine = grip.handle == Handle::Volume;
    highlightVolumeOf(onLine ? grip.block : nullptr);
    // Fade handles lie at the ends of blocks, where the view has a cursor of its own.
    if (grip.block)
        setCursor(onLine ? Qt::OpenHandCursor : Qt::ArrowCursor);
    else
        unsetCursor();
    return grip.block != nullptr;
}

void QTLAudioEventFilter::highlightVolumeOf(QMediaBlockChunk *block)
{
    if (block == m_activeVolumeBlock)
        return;
    setVolumeActive(m_activeVolumeBlock, false);
    setVolumeActive(block, true);
    m_activeVolumeBlock = block;
    repaint();
}

void QTLAudioEventFilter::showFadeHandlesOf(QMediaBlockChunk *block)
{
    if (block == m_fadeShowBlock)
        return;
    if (m_fadeShowBlock)
        m_fadeShowBlock->getAudioController()->setFadeShow(false);
    if (block)
        block->getAudioController()->setFadeShow(true);
    m_fadeShowBlock = block;
    repaint();
}

void QTLAudioEventFilter::showAudioOperateTipsInfo()
{
    QMediaBlockChunk *block = m_grip.block;
    if (!block || !m_pressIndex.isValid() || !trackView()->getResizeTipEnable())
        return;
    const QRect row = trackView()->visualRect(m_pressIndex);
    const QRect area = getAudioRect(row, block);
    if (m_grip.handle == Handle::Volume) {
        const int x = std::clamp(m_pointer.x(), area.left(), area.right() + 1);
        const int y = std::max(audioDelegate()->audioVolumeRect(area).top(),
                               std::min(m_pointer.y(), row.bottom()));
        const int percent =
            int(block->getAudioController()->getAudioVolume(false) * kFullVolumePercent);
        showTipAt({x == m_pointer.x() ? x + kTipOffsetPx : x, y + kTipOffsetPx},
                  QStringLiteral("%1%2%").arg(tr("Volume: "), QString::number(percent)));
        return;
    }
    const bool fadeIn = m_grip.handle == Handle::FadeIn;
    const QPoint belowHandle(fadeHandleX(block, area, fadeIn),
                             area.top() + 1 + audioDelegate()->fadeBtnHeight());
    showTipAt(
        belowHandle + QPoint(kTipOffsetPx, kTipOffsetPx),
        QStringLiteral("%1%2").arg(fadeIn ? tr("Fade In: ") : tr("Fade Out: "),
                                   QTimelinePrivate::timeConvertSting(fadeOf(block, fadeIn))));
}

void QTLAudioEventFilter::finishGesture()
{
    QMediaBlockChunk *block = m_grip.block;
    if (m_grip.handle == Handle::Volume) {
        const double before = block->getAudioController()->getAudioVolume(true);
        const double after = block->getAudioController()->getAudioVolume(false);
        if (QTimelinePrivate::equalDouble(before, after))
            return;
        const UndoBracket bracket(undoManager(), QStringLiteral("change volume mouse release"));
        pushCommand<VXTLChangeVolumeCommand>(undoManager(), timelineWgt(), block, before, after);
        return;
    }
    const bool fadeIn = m_grip.handle == Handle::FadeIn;
    const qint64 before = fadeOf(block, fadeIn, true);
    const qint64 after = fadeOf(block, fadeIn);
    if (before == after)
        return;
    const UndoBracket bracket(undoManager(), fadeIn
                                                 ? QStringLiteral("change InTime mouse release")
                                                 : QStringLiteral("change OutTime mouse release"));
    if (fadeIn)
        pushCommand<VXTLChangeFadeInCommand>(undoManager(), timelineWgt(), block, before, after);
    else
        pushCommand<VXTLChangeFadeOutCommand>(undoManager(), timelineWgt(), block, before, after);
}

void QTLAudioEventFilter::forgetGesture()
{
    m_grip = Grip();
    m_pressIndex = QModelIndex();
}
