#pragma once

#include "QBaseSubMediaManager.h"
#include "QTextWatermarkSettings.h"

/// The text watermarks of a conversion; each lies on top of the image with the same index.
class QTextSubMediaManager : public QBaseSubMediaManager
{
public:
    using Record = VX_MEDIA_COM::QTextWatermarkSettings;

    Record *addMedia() override { return addNew<Record>(); }
    void refreshMediaConfig(void *params, VX_MEDIA_COM::QSubMediaSetting *record) override;

    Record *textWatermark(int index) { return dynamic_cast<Record *>(findMedia(index)); }
};
