#include "QTrackView.h"

#include "QBaseDetailsModel.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioEventFilter.h"
#include "QTLCutBtnDrawWgt.h"
#include "QTLCutEventFilter.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaBlockEvent.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLMotionEventFilter.h"
#include "QTLMotionManager.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTimelinePrivate.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackSortModel.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"

#include <QHeaderView>
#include <QScrollBar>

#include <algorithm>
#include <utility>

QTrackView::QTrackView(QWidget *parent)
    : QTableView(parent)
    , m_blockEvent(new QTLMediaBlockEvent(this))
{
    InitView();
    InitFilters();
}

QTrackView::~QTrackView()
{
    forgetDrag();
    // Qt still tells the viewport that the pointer has left while it destroys it.
    for (QTLBaseTrackViewEventFilter *filter : filters())
        viewport()->removeEventFilter(filter);
}

void QTrackView::InitView()
{
    setBackgroundColor(QColor(21, 25, 28));
    setAcceptDrops(true);
    setMouseTracking(true);
    setFrameStyle(QFrame::NoFrame);
    setSortingEnabled(true);
    verticalHeader()->hide();
    horizontalHeader()->hide();
    // The time axis is scrolled by a bar of the timeline widget and by the painters.
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    horizontalHeader()->setStretchLastSection(true);
    setSelectionBehavior(QAbstractItemView::SelectRows);
    setSelectionMode(QAbstractItemView::ExtendedSelection);
    setAutoScroll(false);
    setContextMenuPolicy(Qt::CustomContextMenu);
    verticalHeader()->setMinimumSectionSize(0);
    setVerticalScrollMode(QAbstractItemView::ScrollPerPixel);
    setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
}

void QTrackView::InitFilters()
{
    // The one installed last sees events first.
    m_headTailFilter = new QTLHeadTailEventFilter(this);
    m_speedRateFilter = new QTLSpeedRateEventFilter(this);
    m_audioFilter = new QTLAudioEventFilter(this);
    m_motionFilter = new QTLMotionEventFilter(this);
    m_keyframeFilter = new QTLKeyframeEventFilter(this);
    m_transitionFilter = new QTLTransitionEventFilter(this);
    m_mediaSignFilter = new QTLMediaSignEventFilter(this);
    m_cutFilter = new QTLCutEventFilter(this);

    // A tool tip may wait for a bridge that is deleted now.
    connect(transitionManager(), &QTLTransitionManager::emitDeleteBridge, this,
            [this] { setToolTipChunk(nullptr); });
}

std::array<QTLBaseTrackViewEventFilter *, 8> QTrackView::filters() const
{
    return {m_headTailFilter, m_speedRateFilter,  m_audioFilter,     m_motionFilter,
            m_keyframeFilter, m_transitionFilter, m_mediaSignFilter, m_cutFilter};
}

void QTrackView::setTrackModel(QTrackModel *model)
{
    m_trackModel = model;
}

void QTrackView::setTrackSortModel(QTrackSortModel *model)
{
    m_sortModel = model;
}

void QTrackView::setTrackHeaderView(QTrackHeaderView *header)
{
    if (!header || header == m_headerView)
        return;
    m_headerView = header;
    if (!header->model()) {
        header->setModel(model());
        if (selectionMode() != QAbstractItemView::NoSelection)
            header->setSelectionModel(selectionModel());
    }
    // The rows of the table follow its own hidden header, and that follows the visible one.
    QHeaderView *rows = verticalHeader();
    connect(header, &QHeaderView::sectionResized, this, &QTrackView::sectionResizedItem);
    connect(header, &QHeaderView::sectionMoved, rows, &QHeaderView::sectionMoved);
    connect(header, &QHeaderView::sectionCountChanged, rows, &QHeaderView::sectionCountChanged);
    connect(header, &QHeaderView::sectionPressed, rows, &QHeaderView::sectionPressed);
    connect(header, &QHeaderView::geometriesChanged, rows, &QHeaderView::geometriesChanged);
}

void QTrackView::setTrackDelegate(QTrackDelegate *delegate)
{
    m_trackDelegate = delegate;
}

void QTrackView::setNearLineDelegate(QAuxiliaryLineDelegate *overlay)
{
    m_nearLines = overlay;
}

