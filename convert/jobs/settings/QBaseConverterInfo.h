#pragma once

#include "ConversionRecords.h"
#include "MediaHandles.h"
#include "QAudioSubMediaManager.h"
#include "QImageSubMediaManager.h"
#include "QTextSubMediaManager.h"

#include <array>

/// All that describes one conversion. A copy shares the streams, tracks and managers, with
/// references of its own. It stays unchanged while a job runs on it.
class QBaseConverterInfo
{
public:
    virtual ~QBaseConverterInfo() = default;

    // The setters take a reference of their own; null: none.
    virtual void setImageWatarmarkManager(QImageSubMediaManager *manager);
    virtual void setTextWatarmarkManager(QTextSubMediaManager *manager);
    virtual void setAudioBgManager(QAudioSubMediaManager *manager);
    virtual QImageSubMediaManager *imageWatarmarkManager() { return m_images.get(); }
    virtual QTextSubMediaManager *textWatarmarkManager() { return m_texts.get(); }
    virtual QAudioSubMediaManager *audioBgManager() { return m_backgrounds.get(); }

    bool hasTracks() const { return tracks[0] || tracks[1] || tracks[2]; }

    // The first of these that is set is the input.
    std::array<TrackHandle, 3> tracks;
    StreamHandle inputStream;
    QString inputPath;                ///< chapters are read from here, also beside a stream
    bool isAlternativeInput = false;  ///< the file holds several programs

    // Likewise for the output.
    StreamHandle outputStream;
    QString outputPath;
    QString formatName;  ///< of the container; empty: by the path's extension

    /// The packets are copied as they are; only trim, chapters and tags count.
    bool isCopyJob = false;
    /// The bytes of the input stream or file are copied to the output path; only the tags count. A
    /// stream replaces an older file there, a file does not.
    bool isFileCopy = false;

    VX_MEDIA_COM::QVideoEncParam video;
    VX_MEDIA_COM::QAudioEncParam audio;
    VX_MEDIA_COM::QCropSettings crop;
    VX_MEDIA_COM::QAudioTagSetting tags;
    VX_MEDIA_COM::QSubtitleValueInfo selection;
    VX_MEDIA_COM::QSubtitleSettings subtitleStyle;
    VX_MEDIA_COM::QTrimTimeSet trim;
    VX_MEDIA_COM::QAudioEffectSetting audioEffect;
    VX_MEDIA_COM::QVideoEffectSettings videoEffect;

private:
    CountedHandle<QImageSubMediaManager> m_images;
    CountedHandle<QTextSubMediaManager> m_texts;
    CountedHandle<QAudioSubMediaManager> m_backgrounds;
};
