#include "QTLEffectDelegate.h"

QTLEffectDelegate::QTLEffectDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLEffectDelegate"))
{
}

QTLEffectDelegate::~QTLEffectDelegate() = default;

void QTLEffectDelegate::paint(QPainter *, const QStyleOptionViewItem &, const QTrackOptionItem &,
                              QMediaBlockChunk *)
{
}

void QTLEffectDelegate::drawEffectBlock(QPainter *, const QStyleOptionViewItem &,
                                        const QTrackOptionItem &, QEffectBlockChunk *)
{
}

void QTLEffectDelegate::drawFrame(QPainter *, const QRect &, const QTrackOptionItem &,
                                  QEffectBlockChunk *)
{
}

void QTLEffectDelegate::setHeadTailDrawHide(bool hide)
{
    m_drawHide = hide;
}
