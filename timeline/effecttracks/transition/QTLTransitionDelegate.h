#pragma once

#include "QTLBasePrivateCommonApi.h"
#include "QTLTransitionDrawAttribute.h"

#include <QObject>
#include <QRect>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;
class QTransitionBlockChunk;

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
    /// Draws the whole bridge of the transition, unless its partner does.
    virtual void drawTransitionBlock(QPainter *painter, const QStyleOptionViewItem &option,
                                     const QTrackOptionItem &item,
                                     QTransitionBlockChunk *transition);
    // `rect` is that of the bridge.
    virtual void drawIcon(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                          QTransitionBlockChunk *transition);
    virtual void drawFrame(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                           QTransitionBlockChunk *transition);
    /// Shades a block that accepts the dragged transition.
    virtual void drawAcceptBackground(QPainter *painter, const QRect &rect,
                                      const QTrackOptionItem &item, QMediaBlockChunk *block);

    QTLTransitionDrawAttribute &transitionDrawAttribute() { return m_attribute; }
    void setTransitionDrawAttribute(const QTLTransitionDrawAttribute &attribute);
    int transitionHeight(int rowHeight) const;
    /// The part of a block's rectangle in which transitions are drawn and hit.
    QRect bandOf(const QRect &block) const;

private:
    bool isLeftToPartner(const QTransitionBlockChunk &transition, const QRect &block) const;

    QTLTransitionDrawAttribute m_attribute;
};
