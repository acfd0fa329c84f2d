#include "QTLMediaSignDelegate.h"

#include "BlockTimes.h"
#include "QBaseImageDraw.h"
#include "QTLMediaSignController.h"
#include "QTimeSignInfo.h"

#include <QStyleOptionViewItem>

namespace {

constexpr int kCells = 4;
constexpr int kDensity = 2;

}  // namespace

QTLMediaSignDelegate::QTLMediaSignDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLMediaSignDelegate"))
    , m_image(QTimeSignInfo::signBtnImage())
{
}

QTLMediaSignDelegate::~QTLMediaSignDelegate() = default;

void QTLMediaSignDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                 const QTrackOptionItem &, QMediaBlockChunk *block)
{
    QTLMediaSignController *markers = block ? block->signControllerIfAny() : nullptr;
    if (!markers)
        return;
    for (const QTimeSignInfo *sign : *markers->signList()) {
        const QRect tag = signRect(option.rect, *block, *sign);
        const QRect visible = tag & option.rect;
        if (visible.isEmpty())
            continue;
        const QPoint cell(sign->selected ? tag.width() : 0, 0);
        QBaseImageDraw::drawImage(*painter, visible, visible.translated(cell - tag.topLeft()),
                                  m_image);
    }
}

void QTLMediaSignDelegate::setSignBtnImage(const QString &path)
{
    if (const QImage image(path); !image.isNull())
        m_image = image;
}

void QTLMediaSignDelegate::setSignDrawAttribute(const QTLMediaSignDrawAttribute &attribute)
{
    m_attribute = attribute;
}

int QTLMediaSignDelegate::signButtonWidth() const
{
    return m_image.width() / (kCells * kDensity);
}

int QTLMediaSignDelegate::signButtonHeight() const
{
    return m_image.height() / kDensity;
}

QRect QTLMediaSignDelegate::signRect(const QRect &blockRect, const QMediaBlockChunk &block,
                                     const QTimeSignInfo &sign) const
{
    return {viewX(timelineTimeOf(block, sign.time)) - signButtonWidth() / 2,
            blockRect.top() + m_attribute.topOffset, signButtonWidth(), signButtonHeight()};
}
