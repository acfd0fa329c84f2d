#include "QVXTimeLineWgt.h"

#include "QChunkControl.h"
#include "QTLPlayControl.h"
#include "QTLTransitionManager.h"
#include "QTimeSignView.h"
#include "QTrackDelegate.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackSortModel.h"
#include "QTrackView.h"
#include "QVXStyleButton.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "UndoBracket.h"
#include "UndoPause.h"
#include "VXTLSetTrackEmptyCommand.h"
#include "VXTLSetTrackLockedCommand.h"
#include "VXTLSetTrackNameCommand.h"
#include "VXTLSetTrackVisibleCommand.h"
#include "VXTLTrackRowChangeCommand.h"

QTrackItemChunk *QVXTimeLineWgt::trackItemChunkAt(int sortedRow) const
{
    return indexModel(indexForRow(sortedRow));
}

int QVXTimeLineWgt::sourceToSortIndex(int sourceRow) const
{
    return m_sortModel->mapFromSource(m_trackModel.index(sourceRow, 0)).row();
}

int QVXTimeLineWgt::sortToSourceIndex(int sortedRow) const
{
    return m_sortModel->mapToSource(indexForRow(sortedRow)).row();
}

QModelIndex QVXTimeLineWgt::indexForRow(int sortedRow) const
{
    return m_sortModel->index(sortedRow, 0);
}

QTrackItemChunk *QVXTimeLineWgt::indexModel(const QModelIndex &index) const
{
    return m_sortModel->dataForIndex(index);
}

int QVXTimeLineWgt::indexOf(const QTrackItemChunk *track) const
{
    return track ? sourceToSortIndex(m_trackManager->indexOf(track)) : -1;
}

int QVXTimeLineWgt::trackItemCount() const
{
    return m_sortModel->rowCount();
}

bool QVXTimeLineWgt::getRowTrackVisible(int sortedRow, bool &visible) const
{
    const QTrackItemChunk *track = trackItemChunkAt(sortedRow);
    if (track)
        visible = track->trackIsVisible();
    return track != nullptr;
}

bool QVXTimeLineWgt::getRowTrackLocked(int sortedRow, bool &locked) const
{
    const QTrackItemChunk *track = trackItemChunkAt(sortedRow);
    if (track)
        locked = track->trackIsLocked();
    return track != nullptr;
}

void QVXTimeLineWgt::refreshModel()
{
    changeRows([] {});
}

void QVXTimeLineWgt::refreshRow(int sortedRow)
{
    m_header->refreshHeaderRow(sortedRow);
    m_trackModel.refreshData(sortToSourceIndex(sortedRow), 0);
}

void QVXTimeLineWgt::refreshTrackItem(QTrackItemChunk *track)
{
    refreshRow(indexOf(track));
}

void QVXTimeLineWgt::refreshLastRow()
{
    refreshRow(trackItemCount() - 1);
}

/// Before rows come, go or change places: on them lies what the mouse holds, or has brought from
/// outside and not dropped yet.
void QVXTimeLineWgt::finishGestures()
{
    m_undoManager->finishGesture();
    m_trackView->takeBackDragBlocks();
}

QTrackItemChunk *QVXTimeLineWgt::addTrackItemChunk(TrackItemType type)
{
    finishGestures();
    return insertTrackItemChunk(type, m_trackManager->getTrackCount());
}

QTrackItemChunk *QVXTimeLineWgt::insertTrackItemChunk(TrackItemType, int row)
{
    finishGestures();
    const int count = m_trackManager->getTrackCount();
    if (row < 0 || row > count)
        return nullptr;
    QTrackItemChunk *track = m_trackManager->creatTrackItem();
    track->SetTitle(tr("Track").toStdString());
    track->setTrackName("Track");
    initHeaderOfTrack(track);

    // The spare empty track stays the last one.
    const QTreeNode *last =
        count > 0 ? m_trackManager->trackChunks()->getChildren(unsigned(count - 1)) : nullptr;
    if (row == count && last && static_cast<const QTrackItemChunk *>(last)->getIsEmptyTrack())
        --row;

    const UndoBracket events(m_undoManager, QStringLiteral("Insert Track"), false);
    m_trackModel.InsertRefreshRow(row, [=] { m_trackManager->insertTrack(track, row); });
    m_header->resizeSection(indexOf(track), track->getItemHeight());
    return track;
}

