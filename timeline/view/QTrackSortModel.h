#pragma once

#include "QVXBaseSortModel.h"

class QTrackItemChunk;

/// The tracks as the user sees them: ordinary ones by their id, then the spare empty track, then
/// the placeholder of the reverse layout, which sorts all this the other way round.
class QTrackSortModel : public QVXBaseSortModel
{
    Q_OBJECT

public:
    using QVXBaseSortModel::QVXBaseSortModel;

    /// The track of a row, of this model or its source; null for none.
    QTrackItemChunk *dataForIndex(const QModelIndex &index) const;
    // These only announce a row. One that the source model announces needs neither.
    void InsertRefreshRow(int row);
    void RemoveRefeshRow(int row);

protected:
    bool lessThan(const QModelIndex &left, const QModelIndex &right) const override;
};
