#include "QGestureSubject.h"

#include "OverlayUpdate.h"
#include "QBaseUndoCommands.h"
#include "QGestrueUndoCommans.h"
#include "QTLPlayControl.h"
#include "QTLPlayManager.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "QVeAnyUtiliy.h"
#include "SubtitleBlock.h"
#include "TimelineBatch.h"
#include "TreeRange.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace {

constexpr int kRefreshDelayMs = 30;

/// Knows how far lines make way for each other. The boxes of the property panel need it, too.
QPointer<QTLPlayManager> s_playManager;

OrvOverlay *overlayOf(const QMediaBlockChunk &block)
{
    return static_cast<OrvOverlay *>(block.getWatermarkObject());
}

double shiftOf(const QMediaBlockChunk &block)
{
    double shift = 0;
    if (s_playManager)
        OrvOverlayGetShift(asPlayer(s_playManager->playObject()), overlayOf(block), &shift);
    return shift;
}

bool isSameSize(const QSizeF &a, const QSizeF &b)
{
    return QVeAnyUtiliy::equalDouble(a.width(), b.width()) &&
           QVeAnyUtiliy::equalDouble(a.height(), b.height());
}

bool isSamePlace(const QPointF &a, const QPointF &b)
{
    return QVeAnyUtiliy::equalDouble(a.x(), b.x()) && QVeAnyUtiliy::equalDouble(a.y(), b.y());
}

bool showsAt(const QMediaBlockChunk &block, qint64 time)
{
    const qint64 start = block.getPlayStartTime();
    return start <= time && time < start + block.getPlayDuration();
}

/// Whether the resize from one span to the other has left the end where it was, not the begin. The
/// box may have been dragged through itself.
bool isEndFixed(double begin, double end, double oldBegin, double oldEnd)
{
    const auto distance = [=](double place) {
        return std::min(std::abs(place - oldBegin), std::abs(place - oldEnd));
    };
    return distance(end) < distance(begin);
}

}  // namespace

QGestureSubject::QGestureSubject(QObject *parent)
    : QBaseGestureSubject(parent)
    , m_held([this] {
        endUpdataItem();
        emit emitGestureInterrupted();
    })
{
    m_refreshTimer.setSingleShot(true);
    m_refreshTimer.setInterval(kRefreshDelayMs);
    connect(&m_refreshTimer, &QTimer::timeout, this, &QGestureSubject::refreshShownBoxes);
}

void QGestureSubject::setPlayManager(QTLPlayManager *manager)
{
    if (!manager || manager == m_playManager)
        return;
    m_playManager = manager;
    s_playManager = manager;
    connect(manager, &QTLPlayManager::emitMediaFormatInfoChange, this,
            &QBaseGestureSubject::emitResolutionChange);
    connect(manager, &QTLPlayManager::emitOverlayChange, &m_refreshTimer,
            qOverload<>(&QTimer::start));
}

void QGestureSubject::setTimeline(QVXTimeLineWgt *timeline)
{
    if (!timeline || timeline == m_timeline)
        return;
    m_timeline = timeline;
    const QTrackManager *tracks = timeline->trackManager(false);
    connect(tracks, &QTrackManager::emitBlockSelectChange, this,
            &QGestureSubject::blockSelectChange);
    connect(tracks, &QTrackManager::emitDeletedBlock, this, &QGestureSubject::blockDeleted);
    connect(tracks, &QTrackManager::emitDeleteAllTrack, this, &QGestureSubject::forgetBlocks);

    const auto refreshLater = [this] {
        m_refreshTimer.start();
    };
    connect(tracks, &QTrackManager::emitBlockOperatedChange, this, refreshLater);
    connect(tracks, &QTrackManager::emitTrackVisible, this, refreshLater);
    connect(timeline->playControl(), &QTLPlayControl::emitPlayTimeChange, this, refreshLater);
}

void QGestureSubject::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
}

QVXTimeLineWgt *QGestureSubject::timelineWgt() const
{
    return m_timeline;
}

// ---- Boxes

bool QGestureSubject::getGestureInfo(GestureItem &item, QMediaBlockChunk *block)
{
    const QBaseSubtitleInfo *line = subtitleLine(block);
    if (!line)
        return false;
    const double shift = line->useAlignment ? shiftOf(*block) : 0;
    item.rect = {line->posX, line->posY + shift, line->measuredWidth, line->measuredHeight};
    item.scaleX = line->scaleX;
    item.scaleY = line->scaleY;
    item.block = block;
    item.sizeCheck = true;
    item.rotateEnable = false;
    item.cornerOnly = true;
    return true;
}

int QGestureSubject::getVideoWidth()
{
    return m_playManager ? m_playManager->getMediaFormatInfo().width : 0;
}

