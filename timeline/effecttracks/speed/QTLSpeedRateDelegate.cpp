#include "QTLSpeedRateDelegate.h"

#include "BlockTimes.h"
#include "QBaseImageDraw.h"
#include "QTLSpeedRateController.h"
#include "QVXStyleButton.h"
#include "SpeedSection.h"

#include <QFile>
#include <QPainter>
#include <QStyleOptionViewItem>

#include <algorithm>

namespace {

constexpr int kTextMarginPx = 5;    // on both sides of a label
constexpr int kButtonMarginPx = 5;  // and of its button
constexpr int kDensity = 2;
constexpr int kButtonStates = 4;

}  // namespace

QTLSpeedRateDelegate::QTLSpeedRateDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLSpeedRateDelegate"))
{
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Window, QColor(42, 49, 55));
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(32, 36, 42));
    colors.setColor(QPalette::Active, QPalette::LinkVisited, QColor(53, 60, 65));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(255, 200, 46));
    colors.setColor(QPalette::Active, QPalette::WindowText, QColor(167, 177, 183));
    setPalette(colors);
}

QTLSpeedRateDelegate::~QTLSpeedRateDelegate() = default;

void QTLSpeedRateDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                 const QTrackOptionItem &, QMediaBlockChunk *block)
{
    if (!showSpeedDraw(block))
        return;
    const QPalette colors = palette();
    painter->save();
    for (const SpeedSection &section : SpeedSection::allOf(block)) {
        const QRect cell = cellOf(*block, section, option.rect.top());
        if (cell.isNull())
            continue;
        painter->fillRect(
            cell, colors.color(section.isFreezeFrame() ? QPalette::Inactive : QPalette::Active,
                               QPalette::Window));
        painter->setPen(colors.color(QPalette::Active, QPalette::LinkVisited));
        if (section.start != 0)
            painter->drawLine(cell.topLeft(), cell.bottomLeft());
        paintText(painter, cell, section.sourceDuration, section.playDuration);
    }
    painter->restore();
}

void QTLSpeedRateDelegate::paintSelectSection(QPainter *painter, const QStyleOptionViewItem &option,
                                              const QTrackOptionItem &, QMediaBlockChunk *block)
{
    if (!showSpeedDraw(block))
        return;
    const QRect cell =
        speedSectionRect(block, option.rect, block->speedRateControllerIfAny()->getSelectSection());
    if (cell.isNull())
        return;
    painter->save();
    painter->setPen(palette().color(QPalette::Active, QPalette::Link));
    painter->setBrush(Qt::NoBrush);
    painter->drawRect(cell.adjusted(0, 0, -1, -1));
    painter->restore();
}

void QTLSpeedRateDelegate::paintText(QPainter *painter, QRect cell, const qint64 &source,
                                     const qint64 &play)
{
    const QRect label = getResponseRect(cell, source, play);
    const QRect room = getSpeedBtnRect(label);
    const QRect textRect = label.adjusted(kTextMarginPx, 0, -room.width(), 0);
    painter->save();
    if (textRect.width() > 0) {
        painter->setFont(font());
        painter->setPen(palette().color(QPalette::Active, QPalette::WindowText));
        painter->drawText(textRect, Qt::AlignLeft | Qt::AlignVCenter,
                          QFontMetrics(font()).elidedText(getSpeedText(source, play),
                                                          Qt::ElideRight, textRect.width()));
    }
    drawButton(*painter, room);
    painter->restore();
}

/// Where there is too little room, the button loses its left end.
void QTLSpeedRateDelegate::drawButton(QPainter &painter, const QRect &room) const
{
    if (m_buttonImage.isNull())
        return;
    const int fullWidth = m_buttonImage.width() / (kDensity * kButtonStates);
    const QSize size(std::min(room.width(), fullWidth), m_buttonImage.height() / kDensity);
    const QPoint place(room.left() + (room.width() - size.width()) / 2,
                       room.top() + (room.height() - size.height()) / 2);
    QBaseImageDraw::drawImage(painter, QRect(place, size),
                              QRect(QPoint(fullWidth - size.width(), 0), size), m_buttonImage);
}

void QTLSpeedRateDelegate::setSpeedButtonImage(const QString &path)
{
    if (!QFile::exists(path))
        return;
    if (!m_button)
        m_button = std::make_unique<QVXStyleButton>();
    m_buttonImage.load(path);
    m_buttonImage.setDevicePixelRatio(kDensity);
    m_button->setButtonImage(path, path, false);
}

void QTLSpeedRateDelegate::setSpeedDrawAtrribute(const QTLSpeedRateDrawAttribute &attribute)
{
    m_attribute = attribute;
}

bool QTLSpeedRateDelegate::showSpeedDraw(const QMediaBlockChunk *block) const
{
    const QTLSpeedRateController *speed = block ? block->speedRateControllerIfAny() : nullptr;
    return speed && speed->getSpeedIsChange();
}

QRect QTLSpeedRateDelegate::speedDrawRect(const QRect &blockRect) const
{
    return {blockRect.topLeft(), QSize(blockRect.width(), m_attribute.heightPx)};
}

QRect QTLSpeedRateDelegate::speedSectionRect(QMediaBlockChunk *block, const QRect &band,
                                             const qint64 &time) const
{
    const auto section = showSpeedDraw(block) ? SpeedSection::at(block, time) : std::nullopt;
    return section ? cellOf(*block, *section, band.top()) : QRect();
}

/// At least one pixel wide; null for a section that the trims hide.
QRect QTLSpeedRateDelegate::cellOf(const QMediaBlockChunk &block, const SpeedSection &section,
                                   int top) const
{
    if (section.visible == 0)
        return {};
    const qint64 from = timelineTimeOf(block, section.start + section.hiddenLeft);
    const int left = viewX(from);
    return {left, top, std::max(viewX(from + section.visible) - left, 1), m_attribute.heightPx};
}

QRect QTLSpeedRateDelegate::getResponseRect(QRect cell, const qint64 &source,
                                            const qint64 &play) const
{
    const QRect text =
        QFontMetrics(font()).boundingRect(QRect(), Qt::TextSingleLine, getSpeedText(source, play));
    const int width = std::min(text.width() + 2 * kTextMarginPx + buttonRoom(), cell.width());
    return {cell.left() + (cell.width() - width) / 2, cell.top(), width, cell.height()};
}

QRect QTLSpeedRateDelegate::getSpeedBtnRect(QRect rect) const
{
    rect.setLeft(std::max(rect.right() - buttonRoom(), rect.left()));
    return rect;
}

int QTLSpeedRateDelegate::buttonRoom() const
{
    return m_button ? m_button->width() + 2 * kButtonMarginPx : 0;
}

QString QTLSpeedRateDelegate::getSpeedText(const qint64 &source, const qint64 &play) const
{
    if (m_textCallback)
        return m_textCallback(source, play);
    if (source == 0)
        return tr("Freeze Frame");
    const QString kind = source > play ? tr("Fast") : source < play ? tr("Slow") : tr("Normal");
    return QStringLiteral("%1 %2x").arg(kind,
                                        QString::number(double(source) / double(play), 'f', 2));
}
