#include "QTLMotionDelegate.h"

#include "PolicySupport.h"
#include "QBaseImageDraw.h"
#include "QMediaBlockChunk.h"
#include "QTLMotionController.h"
#include "QTrackItemChunk.h"
#include "QVXStyleButton.h"

#include <QPainter>
#include <QStyleOptionViewItem>

#include <algorithm>

namespace {

constexpr int kDensity = 2;  // of pictures
constexpr int kCellPx = 40;  // of the built-in picture

int motionCount(const QMediaBlockChunk &block)
{
    return block.motionControllerIfAny() ? block.motionControllerIfAny()->count() : 0;
}

}  // namespace

QTLMotionDelegate::QTLMotionDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLMotionDelegate"))
    , m_button(std::make_unique<QVXStyleButton>())
{
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Window, QColor(67, 155, 238));
    colors.setColor(QPalette::Active, QPalette::Highlight, QColor(21, 182, 116));
    colors.setColor(QPalette::Active, QPalette::WindowText, QColor(100, 255, 100));
    QTLBasePrivateCommonApi::setPalette(colors);
    const QImage strip = motionBtnImage();
    m_button->setButtonImage(strip, strip, false);
}

QTLMotionDelegate::~QTLMotionDelegate() = default;

void QTLMotionDelegate::setFont(const QFont &font)
{
    QTLBasePrivateCommonApi::setFont(font);
    m_pictures.clear();
}

void QTLMotionDelegate::setPalette(const QPalette &palette)
{
    QTLBasePrivateCommonApi::setPalette(palette);
    m_pictures.clear();
}

void QTLMotionDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                              const QTrackOptionItem &, QMediaBlockChunk *block)
{
    if (!hasButton(block))
        return;
    const QRect whole = buttonRect(option.rect);
    QRect shown = whole;
    shown.setRight(std::min(whole.right(), option.rect.right()));
    if (shown.isEmpty() || whole.right() < 0)
        return;
    m_hasDrawnButton = true;
    QImage &picture = m_pictures[{motionCount(*block), shownState(block)}];
    if (picture.isNull())
        picture = createIconImg(kDensity * whole.width(), kDensity * whole.height(), block);
    QBaseImageDraw::drawImage(*painter, shown, QRect(QPoint(), shown.size()), picture);
}

bool QTLMotionDelegate::drawText(QPainter *painter, const QRect &rect, QMediaBlockChunk *block)
{
    if (!block)
        return false;
    QFont doubled = font();
    doubled.setPixelSize(kDensity * QFontInfo(doubled).pixelSize());  // it may be set in points
    const QString text = QFontMetrics(doubled).elidedText(
        QStringLiteral("f%1").arg(motionCount(*block)), Qt::ElideRight, rect.width());
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setFont(doubled);
    painter->setPen(palette().color(QPalette::Active, QPalette::WindowText));
    painter->drawText(rect, Qt::AlignCenter, text);
    painter->restore();
    return true;
}

QImage QTLMotionDelegate::createIconImg(int widthPx, int heightPx, QMediaBlockChunk *block)
{
    QImage image(widthPx, heightPx, QImage::Format_ARGB32);
    if (image.isNull())
        return image;
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    drawIcon(&painter, image.rect(), block);
    const QRect cell(QPoint(), kDensity * m_button->size());
    m_button->setBtnState(shownState(block));
    m_button->paintInCell(&painter, cell, false, true, cell.center());
    if (m_showCount)
        drawText(&painter, image.rect(), block);
    return image;
}

bool QTLMotionDelegate::hasButton(const QMediaBlockChunk *block)
{
    const QTLMotionController *motions = block ? block->motionControllerIfAny() : nullptr;
    return motions && motions->isSupportMotion() && motions->isShowEditBtn();
}

QImage QTLMotionDelegate::motionBtnImage()
{
    QImage strip(4 * kCellPx, kCellPx, QImage::Format_ARGB32);
    strip.fill(Qt::transparent);
    QPainter painter(&strip);
    painter.setPen(QPen(QColor(45, 41, 48, 180), 2.0, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
    for (const int alpha : {150, 180, 230, 230}) {
        painter.setBrush(QColor(153, 162, 165, alpha));
        painter.drawRect(1, 1, kCellPx - 2, kCellPx - 2);
        painter.translate(kCellPx, 0);
    }
    return strip;
}

void QTLMotionDelegate::setMotionButtonImage(const QString &path)
{
    m_button->setButtonImage(path, path, false);
    m_pictures.clear();
}

void QTLMotionDelegate::setShowMotionCount(bool show)
{
    m_showCount = show;
    m_pictures.clear();
}

void QTLMotionDelegate::setOperatMedia(QMediaBlockChunk *block)
{
    m_operatedBlock = block;
}

void QTLMotionDelegate::setmotionDrawAttribute(const QTLMotionDrawAttribute &attribute)
{
    m_attribute = attribute;
}

QRect QTLMotionDelegate::btnAreaRect() const
{
    return {QPoint(m_attribute.horizontalOffset, m_attribute.verticalOffset), m_button->size()};
}

QRect QTLMotionDelegate::motionBtnDrawRect(const QRect &blockRect) const
{
    QRect rect = buttonRect(blockRect);
    rect.setRight(std::min(rect.right(), blockRect.right() - 1));
    return rect;
}

/// The whole button, also where the block is too short for it.
QRect QTLMotionDelegate::buttonRect(const QRect &blockRect) const
{
    QRect rect = btnAreaRect();
    const int free = blockRect.height() - rect.height();
    if (m_attribute.verticalOffset == QTLMotionDrawAttribute::kCentred)
        rect.moveTop(free / 2);
    else if (m_attribute.fromBottom)
        rect.moveTop(free - m_attribute.verticalOffset);
    return rect.translated(blockRect.topLeft());
}

/// A block that the mouse has left keeps its state, but does not show it.
int QTLMotionDelegate::shownState(const QMediaBlockChunk *block) const
{
    const QTLMotionController *motions =
        block && block == m_operatedBlock ? block->motionControllerIfAny() : nullptr;
    return motions ? motions->getBtnState() : int(QTLMotionController::ButtonNormal);
}

void QTLMotionDelegate::setDrawMediaEffectType(int type)
{
    m_dragEffectType = type;
}

void QTLMotionDelegate::setAcceptMedia(QMediaBlockChunk *block)
{
    m_acceptBlock = block;
}

void QTLMotionDelegate::dragAcceptChangeFrame(QColor &color, int &width,
                                              QMediaBlockChunk *block) const
{
    if (!isShowAcceptDraw() || !block ||
        !trackIsEditEnable(static_cast<QTrackItemChunk *>(block->getParent())))
        return;
    if (!TL::takesMotion(block, m_dragEffectType))
        return;
    color = palette().color(QPalette::Active,
                            block == m_acceptBlock ? QPalette::Highlight : QPalette::Window);
    width = 4;
}
