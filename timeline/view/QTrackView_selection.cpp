#include "BlockTimes.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaBlockEvent.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"

#include <QMouseEvent>
#include <QScrollBar>

#include <algorithm>
#include <utility>

namespace {

constexpr int kShortestBlockPx = 3;
constexpr int kScrollIntervalMs = 100;

/// Announces at its end that the selection changed, if the number of selected blocks did.
class SelectionWatch
{
public:
    explicit SelectionWatch(QTrackManager *manager)
        : m_manager(manager)
        , m_before(manager->getBlockChunkSelectCount())
    {
    }
    ~SelectionWatch()
    {
        if (m_manager->getBlockChunkSelectCount() != m_before)
            m_manager->checkStateChanged();
    }

private:
    Q_DISABLE_COPY(SelectionWatch)

    QTrackManager *m_manager;
    int m_before;
};

}  // namespace

/// While blocks are dragged in from outside or as copies, the blocks must stay as they are.
bool QTrackView::isEditRefused() const
{
    return m_draggingBlocks ||
           (m_blockOperateMode == OperateCopies && m_blockEvent->isMouseOperating());
}

void QTrackView::selectBlock(QMediaBlockChunk *block, bool select)
{
    if (!block)
        return;
    finishGesture();
    if (select)
        transitionManager()->BridgeChunks()->setCheckAllItem(false);
    else
        m_keyframeFilter->setMediaKeyframeUnSelect(block);
    {
        const SelectionWatch watch(m_trackManager);
        block->SetCheck(select ? kCheckSelected : 0);
    }
    viewport()->update();
}

void QTrackView::selectAllBlock()
{
    if (isEditRefused() || (m_undoManager && m_undoManager->currtCommand()))
        return;
    finishGesture();
    transitionManager()->BridgeChunks()->setCheckAllItem(false);
    resetEffectCheckState();
    {
        const SelectionWatch watch(m_trackManager);
        for (QTrackItemChunk *track : tracksByRow()) {
            if (trackIsEditEnable(track))
                track->setCheckAllItem(true);
        }
    }
    viewport()->update();
}

void QTrackView::deSelectAllBlock()
{
    if (isEditRefused())
        return;
    finishGesture();
    resetEffectCheckState();
    m_keyframeFilter->resetKeyframeCheckState(true);
    {
        const SelectionWatch watch(m_trackManager);
        for (QTrackItemChunk *track : tracksByRow()) {
            if (track->getCheckCount() > 0 && trackIsEditEnable(track))
                track->setCheckAllItem(false);
        }
    }
    viewport()->update();
}

void QTrackView::setlectTrackAllBlockChunk(int row)
{
    QTrackItemChunk *track = trackAtRow(row);
    finishGesture();  // may shift the rows
    if (track) {
        const int before = m_trackManager->getBlockChunkSelectCount();
        clearSelection();
        if (trackIsEditEnable(track))
            track->setCheckAllItem(true);
        // As many blocks as before may be others.
        if (before > 0 || track->getCheckCount() > 0)
            m_trackManager->checkStateChanged();
    }
    viewport()->update();
}

/// Without announcing that blocks are deselected: the caller goes on to select others.
void QTrackView::clearSelection()
{
    finishGesture();
    m_trackManager->trackChunks()->setCheckAllItem(false);
    resetEffectCheckState();
    m_transitionFilter->resetTransCheckState();
    m_keyframeFilter->resetKeyframeCheckState(true);
}

void QTrackView::resetBlockCheckState()
{
    finishGesture();
    {
        const SelectionWatch watch(m_trackManager);
        if (m_trackManager->getBlockChunkSelectCount() > 0)
            m_trackManager->trackChunks()->setCheckAllItem(false);
    }
    m_keyframeFilter->resetKeyframeCheckState(true);
}

void QTrackView::resetEffectCheckState()
{
    finishGesture();
    m_headTailFilter->resetHeadTailCheckState();
}

void QTrackView::resetAllMediaCheckState()
{
    resetEffectCheckState();
    resetBlockCheckState();
    m_transitionFilter->resetTransCheckState();
}

void QTrackView::resetOtherMediaCheckState(MediaTypeChecks kinds)
{
    finishGesture();
    if (kinds.testFlag(CheckBlocks))
        resetBlockCheckState();
    if (kinds.testFlag(CheckHeadTails))
        resetEffectCheckState();
    if (kinds.testFlag(CheckTransitions))
        m_transitionFilter->resetTransCheckState();
}

