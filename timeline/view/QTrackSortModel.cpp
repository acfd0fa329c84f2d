#include "QTrackSortModel.h"

#include "QBaseDetailsModel.h"
#include "QTrackItemChunk.h"

QTrackItemChunk *QTrackSortModel::dataForIndex(const QModelIndex &index) const
{
    return static_cast<QTrackItemChunk *>(QBaseDetailsModel::chunkOf(index));
}

void QTrackSortModel::InsertRefreshRow(int row)
{
    beginInsertRows({}, row, row);
    endInsertRows();
}

void QTrackSortModel::RemoveRefeshRow(int row)
{
    beginRemoveRows({}, row, row);
    endRemoveRows();
}

bool QTrackSortModel::lessThan(const QModelIndex &left, const QModelIndex &right) const
{
    QTrackItemChunk *leftTrack = dataForIndex(left);
    QTrackItemChunk *rightTrack = dataForIndex(right);
    if (left.column() != 0 || !leftTrack || !rightTrack)
        return QVXBaseSortModel::lessThan(left, right);
    if (leftTrack->getIsReverseTrack() != rightTrack->getIsReverseTrack())
        return rightTrack->getIsReverseTrack();
    if (leftTrack->getIsEmptyTrack() != rightTrack->getIsEmptyTrack())
        return rightTrack->getIsEmptyTrack();
    return leftTrack->GetID() < rightTrack->GetID();
}
