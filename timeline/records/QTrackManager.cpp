#include "QTrackManager.h"

#include "QTrackItemChunk.h"

QTrackManager::QTrackManager(QObject *parent)
    : QObject(parent)
    , m_root(new QTrackItemChunk)
{
}

QTrackManager::~QTrackManager() = default;

bool QTrackManager::swapTrackItem(QTrackItemChunk *track1, QTrackItemChunk *track2)
{
    const int row1 = indexOf(track1);
    const int row2 = indexOf(track2);
    if (row1 < 0 || row2 < 0)
        return false;
    std::vector<IBaseChunk *> &tracks = *m_root->getChildrenList();
    std::swap(tracks[row1], tracks[row2]);
    m_root->childChanged(nullptr, QTreeNode::ChildChange::List);
    track1->SetID(row2);
    track2->SetID(row1);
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

int QTrackManager::indexOf(const QTrackItemChunk *track) const
{
    return m_root->indexOf(track);
}

void QTrackManager::refreshTrackID()
{
    int row = 0;
    for (IBaseChunk *track : *m_root->getChildrenList())
        track->SetID(row++);
}
