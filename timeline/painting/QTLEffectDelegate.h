#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QObject>
#include <QRect>

class QEffectBlockChunk;
class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;

/// Draws the head and tail effects inside their blocks.
class QTLEffectDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLEffectDelegate(QObject *parent);
    ~QTLEffectDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    virtual void drawEffectBlock(QPainter *painter, const QStyleOptionViewItem &option,
                                 const QTrackOptionItem &item, QEffectBlockChunk *effect);
    virtual void drawFrame(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                           QEffectBlockChunk *effect);

    /// Leaves out the effects of selected blocks.
    void setHeadTailDrawHide(bool hide);

private:
    bool m_drawHide = false;
};
