#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QObject>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;

/// Draws the markers of a block.
class QTLMediaSignDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLMediaSignDelegate(QObject *parent);
    ~QTLMediaSignDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
};
