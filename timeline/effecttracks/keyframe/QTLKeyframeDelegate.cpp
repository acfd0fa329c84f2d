#include "QTLKeyframeDelegate.h"

#include "BlockTimes.h"
#include "QBaseImageDraw.h"
#include "QKeyframeChunk.h"
#include "QTLAudioDelegate.h"
#include "QTLKeyframeController.h"

#include <QPainter>
#include <QStyleOptionViewItem>

#include <algorithm>

namespace {

constexpr int kCells = 4;
constexpr int kSelectedCell = 2;
constexpr int kDensity = 2;
constexpr int kBandMarginPx = 2;  // above and below the buttons
constexpr int kLinkGapPx = 1;     // behind the button at which a link begins
constexpr int kDragLinePx = 2;

const QColor kBlue(0, 127, 227);
const QColor kGreen(0, 255, 0);

QImage defaultButtons()
{
    constexpr int kSize = 30;
    QImage image(kCells * kSize, kSize, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(kBlue);
    for (int cell = 0; cell < kCells; ++cell) {
        painter.setPen(QPen(cell < kSelectedCell ? kBlue : kGreen, 2));
        painter.drawEllipse(QRect(cell * kSize + 1, 1, kSize - 2, kSize - 2));
    }
    return image;
}

QImage defaultArrow()
{
    QImage image(16, 22, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(kGreen);
    painter.drawPolygon(QPolygon(QVector<QPoint>{{0, 0}, {16, 11}, {0, 22}}));
    return image;
}

}  // namespace

QTLKeyframeDelegate::QTLKeyframeDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLKeyframeDelegate"))
    , m_buttonImage(defaultButtons())
    , m_arrowImage(defaultArrow())
{
    QPalette colors = palette();
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(6, 8, 14, 204));
    colors.setColor(QPalette::Active, QPalette::Window, QColor(6, 8, 14, 204));
    colors.setColor(QPalette::Active, QPalette::Link, kGreen);
    colors.setColor(QPalette::Active, QPalette::Highlight, kGreen);
    setPalette(colors);
}

QTLKeyframeDelegate::~QTLKeyframeDelegate() = default;

void QTLKeyframeDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                const QTrackOptionItem &, QMediaBlockChunk *block)
{
    const QTLKeyframeController *keyframes = block ? block->keyframeControllerIfAny() : nullptr;
    if (!keyframes || keyframes->count() == 0 || !keyframes->isSupportKeyframe())
        return;
    const QRect band = keyframeDrawRect(option.rect, block);
    const bool active = keyframes->keyframeNotes()->getCheckCount() > 0;
    painter->save();
    painter->setClipRect(band, Qt::IntersectClip);
    painter->fillRect(
        band, palette().color(active ? QPalette::Active : QPalette::Inactive, QPalette::Window));

    const QKeyframeChunk *previous = nullptr;
    for (const QKeyframeChunk *keyframe : keyframes->sortedKeyframes(true)) {
        const QRect button = buttonRect(band, *block, *keyframe);
        if (previous && !previous->compareInfo(*keyframe))
            drawLink(painter, band, buttonRect(band, *block, *previous), button);
        const QPoint cell(isSelected(*keyframe) ? kSelectedCell * button.width() : 0, 0);
        if (button.intersects(band))
            QBaseImageDraw::drawImage(*painter, button, QRect(cell, button.size()), m_buttonImage);
        previous = keyframe;
    }
    painter->restore();
}

