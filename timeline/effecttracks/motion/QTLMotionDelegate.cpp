#include "QTLMotionDelegate.h"

#include "PolicySupport.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QVXStyleButton.h"

QTLMotionDelegate::QTLMotionDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLMotionDelegate"))
    , m_button(std::make_unique<QVXStyleButton>())
{
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Window, QColor(67, 155, 238));
    colors.setColor(QPalette::Active, QPalette::Highlight, QColor(21, 182, 116));
    colors.setColor(QPalette::Active, QPalette::WindowText, QColor(100, 255, 100));
    setPalette(colors);
}

QTLMotionDelegate::~QTLMotionDelegate() = default;

void QTLMotionDelegate::paint(QPainter *, const QStyleOptionViewItem &, const QTrackOptionItem &,
                              QMediaBlockChunk *)
{
}

void QTLMotionDelegate::setMotionButtonImage(const QString &path)
{
    m_button->setButtonImage(path, path, false);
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