void QVXTimeLineWgt::removeTrackItemChunk(int sortedRow)
{
    QTrackItemChunk *track = trackItemChunkAt(sortedRow);
    if (!track || track->getIsEmptyTrack() || track->getIsReverseTrack() || track->getIsMainTrack())
        return;
    m_trackView->takeBackDragBlocks();
    if (m_trackManager->indexOf(track) < 0)
        return;  // it was made for them
    const int selected = m_trackManager->getBlockChunkSelectCount();
    const TimelineBatch batch(m_trackManager);  // receivers find the rows as they are then
    {
        const UndoBracket bracket(m_undoManager, QStringLiteral("delect this Track"));
        m_trackModel.RemoveRefeshRow(m_trackManager->indexOf(track),
                                     [=] { m_trackManager->deleteTrack(track); });
    }
    if (m_trackManager->getBlockChunkSelectCount() != selected)
        m_trackManager->checkStateChanged();
}

/// The rows of a timeline without blocks.
void QVXTimeLineWgt::InitTracks()
{
    refreshReverseTrack(m_reverse);
    if (m_mode == 0)
        addTrackItemChunk(TrackItemAny);
    else
        initMainTrack();
    refreshEmptyTrack();
}

void QVXTimeLineWgt::initMainTrack()
{
    if (m_mainTrack)
        return;
    m_mainTrack = addTrackItemChunk(TrackItemAny);
    m_mainTrack->setIsMainTrack(true);
    m_mainTrack->setTrackName("Main");
    refreshHeaderButtons(m_mainTrack);
}

void QVXTimeLineWgt::setMainTrackObstinate(bool fixed)
{
    if (!m_mainTrack)
        return;
    const int others = m_mainTrack->getMainTrackAttribute() & ~1;
    m_mainTrack->setMainTrackAttribute(others | int(fixed));
}

void QVXTimeLineWgt::setReverse(bool reverse)
{
    if (m_reverse != reverse)
        refreshReverseTrack(reverse);
}

void QVXTimeLineWgt::refreshReverseTrack(bool reverse)
{
    m_reverse = reverse;
    changeRows([this] {
        if (m_reverse)
            m_trackManager->addReverseTrack();
        else
            m_trackManager->removeReverseTrack();
        m_trackManager->refreshTrackID();
    });
    m_trackDelegate->setReverse(m_reverse);
    m_header->setReverse(m_reverse);
    m_sortModel->sort(0, m_reverse ? Qt::DescendingOrder : Qt::AscendingOrder);
}

/// Runs a change of the list of tracks that concerns more than one row, and gives the rows their
/// heights back: the headers forget them.
void QVXTimeLineWgt::changeRows(const std::function<void()> &change)
{
    m_trackModel.changeRows(change);
    // The rows of the table follow those of the track header.
    for (int row = int(m_reverse); row < trackItemCount(); ++row)
        m_header->resizeSection(row, trackItemChunkAt(row)->getItemHeight());
}

void QVXTimeLineWgt::initHeaderOfTrack(QTrackItemChunk *track)
{
    track->setItemHeight(m_header->defaultSectionSize());
    for (int type = QTrackHeaderView::HideButton; type <= QTrackHeaderView::UnlockButton; ++type) {
        QVXStyleButton *button = m_header->styleButton(QTrackHeaderView::standardBtnType(type));
        track->getChunkControl()->addControl(button, PushButtonControl);
    }
    refreshHeaderButtons(track);
}

