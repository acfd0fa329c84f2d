#include "QTrackBlockDelegate.h"

#include "BlockTimes.h"
#include "QBaseImageDraw.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioDelegate.h"
#include "QTLHeadTailDelegate.h"
#include "QTLKeyframeDelegate.h"
#include "QTLMediaSignDelegate.h"
#include "QTLMotionDelegate.h"
#include "QTLSpeedRateDelegate.h"
#include "QTLTransitionDelegate.h"
#include "QTimelinePrivate.h"
#include "QTrackBlockDelegateControl.h"
#include "QTrackOptionItem.h"
#include "RoundFrame.h"

#include <QPainter>
#include <QPainterPath>
#include <QScrollBar>
#include <QStyleOptionViewItem>

#include <algorithm>
#include <cmath>

namespace {

constexpr int kDensity = 2;  // of pictures

constexpr int kIconLeft = 8;
constexpr int kIconMargin = 6;  // above and below the thumbnail, together
constexpr int kIconMaxHeight = 50;
constexpr int kTextLeft = 8;
constexpr int kTextRight = 3;

QSize logicalSize(const QImage &image)
{
    return image.size() / kDensity;
}

/// Draws the part of a picture that lies in `area`. False when there is none.
bool drawWithin(QPainter &painter, const QRect &place, const QRect &area, const QImage &image)
{
    const QRect visible = place & area;
    if (visible.isEmpty())
        return false;
    QBaseImageDraw::drawImage(painter, visible, visible.translated(-place.topLeft()), image);
    return true;
}

/// A title takes one line, whatever breaks it has.
QString singleLine(QString text)
{
    text.replace(QLatin1String("\r\n"), QLatin1String(" "));
    for (QChar &c : text) {
        if (c == '\n' || c == '\r' || c == QChar::LineSeparator || c == QChar::ParagraphSeparator)
            c = ' ';
    }
    return text;
}

}  // namespace

QTrackBlockDelegate::QTrackBlockDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTrackBlockDelegate"))
    , m_headTail(new QTLHeadTailDelegate(this))
    , m_audio(new QTLAudioDelegate(this))
    , m_transition(new QTLTransitionDelegate(this))
    , m_motion(new QTLMotionDelegate(this))
    , m_speed(new QTLSpeedRateDelegate(this))
    , m_mediaSign(new QTLMediaSignDelegate(this))
    , m_keyframe(new QTLKeyframeDelegate(this))
{
    const std::initializer_list<QTLBasePrivateCommonApi *> painters = {
        m_headTail, m_audio, m_transition, m_motion, m_speed, m_mediaSign, m_keyframe};
    for (QTLBasePrivateCommonApi *painter : painters)
        addChildObject(painter);
    m_audio->setSpeedDelegate(m_speed);
    m_keyframe->setAudioDelegate(m_audio);

    QPalette colors;
    colors.setColor(QPalette::Active, QPalette::Window, QColor(42, 49, 55));
    colors.setColor(QPalette::Active, QPalette::WindowText, QColor(167, 177, 183));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(255, 200, 46));
    colors.setColor(QPalette::Inactive, QPalette::Link, QColor(53, 60, 65));
    colors.setColor(QPalette::Disabled, QPalette::Link, QColor(25, 22, 29));
    colors.setColor(QPalette::Active, QPalette::LinkVisited, QColor(255, 0, 0));
    colors.setColor(QPalette::Active, QPalette::Shadow, QColor(0, 0, 0));
    colors.setColor(QPalette::Active, QPalette::Highlight, QColor(127, 127, 33));
    colors.setColor(QPalette::Disabled, QPalette::Window, QColor(0, 0, 0, 100));
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(0, 0, 255, 10));
    setPalette(colors);
}

QTrackBlockDelegate::~QTrackBlockDelegate() = default;

void QTrackBlockDelegate::setFont(const QFont &font)
{
    QTLBasePrivateCommonApi::setFont(font);
    m_motion->setFont(font);
    m_speed->setFont(font);
}

void QTrackBlockDelegate::setDelegateControl(QTrackBlockDelegateControl *control)
{
    m_control = control;
    if (control)
        control->setTrackBlockDelegate(this);
}

void QTrackBlockDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                const QTrackOptionItem &item, QMediaBlockChunk *block)
{
    const QRect rect = option.rect;
    if (block->getRealBodyChunk()) {
        painter->fillRect(rect, palette().color(QPalette::Inactive, QPalette::Window));
        drawFrame(painter, rect, item, block);
        return;
    }
    const QRect content = rect.adjusted(1, 1, -1, -1);
    painter->fillRect(rect, blockColor(block));
    drawContent(painter, content, item, block);
    if (!isDrawSmallIcon(block))
        m_audio->paint(painter, option, item, block);
    m_speed->paint(painter, option, item, block);
    drawReverseIcon(painter, content, block);
    m_mediaSign->paint(painter, option, item, block);
    m_keyframe->paint(painter, option, item, block);
    m_motion->paint(painter, option, item, block);
    drawAppendLine(painter, option, item, block);
    // The frame of a selected block lies above its effects, that of another one below.
    if (isSelected(*block)) {
        m_headTail->paint(painter, option, item, block);
        drawFrame(painter, rect, item, block);
    } else {
        drawFrame(painter, rect, item, block);
        m_headTail->paint(painter, option, item, block);
    }
    m_speed->paintSelectSection(painter, option, item, block);
    m_keyframe->drawDragLine(painter, option, item, block);
}

void QTrackBlockDelegate::paintMask(QPainter *painter, const QStyleOptionViewItem &option,
                                    const QTrackOptionItem &item, QMediaBlockChunk *block)
{
    painter->fillRect(option.rect, palette().color(QPalette::Disabled, QPalette::Window));
    drawFrame(painter, option.rect, item, block);
}

bool QTrackBlockDelegate::isOpaque(QMediaBlockChunk *block) const
{
    return blockColor(block).alpha() == 255;
}

QColor QTrackBlockDelegate::blockColor(QMediaBlockChunk *block) const
{
    return m_control ? m_control->mediaBlockBgColor(block)
                     : palette().color(QPalette::Active, QPalette::Window);
}

QColor QTrackBlockDelegate::blockFrameColor(QMediaBlockChunk *block) const
{
    QPalette::ColorGroup group = isSelected(*block) ? QPalette::Active : QPalette::Inactive;
    if (block->getFakebodyChunk())
        group = QPalette::Disabled;
    return palette().color(group, QPalette::Link);
}

void QTrackBlockDelegate::drawContent(QPainter *painter, const QRect &rect,
                                      const QTrackOptionItem &item, QMediaBlockChunk *block)
{
    // Thumbnail and title lie above the sound.
    QRect area = rect;
    if (block->getHaveVideoEnable() && block->getHaveAudioEnable())
        area.setBottom(m_audio->audioDrawRect(rect, block).top() - 1);

    const QRect blockRect = rect.adjusted(-1, -1, 1, 1);
    QRect textArea = area;
    if (isDrawSmallIcon(block)) {
        m_audio->drawAudioData(painter, blockRect, block);
        m_audio->paintRect(painter, blockRect, block);
        const QRect place = getSmallIconDrawRect(rect, block);
        if (drawSmallIcon(painter, rect, block) && place.width() > 0) {
            textArea.setLeft(place.right() + 1);
            if (place.height() > 0) {
                textArea.setTop(place.top());
                textArea.setBottom(place.bottom());
            }
        }
        drawBackground(painter, rect, item, block);
    } else {
        textArea.setLeft(drawThumbnail(painter, area, block));
        drawBackground(painter, rect, item, block);
        m_audio->drawAudioData(painter, blockRect, block);
    }
    m_transition->drawAcceptBackground(painter, rect, item, block);
    m_headTail->drawAcceptBackground(painter, rect, item, block);

    if (m_attribute.keepTextVisible && textArea.left() < 0)
        textArea.setLeft(0);
    drawText(painter, textArea, block);
}

void QTrackBlockDelegate::drawBackground(QPainter *, const QRect &, const QTrackOptionItem &,
                                         QMediaBlockChunk *)
{
}

