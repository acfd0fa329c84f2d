#include "TrackQueue.h"

#include "Guarded.h"
#include "MediaInput.h"
#include "PixelFormats.h"
#include "orv_media.h"

#include <algorithm>

namespace {

constexpr int kMostSamples = 1 << 20;
constexpr int kMostChannels = 64;

template <class T>
void toFloat(const void *from, std::vector<float> &to, float zero, float fullScale)
{
    const auto samples = static_cast<const T *>(from);
    std::transform(samples, samples + to.size(), to.begin(),
                   [=](T sample) { return (float(sample) - zero) / fullScale; });
}

}  // namespace

void TrackQueue::setSeekCallback(OrvTrackSeekCallback callback, void *context)
{
    const std::lock_guard lock(m_mutex);
    m_callback = callback;
    m_context = context;
}

bool TrackQueue::refill(int64_t time)
{
    OrvTrackSeekCallback callback = nullptr;
    void *context = nullptr;
    {
        const std::lock_guard lock(m_mutex);
        callback = m_callback;
        context = m_context;
    }
    if (callback)
        callback(context, time);
    return callback != nullptr;
}

void TrackQueue::clear()
{
    const std::lock_guard lock(m_mutex);
    m_entries.clear();
    m_bytes = 0;
    m_isEndMarked = false;
}

TrackQueue::Description TrackQueue::description() const
{
    const std::lock_guard lock(m_mutex);
    return m_entries.empty() ? Description{width, height, sampleRate, channels}
                             : m_entries.front().description;
}

void TrackQueue::setWatcher(std::function<void()> watcher)
{
    const std::lock_guard lock(m_mutex);
    m_watcher = std::move(watcher);
}

bool TrackQueue::copyPicture(const OrvFrame &frame, Entry &entry)
{
    const AVPixelFormat format = ffmpegPixelFormat(frame.pixelFormat);
    if (format == AV_PIX_FMT_NONE || frame.width < 1 || frame.height < 1 ||
        std::max(frame.width, frame.height) > MediaInput::kLongestSide)
        return false;
    for (int plane = 0; plane < av_pix_fmt_count_planes(format); ++plane) {
        if (!frame.planes[plane] ||
            frame.lineSizes[plane] < av_image_get_linesize(format, frame.width, plane))
            return false;
    }
    FramePointer copy(av_frame_alloc());
    if (!copy)
        return false;
    copy->format = format;
    copy->width = frame.width;
    copy->height = frame.height;
    if (frame.colorMatrix == OrvMatrixBt709)
        copy->colorspace = AVCOL_SPC_BT709;
    else if (frame.colorMatrix == OrvMatrixBt601)
        copy->colorspace = AVCOL_SPC_SMPTE170M;
    if (av_frame_get_buffer(copy.get(), 0) < 0)
        return false;
    av_image_copy(copy->data, copy->linesize, const_cast<const uint8_t **>(frame.planes),
                  frame.lineSizes, format, frame.width, frame.height);
    entry.bytes = uint64_t(av_image_get_buffer_size(format, frame.width, frame.height, 1));
    entry.picture.frame = std::move(copy);
    entry.picture.time = frame.time;
    entry.picture.duration = frame.duration;
    return true;
}

bool TrackQueue::copySound(const OrvFrame &frame, Entry &entry)
{
    if (frame.sampleRate < 1 || frame.channels < 1 || frame.channels > kMostChannels ||
        frame.sampleCount < 1 || frame.sampleCount > kMostSamples)
        return false;
    std::vector<float> &samples = entry.run.samples;
    samples.resize(size_t(frame.sampleCount) * size_t(frame.channels));
    switch (frame.sampleFormat) {
    case OrvSampleU8:
        toFloat<uint8_t>(frame.samples, samples, 128, 128);
        break;
    case OrvSampleS16:
        toFloat<int16_t>(frame.samples, samples, 0, 32768);
        break;
    case OrvSampleS32:
        toFloat<int32_t>(frame.samples, samples, 0, 2147483648.0f);
        break;
    case OrvSampleFloat:
        toFloat<float>(frame.samples, samples, 0, 1);
        break;
    case OrvSampleDouble:
        toFloat<double>(frame.samples, samples, 0, 1);
        break;
    default:
        return false;
    }
    entry.run.channels = frame.channels;
    entry.run.position = av_rescale(frame.time, frame.sampleRate, 1000000);
    entry.bytes = frame.sampleBytes();
    return true;
}

