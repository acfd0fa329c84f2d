#include "QTLKeyframeDelegate.h"

QTLKeyframeDelegate::QTLKeyframeDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLKeyframeDelegate"))
{
    QPalette colors = palette();
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(6, 8, 14, 204));
    colors.setColor(QPalette::Active, QPalette::Window, QColor(6, 8, 14, 204));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(0, 255, 0));
    colors.setColor(QPalette::Active, QPalette::Highlight, QColor(0, 255, 0));
    setPalette(colors);
}

QTLKeyframeDelegate::~QTLKeyframeDelegate() = default;

void QTLKeyframeDelegate::paint(QPainter *, const QStyleOptionViewItem &, const QTrackOptionItem &,
                                QMediaBlockChunk *)
{
}

void QTLKeyframeDelegate::drawDragLine(QPainter *, const QStyleOptionViewItem &,
                                       const QTrackOptionItem &, QMediaBlockChunk *)
{
}

void QTLKeyframeDelegate::setAudioDelegate(QTLAudioDelegate *delegate)
{
    m_audioDelegate = delegate;
}