/// Returns where the title begins.
int QTrackBlockDelegate::drawThumbnail(QPainter *painter, const QRect &area,
                                       QMediaBlockChunk *block)
{
    if (block->getBlockIcon().isNull())
        return area.left();
    QRect place = iconAreaRect(area.height());
    if (place.isEmpty())
        return area.left();
    if (m_attribute.iconRect.y() == -1)
        place.moveTop((area.height() - place.height()) / 2);
    place.translate(area.topLeft());

    // A narrow block shows the left part.
    const QRect visible =
        place & QRect(place.left(), place.top(), area.right() + 1 - place.left(), place.height());
    if (!visible.isEmpty() && place.right() >= 0) {
        const QImage image =
            createIconImg(kDensity * place.width(), kDensity * place.height(), block);
        drawWithin(*painter, place, visible, image);
    }
    return place.left() + place.width();
}

QRect QTrackBlockDelegate::iconAreaRect(int contentHeight) const
{
    const QRect &set = m_attribute.iconRect;
    int height = set.height();
    if (height == -1) {
        height = contentHeight < 1 ? 0 : std::min(contentHeight - kIconMargin, kIconMaxHeight);
    } else {
        const int margins = set.x() == -1 ? 2 : 2 * set.x();
        if (contentHeight > 0 && contentHeight < height + margins)
            height = contentHeight - margins;
    }
    const int width = set.width() == -1
                          ? int(height * m_attribute.iconRatioWidth / m_attribute.iconRatioHeight)
                          : set.width();
    return {set.x() == -1 ? kIconLeft : set.x(), set.y(), width, height};
}

