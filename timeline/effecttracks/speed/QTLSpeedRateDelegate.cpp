#include "QTLSpeedRateDelegate.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"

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

void QTLSpeedRateDelegate::paint(QPainter *, const QStyleOptionViewItem &, const QTrackOptionItem &,
                                 QMediaBlockChunk *)
{
}

void QTLSpeedRateDelegate::paintSelectSection(QPainter *, const QStyleOptionViewItem &,
                                              const QTrackOptionItem &, QMediaBlockChunk *)
{
}

bool QTLSpeedRateDelegate::showSpeedDraw(const QMediaBlockChunk *block) const
{
    const QTLSpeedRateController *speed = block ? block->speedRateControllerIfAny() : nullptr;
    return speed && speed->getSpeedIsChange();
}

int QTLSpeedRateDelegate::drawRectBottom() const
{
    return 20;
}
