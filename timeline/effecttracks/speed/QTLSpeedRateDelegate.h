#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QObject>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;

/// Draws the speed sections as a band across the top of a block. Other painters start below it.
class QTLSpeedRateDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLSpeedRateDelegate(QObject *parent);
    ~QTLSpeedRateDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    virtual void paintSelectSection(QPainter *painter, const QStyleOptionViewItem &option,
                                    const QTrackOptionItem &item, QMediaBlockChunk *block);

    /// The block has a band: its speed was changed.
    bool showSpeedDraw(const QMediaBlockChunk *block) const;
    /// Height of the band, in pixels.
    int drawRectBottom() const;
};
