#pragma once

#include "QVXViewModelDrawAttribute.h"

#include <QSortFilterProxyModel>

/// Which rows a sort model shows by the deleted mark of their records.
enum FilterDeleteMode {
    FilterDeleteNone = 0,     // all
    FilterDeleteOnly = 1,     // only deleted ones
    FilterDeleteExclude = 2,  // only those not deleted
};

/// Sorts and filters a `QBaseDetailsModel` and colours the rows in the order in which it shows
/// them. Its check column is always 0.
class QVXBaseSortModel : public QSortFilterProxyModel, public QVXViewModelDrawAttribute
{
    Q_OBJECT

public:
    explicit QVXBaseSortModel(QObject *parent = nullptr);

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    void sort(int column, Qt::SortOrder order = Qt::AscendingOrder) override;

    /// Hides every row whose filter id occurs anywhere in `text`.
    void setFilterIdSet(QString text);
    void setDeleteFilter(FilterDeleteMode mode);
    void setFilterRegExp(const QRegExp &regExp);

    void refreshIndex(const QModelIndex &index);
    void refreshCheckState();
    /// Combined check state of the rows shown: 0 none (also without rows), 1 some, 2 all.
    int getItemChangeState() const;

    /// Emits the combined check state, unless there are no rows.
    virtual void OnItemStateChange();

public slots:
    void setCustomFilterFixedString(QString pattern);
    /// Sets the check state of every row shown; rows that the filter hides keep theirs.
    virtual void setAllItemCheck(bool state);
    virtual void setAllItemCheck(int state);
    virtual void itemCheckStateChanged(const QModelIndex &index, int state);

signals:
    void emitSort(int column, Qt::SortOrder order);
    void itemCheckChange(int state);

protected:
    bool filterAcceptsRow(int sourceRow, const QModelIndex &sourceParent) const override;
    /// Compares the sort role as text: 10 comes before 9.
    bool lessThan(const QModelIndex &left, const QModelIndex &right) const override;

private:
    QString m_filterIdSet;
    FilterDeleteMode m_deleteFilter = FilterDeleteNone;
};