/// A visible track offers to be hidden, a hidden one to be shown; likewise for the lock.
void QVXTimeLineWgt::refreshHeaderButtons(QTrackItemChunk *track)
{
    const auto offer = [=](QTrackHeaderView::standardBtnType type, bool offered) {
        QVXStyleButton *button = m_header->styleButton(type);
        track->getChunkControl()->getControlAttribute(button)->hidden = !offered;
    };
    const bool canHide = !track->getIsMainTrack();
    offer(QTrackHeaderView::HideButton, canHide && track->trackIsVisible());
    offer(QTrackHeaderView::ShowButton, canHide && !track->trackIsVisible());
    offer(QTrackHeaderView::LockButton, !track->trackIsLocked());
    offer(QTrackHeaderView::UnlockButton, track->trackIsLocked());
}

void QVXTimeLineWgt::setEmptyTrackHide(bool hide)
{
    m_emptyTrackHidden = hide;
    refreshEmptyTrack();
}

bool QVXTimeLineWgt::refreshEmptyTrack()
{
    QTrackItemChunk *spare = getEmptyTrack();
    if (m_emptyTrackHidden) {
        if (spare) {
            spare->setIsEmptyTrack(false);
            removeTrackItemChunk(indexOf(spare));
        }
        return false;
    }
    if (spare && spare->getChildrenCount() == 0)
        return false;
    // A track that undo takes back must have lost its mark before.
    const UndoBracket bracket(m_undoManager, QStringLiteral("Add Empty Track"),
                              !m_undoManager->isBeginUndoEvents());
    if (spare)
        markEmptyTrack(spare, false);
    QTrackItemChunk *track = addTrackItemChunk(TrackItemAny);
    if (!track)
        return false;
    markEmptyTrack(track, true);
    return true;
}

void QVXTimeLineWgt::markEmptyTrack(QTrackItemChunk *track, bool empty)
{
    nestCommand<VXTLSetTrackEmptyCommand>(m_undoManager, this, track, empty);
    track->setIsEmptyTrack(empty);
    refreshTrackItem(track);
}

QTrackItemChunk *QVXTimeLineWgt::getEmptyTrack() const
{
    for (int row = 0; row < trackItemCount(); ++row) {
        QTrackItemChunk *track = trackItemChunkAt(row);
        if (track && track->getIsEmptyTrack())
            return track;
    }
    return nullptr;
}

void QVXTimeLineWgt::setTrackVisible(const QModelIndex &index, bool visible)
{
    QTrackItemChunk *track = indexModel(index);
    if (!track || track->getIsReverseTrack() || track->getIsMainTrack())
        return;
    m_trackManager->trackOpeateChange();
    pushCommand<VXTLSetTrackVisibleCommand>(m_undoManager, this, track, visible);
    m_trackManager->setTrackVisible(track, visible);
    refreshHeaderButtons(track);
    refreshTrackItem(track);
}

void QVXTimeLineWgt::setTrackLocked(const QModelIndex &index, bool locked)
{
    QTrackItemChunk *track = indexModel(index);
    if (!track || track->getIsReverseTrack())
        return;
    m_trackManager->trackOpeateChange();
    pushCommand<VXTLSetTrackLockedCommand>(m_undoManager, this, track, locked);
    m_trackManager->setTrackLocked(track, locked);
    refreshHeaderButtons(track);
    refreshTrackItem(track);
}

void QVXTimeLineWgt::setTrackName(const QModelIndex &index, const QString &name)
{
    QTrackItemChunk *track = indexModel(index);
    if (!track)
        return;
    pushCommand<VXTLSetTrackNameCommand>(m_undoManager, this, track, name);
    track->setTrackName(name.toStdString());
    m_header->refreshHeaderRow(index.row());
}

void QVXTimeLineWgt::trackMoveTo(int oldRow, int newRow)
{
    QTrackItemChunk *from = trackItemChunkAt(oldRow);
    QTrackItemChunk *to = trackItemChunkAt(newRow);
    if (oldRow == newRow || !from || !to)
        return;
    finishGestures();  // may add or remove tracks, which shifts the rows
    for (const QTrackItemChunk *track : {from, to}) {
        if (m_trackManager->indexOf(track) < 0 || track->getIsReverseTrack() ||
            track->getIsEmptyTrack())
            return;
    }
    oldRow = indexOf(from);
    newRow = indexOf(to);
    bool moved = false;
    changeRows([&] { moved = m_trackManager->trackMoveInstallToTrack(from, to); });
    if (!moved)
        return;
    const UndoBracket bracket(m_undoManager, QStringLiteral("track change row"));
    pushCommand<VXTLTrackRowChangeCommand>(m_undoManager, this, oldRow, newRow);
}