int QGestureSubject::getVideoHeight()
{
    return m_playManager ? m_playManager->getMediaFormatInfo().height : 0;
}

template <class Wanted>
bool QGestureSubject::collectItems(QList<GestureItem> &list, Wanted isWanted) const
{
    if (!m_timeline)
        return false;
    const QTrackView *view = m_timeline->trackViewView();
    for (int row = 0; row < m_timeline->trackItemCount(); ++row) {
        const QTrackItemChunk *track = view->trackAtRow(row);
        if (!view->trackIsEditEnable(track))
            continue;
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            GestureItem item;
            if (isWanted(*block) && getGestureInfo(item, block))
                list << item;
        }
    }
    return true;
}

bool QGestureSubject::getPlayTimeItem(QList<GestureItem> &list)
{
    const qint64 time = m_timeline ? m_timeline->playControl()->playTime() : 0;
    return collectItems(list,
                        [time](const QMediaBlockChunk &block) { return showsAt(block, time); });
}

bool QGestureSubject::getAllItem(QList<GestureItem> &list)
{
    return collectItems(list, [](const QMediaBlockChunk &) { return true; });
}

QList<QMediaBlockChunk *> QGestureSubject::selectedBlocks() const
{
    QList<QMediaBlockChunk *> blocks;
    if (m_timeline)
        m_timeline->trackManager(false)->getBlockChunkSelectList(blocks, false);
    return blocks;
}

void QGestureSubject::blockSelectChange()
{
    if (!m_timeline)
        return;
    const QList<QMediaBlockChunk *> blocks = selectedBlocks();
    QList<GestureItem> items;
    for (auto block = blocks.rbegin(); block != blocks.rend(); ++block) {
        GestureItem item;
        if (getGestureInfo(item, *block))
            items << item;
    }
    emit emitItemSelectChanged(items);
}

void QGestureSubject::refreshShownBoxes()
{
    const qint64 time = m_timeline ? m_timeline->playControl()->playTime() : 0;
    for (QMediaBlockChunk *block : selectedBlocks()) {
        GestureItem item;
        if (showsAt(*block, time) && getGestureInfo(item, block))
            emit emitUptateItemGeometry(item);
    }
}

/// The address may be that of a deleted block.
bool QGestureSubject::isEditable(const QMediaBlockChunk *block) const
{
    if (!m_timeline || !block)
        return false;
    for (const QTrackItemChunk *track : tracksOf(*m_timeline->trackManager(false)->trackChunks())) {
        for (const QMediaBlockChunk *candidate : blocksOf(*track)) {
            if (candidate == block)
                return m_timeline->trackViewView()->trackIsEditEnable(track);
        }
    }
    return false;
}

void QGestureSubject::blockDeleted(QMediaBlockChunk *block, bool forGood)
{
    if (forGood && block == m_pressItem.block)
        endUpdataItem();
    m_refreshTimer.start();
}

/// All blocks were deleted at once.
void QGestureSubject::forgetBlocks()
{
    endUpdataItem();
    emit emitItemSelectChanged({});
}

// ---- Gestures

bool QGestureSubject::setSelectItem(GestureItem item)
{
    if (!isEditable(item.block))
        return false;
    {
        const TimelineBatch batch(m_timeline->trackManager(false));
        m_timeline->trackViewView()->deSelectAllBlock();
        m_timeline->trackViewView()->selectBlock(item.block, true);
    }
    getGestureInfo(item, item.block);
    beginGesture(item, QBaseUndoCommands::createOperateId());
    m_held.begin(m_undoManager);
    m_nudgedBlock = 0;
    return true;
}

bool QGestureSubject::setAllItemUnselect()
{
    if (!m_timeline)
        return false;
    m_timeline->trackViewView()->deSelectAllBlock();
    return true;
}

bool QGestureSubject::deleteSelected()
{
    if (m_timeline)
        m_timeline->trackViewView()->deleteAllSelectBlock();
    return true;
}

void QGestureSubject::beginGesture(const GestureItem &item, qint64 operateId)
{
    const QBaseSubtitleInfo *line = subtitleLine(item.block);
    m_pressItem = item;
    m_pressUseAlign = line && line->useAlignment;
    m_operateId = operateId;
}

bool QGestureSubject::beginNudge(QMediaBlockChunk *block)
{
    GestureItem item;
    if (!isEditable(block) || !getGestureInfo(item, block))
        return false;
    if (m_nudgedBlock != block->identity()) {
        m_nudgedBlock = block->identity();
        m_nudgeId = QBaseUndoCommands::createOperateId();
    }
    beginGesture(item, m_nudgeId);
    return true;
}

