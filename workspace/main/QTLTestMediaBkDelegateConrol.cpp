#include "QTLTestMediaBkDelegateConrol.h"

#include "ProductColors.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QVXProjectPath.h"
#include "TimelineTypes.h"

namespace {

bool isHidden(const QMediaBlockChunk *block)
{
    const auto *track = static_cast<const QTrackItemChunk *>(block->getParent());
    return track && !track->trackIsVisible();
}

bool isSelected(const QMediaBlockChunk *block)
{
    return block->GetCheck() == 2;
}

}  // namespace

QTLTestMediaBkDelegateConrol::QTLTestMediaBkDelegateConrol()
    : m_audioIcon(QVXProjectPath::getResourcePath("image/icn_audio.png"))
{
}

QColor QTLTestMediaBkDelegateConrol::mediaBlockBgColor(QMediaBlockChunk *block)
{
    if (isHidden(block))
        return {247, 251, 255};
    return isSelected(block) ? ProductColors::kBlue
                             : QTrackBlockDelegateControl::mediaBlockBgColor(block);
}

QColor QTLTestMediaBkDelegateConrol::mediaBlockTextColor(QMediaBlockChunk *block)
{
    if (isHidden(block))
        return {207, 207, 208};
    return isSelected(block) ? ProductColors::kWhite
                             : QTrackBlockDelegateControl::mediaBlockTextColor(block);
}

QColor QTLTestMediaBkDelegateConrol::mediaBlockFrameColor(QMediaBlockChunk *block)
{
    return isHidden(block) ? QColor(215, 232, 246)
                           : QTrackBlockDelegateControl::mediaBlockFrameColor(block);
}

const QImage *QTLTestMediaBkDelegateConrol::mediaBlockSmallIcon(QMediaBlockChunk *block)
{
    return block->getMediaType() == MediaAudio ? &m_audioIcon : nullptr;
}
