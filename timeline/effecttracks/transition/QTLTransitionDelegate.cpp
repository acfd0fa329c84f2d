#include "QTLTransitionDelegate.h"

QTLTransitionDelegate::QTLTransitionDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLTransitionDelegate"))
{
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Window, QColor(30, 30, 25, 120));
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(40, 230, 215, 120));
    colors.setColor(QPalette::Active, QPalette::Button, QColor(0, 0, 0, 1));
    colors.setColor(QPalette::Active, QPalette::Highlight, QColor(127, 127, 33));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(60, 225, 40));
    colors.setColor(QPalette::Inactive, QPalette::Link, QColor(255, 255, 255, 120));
    colors.setColor(QPalette::Active, QPalette::LinkVisited, QColor(255, 255, 255, 120));
    setPalette(colors);
}

QTLTransitionDelegate::~QTLTransitionDelegate() = default;

void QTLTransitionDelegate::paint(QPainter *, const QStyleOptionViewItem &,
                                  const QTrackOptionItem &, QMediaBlockChunk *)
{
}

void QTLTransitionDelegate::drawAcceptBackground(QPainter *, const QRect &,
                                                 const QTrackOptionItem &, QMediaBlockChunk *)
{
}