/// Calls `change` for the track of that row in undo events of its own. These end a gesture, which
/// may add a spare track and so shift the rows.
void QVXTimeLineWgt::changeTrack(const QModelIndex &index, const QString &undoName,
                                 void (QVXTimeLineWgt::*change)(const QModelIndex &, bool), bool on)
{
    const QTrackItemChunk *track = indexModel(index);
    const UndoBracket events(m_undoManager, undoName, false);
    (this->*change)(indexForRow(indexOf(track)), on);
}

void QVXTimeLineWgt::setRowTrackVisible(int sortedRow, bool visible)
{
    changeTrack(indexForRow(sortedRow), QStringLiteral("QVXTimeLineWgt::setRowTrackVisible"),
                &QVXTimeLineWgt::setTrackVisible, visible);
}

void QVXTimeLineWgt::setRowTrackLocked(int sortedRow, bool locked)
{
    changeTrack(indexForRow(sortedRow), QStringLiteral("QVXTimeLineWgt::setRowTrackLocked"),
                &QVXTimeLineWgt::setTrackLocked, locked);
}

void QVXTimeLineWgt::onDisableTrack(const QModelIndex &index)
{
    changeTrack(index, QStringLiteral("QVXTimeLineWgt::onDisableTrack"),
                &QVXTimeLineWgt::setTrackVisible, false);
}

void QVXTimeLineWgt::onUndisableTrack(const QModelIndex &index)
{
    changeTrack(index, QStringLiteral("QVXTimeLineWgt::onUndisableTrack"),
                &QVXTimeLineWgt::setTrackVisible, true);
}

void QVXTimeLineWgt::onLockedTrack(const QModelIndex &index)
{
    changeTrack(index, QStringLiteral("QVXTimeLineWgt::onLockedTrack"),
                &QVXTimeLineWgt::setTrackLocked, true);
}

void QVXTimeLineWgt::onUnLockedTrack(const QModelIndex &index)
{
    changeTrack(index, QStringLiteral("QVXTimeLineWgt::onUnLockedTrack"),
                &QVXTimeLineWgt::setTrackLocked, false);
}

void QVXTimeLineWgt::delectEmptyTrack()
{
    const int fixedRows = int(m_reverse) + int(!m_emptyTrackHidden);
    finishGestures();
    if (m_trackManager->getTrackCount() == fixedRows + 1 || m_trackManager->emptyTracks().empty())
        return;
    const TimelineBatch batch(m_trackManager);
    const UndoBracket bracket(m_undoManager, QStringLiteral("delect Empty Track"));
    changeRows([this] { m_trackManager->delectEmptyTrack(); });
    if (m_trackManager->getTrackCount() <= fixedRows)
        addTrackItemChunk(TrackItemAny);
}

void QVXTimeLineWgt::forgetBlocks()
{
    m_trackView->transitionManager()->releaseAllTransition();
    m_trackView->reRefresh();
    m_timeSigns->reRefresh();
}

void QVXTimeLineWgt::recreateRefresh()
{
    const UndoPause pause(m_undoManager);
    forgetBlocks();
    m_mainTrack = nullptr;
    changeRows([this] { m_trackManager->releaseDatas(); });
    InitTracks();
    restart(0);
}

/// The timeline shows other tracks now. `length` as for `QTrackManager::updateMaxTime`.
void QVXTimeLineWgt::restart(qint64 length)
{
    m_trackManager->updateMaxTime(length);
    m_playControl->resetPlayTime();
    m_trackView->resizeMaxWidth();
    m_trackManager->checkStateChanged();
    m_trackView->transitionManager()->transCheckStateChanged();
    m_trackView->clearClipboard();
}
