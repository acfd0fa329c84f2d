#pragma once

#include <QStyledItemDelegate>

class QTrackHeaderView;

/// Edits the names of tracks in the track header.
class QTrackHeaderDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    explicit QTrackHeaderDelegate(QTrackHeaderView *header);

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const override;

signals:
    void emitChangeName(QModelIndex index, QString text) const;

public slots:
    void commitAndCloseEditor();

private:
    QTrackHeaderView *m_header;  // parent
};
