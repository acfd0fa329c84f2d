#include "QVXBaseSortModel.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"

QVXBaseSortModel::QVXBaseSortModel(QObject *parent)
    : QSortFilterProxyModel(parent)
{
}

QVariant QVXBaseSortModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid())
        return {};
    if (role == Qt::BackgroundRole)
        return rowBackground(index.row());
    const QModelIndex source = mapToSource(index);
    if (role == Qt::ForegroundRole) {
        IBaseChunk *chunk = QBaseDetailsModel::chunkOf(source);
        return rowForeground(index.row(), chunk && chunk->isDeleted());
    }
    return source.data(role);
}

bool QVXBaseSortModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    const bool isCheck = index.isValid() && index.column() == 0 &&
                         (role == Qt::UserRole || role == Qt::CheckStateRole);
    IBaseChunk *chunk = isCheck ? QBaseDetailsModel::chunkOf(mapToSource(index)) : nullptr;
    if (!chunk)
        return QSortFilterProxyModel::setData(index, value, role);
    if (chunk->getCheckEnable()) {
        chunk->SetCheck(value.toInt());
        emit dataChanged(index, index);
    }
    return true;
}

void QVXBaseSortModel::sort(int column, Qt::SortOrder order)
{
    QSortFilterProxyModel::sort(column, order);
    emit emitSort(column, order);
}

void QVXBaseSortModel::setFilterIdSet(QString text)
{
    if (text == m_filterIdSet)
        return;
    beginResetModel();
    m_filterIdSet = text;
    endResetModel();
}

void QVXBaseSortModel::setDeleteFilter(FilterDeleteMode mode)
{
    if (mode == m_deleteFilter)
        return;
    beginResetModel();
    m_deleteFilter = mode;
    endResetModel();
}

void QVXBaseSortModel::setFilterRegExp(const QRegExp &regExp)
{
    QSortFilterProxyModel::setFilterRegExp(regExp);
    OnItemStateChange();
}

void QVXBaseSortModel::setCustomFilterFixedString(QString pattern)
{
    setFilterFixedString(pattern);
    OnItemStateChange();
}

void QVXBaseSortModel::refreshIndex(const QModelIndex &index)
{
    if (index.isValid())
        emit dataChanged(index, index);
}

void QVXBaseSortModel::refreshCheckState()
{
    OnItemStateChange();
}

int QVXBaseSortModel::getItemChangeState() const
{
    const int rows = rowCount();
    int checked = 0;
    for (int row = 0; row < rows; ++row) {
        IBaseChunk *chunk = QBaseDetailsModel::chunkOf(mapToSource(index(row, 0)));
        if (chunk && chunk->GetCheck() != 0)
            ++checked;
    }
    if (checked == 0)
        return Qt::Unchecked;
    return checked == rows ? Qt::Checked : Qt::PartiallyChecked;
}

void QVXBaseSortModel::OnItemStateChange()
{
    if (rowCount() > 0)
        emit itemCheckChange(getItemChangeState());
}

void QVXBaseSortModel::setAllItemCheck(bool state)
{
    setAllItemCheck(int(state ? Qt::Checked : Qt::Unchecked));
}

void QVXBaseSortModel::setAllItemCheck(int state)
{
    for (int row = 0; row < rowCount(); ++row)
        setData(index(row, 0), state, Qt::CheckStateRole);
}

void QVXBaseSortModel::itemCheckStateChanged(const QModelIndex &index, int state)
{
    if (!index.isValid())
        return;
    setData(index, state, Qt::CheckStateRole);
    OnItemStateChange();
}

bool QVXBaseSortModel::filterAcceptsRow(int sourceRow, const QModelIndex &sourceParent) const
{
    if (m_deleteFilter != FilterDeleteNone || !m_filterIdSet.isEmpty()) {
        IBaseChunk *chunk =
            QBaseDetailsModel::chunkOf(sourceModel()->index(sourceRow, 0, sourceParent));
        if (chunk) {
            if (m_deleteFilter == FilterDeleteExclude && chunk->isDeleted())
                return false;
            if (m_deleteFilter == FilterDeleteOnly && !chunk->isDeleted())
                return false;
            const QString filterId = QString::fromUtf8(chunk->GetFilterId().c_str());
            if (!filterId.isEmpty() && m_filterIdSet.contains(filterId))
                return false;
        }
    }
    return QSortFilterProxyModel::filterAcceptsRow(sourceRow, sourceParent);
}

bool QVXBaseSortModel::lessThan(const QModelIndex &left, const QModelIndex &right) const
{
    if (!left.isValid() || !right.isValid())
        return false;
    return left.data(sortRole()).toString() < right.data(sortRole()).toString();
}