/// Between two buttons. A narrow gap only has room for the tip of the arrow.
void QTLKeyframeDelegate::drawLink(QPainter *painter, const QRect &band, const QRect &from,
                                   const QRect &to) const
{
    const int left = from.right() + 1 + kLinkGapPx;
    if (left >= to.left())
        return;
    const QSize size(m_arrowImage.width() / kDensity, m_arrowImage.height() / kDensity);
    const int width = std::min(size.width(), to.left() - left);
    const QRect head(to.left() - width, to.top() + (to.height() - size.height()) / 2, width,
                     size.height());
    if (head.intersects(band))
        QBaseImageDraw::drawImage(
            *painter, head, QRect(size.width() - width, 0, width, size.height()), m_arrowImage);

    const QRect shaft(
        QPoint(left, head.top() + m_lineMargins.top()),
        QPoint(head.left() - 1 - m_lineMargins.right(), head.bottom() - m_lineMargins.bottom()));
    if (shaft.width() > 0 && shaft.intersects(band))
        drawShaft(painter, band, shaft);
}

void QTLKeyframeDelegate::drawShaft(QPainter *painter, const QRect &band, const QRect &shaft) const
{
    const QColor color = palette().color(QPalette::Active, QPalette::Link);
    painter->setRenderHint(QPainter::Antialiasing, m_lineMode == LinkWedge);
    if (m_lineMode == LinkWedge) {
        const QRectF area(shaft);
        const QPointF corners[] = {
            area.topRight(), {area.left(), area.center().y()}, area.bottomRight()};
        painter->setPen(Qt::NoPen);
        painter->setBrush(color);
        painter->drawConvexPolygon(corners, 3);
    } else if (const QRect visible = shaft & band; visible.width() > 1) {
        const int y = visible.top() + visible.height() / 2;
        painter->setPen(QPen(color, 1, Qt::DotLine, Qt::SquareCap, Qt::BevelJoin));
        painter->drawLine(visible.left(), y, visible.right(), y);
    }
}

void QTLKeyframeDelegate::drawDragLine(QPainter *painter, const QStyleOptionViewItem &option,
                                       const QTrackOptionItem &, QMediaBlockChunk *block)
{
    const QTLKeyframeController *keyframes =
        block && isShowAcceptDraw() ? block->keyframeControllerIfAny() : nullptr;
    if (!keyframes || !keyframes->getDragKeyframe() || !keyframes->isSupportKeyframe())
        return;
    const int x = viewX(timelineTimeOf(*block, keyframes->getDragKeyframe()->getKeyframeTime()));
    painter->fillRect(QRect(x, option.rect.top(), kDragLinePx, option.rect.height()),
                      palette().color(QPalette::Active, QPalette::Highlight));
}

void QTLKeyframeDelegate::setAudioDelegate(QTLAudioDelegate *delegate)
{
    m_audioDelegate = delegate;
}

void QTLKeyframeDelegate::setBtnImage(const QString &path)
{
    if (const QImage image(path); !image.isNull())
        m_buttonImage = image;
}

void QTLKeyframeDelegate::setArrowImage(const QString &path)
{
    if (const QImage image(path); !image.isNull())
        m_arrowImage = image;
}

int QTLKeyframeDelegate::buttonWidth() const
{
    return m_buttonImage.width() / (kCells * kDensity);
}

int QTLKeyframeDelegate::buttonHeight() const
{
    return m_buttonImage.height() / kDensity;
}

QRect QTLKeyframeDelegate::keyframeDrawRect(const QRect &rect, QMediaBlockChunk *block) const
{
    if (!TL::takesKeyframes(block))
        return {};
    const int bottom = m_audioDelegate && block->getHaveAudioEnable()
                           ? m_audioDelegate->audioDrawRect(rect, block).top()
                           : rect.bottom() - 1;
    const int height = buttonHeight() + 2 * kBandMarginPx;
    // Above audio that fills the block it would lie on the next track, out of the mouse's reach.
    return {rect.left(), std::max(bottom + 1 - height, rect.top()), rect.width(), height};
}

QRect QTLKeyframeDelegate::buttonRect(const QRect &band, const QMediaBlockChunk &block,
                                      const QKeyframeChunk &keyframe) const
{
    return {viewX(timelineTimeOf(block, keyframe.getKeyframeTime())) - buttonWidth() / 2,
            band.top() + kBandMarginPx, buttonWidth(), buttonHeight()};
}