bool TrackQueue::push(const OrvFrame &frame)
{
    Entry entry;
    entry.time = frame.time;
    entry.description = {frame.width, frame.height, frame.sampleRate, frame.channels};
    const bool isVideo = kind == OrvTrackVideo;
    const bool marksEnd = isVideo ? !frame.planes[0] : !frame.samples;
    if (!marksEnd && !(isVideo ? copyPicture(frame, entry) : copySound(frame, entry)))
        return false;
    const std::lock_guard lock(m_mutex);
    if (marksEnd) {
        m_isEndMarked = true;
    } else {
        m_entries.push_back(std::move(entry));
        m_bytes += m_entries.back().bytes;
    }
    if (m_watcher)
        m_watcher();
    return true;
}

bool TrackQueue::takeEntry(Entry &entry)
{
    const std::lock_guard lock(m_mutex);
    if (m_entries.empty())
        return false;
    entry = std::move(m_entries.front());
    m_entries.pop_front();
    m_bytes -= entry.bytes;
    return true;
}

bool TrackQueue::take(Picture &picture)
{
    Entry entry;
    if (!takeEntry(entry))
        return false;
    picture = std::move(entry.picture);
    return true;
}

bool TrackQueue::take(SoundRun &run)
{
    Entry entry;
    if (!takeEntry(entry))
        return false;
    run = std::move(entry.run);
    return true;
}

uint64_t TrackQueue::bytes() const
{
    const std::lock_guard lock(m_mutex);
    return m_bytes;
}

bool TrackQueue::hasEnded() const
{
    const std::lock_guard lock(m_mutex);
    return m_isEndMarked && m_entries.empty();
}

int64_t TrackQueue::lastTime() const
{
    const std::lock_guard lock(m_mutex);
    return m_entries.empty() ? 0 : m_entries.back().time;
}

OrvTrack *OrvTrackCreate(int kind)
{
    if (kind != OrvTrackVideo && kind != OrvTrackAudio)
        return nullptr;
    return guarded(static_cast<OrvTrack *>(nullptr), [kind] {
        return new OrvTrack{{1}, std::make_shared<TrackQueue>(kind)};
    });
}

OrvTrack *OrvTrackRetain(OrvTrack *track)
{
    if (track)
        ++track->references;
    return track;
}

void OrvTrackRelease(OrvTrack *track)
{
    if (track && --track->references == 0)
        delete track;
}

void OrvTrackSetCodecTag(OrvTrack *, uint32_t) {}

void OrvTrackSetVideoSize(OrvTrack *track, int width, int height)
{
    if (!track)
        return;
    track->queue->width = width;
    track->queue->height = height;
}

// The frames say themselves in which format they are.
void OrvTrackSetFormat(OrvTrack *, int) {}

void OrvTrackSetFlag(OrvTrack *, int) {}

void OrvTrackSetValue(OrvTrack *, int64_t) {}

void OrvTrackSetSampleRate(OrvTrack *track, int rate)
{
    if (track)
        track->queue->sampleRate = rate;
}

void OrvTrackSetChannels(OrvTrack *track, int channels)
{
    if (track)
        track->queue->channels = channels;
}

void OrvTrackSetBitsPerSample(OrvTrack *, int) {}

void OrvTrackSetAudioExtra(OrvTrack *, int) {}

void OrvTrackSetSeekCallback(OrvTrack *track, OrvTrackSeekCallback callback, void *context)
{
    if (track)
        track->queue->setSeekCallback(callback, context);
}

void OrvTrackReset(OrvTrack *track)
{
    if (track)
        track->queue->clear();
}

int OrvTrackPushFrame(OrvTrack *track, OrvFrame *frame)
{
    return guarded(false, [&] { return track && frame && track->queue->push(*frame); });
}

uint64_t OrvTrackGetQueuedBytes(OrvTrack *track)
{
    return track ? track->queue->bytes() : 0;
}
