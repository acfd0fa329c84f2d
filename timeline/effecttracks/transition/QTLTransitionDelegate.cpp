#include "QTLTransitionDelegate.h"

#include "BlockTimes.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackOptionItem.h"
#include "RoundFrame.h"
#include "TransitionLinks.h"

#include <QPainter>
#include <QPixmapCache>
#include <QScrollBar>
#include <QStyleOptionViewItem>

#include <algorithm>

namespace {

constexpr int kPreviewInsetPx = 4;  // above and below
constexpr int kIconHeightPx = 25;
constexpr QSize kIconMarginsPx(10, 4);  // of both sides together
constexpr QRgb kIconGround = qRgb(185, 185, 185);

/// Kept, as smooth scaling is too slow for every repaint.
QPixmap scaledIcon(const QImage &icon, const QSize &size)
{
    const QString key = QStringLiteral("transition icon %1 %2x%3")
                            .arg(icon.cacheKey())
                            .arg(size.width())
                            .arg(size.height());
    QPixmap scaled;
    if (!QPixmapCache::find(key, &scaled)) {
        scaled =
            QPixmap::fromImage(icon.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        QPixmapCache::insert(key, scaled);
    }
    return scaled;
}

}  // namespace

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

void QTLTransitionDelegate::setTransitionDrawAttribute(const QTLTransitionDrawAttribute &attribute)
{
    m_attribute = attribute;
}

int QTLTransitionDelegate::transitionHeight(int rowHeight) const
{
    return std::min(rowHeight, m_attribute.height);
}

QRect QTLTransitionDelegate::bandOf(const QRect &block) const
{
    const int height = transitionHeight(block.height());
    return {block.left(), block.top() + (block.height() - height) / 2, block.width(), height};
}

void QTLTransitionDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                  const QTrackOptionItem &item, QMediaBlockChunk *block)
{
    const QTLTransitionController *own = block ? block->transitionControllerIfAny() : nullptr;
    if (!own)
        return;
    for (QTransitionBlockChunk *transition :
         {own->getTransition(true), own->getTransition(false), own->getDragTransition(true),
          own->getDragTransition(false)}) {
        if (transition)
            drawTransitionBlock(painter, option, item, transition);
    }
}

/// The right block draws a shared frame, as it comes later; but only while it is in view.
bool QTLTransitionDelegate::isLeftToPartner(const QTransitionBlockChunk &transition,
                                            const QRect &block) const
{
    const QTransitionBlockChunk *partner = partnerOf(&transition);
    if (transition.getIsHeadTransition() || !partner ||
        (bridgeOf(partner)->getIsTempDrag() && durationOf(partner) < 1))
        return false;
    const QScrollBar *scrollBar = TimelineInfo() ? TimelineInfo()->getViewHScorllBar() : nullptr;
    return scrollBar && block.right() <= scrollBar->pageStep();
}

void QTLTransitionDelegate::drawTransitionBlock(QPainter *painter,
                                                const QStyleOptionViewItem &option,
                                                const QTrackOptionItem &item,
                                                QTransitionBlockChunk *transition)
{
    QTransitionBridgeChunk *bridge = bridgeOf(transition);
    if (!bridge || transition->getEffectType() != EffectTransition ||
        isLeftToPartner(*transition, option.rect))
        return;
    const bool moving = bridge->getIsMoving();
    const bool dragged = bridge->getIsTempDrag();
    if (!dragged && (QTransitionBridgeChunk::checkBridgeDisconnect(bridge) ||
                     (bridge->getDrawHide() && !moving)))
        return;

    const int join =
        transition->getIsHeadTransition() ? option.rect.left() : option.rect.right() + 1;
    QRect rect = bandOf(option.rect);
    rect.moveLeft(join - bridge->getTransitionVisibleLength(TimelineInfo(), true, moving));
    rect.setWidth(bridge->getTransVisibleLenght(TimelineInfo(), moving));
    if (dragged)
        rect.adjust(0, kPreviewInsetPx, 0, -kPreviewInsetPx);

    painter->save();
    drawFrame(painter, rect, item, transition);
    if (!moving && !dragged)
        drawIcon(painter, rect, item, transition);
    painter->restore();
}

void QTLTransitionDelegate::drawFrame(QPainter *painter, const QRect &rect,
                                      const QTrackOptionItem &item,
                                      QTransitionBlockChunk *transition)
{
    const QTransitionBridgeChunk *bridge = bridgeOf(transition);
    if (!bridge)
        return;
    const QPalette colors = palette();
    const bool selected = isSelected(*bridge);
    RoundFrame frame;
    frame.radius = RoundFrame::radiusFor(item.frameRoundWidth, rect.width());
    frame.width = selected ? item.frameSelectWidth : item.frameWidth;
    frame.cornerColor = Qt::transparent;
    frame.clearCorners = true;
    if (bridge->getIsTempDrag()) {
        frame.color = colors.color(QPalette::Active, QPalette::LinkVisited);
        frame.fillColor = colors.color(QPalette::Inactive, QPalette::Window);
    } else {
        frame.color =
            colors.color(selected ? QPalette::Active : QPalette::Inactive, QPalette::Link);
        frame.fillColor = colors.color(QPalette::Active,
                                       bridge->getIsMoving() ? QPalette::Button : QPalette::Window);
    }
    frame.draw(*painter, rect);
}

void QTLTransitionDelegate::drawIcon(QPainter *painter, const QRect &rect, const QTrackOptionItem &,
                                     QTransitionBlockChunk *transition)
{
    const QTransitionBridgeChunk *bridge = bridgeOf(transition);
    if (!bridge || bridge->getBlockIcon().isNull())
        return;
    const QImage &icon = bridge->getBlockIcon();
    const int height =
        std::min(transitionHeight(rect.height()) - kIconMarginsPx.height(), kIconHeightPx);
    const int width =
        std::min(icon.width() * height / icon.height(), rect.width() - kIconMarginsPx.width());
    if (width < 1 || height < 1)
        return;
    const QRect box(rect.left() + (rect.width() - width) / 2,
                    rect.top() + (rect.height() - height) / 2, width, height);
    painter->fillRect(box, QColor(kIconGround));
    painter->drawPixmap(box, scaledIcon(icon, box.size() * painter->device()->devicePixelRatioF()));
}

void QTLTransitionDelegate::drawAcceptBackground(QPainter *painter, const QRect &rect,
                                                 const QTrackOptionItem &, QMediaBlockChunk *block)
{
    if (isShowAcceptDraw() && TL::takesTransitions(block) &&
        trackIsEditEnable(static_cast<const QTrackItemChunk *>(block->getParent())))
        drawAcceptShade(painter, rect);
}
