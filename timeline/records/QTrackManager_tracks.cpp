#include "QTrackManager.h"

#include "QTLMotionManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "TreeRange.h"
#include "VXTLAddTrackCommand.h"
#include "VXTLRemoveTrackCommand.h"

int QTrackManager::getTrackCount() const
{
    return m_root->getChildrenCount();
}

bool QTrackManager::IsValid(int row) const
{
    return row >= 0 && row < getTrackCount();
}

int QTrackManager::indexOf(const QTrackItemChunk *track) const
{
    return m_root->indexOf(track);
}

QTrackItemChunk *QTrackManager::getPreviousForTrack(const QTrackItemChunk *track) const
{
    const QTreeNode *parent = track ? track->getParent() : nullptr;
    const int row = parent ? parent->indexOf(track) : -1;
    if (row < 1)
        return nullptr;
    auto *above = static_cast<QTrackItemChunk *>(parent->getChildren(unsigned(row - 1)));
    return above->getIsReverseTrack() ? nullptr : above;
}

QTrackItemChunk *QTrackManager::creatTrackItem() const
{
    return new QTrackItemChunk;
}

void QTrackManager::insertTrack(QTrackItemChunk *track, int row)
{
    if (!track)
        return;
    m_root->insertChildren(track, row);
    refreshTrackID();
    emit emitAddedTrack(track);
    nestCommand<VXTLAddTrackCommand>(m_undoManager, m_timelineWgt.data(), track->GetID());
}

void QTrackManager::deleteTrack(QTrackItemChunk *track)
{
    if (!track)
        return;
    const TimelineBatch batch(this);
    releaseTrackBlockChunk(track);
    emit emitDeletedTrack(track);
    pushCommand<VXTLRemoveTrackCommand>(m_undoManager, m_timelineWgt.data(), track);
    m_root->removeChildNote(track);
    refreshTrackID();
    delete track;
}

void QTrackManager::releaseTrackBlockChunk(QTrackItemChunk *track)
{
    if (!track)
        return;
    const TimelineBatch batch(this);
    const qint64 end = track->timeIndex().largestEnd();
    while (QTreeNode *block = track->getChildren(0))
        deleteBlock(track, static_cast<QMediaBlockChunk *>(block));
    if (track->getWatermarkObject() && track->getAudioBgObject())
        emit emitDeletedTrack(track);
    shortenAfterDeletion(end);
}

std::vector<QTrackItemChunk *> QTrackManager::emptyTracks() const
{
    std::vector<QTrackItemChunk *> empty;
    for (QTrackItemChunk *track : tracksOf(*m_root)) {
        if (track->getChildrenCount() == 0 && !track->getIsMainTrack() &&
            !track->getIsReverseTrack() && !track->getIsEmptyTrack())
            empty.push_back(track);
    }
    return empty;
}

void QTrackManager::delectEmptyTrack()
{
    for (QTrackItemChunk *track : emptyTracks())
        deleteTrack(track);
}

bool QTrackManager::addReverseTrack()
{
    if (reverseTrack())
        return false;
    auto *track = new QTrackItemChunk;
    track->setTrackName("ReverseTrack");
    track->setIsReverseTrack(true);
    m_root->insertChildren(track, 0);
    return true;
}

bool QTrackManager::removeReverseTrack()
{
    QTrackItemChunk *track = reverseTrack();
    if (!track)
        return false;
    m_root->removeChildNote(track);
    delete track;
    return true;
}

/// The placeholder on row 0, or null.
QTrackItemChunk *QTrackManager::reverseTrack() const
{
    auto *track = static_cast<QTrackItemChunk *>(m_root->getChildren(0));
    return track && track->getIsReverseTrack() ? track : nullptr;
}

void QTrackManager::refreshTrackID()
{
    int row = 0;
    for (QTrackItemChunk *track : tracksOf(*m_root))
        track->SetID(row++);
}

void QTrackManager::releaseDatas()
{
    if (m_combinedMedia)
        return;
    emit emitDeleteAllTrack();
    m_root->setCheckAllItem(false);
    // Out of the tree first, so that the counters and the time index forget them, too.
    const std::vector<IBaseChunk *> tracks = *m_root->getChildrenList();
    m_root->removeAllchildren();
    for (IBaseChunk *track : tracks) {
        for (QMediaBlockChunk *block : blocksOf(static_cast<QTrackItemChunk &>(*track))) {
            QTLMotionManager::releaseMediaAllMotion(block);
            delete block;
        }
        delete track;
    }
}

bool QTrackManager::swapTrackItem(QTrackItemChunk *track1, QTrackItemChunk *track2)
{
    const int row1 = indexOf(track1);
    const int row2 = indexOf(track2);
    if (row1 < 0 || row2 < 0)
        return false;
    std::vector<IBaseChunk *> &tracks = *m_root->getChildrenList();
    std::swap(tracks[size_t(row1)], tracks[size_t(row2)]);
    m_root->childChanged(nullptr, QTreeNode::ChildChange::List);
    const int id1 = track1->GetID();
    track1->SetID(track2->GetID());
    track2->SetID(id1);
    return true;
}

bool QTrackManager::trackMoveInstallToTrack(QTrackItemChunk *track1, QTrackItemChunk *track2)
{
    const int row1 = indexOf(track1);
    const int row2 = indexOf(track2);
    if (row1 < 0 || row2 < 0 || row1 == row2)
        return false;
    std::vector<IBaseChunk *> &tracks = *m_root->getChildrenList();
    tracks.erase(tracks.begin() + row1);
    tracks.insert(tracks.begin() + row2, track1);
    m_root->childChanged(nullptr, QTreeNode::ChildChange::List);
    refreshTrackID();
    emit emitRefreshTrack(track1);
    return true;
}
