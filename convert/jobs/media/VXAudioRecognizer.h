#pragma once

#include "MediaHandles.h"

#include "orv_recognizer.h"

#include <QObject>

#include <string>

struct VXRecognizerAudioFormat
{
    int sampleFormat = 0;  ///< an `OrvSampleFormat`
    int sampleRate = 0;
    int channels = 0;
    int extra = 0;
};

/// In UTF-8; what is not known is empty.
struct VXAudioTagInfo
{
    std::string title;
    std::string artist;
    std::string album_artist;
    std::string composer;
    std::string album;
    std::string genre;
    std::string track;
    std::string year;
    std::string date;
    std::string grouping;
    std::string comment;
    std::string disc;
    std::string dvd_size;
    std::string dvd_clip;
    std::string lyrics;
    std::string copyright;
    std::string coverImage;  ///< the bytes of an image file
    int coverImageSize = 0;
};

/// Asks the media library what a piece of sound is. The library knows the tags stored in a file;
/// for tracks and pushed frames it has nobody to ask, and never completes. One thread only.
class VXAudioRecognizer : public QObject
{
    Q_OBJECT

public:
    using Track = OrvTrack *;
    using Frame = OrvFrame *;

    explicit VXAudioRecognizer(QObject *parent = nullptr);
    ~VXAudioRecognizer() override;

    bool GetRecognizerCompleted() const;
    VXAudioTagInfo GetAudioTagInfo() const;

    /// Of an `OrvSampleFormat`; 0 for any other number.
    static int getBitDepth(int sampleFormat);

public slots:
    // Each of these three ends the recognition before it.

    /// Of frames that come through `RecognizerAudioFrane`.
    void CreateAudioRecognizer(VXRecognizerAudioFormat audioFormat);
    /// Takes a reference of its own.
    void CreateAudioRecognizer(Track recognizerTrack);
    void CreateAudioRecognizerFromFilepath(QString filepath);

    void StopRecognizer();

    /// Queues a copy while the recognition runs. Once more than 128 MiB have been waiting, no frame
    /// is taken any more, since the sound would have a gap.
    void RecognizerAudioFrane(Frame frame);

    void ReleaseAudioRecognizer();

private:
    void recognize(TrackHandle track);

    const std::unique_ptr<OrvRecognizer, FreedBy<OrvRecognizerDestroy>> m_recognizer;
    TrackHandle m_track;
    bool m_takesFrames = false;
};