bool QTrackView::changeBkChunkCheck(QMediaBlockChunk *block, int state)
{
    finishGesture();
    block->SetCheck(state);
    m_trackManager->checkStateChanged();
    if (state == kCheckSelected)
        updataSplitBkState();
    viewport()->update();
    return true;
}

bool QTrackView::checkIsSelectInPlayhead() const
{
    return isAnySelectedAt(playTime(), [](const QMediaBlockChunk &) { return true; });
}

/// `time` lies inside a selected block that passes the test.
bool QTrackView::isAnySelectedAt(qint64 time,
                                 const std::function<bool(const QMediaBlockChunk &)> &test) const
{
    for (const QTrackItemChunk *track : tracksByRow()) {
        if (track->getCheckCount() == 0)
            continue;
        for (const QMediaBlockChunk *block : track->timeIndex().blocksTouching(time, time)) {
            if (isSelected(*block) && spans(*block, time) && test(*block))
                return true;
        }
    }
    return false;
}

void QTrackView::checkSplitEnable(qint64)
{
    updataSplitBkState();
}

void QTrackView::updataSplitBkState()
{
    emit emitIsCanSplit(checkIsSelectInPlayhead());
}

void QTrackView::getCheckList(QList<QMediaBlockChunk *> &list) const
{
    m_trackManager->getBlockChunkSelectList(list, false);
}

bool QTrackView::changedCheckState(const QList<QMediaBlockChunk *> &list) const
{
    if (m_trackManager->getBlockChunkSelectCount() != list.size())
        return true;
    return std::any_of(list.begin(), list.end(),
                       [](const QMediaBlockChunk *block) { return !isSelected(*block); });
}

void QTrackView::getInfoForPoint(const QPoint &position, QTrackItemChunk **track,
                                 QMediaBlockChunk **block) const
{
    const QPoint inside(std::max(position.x(), 0), position.y());
    if (!rect().contains(inside))
        return;
    QTrackItemChunk *found = trackAt(indexAt(inside));
    *block = position.x() >= 0 && found ? m_blockEvent->findMediaBlock(inside) : nullptr;
    if (found && !found->getIsReverseTrack())
        *track = found;
}

std::vector<QMediaBlockChunk *> QTrackView::blocksBetween(const QTrackItemChunk &track, int left,
                                                          int right) const
{
    const QTimelinePrivate *scale = TimelineInfo();
    // Short blocks are drawn longer than they are, and all places are rounded.
    std::vector<QMediaBlockChunk *> blocks = track.timeIndex().blocksTouching(
        scale->PosConvertTime(left - kShortestBlockPx - 1), scale->PosConvertTime(right + 1));
    const auto isOutside = [=](const QMediaBlockChunk *block) {
        const int x = block->getVisibleStartX(scale, false);
        return x > right || x + block->getVisibleLength(scale, false) <= left;
    };
    blocks.erase(std::remove_if(blocks.begin(), blocks.end(), isOutside), blocks.end());
    return blocks;
}

std::vector<QMediaBlockChunk *> QTrackView::blocksInColumn(const QTrackItemChunk &track,
                                                           int x) const
{
    std::vector<QMediaBlockChunk *> blocks = blocksBetween(track, x, x);
    if (blocks.size() > 1) {
        std::stable_sort(blocks.begin(), blocks.end(), [](const auto *a, const auto *b) {
            return std::pair(-a->getBlockStartTime(), a->GetCheck()) <
                   std::pair(-b->getBlockStartTime(), b->GetCheck());
        });
    }
    return blocks;
}

void QTrackView::mousePressFrameSelect(const QMouseEvent &event)
{
    m_rubberBand = RubberBand();
    m_rubberBand.active = true;
    m_rubberBand.start = pressPointAt(event.pos());
}

void QTrackView::endFrameSelect()
{
    if (!m_rubberBand.active)
        return;
    m_rubberBand = RubberBand();
    m_scrollTimer.stop();
    viewport()->update();
}