bool QGestureSubject::updateItem(GestureItem item)
{
    if (!m_playManager || !item.block)
        return false;
    const HeldGesture::Turn turn(m_held);
    if (m_undoManager)
        m_undoManager->finishGesture();
    if (item.block != m_pressItem.block && !beginNudge(item.block)) {
        refreshShownBoxes();  // back to where it was
        return false;
    }
    emit emitOpeareteChange();

    GestureItem shown;
    if (!getGestureInfo(shown, item.block))
        return false;
    const bool isResized = !isSameSize(item.rect.size(), shown.rect.size());
    if (isResized)
        fitToText(item);
    const bool isChanged = !isSameSize(item.rect.size(), shown.rect.size()) ||
                           !isSamePlace(item.rect.topLeft(), shown.rect.topLeft());
    if (isChanged)
        refreshGestureItem(item);
    if (isChanged || isResized)
        m_playManager->refreshBlockData(item.block);
    if (isChanged)
        emit emitGestureChange(isResized);
    getGestureInfo(item, item.block);
    emit emitUptateItemGeometry(item);
    // Back where it began, a gesture still has its step; without any change it gets none.
    if (isChanged || (m_undoManager && m_undoManager->currtCommand()))
        updataCommands(item);
    return false;
}

/// Fonts have whole sizes, and a larger text may wrap anew: the box takes the size that the text
/// will have. The corner that the resize has left in its place stays there. To be measured, the
/// overlay takes on the new look; `refreshBlockData` must follow.
void QGestureSubject::fitToText(GestureItem &item) const
{
    QBaseSubtitleInfo line = *subtitleLine(item.block);
    QBaseSubtitleInfo dragged;
    dragged.scaleX = item.scaleX;
    line.resizeFont(std::max(std::round(dragged.getFontSize()), 1.0));
    line.useAlignment = false;
    line.setPosition(item.rect.x(), item.rect.y());
    MEDIA::DSize size;
    MEDIA::DPoint corner;
    void *player = m_playManager->playObject();
    {
        const OverlayUpdate update(player);
        OrvOverlaySelect(asPlayer(player), overlayOf(*item.block));
        m_playManager->getTextWatermarkRect(player, &line, size, corner);
    }
    if (size.width <= 0 || size.height <= 0)
        size = {item.rect.width(), item.rect.height()};
    const QRectF asked = item.rect;
    const QRectF &before = m_pressItem.rect;
    item.scaleX = line.scaleX;
    item.scaleY = line.scaleY;
    item.rect.setSize({size.width, size.height});
    if (isEndFixed(asked.left(), asked.right(), before.left(), before.right()))
        item.rect.moveRight(asked.right());
    if (isEndFixed(asked.top(), asked.bottom(), before.top(), before.bottom()))
        item.rect.moveBottom(asked.bottom());
}

bool QGestureSubject::endUpdataItem()
{
    m_operateId = -1;
    m_pressItem.block = nullptr;
    m_held.end();
    // A gesture on the timeline keeps its command.
    if (m_undoManager && !m_undoManager->hasGesture())
        m_undoManager->setCurrtCommand(nullptr);
    return true;
}

bool QGestureSubject::refreshGestureItem(GestureItem &item, bool useAlign)
{
    QBaseSubtitleInfo *line = subtitleLine(item.block);
    if (!line)
        return false;
    if (useAlign || !isSameSize(item.rect.size(), {line->measuredWidth, line->measuredHeight}))
        line->bLayoutChanged = true;
    line->useAlignment = useAlign;
    line->setPosition(item.rect.x(), item.rect.y());
    line->measuredWidth = item.rect.width();
    line->measuredHeight = item.rect.height();
    line->scaleX = item.scaleX;
    line->scaleY = item.scaleY;
    line->getFontSize();  // follows the scale
    return true;
}

// ---- Undo

void QGestureSubject::updataCommands(GestureItem item)
{
    QUndoStack *stack = m_undoManager ? m_undoManager->undoStack() : nullptr;
    if (!stack || !m_playManager || !item.block || !m_pressItem.block || m_operateId == -1)
        return;
    auto command =
        std::make_unique<QGestrueUndoCommans>(this, item, m_pressItem, m_pressUseAlign, nullptr);
    command->setTimeMsecId(m_operateId);
    stack->push(command.release());
    // What the timeline records during the gesture belongs to it. The command may have merged into
    // the one before.
    if (!m_undoManager->currtCommand()) {
        m_undoManager->setCurrtCommand(
            const_cast<QUndoCommand *>(stack->command(stack->index() - 1)));
    }
}

void QGestureSubject::updateSubject(GestureItem &item, bool bUseAlign)
{
    if (!m_timeline || !refreshGestureItem(item, bUseAlign))
        return;
    m_timeline->refreshBlockData(item.block);
    getGestureInfo(item, item.block);
    emit emitUptateItemGeometry(item);
    emit emitRefreshOpsitionUi(bUseAlign);
}
