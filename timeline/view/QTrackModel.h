#pragma once

#include "QBaseDetailsModel.h"

#include <functional>

/// The tracks of a timeline as rows, in the order of the track manager's list.
class QTrackModel : public QBaseDetailsModel
{
    Q_OBJECT

public:
    enum TrackRole {
        TrackNameRole = Qt::UserRole + 5,
    };

    using QBaseDetailsModel::QBaseDetailsModel;

    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    QVariant headerData(int section, Qt::Orientation orientation,
                        int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

    // These run the change of the track manager's list between the two halves of its announcement:
    // indexes carry the track itself, so they must be withdrawn before it is deleted. Without
    // a change they announce one that has been made.
    void InsertRefreshRow(int row, const std::function<void()> &insert = {});
    void RemoveRefeshRow(int row, const std::function<void()> &remove = {});
    void changeRows(const std::function<void()> &change);
};
