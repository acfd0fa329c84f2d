#pragma once

#include "QBaseConverterInfo.h"

/// Adds records to the managers of a conversion, which are made when they are missing.
namespace SubMedia {

using Info = QBaseConverterInfo;

template <class Manager>
typename Manager::Record &addTo(Info &info, Manager *(Info::*get)(), void (Info::*set)(Manager *))
{
    if (!(info.*get)())
        (info.*set)(CountedHandle<Manager>::adopt(new Manager).get());
    return *(info.*get)()->addMedia();
}

inline VX_MEDIA_COM::QImageWatermarkSettings &addImage(Info &info)
{
    return addTo(info, &Info::imageWatarmarkManager, &Info::setImageWatarmarkManager);
}

inline VX_MEDIA_COM::QTextWatermarkSettings &addText(Info &info)
{
    return addTo(info, &Info::textWatarmarkManager, &Info::setTextWatarmarkManager);
}

inline VX_MEDIA_COM::QAudioBackgroundSettings &addSound(Info &info)
{
    return addTo(info, &Info::audioBgManager, &Info::setAudioBgManager);
}

inline PlayerHandle playerOf(const QString &path)
{
    auto player = PlayerHandle::adopt(OrvPlayerCreate(3));
    OrvPlayerOpenFile(player.get(), path.toUtf8(), 0, 0, 0, 0);
    return player;
}

}  // namespace SubMedia
