#include "QTLEffectDelegate.h"

#include "BlockTimes.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTrackOptionItem.h"
#include "RoundFrame.h"

#include <QPainter>
#include <QStyleOptionViewItem>

namespace {

constexpr int kGripHeight = 5;  // from the first to the last pixel
constexpr int kGripStep = 2;
constexpr int kGripEnd = 6;

}  // namespace

QTLEffectDelegate::QTLEffectDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLEffectDelegate"))
{
}

QTLEffectDelegate::~QTLEffectDelegate() = default;

void QTLEffectDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                              const QTrackOptionItem &item, QMediaBlockChunk *block)
{
    const QEffectController *effects = block ? block->effectControllerIfAny() : nullptr;
    if (!effects || (m_drawHide && isSelected(*block)))
        return;
    for (QEffectHeadTailChunk *effect :
         {effects->getHeadTail(true), effects->getHeadTail(false),
          effects->getDragHeadTailChunk(true), effects->getDragHeadTailChunk(false)}) {
        if (effect)
            drawEffectBlock(painter, option, item, effect);
    }
}

void QTLEffectDelegate::drawEffectBlock(QPainter *painter, const QStyleOptionViewItem &option,
                                        const QTrackOptionItem &item, QEffectBlockChunk *effect)
{
    if (effect->getEffectType() != EffectHeadTail)
        return;
    const bool head = static_cast<QEffectHeadTailChunk *>(effect)->getIsHeadHeadTail();
    QRect rect = option.rect;
    rect.setWidth(effect->getVisibleLength(TimelineInfo(), false));
    if (head)
        rect.translate(effect->getVisibleStartX(TimelineInfo(), false), 0);
    else
        rect.moveRight(option.rect.right());

    painter->save();
    if (rect.width() > option.rect.width())  // a part of a split block keeps its effects whole
        painter->setClipRect(option.rect, Qt::IntersectClip);
    drawFrame(painter, rect, item, effect);
    if (!effect->getIsTempDrag()) {
        painter->setPen(palette().color(QPalette::Inactive, QPalette::LinkVisited));
        const int top = option.rect.top() + (option.rect.height() - kGripHeight) / 2;
        for (int inside = kGripStep; inside <= kGripEnd; inside += kGripStep) {
            const int x = head ? rect.right() - inside : rect.left() + inside;
            if (x <= rect.left() + 1 || x >= rect.right())
                break;
            painter->drawLine(x, top, x, top + kGripHeight);
        }
    }
    painter->restore();
}

void QTLEffectDelegate::drawFrame(QPainter *painter, const QRect &rect,
                                  const QTrackOptionItem &item, QEffectBlockChunk *effect)
{
    const QPalette colors = palette();
    const bool selected = isSelected(*effect);
    const bool dragged = effect->getIsTempDrag();
    RoundFrame frame;
    frame.radius = RoundFrame::radiusFor(item.frameRoundWidth, rect.width());
    frame.width = selected ? item.frameSelectWidth : item.frameWidth;
    frame.color =
        dragged ? colors.color(QPalette::Active, QPalette::LinkVisited)
                : colors.color(selected ? QPalette::Active : QPalette::Inactive, QPalette::Link);
    frame.fillColor =
        colors.color(dragged ? QPalette::Inactive : QPalette::Active, QPalette::Window);
    frame.cornerColor = Qt::transparent;
    frame.clearCorners = true;
    frame.draw(*painter, rect);
}

void QTLEffectDelegate::setHeadTailDrawHide(bool hide)
{
    m_drawHide = hide;
}
