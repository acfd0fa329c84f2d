#include "QMediaFormatInfo.h"

#include "orv_global.h"
#include "orv_media.h"

#include <QDebug>

#include <array>
#include <vector>

namespace {

constexpr qint64 kSecond = 1000000;
constexpr int kLastLineOfBt601 = 576;

bool hasRate(const QMediaFormatInfo &format)
{
    return format.frameRateNum > 0 && format.frameRateDen > 0;
}

/// The start of the frame that holds the time.
qint64 frameStart(const QMediaFormatInfo &format, qint64 time)
{
    if (!hasRate(format))
        return time;
    const qint64 unit = format.frameRateDen * kSecond;
    return time * format.frameRateNum / unit * unit / format.frameRateNum;
}

/// From the end of the medium to a time in the frame that ends it.
qint64 beyondEnd(const QMediaFormatInfo &format, qint64 end, bool align)
{
    if (!align)
        return end <= 1 ? 0 : -1;
    return hasRate(format) ? format.frameRateDen * kSecond / format.frameRateNum + 1 : 0;
}

/// The picture in one colour. The buffers belong to this object and must outlive the frame's use.
class PlainPicture
{
public:
    explicit PlainPicture(const QMediaFormatInfo &format)
        : m_size{(format.width + 1) / 2 * 2, (format.height + 1) / 2 * 2}
    {
        const uint32_t argb = format.bgColor.rgba();
        if (format.videoFormat == OrvPixelBgra) {
            m_packed.assign(std::size_t(m_size[0]) * m_size[1], argb);
            return;
        }
        m_matrix = format.height <= kLastLineOfBt601 ? OrvMatrixBt601 : OrvMatrixBt709;
        const uint32_t colour = OrvColorFromRgba(argb, m_matrix, 0);
        const std::size_t pixels = std::size_t(m_size[0]) * m_size[1];
        m_planes[0].assign(pixels, OrvColorGetY(colour));
        m_planes[1].assign(pixels / 4, OrvColorGetU(colour));
        m_planes[2].assign(pixels / 4, OrvColorGetV(colour));
        if (format.videoFormat == OrvPixelYuva420)
            m_planes[3].assign(pixels, uint8_t(format.bgColor.alpha()));
    }

    void setPlanes(OrvFrame *frame) const
    {
        if (!m_packed.empty()) {
            OrvFrameSetPlane(frame, 0, m_packed.data(), m_size[0] * 4);
            return;
        }
        OrvFrameSetColorMatrix(frame, m_matrix);
        for (int plane = 0; plane < 4 && !m_planes[plane].empty(); ++plane) {
            const bool isChroma = plane == 1 || plane == 2;
            OrvFrameSetPlane(frame, plane, m_planes[plane].data(),
                             isChroma ? m_size[0] / 2 : m_size[0]);
        }
    }

private:
    const std::array<int, 2> m_size;  // even
    int m_matrix = 0;
    std::vector<uint32_t> m_packed;
    std::array<std::vector<uint8_t>, 4> m_planes;
};

void pushAt(OrvTrack *track, OrvFrame *frame, qint64 time)
{
    OrvFrameSetTime(frame, time);
    OrvTrackPushFrame(track, frame);
}

}  // namespace

void QMediaFormatInfo::InitVideoTrack(void *track, const QMediaFormatInfo &format, qint64 value)
{
    auto *video = static_cast<OrvTrack *>(track);
    OrvTrackSetCodecTag(video, format.videoTag);
    OrvTrackSetVideoSize(video, format.width, format.height);
    OrvTrackSetFormat(video, format.videoFormat);
    OrvTrackSetFlag(video, 1);
    OrvTrackSetValue(video, value);
}

void QMediaFormatInfo::InitAudioTrack(void *track, const QMediaFormatInfo &format, qint64 value)
{
    auto *audio = static_cast<OrvTrack *>(track);
    OrvTrackSetCodecTag(audio, format.audioTag);
    OrvTrackSetSampleRate(audio, format.sampleRate);
    OrvTrackSetChannels(audio, format.channels);
    OrvTrackSetFormat(audio, format.sampleFormat);
    OrvTrackSetFlag(audio, 1);
    if (value != -1)
        OrvTrackSetValue(audio, value);
}

void QMediaFormatInfo::seekVideoTrack(void *track, const QMediaFormatInfo &format, qint64 time,
                                      qint64 end, bool align)
{
    auto *video = static_cast<OrvTrack *>(track);
    if (!video)
        return;
    OrvTrackReset(video);
    if (format.videoFormat != OrvPixelYuv420 && format.videoFormat != OrvPixelYuva420 &&
        format.videoFormat != OrvPixelBgra) {
        qWarning("info.mVframeFormat is no support");
        return;
    }
    const PlainPicture picture(format);
    OrvFrame *frame = OrvFrameCreate();
    OrvFrameSetSize(frame, format.width, format.height);
    OrvFrameSetPixelFormat(frame, format.videoFormat);
    picture.setPlanes(frame);
    pushAt(video, frame, frameStart(format, time));
    pushAt(video, frame, frameStart(format, end + beyondEnd(format, end, align)));
    OrvFrameSetPlane(frame, 0, nullptr, 0);
    OrvTrackPushFrame(video, frame);
    OrvFrameRelease(frame);
}

void QMediaFormatInfo::seekAudioTrack(void *track, const QMediaFormatInfo &format, qint64 time,
                                      qint64 end, bool align)
{
    auto *audio = static_cast<OrvTrack *>(track);
    if (!audio)
        return;
    OrvTrackReset(audio);
    static constexpr uint8_t kSilence[8] = {};
    OrvFrame *frame = OrvFrameCreate();
    OrvFrameSetSampleRate(frame, format.sampleRate);
    OrvFrameSetChannels(frame, format.channels);
    OrvFrameSetSampleFormat(frame, format.sampleFormat);
    OrvFrameSetSamples(frame, kSilence, 1);
    // The sound ends one frame later than the picture.
    qint64 stop = end + beyondEnd(format, end, align);
    if (hasRate(format)) {
        const qint64 unit = format.frameRateDen * kSecond;
        stop = (stop * format.frameRateNum / unit + 1) * unit / format.frameRateNum;
    }
    pushAt(audio, frame, frameStart(format, time));
    pushAt(audio, frame, stop);
    OrvFrameSetSamples(frame, nullptr, 0);
    OrvTrackPushFrame(audio, frame);
    OrvFrameRelease(frame);
}
