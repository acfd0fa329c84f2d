#include "QGestureSubject.h"

#include "QBaseMediaSettings.h"
#include "QMediaBlockChunk.h"

bool QGestureSubject::getGestureInfo(GestureItem &item, QMediaBlockChunk *block)
{
    auto *settings =
        block ? static_cast<QBaseMediaSettings *>(block->getMediaSettingData()) : nullptr;
    QBaseSubtitleInfo line;
    if (!settings || !settings->getSubtitleBaseInfo(line, false))
        return false;
    item.rect = QRectF(line.posX, line.posY, line.measuredWidth, line.measuredHeight);
    item.scaleX = line.scaleX;
    item.scaleY = line.scaleY;
    item.block = block;
    item.sizeCheck = true;
    item.rotateEnable = false;
    item.cornerOnly = true;
    return true;
}
