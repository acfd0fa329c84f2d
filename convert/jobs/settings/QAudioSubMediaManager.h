#pragma once

#include "QAudioBackgroundSettings.h"
#include "QBaseSubMediaManager.h"

/// The background sounds of a conversion.
class QAudioSubMediaManager : public QBaseSubMediaManager
{
public:
    using Record = VX_MEDIA_COM::QAudioBackgroundSettings;

    Record *addMedia() override { return addNew<Record>(); }
    void refreshMediaConfig(void *params, VX_MEDIA_COM::QSubMediaSetting *record) override;

    Record *audioBackgroundWatermark(int index) { return dynamic_cast<Record *>(findMedia(index)); }
};
