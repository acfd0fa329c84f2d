#include "QTLMediaSignDelegate.h"

QTLMediaSignDelegate::QTLMediaSignDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLMediaSignDelegate"))
{
}

QTLMediaSignDelegate::~QTLMediaSignDelegate() = default;

void QTLMediaSignDelegate::paint(QPainter *, const QStyleOptionViewItem &, const QTrackOptionItem &,
                                 QMediaBlockChunk *)
{
}
