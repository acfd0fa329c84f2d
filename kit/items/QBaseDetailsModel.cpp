#include "QBaseDetailsModel.h"

#include "IBaseChunk.h"

#include <algorithm>

QBaseDetailsModel::QBaseDetailsModel(QObject *parent)
    : QAbstractItemModel(parent)
{
}

IBaseChunk *QBaseDetailsModel::chunkOf(const QModelIndex &index)
{
    return static_cast<IBaseChunk *>(index.data(ChunkRole).value<void *>());
}

QModelIndex QBaseDetailsModel::index(int row, int column, const QModelIndex &parent) const
{
    if (parent.isValid() || row < 0 || row >= rowCount())
        return {};
    return createIndex(row, column, (*m_rows)[size_t(row)]);
}

QModelIndex QBaseDetailsModel::parent(const QModelIndex &) const
{
    return {};
}

int QBaseDetailsModel::rowCount(const QModelIndex &parent) const
{
    if (parent.isValid() || !m_rows)
        return 0;
    return int(m_rows->size()) - (m_hideLastRow ? 1 : 0);
}

int QBaseDetailsModel::columnCount(const QModelIndex &) const
{
    return m_headerList.size();
}

QVariant QBaseDetailsModel::data(const QModelIndex &index, int role) const
{
    auto *chunk = index.isValid() ? static_cast<IBaseChunk *>(index.internalPointer()) : nullptr;
    if (!chunk)
        return {};
    switch (role) {
    case Qt::EditRole:
        return chunk->getColumnEnable(index.column());
    case Qt::FontRole:
        return textFont();
    case Qt::BackgroundRole:
        return rowBackground(index.row());
    case Qt::ForegroundRole:
        return rowForeground(index.row(), chunk->isDeleted());
    case Qt::CheckStateRole:
        if (index.column() != m_checkColumn)
            return {};
        return int(chunk->GetCheck() ? Qt::Checked : Qt::Unchecked);
    case ChunkRole:
        return QVariant::fromValue(static_cast<void *>(chunk));
    case DeletedRole:
        return chunk->isDeleted();
    default:
        return {};
    }
}

bool QBaseDetailsModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (!index.isValid() || (role != Qt::UserRole && role != Qt::CheckStateRole) ||
        index.column() != m_checkColumn || !m_rows)
        return QAbstractItemModel::setData(index, value, role);

    auto *chunk = static_cast<IBaseChunk *>(index.internalPointer());
    if (chunk->getCheckEnable()) {
        chunk->SetCheck(value.toInt());
        emit dataChanged(index, index);
    }
    if (role == Qt::CheckStateRole)
        refreshCheckState();
    return true;
}

QVariant QBaseDetailsModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole || section < 0 ||
        section >= m_headerList.size())
        return {};
    return m_headerList.at(section);
}

Qt::ItemFlags QBaseDetailsModel::flags(const QModelIndex &index) const
{
    if (!index.isValid())
        return Qt::NoItemFlags;
    const Qt::ItemFlags flags = Qt::ItemIsSelectable | Qt::ItemIsDropEnabled | Qt::ItemIsEnabled;
    return index.column() == m_checkColumn ? flags | Qt::ItemIsUserCheckable : flags;
}

void QBaseDetailsModel::setDatas(std::vector<IBaseChunk *> *rows)
{
    beginResetModel();
    m_rows = rows;
    endResetModel();
}

void QBaseDetailsModel::refreshData(int row, int column)
{
    const QModelIndex cell = index(row, column);
    if (cell.isValid())
        emit dataChanged(cell, cell);
}

void QBaseDetailsModel::insertRefeshLastRow()
{
    if (!m_rows || m_rows->empty())
        return;
    // A sort proxy that reads the rows only now must not see the new one before it is announced:
    // it would show the row twice.
    const int row = rowCount() - 1;
    m_hideLastRow = true;
    beginInsertRows({}, row, row);
    m_hideLastRow = false;
    endInsertRows();
}

void QBaseDetailsModel::refeshRow(int row)
{
    const QModelIndex first = index(row, 0);
    if (first.isValid() && columnCount() > 0)
        emit dataChanged(first, index(row, columnCount() - 1));
}

void QBaseDetailsModel::refresh()
{
    beginResetModel();
    endResetModel();
}

void QBaseDetailsModel::refreshColumn(int column)
{
    emit headerDataChanged(Qt::Horizontal, column, column);
}

void QBaseDetailsModel::refreshCheckState()
{
    if (!m_rows)
        return;
    const auto checked = std::count_if(m_rows->begin(), m_rows->end(),
                                       [](IBaseChunk *chunk) { return chunk->GetCheck() != 0; });
    if (size_t(checked) == m_rows->size())
        emit itemCheckChange(Qt::Checked);
    else
        emit itemCheckChange(checked ? Qt::PartiallyChecked : Qt::Unchecked);
}

void QBaseDetailsModel::OnItemStateChange()
{
    refreshCheckState();
}

void QBaseDetailsModel::OnStateChanged(int state)
{
    if (rowCount() == 0)
        return;
    // With this role no row counts all others.
    for (int row = 0; row < rowCount(); ++row)
        setData(index(row, m_checkColumn), state, Qt::UserRole);
    refreshCheckState();
}

void QBaseDetailsModel::OnStateChanged(bool state)
{
    OnStateChanged(int(state ? Qt::Checked : Qt::Unchecked));
}