QImage QTrackBlockDelegate::createIconImg(int widthPx, int heightPx, QMediaBlockChunk *block)
{
    if (block->getBlockIcon().isNull() || widthPx < 1 || heightPx < 1)
        return {};
    QImage image(widthPx, heightPx, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    drawIcon(&painter, image.rect(), block);
    return image;
}

bool QTrackBlockDelegate::drawIcon(QPainter *painter, const QRect &rect, QMediaBlockChunk *block)
{
    if (!block || block->getRealBodyChunk() || block->getBlockIcon().isNull())
        return false;
    painter->fillRect(rect, Qt::black);
    const QMargins &adjust = m_attribute.iconAdjust;
    const QRect area = rect.adjusted(adjust.left(), adjust.top(), adjust.right(), adjust.bottom());
    painter->fillRect(area, m_attribute.iconColor);

    const QImage &icon = block->getBlockIcon();
    const QSize natural = logicalSize(icon);
    switch (m_iconType) {
    case IconNatural:
        QBaseImageDraw::drawImage(*painter, QRect(area.topLeft(), natural),
                                  QRect(QPoint(0, 0), natural), icon);
        break;
    case IconStretched:
        QBaseImageDraw::drawBtnImageBg(*painter, area, icon, false);
        break;
    case IconFitted: {
        QRect place(QPoint(0, 0), icon.size().scaled(area.size(), Qt::KeepAspectRatio));
        place.moveCenter(area.center());
        QBaseImageDraw::drawBtnImageBg(*painter, place, icon, false);
        break;
    }
    case IconFilled: {
        // The largest part of the picture that has the shape of the area.
        QRect part(QPoint(0, 0), area.size().scaled(natural, Qt::KeepAspectRatio));
        part.moveCenter(QRect(QPoint(0, 0), natural).center());
        QBaseImageDraw::drawImage(*painter, area, part, icon);
        break;
    }
    }
    return true;
}

void QTrackBlockDelegate::drawText(QPainter *painter, const QRect &rect, QMediaBlockChunk *block)
{
    if (!block)
        return;
    QRect area = rect.adjusted(kTextLeft, 0, -kTextRight, 0);
    if (area.width() < 0)
        return;
    const QFont textFont = font();
    const QFontMetrics metrics(textFont);
    if (area.height() < metrics.height()) {
        area.setTop(rect.top() + (rect.height() - metrics.height()) / 2);
        area.setHeight(metrics.height());
    }
    const QString text = metrics.elidedText(singleLine(QString::fromStdString(block->GetTitle())),
                                            Qt::ElideRight, area.width());
    if (text.isEmpty())
        return;
    const QColor color = m_control ? m_control->mediaBlockTextColor(block)
                                   : palette().color(QPalette::Active, QPalette::WindowText);

    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setFont(textFont);
    if (m_attribute.outlineText) {
        const int baseline = area.top() + (area.height() - metrics.height()) / 2 + metrics.ascent();
        QPainterPath path;
        path.addText(area.left(), baseline, textFont, text);
        painter->strokePath(path, QPen(Qt::black, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
        painter->fillPath(path, color);
    } else {
        painter->setPen(color);
        painter->drawText(area, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine, text);
    }
    painter->restore();
}

void QTrackBlockDelegate::drawFrame(QPainter *painter, const QRect &rect,
                                    const QTrackOptionItem &item, QMediaBlockChunk *block)
{
    RoundFrame frame;
    frame.radius = RoundFrame::radiusFor(item.frameRoundWidth, rect.width());
    frame.width = isSelected(*block) ? item.frameSelectWidth : item.frameWidth;
    frame.color = m_control ? m_control->mediaBlockFrameColor(block) : blockFrameColor(block);
    frame.cornerColor = item.rowColor;
    m_motion->dragAcceptChangeFrame(frame.color, frame.width, block);
    frame.draw(*painter, rect);
}

void QTrackBlockDelegate::drawAppendLine(QPainter *painter, const QStyleOptionViewItem &option,
                                         const QTrackOptionItem &, QMediaBlockChunk *block)
{
    const QTimelinePrivate *scale = TimelineInfo();
    if (block->getBlockRightAppendLeng() == 0 || !scale)
        return;
    const qint64 begin =
        block->getPlayStartTime() + block->getBlockDuration() - block->getBlockRightAppendLeng();
    const QScrollBar *scrollBar = scale->getViewHScorllBar();
    const int x = scale->timeConvertVisiblePos(begin) - (scrollBar ? scrollBar->value() : 0);
    painter->save();
    painter->setPen(QPen(palette().color(QPalette::Active, QPalette::LinkVisited), 1, Qt::DotLine,
                         Qt::SquareCap, Qt::BevelJoin));
    painter->drawLine(x, option.rect.top(), x, option.rect.bottom());
    painter->restore();
}

bool QTrackBlockDelegate::drawReverseIcon(QPainter *painter, const QRect &rect,
                                          QMediaBlockChunk *block)
{
    const QImage &icon = m_attribute.reverseIcon;
    if (icon.isNull() || !block->isReversed())
        return false;
    const QSize size = logicalSize(icon);
    const int top = m_attribute.reverseIconTop == -1
                        ? (m_speed->drawRectBottom() - size.height()) / 2
                        : m_attribute.reverseIconTop;
    const QRect place(rect.topLeft() + QPoint(m_attribute.reverseIconLeft, top), size);
    return drawWithin(*painter, place, rect, icon);
}

int QTrackBlockDelegate::reverseIconDrawBottom(QMediaBlockChunk *block) const
{
    if (m_attribute.reverseIcon.isNull() || !m_attribute.reverseIconBottom || !block->isReversed())
        return 0;
    return logicalSize(m_attribute.reverseIcon).height() + m_attribute.reverseIconLeft;
}

bool QTrackBlockDelegate::isDrawSmallIcon(QMediaBlockChunk *block) const
{
    return m_control && m_control->mediaBlockSmallIcon(block);
}

QRect QTrackBlockDelegate::getSmallIconDrawRect(const QRect &rect, QMediaBlockChunk *block) const
{
    const QImage *icon = m_control ? m_control->mediaBlockSmallIcon(block) : nullptr;
    if (!icon || icon->isNull())
        return {};
    const int left = m_attribute.keepTextVisible && rect.left() < 0 ? 0 : rect.left();
    const bool belowSpeed = block->isReversed() || m_speed->showSpeedDraw(block);
    const int top = belowSpeed ? m_speed->drawRectBottom() : m_attribute.smallIconTop;
    return {QPoint(left + m_attribute.smallIconLeft, rect.top() + top), logicalSize(*icon)};
}

bool QTrackBlockDelegate::drawSmallIcon(QPainter *painter, const QRect &rect,
                                        QMediaBlockChunk *block)
{
    const QRect place = getSmallIconDrawRect(rect, block);
    return !place.isNull() &&
           drawWithin(*painter, place, rect, *m_control->mediaBlockSmallIcon(block));
}

bool QTrackBlockDelegate::getMediaIsFakebodyChunk(QMediaBlockChunk *block) const
{
    return block && block->getFakebodyChunk();
}

QObject *QTrackBlockDelegate::getTrackView() const
{
    return parent() ? parent()->parent() : nullptr;
}