void QTrackView::setPlayControl(QTLPlayControl *playControl)
{
    m_playControl = playControl;
    if (!playControl)
        return;
    connect(playControl, &QTLPlayControl::emitPlayTimeChange, this, &QTrackView::checkSplitEnable);
    connect(playControl, &QTLPlayControl::emitPlayTimeChange, m_keyframeFilter,
            &QTLKeyframeEventFilter::playTimeChanged);
    if (QTLCutBtnDrawWgt *button = m_cutFilter->cutBtnWgt())
        button->setPlayControl(playControl);
}

void QTrackView::setTimeSignView(QTimeSignView *signs)
{
    m_timeSigns = signs;
}

void QTrackView::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
    headTailManager()->setUndoManager(manager);
    headTailManager()->setTimelineWgt(timelineWgt());
    transitionManager()->setUndoManager(manager);
    transitionManager()->setTimelineWgt(timelineWgt());
    motionManager()->setUndoManager(manager);
    motionManager()->setTimelineWgt(timelineWgt());
}

void QTrackView::setTrackManager(QTrackManager *manager)
{
    m_trackManager = manager;
    m_blockEvent->setTrackManager(manager);
    manager->setTransitionMgr(transitionManager());
    manager->setMotionMgr(motionManager());
    manager->setHiddenTracksEditable(m_trackOperateMode == EditAllTracks);
    connect(manager, &QTrackManager::emitDeletedBlock, this, &QTrackView::blockChunkDeleted);
    connect(manager, &QTrackManager::emitDeleteAllTrack, transitionManager(),
            &QTLTransitionManager::releaseAllTransition);
    connect(manager, &QTrackManager::emitBatchFinished, this, &QTrackView::finishBatch);
    connect(manager, &QTrackManager::emitBlockOperatedChange, m_speedRateFilter,
            &QTLSpeedRateEventFilter::mediaOperatedTrimChange);
    connect(manager, &QTrackManager::emitBlockOperatedChange, m_headTailFilter,
            &QTLHeadTailEventFilter::mediaOperatedTrimChange);
    connect(manager, &QTrackManager::emitBlockSelectChange, this, &QTrackView::updataSplitBkState);
    connect(manager, &QTrackManager::emitBlockSelectChange, m_speedRateFilter,
            &QTLSpeedRateEventFilter::mediaBlockSelectChange);
    connect(manager, &QTrackManager::emitBlockSelectChange, m_keyframeFilter,
            &QTLKeyframeEventFilter::mediaBlockSelectChange);
    connect(manager, &QTrackManager::emitBlockSelectChange, m_cutFilter,
            &QTLCutEventFilter::mediaBlockSelectChange);
    connect(headTailManager(), &QTLHeadTailManager::emitDeleteHeadTail, this,
            &QTrackView::headTailChunkDeleted);
}

void QTrackView::setViewHScrollBar(QScrollBar *scrollBar)
{
    m_hScrollBar = scrollBar;
    if (scrollBar)
        connect(scrollBar, &QScrollBar::valueChanged, this, &QTrackView::horizontalValueChange);
}

QVXTimeLineWgt *QTrackView::timelineWgt() const
{
    return static_cast<QVXTimeLineWgt *>(parentWidget());
}

QVXTLUndoManager *QTrackView::undoManager() const
{
    return m_undoManager;
}

QTrackManager *QTrackView::trackManager() const
{
    return m_trackManager;
}

QTimelinePrivate *QTrackView::TimelineInfo() const
{
    return timelineWgt()->TimelineInfo();
}

qint64 QTrackView::fixedTimeLenght() const
{
    return TimelineInfo()->fixedTimeLength();
}

QTLTransitionManager *QTrackView::transitionManager() const
{
    return m_transitionFilter->transitionManager();
}

QTLMotionManager *QTrackView::motionManager() const
{
    return m_motionFilter->motionManager();
}

QTLHeadTailManager *QTrackView::headTailManager() const
{
    return m_headTailFilter->headTailManager();
}

void QTrackView::setTrackOperateMode(TrackOperateMode mode)
{
    m_trackOperateMode = mode;
    if (m_trackManager)
        m_trackManager->setHiddenTracksEditable(mode == EditAllTracks);
}

bool QTrackView::getIsOperating() const
{
    return m_operating || m_dragInView || m_dragInHeader ||
           (m_undoManager && m_undoManager->hasGesture());
}

bool QTrackView::isHeldByMouse() const
{
    return m_rubberBand.active || (m_undoManager && m_undoManager->hasGesture());
}

