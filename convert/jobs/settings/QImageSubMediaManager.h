#pragma once

#include "QBaseSubMediaManager.h"
#include "QImageWatermarkSettings.h"

/// The image watermarks of a conversion; later ones lie on top.
class QImageSubMediaManager : public QBaseSubMediaManager
{
public:
    using Record = VX_MEDIA_COM::QImageWatermarkSettings;

    Record *addMedia() override { return addNew<Record>(); }
    void refreshMediaConfig(void *params, VX_MEDIA_COM::QSubMediaSetting *record) override;

    Record *imageWatermark(int index) { return dynamic_cast<Record *>(findMedia(index)); }
};
