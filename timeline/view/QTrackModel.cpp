#include "QTrackModel.h"

#include "QTrackItemChunk.h"

#include <QSize>

namespace {

constexpr int kHeaderWidth = 10;
constexpr int kDefaultHeight = 80;

}  // namespace

int QTrackModel::columnCount(const QModelIndex &) const
{
    return 1;
}

QVariant QTrackModel::data(const QModelIndex &index, int role) const
{
    auto *track =
        index.isValid() ? static_cast<QTrackItemChunk *>(index.internalPointer()) : nullptr;
    if (track && role == Qt::DisplayRole)
        return QString::fromStdString(track->GetTitle());
    if (track && role == TrackNameRole)
        return QString::fromStdString(track->getTrackName());
    if (role == Qt::CheckStateRole)
        return {};
    return QBaseDetailsModel::data(index, role);
}

QVariant QTrackModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Vertical || role != Qt::SizeHintRole)
        return QBaseDetailsModel::headerData(section, orientation, role);
    const QModelIndex row = index(section, 0);
    auto *track = row.isValid() ? static_cast<QTrackItemChunk *>(row.internalPointer()) : nullptr;
    return QSize(kHeaderWidth, track ? track->getItemHeight() : kDefaultHeight);
}

Qt::ItemFlags QTrackModel::flags(const QModelIndex &index) const
{
    if (!index.isValid() || index.column() != 0)
        return QBaseDetailsModel::flags(index);
    return Qt::ItemIsSelectable | Qt::ItemIsEditable | Qt::ItemIsEnabled;
}

void QTrackModel::InsertRefreshRow(int row, const std::function<void()> &insert)
{
    beginInsertRows({}, row, row);
    if (insert)
        insert();
    endInsertRows();
}

void QTrackModel::RemoveRefeshRow(int row, const std::function<void()> &remove)
{
    beginRemoveRows({}, row, row);
    if (remove)
        remove();
    endRemoveRows();
}

void QTrackModel::changeRows(const std::function<void()> &change)
{
    beginResetModel();
    change();
    endResetModel();
}
