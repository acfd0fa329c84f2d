#pragma once

#include "QDelegateControl.h"
#include "QVXBaseStyleDelegate.h"

struct QChunkControlAttribute;

/// Refines the base delegate: each row's record shows, hides, enables and disables every widget of
/// a column on its own (`QChunkControl`), and a widget may be a progress bar. A widget that the
/// record does not know is not shown in its row.
class QVXControlStyleDelegate : public QVXBaseStyleDelegate
{
    Q_OBJECT

public:
    using QVXBaseStyleDelegate::QVXBaseStyleDelegate;

protected:
    bool editorControlEvent(QEvent *event, QAbstractItemModel *model,
                            const QStyleOptionViewItem &option, const QModelIndex &index) override;
    void drawControl(QPainter *painter, const QStyleOptionViewItem &option,
                     const QModelIndex &index) const override;

private:
    struct ShownWidget
    {
        QDelegateControl::PlacedWidget placed;
        const QChunkControlAttribute *attribute;
    };

    /// The widgets that the row of `chunk` shows now, in drawing order.
    std::vector<ShownWidget> shownWidgets(const QDelegateControl &control, IBaseChunk *chunk,
                                          const QRect &cell, int row) const;
};
