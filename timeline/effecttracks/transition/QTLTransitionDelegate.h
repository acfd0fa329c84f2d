#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QObject>
#include <QRect>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;

/// Draws the transitions between blocks, each bridge as one frame over both its sides.
class QTLTransitionDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLTransitionDelegate(QObject *parent);
    ~QTLTransitionDelegate() override;

    /// The option's rectangle is that of the block. Called after all blocks of the row.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    /// Shades a block that accepts the dragged transition.
    virtual void drawAcceptBackground(QPainter *painter, const QRect &rect,
                                      const QTrackOptionItem &item, QMediaBlockChunk *block);
};
