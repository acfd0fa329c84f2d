#pragma once

#include "QVXViewModelDrawAttribute.h"

#include <QAbstractItemModel>
#include <QStringList>

#include <vector>

class IBaseChunk;

/// Shows a caller's vector of records as the rows of a flat table. The caller keeps vector and
/// records alive, changes them itself and then calls one of the refresh operations. Every index
/// carries its record as internal pointer.
class QBaseDetailsModel : public QAbstractItemModel, public QVXViewModelDrawAttribute
{
    Q_OBJECT

public:
    /// Roles beyond Qt's. The edit role answers whether the column of the record is enabled.
    enum Role {
        ChunkRole = Qt::UserRole + 3,    // the IBaseChunk as void *
        DeletedRole = Qt::UserRole + 4,  // bool
    };

    explicit QBaseDetailsModel(QObject *parent = nullptr);

    /// The record behind an index of any model that answers `ChunkRole`; null when there is none.
    static IBaseChunk *chunkOf(const QModelIndex &index);

    QModelIndex index(int row, int column, const QModelIndex &parent = {}) const override;
    using QObject::parent;
    QModelIndex parent(const QModelIndex &index) const override;
    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    QVariant headerData(int section, Qt::Orientation orientation,
                        int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

    virtual void setDatas(std::vector<IBaseChunk *> *rows);
    virtual void refreshData(int row, int column);
    /// Announces the record that the caller has just appended.
    virtual void insertRefeshLastRow();
    virtual void refeshRow(int row);

    void refresh();
    void refreshColumn(int column);
    /// Does not notify the views.
    void setHeaderList(QStringList texts) { m_headerList = texts; }

    void setCheckInColumn(int column) { m_checkColumn = column; }
    int checkInColum() const { return m_checkColumn; }

    /// Both emit the combined check state of all rows.
    void refreshCheckState();
    void OnItemStateChange();

public slots:
    /// Sets the check state of every row.
    void OnStateChanged(int state);
    void OnStateChanged(bool state);

signals:
    /// Combined state of all rows: 0 none checked, 1 some, 2 all (also of an empty vector).
    void itemCheckChange(int state);

private:
    std::vector<IBaseChunk *> *m_rows = nullptr;  // the caller's
    QStringList m_headerList;                     // as many texts as columns
    int m_checkColumn = 0;
    bool m_hideLastRow = false;  // appended already, but not announced yet
};