void QTrackView::mouseFrameSelect(const QMouseEvent &event)
{
    if (event.source() != Qt::MouseEventNotSynthesized)
        return;
    if (!viewport()->rect().contains(event.pos())) {
        if (!m_scrollTimer.isActive())
            m_scrollTimer.start(kScrollIntervalMs, this);
        return;
    }
    m_scrollTimer.stop();
    m_rubberBand.mouse = event.pos();
    if (event.modifiers() == Qt::ControlModifier && !m_ctrlHeld) {
        m_rubberBand.touched.clear();  // from here on it toggles what is selected now
        m_ctrlHeld = true;
    }
    updateFrameSelect();
}

/// Between two points in content coordinates, on the viewport.
QRect QTrackView::getSelectRect(const QPoint &start, const QPoint &end) const
{
    const QPoint topLeft(std::min(start.x(), end.x()), std::min(start.y(), end.y()));
    const QSize size(qAbs(end.x() - start.x()), qAbs(end.y() - start.y()));
    return QRect(topLeft - viewGlobalPos(QPoint()), size);
}

/// The tracks are scrolled or zoomed below the mouse. That takes several changes of the scroll bar,
/// and the ones in between must select nothing.
void QTrackView::updateFrameSelectLater()
{
    if (m_rubberBand.mouse && !std::exchange(m_rubberBand.updateWaits, true))
        QMetaObject::invokeMethod(this, &QTrackView::updateFrameSelect, Qt::QueuedConnection);
}

/// Selects what the band touches and gives back to all other blocks what they had before.
void QTrackView::updateFrameSelect()
{
    m_rubberBand.updateWaits = false;
    if (!m_rubberBand.mouse)
        return;
    m_rubberBand.rect =
        getSelectRect(m_rubberBand.start.point(), viewGlobalPos(*m_rubberBand.mouse));

    bool changed = false;
    const auto select = [&changed](QMediaBlockChunk *block, int state) {
        changed |= block->GetCheck() != state;
        if (block->GetCheck() != state)
            block->SetCheck(state);
    };
    QHash<QMediaBlockChunk *, int> before;
    std::swap(before, m_rubberBand.touched);
    for (QMediaBlockChunk *block : blocksInRubberBand()) {
        const auto old = before.find(block);
        const int state = old == before.end() ? block->GetCheck() : old.value();
        if (old != before.end())
            before.erase(old);
        m_rubberBand.touched.insert(block, state);
        select(block, m_ctrlHeld && state == kCheckSelected ? 0 : kCheckSelected);
    }
    for (auto left = before.cbegin(); left != before.cend(); ++left)
        select(left.key(), left.value());
    if (changed)
        m_trackManager->checkStateChanged();
    viewport()->update();
}

std::vector<QMediaBlockChunk *> QTrackView::blocksInRubberBand() const
{
    const QRect area = m_rubberBand.rect.adjusted(0, 0, 1, 1);
    const int left = area.left() + hScrollValue();
    std::vector<QMediaBlockChunk *> blocks;
    const int rows = model() ? model()->rowCount() : 0;
    for (int row = 0; row < rows; ++row) {
        const int top = rowViewportPosition(row);
        const QTrackItemChunk *track = trackAtRow(row);
        if (top > area.bottom() || top + rowHeight(row) <= area.top() || !trackIsEditEnable(track))
            continue;
        const auto found = blocksBetween(*track, left, left + area.width() - 1);
        blocks.insert(blocks.end(), found.begin(), found.end());
    }
    return blocks;
}

/// Scrolls while the mouse is outside, the faster the further away it is.
void QTrackView::scrollFrameSelect()
{
    const QPoint mouse = viewport()->mapFromGlobal(QCursor::pos());
    const int width = viewport()->width() - 1;
    const int height = viewport()->height() - 1;
    const int overX = std::max(mouse.x(), width - mouse.x()) - width - 1;
    const int overY = std::max(mouse.y(), height - mouse.y()) - height - 1;
    if (overX < 0 && overY < 0) {
        m_scrollTimer.stop();
    } else {
        const int distance = std::max(7, std::max(overX, overY));
        m_scrollTimer.start(4900 / (distance * distance), this);
    }
    const auto step = [](QScrollBar *bar, bool back) {
        bar->triggerAction(back ? QAbstractSlider::SliderSingleStepSub
                                : QAbstractSlider::SliderSingleStepAdd);
    };
    if (overY > 0)
        step(verticalScrollBar(), mouse.y() < height / 2);
    if (overX > 0 && m_hScrollBar)
        step(m_hScrollBar, mouse.x() < width / 2);
    m_rubberBand.mouse = mouse;
    updateFrameSelectLater();
}
