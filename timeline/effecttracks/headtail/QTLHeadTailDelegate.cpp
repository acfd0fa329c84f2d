#include "QTLHeadTailDelegate.h"

#include "PolicySupport.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"

QTLHeadTailDelegate::QTLHeadTailDelegate(QObject *parent)
    : QTLEffectDelegate(parent)
{
    setSelfName(QStringLiteral("HeadTailDelegate"));
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Window, QColor(30, 30, 25, 120));
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(40, 230, 215, 120));
    colors.setColor(QPalette::Active, QPalette::Button, QColor(0, 0, 0, 1));
    colors.setColor(QPalette::Active, QPalette::Highlight, QColor(127, 127, 33));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(60, 225, 40));
    colors.setColor(QPalette::Inactive, QPalette::Link, QColor(255, 255, 255, 120));
    colors.setColor(QPalette::Active, QPalette::LinkVisited, QColor(255, 255, 255, 120));
    colors.setColor(QPalette::Inactive, QPalette::LinkVisited, QColor(255, 255, 255));
    setPalette(colors);
}

QTLHeadTailDelegate::~QTLHeadTailDelegate() = default;

void QTLHeadTailDelegate::drawAcceptBackground(QPainter *painter, const QRect &rect,
                                               const QTrackOptionItem &, QMediaBlockChunk *block)
{
    if (m_acceptTypes && TL::takesHeadTail(block, m_acceptTypes) &&
        trackIsEditEnable(static_cast<const QTrackItemChunk *>(block->getParent())))
        drawAcceptShade(painter, rect);
}

void QTLHeadTailDelegate::setShowAcceptDraw(QFlags<blockMediaType> types)
{
    m_acceptTypes = types;
}

QFlags<blockMediaType> QTLHeadTailDelegate::getShowAcceptDraw() const
{
    return m_acceptTypes;
}
