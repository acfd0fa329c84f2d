#include "VXAudioRecognizer.h"

namespace {

constexpr uint32_t kRawSoundTag = 0x4d524641;  // "AFRM"
constexpr uint64_t kMostQueuedBytes = 128 << 20;

constexpr std::pair<const char *, std::string VXAudioTagInfo::*> kTexts[] = {
    {"title", &VXAudioTagInfo::title},         {"artist", &VXAudioTagInfo::artist},
    {"album", &VXAudioTagInfo::album},         {"album_artist", &VXAudioTagInfo::album_artist},
    {"comment", &VXAudioTagInfo::comment},     {"composer", &VXAudioTagInfo::composer},
    {"copyright", &VXAudioTagInfo::copyright}, {"date", &VXAudioTagInfo::date},
    {"disc", &VXAudioTagInfo::disc},           {"dvd_clip", &VXAudioTagInfo::dvd_clip},
    {"dvd_size", &VXAudioTagInfo::dvd_size},   {"genre", &VXAudioTagInfo::genre},
    {"grouping", &VXAudioTagInfo::grouping},   {"lyrics", &VXAudioTagInfo::lyrics},
    {"track", &VXAudioTagInfo::track},         {"year", &VXAudioTagInfo::year},
};

}  // namespace

VXAudioRecognizer::VXAudioRecognizer(QObject *parent)
    : QObject(parent)
    , m_recognizer(OrvRecognizerCreate(kOrvReserved))
{
}

VXAudioRecognizer::~VXAudioRecognizer()
{
    ReleaseAudioRecognizer();
}

int VXAudioRecognizer::getBitDepth(int sampleFormat)
{
    switch (sampleFormat) {
    case OrvSampleU8:
        return 8;
    case OrvSampleS16:
        return 16;
    case OrvSampleS32:
    case OrvSampleFloat:
        return 32;
    case OrvSampleDouble:
        return 64;
    default:
        return 0;
    }
}

void VXAudioRecognizer::CreateAudioRecognizer(VXRecognizerAudioFormat audioFormat)
{
    OrvTrack *const track = OrvTrackCreate(OrvTrackAudio);
    OrvTrackSetCodecTag(track, kRawSoundTag);
    OrvTrackSetSampleRate(track, audioFormat.sampleRate);
    OrvTrackSetChannels(track, audioFormat.channels);
    OrvTrackSetFormat(track, audioFormat.sampleFormat);
    OrvTrackSetBitsPerSample(track, getBitDepth(audioFormat.sampleFormat));
    if (audioFormat.extra != 0)
        OrvTrackSetAudioExtra(track, audioFormat.extra);
    recognize(TrackHandle::adopt(track));
}

void VXAudioRecognizer::CreateAudioRecognizer(Track recognizerTrack)
{
    recognize(TrackHandle::share(recognizerTrack));
}

void VXAudioRecognizer::recognize(TrackHandle track)
{
    ReleaseAudioRecognizer();
    m_track = std::move(track);
    m_takesFrames = OrvRecognizerOpenTrack(m_recognizer.get(), nullptr, m_track.get(), nullptr) &&
                    OrvRecognizerStart(m_recognizer.get());
}

void VXAudioRecognizer::CreateAudioRecognizerFromFilepath(QString filepath)
{
    ReleaseAudioRecognizer();
    if (OrvRecognizerOpenFile(m_recognizer.get(), filepath.toUtf8().constData()))
        OrvRecognizerStart(m_recognizer.get());
}

void VXAudioRecognizer::StopRecognizer()
{
    OrvRecognizerStop(m_recognizer.get());
}

void VXAudioRecognizer::RecognizerAudioFrane(Frame frame)
{
    if (!frame || !m_takesFrames)
        return;
    if (GetRecognizerCompleted() || OrvTrackGetQueuedBytes(m_track.get()) > kMostQueuedBytes)
        m_takesFrames = false;
    else
        OrvTrackPushFrame(m_track.get(), frame);
}

void VXAudioRecognizer::ReleaseAudioRecognizer()
{
    StopRecognizer();
    OrvRecognizerClose(m_recognizer.get());
    m_track = {};
    m_takesFrames = false;
}

bool VXAudioRecognizer::GetRecognizerCompleted() const
{
    return OrvRecognizerGetState(m_recognizer.get()) == 1;
}

VXAudioTagInfo VXAudioRecognizer::GetAudioTagInfo() const
{
    VXAudioTagInfo tags;
    for (const auto &[key, field] : kTexts) {
        if (const void *const text = OrvRecognizerGetTag(m_recognizer.get(), key))
            tags.*field = static_cast<const char *>(text);
    }
    if (const auto *const cover =
            static_cast<const OrvBlob *>(OrvRecognizerGetTag(m_recognizer.get(), "cover_image"))) {
        const uint8_t *const bytes = OrvBlobGetData(cover);
        tags.coverImage.assign(bytes, bytes + OrvBlobGetSize(cover));
        tags.coverImageSize = int(tags.coverImage.size());
    }
    return tags;
}
