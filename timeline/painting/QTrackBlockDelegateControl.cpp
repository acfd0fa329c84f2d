#include "QTrackBlockDelegateControl.h"

#include "QMediaBlockChunk.h"
#include "QTrackBlockDelegate.h"

QTrackBlockDelegateControl::~QTrackBlockDelegateControl() = default;

QColor QTrackBlockDelegateControl::mediaBlockBgColor(QMediaBlockChunk *)
{
    return m_painter ? m_painter->palette().color(QPalette::Active, QPalette::Window)
                     : QColor(42, 49, 55);
}

QColor QTrackBlockDelegateControl::mediaBlockTextColor(QMediaBlockChunk *)
{
    return m_painter ? m_painter->palette().color(QPalette::Active, QPalette::WindowText)
                     : QColor(167, 177, 183);
}

QColor QTrackBlockDelegateControl::mediaBlockFrameColor(QMediaBlockChunk *block)
{
    return m_painter && block ? m_painter->blockFrameColor(block) : QColor(53, 60, 65);
}

const QImage *QTrackBlockDelegateControl::mediaBlockSmallIcon(QMediaBlockChunk *)
{
    return nullptr;
}
