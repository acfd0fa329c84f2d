#pragma once

#include "QTLEffectDelegate.h"
#include "TimelineTypes.h"

/// The painter of head and tail effects, with its colours, and of the blocks that accept one while
/// it is dragged.
class QTLHeadTailDelegate : public QTLEffectDelegate
{
    Q_OBJECT

public:
    explicit QTLHeadTailDelegate(QObject *parent);
    ~QTLHeadTailDelegate() override;

    virtual void drawAcceptBackground(QPainter *painter, const QRect &rect,
                                      const QTrackOptionItem &item, QMediaBlockChunk *block);

    using QTLBasePrivateCommonApi::setShowAcceptDraw;
    /// The media types that the dragged effect takes; 0 while there is none.
    void setShowAcceptDraw(QFlags<blockMediaType> types);
    QFlags<blockMediaType> getShowAcceptDraw() const;

private:
    QFlags<blockMediaType> m_acceptTypes;
};