/// Before an edit or a change of the selection.
void QTrackView::finishGesture()
{
    if (m_undoManager)
        m_undoManager->finishGesture();
}

bool QTrackView::moveAutoResizeEnabled() const
{
    return m_moveAutoResize && fixedTimeLenght() == 0;
}

void QTrackView::setBackgroundColor(const QColor &color)
{
    m_backgroundColor = color;
    setStyleSheet(QStringLiteral("QTableView{background:%1;}").arg(color.name()));
}

void QTrackView::setFrameSelectColor(const QColor &fill, const QColor &border)
{
    m_frameFillColor = fill;
    m_frameBorderColor = border;
}

bool QTrackView::trackIsEditEnable(const QTrackItemChunk *track) const
{
    return track && !track->trackIsLocked() &&
           (track->trackIsVisible() || m_trackOperateMode == EditAllTracks);
}

QTrackItemChunk *QTrackView::trackAtRow(int row) const
{
    return model() ? trackAt(model()->index(row, 0)) : nullptr;
}

QTrackItemChunk *QTrackView::trackAt(const QModelIndex &index)
{
    return static_cast<QTrackItemChunk *>(QBaseDetailsModel::chunkOf(index));
}

std::vector<QTrackItemChunk *> QTrackView::tracksByRow() const
{
    std::vector<QTrackItemChunk *> tracks;
    const int rows = model() ? model()->rowCount() : 0;
    for (int row = 0; row < rows; ++row) {
        if (QTrackItemChunk *track = trackAtRow(row))
            tracks.push_back(track);
    }
    return tracks;
}

int QTrackView::getTrackRow(const QPoint &position) const
{
    return indexAt(position).row();
}

int QTrackView::getTrackSourceRow(const QPoint &position) const
{
    return m_sortModel ? m_sortModel->mapToSource(indexAt(position)).row() : -1;
}

bool QTrackView::getIsReverse() const
{
    return timelineWgt()->getIsReverse();
}

int QTrackView::hScrollValue() const
{
    return m_hScrollBar ? m_hScrollBar->value() : 0;
}

QPoint QTrackView::viewGlobalPos(const QPoint &position) const
{
    return position + QPoint(hScrollValue(), verticalScrollBar()->value());
}

PressPoint QTrackView::pressPointAt(const QPoint &position) const
{
    return {TimelineInfo(), viewGlobalPos(position)};
}

bool QTrackView::mouseInView(const QWidget *widget, const QMargins &margins) const
{
    if (!widget)
        return false;
    const QRect area = widget->geometry().adjusted(margins.left(), margins.top(), margins.right(),
                                                   margins.bottom());
    return area.contains(timelineWgt()->mapFromGlobal(QCursor::pos()));
}

qint64 QTrackView::playTime() const
{
    return m_playControl ? m_playControl->playTime() : 0;
}

void QTrackView::refreshEmptyTrack()
{
    timelineWgt()->refreshEmptyTrack();
}

void QTrackView::refreshMaxPlayTime()
{
    m_trackManager->updateMaxTime(-1);
}

void QTrackView::reRefresh()
{
    endFrameSelect();
    forgetDrag();
    setToolTipChunk(nullptr);
    m_nearPositions.clear();
    m_operating = false;
    m_blockEvent->reRefresh();
    for (QTLBaseTrackViewEventFilter *filter : filters())
        filter->reRefresh();
}

void QTrackView::blockChunkDeleted(QMediaBlockChunk *block, bool bDelete)
{
    if (!block || !bDelete)
        return;
    setToolTipChunk(nullptr);  // it may wait for an effect of the block, too
    m_rubberBand.touched.remove(block);
    m_dragBlocks.erase(std::remove(m_dragBlocks.begin(), m_dragBlocks.end(), block),
                       m_dragBlocks.end());
    m_blockEvent->mediaDeleted(block);
    for (QTLBaseTrackViewEventFilter *filter : filters())
        filter->deletedBlockChunk(block, true);
}

void QTrackView::headTailChunkDeleted(QEffectHeadTailChunk *chunk)
{
    setToolTipChunk(nullptr);
    m_blockEvent->headTailMediaDeleted(chunk);
}

/// A combined change of many blocks is over: what grows with their number is done once now.
void QTrackView::finishBatch()
{
    if (std::exchange(m_resizeWaits, false))
        resizeMaxWidth();
}
