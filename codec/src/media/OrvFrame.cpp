#include "OrvFrame.h"

#include "Guarded.h"
#include "PixelFormats.h"
#include "orv_media.h"

#include <algorithm>
#include <cmath>

namespace {

/// True when a sample is louder than the limit, which is a part of full scale.
template <class T>
bool isLouder(const void *samples, size_t count, double limit, double zero, double fullScale)
{
    const auto first = static_cast<const T *>(samples);
    return std::any_of(first, first + count, [=](T sample) {
        return std::fabs(double(sample) - zero) > limit * fullScale;
    });
}

}  // namespace

OrvFrame::OrvFrame(const AVFrame &picture, int64_t time, int64_t duration)
    : time(time)
    , duration(duration)
    , pixelFormat(deliveredPixelFormat(picture))
    , width(picture.width)
    , height(picture.height)
{
    std::copy_n(picture.data, 4, planes);
    std::copy_n(picture.linesize, 4, lineSizes);
}

size_t OrvFrame::sampleBytes() const
{
    const int size = av_get_bytes_per_sample(AVSampleFormat(sampleFormat));
    return size_t(std::max(sampleCount, 0)) * size_t(std::max(channels, 0)) * size_t(size);
}

int OrvFrameGetPixelFormat(const OrvFrame *frame)
{
    return frame ? frame->pixelFormat : 0;
}

int OrvFrameGetWidth(const OrvFrame *frame)
{
    return frame ? frame->width : 0;
}

int OrvFrameGetHeight(const OrvFrame *frame)
{
    return frame ? frame->height : 0;
}

uint8_t *OrvFrameGetPlane(const OrvFrame *frame, int plane)
{
    return frame && plane >= 0 && plane < 4 ? frame->planes[plane] : nullptr;
}

int OrvFrameGetLineSize(const OrvFrame *frame, int plane)
{
    return frame && plane >= 0 && plane < 4 ? frame->lineSizes[plane] : 0;
}

int64_t OrvFrameGetTime(const OrvFrame *frame)
{
    return frame ? frame->time : 0;
}

int64_t OrvFrameGetDuration(const OrvFrame *frame)
{
    return frame ? frame->duration : 0;
}

int OrvFrameCheckSilence(const OrvFrame *frame, double threshold)
{
    if (!frame || !frame->samples || frame->sampleCount < 1 || frame->channels < 1)
        return 1;
    const size_t count = size_t(frame->sampleCount) * size_t(frame->channels);
    const void *samples = frame->samples;
    switch (frame->sampleFormat) {
    case OrvSampleU8:
        return !isLouder<uint8_t>(samples, count, threshold, 128, 128);
    case OrvSampleS16:
        return !isLouder<int16_t>(samples, count, threshold, 0, 32768);
    case OrvSampleS32:
        return !isLouder<int32_t>(samples, count, threshold, 0, 2147483648.0);
    case OrvSampleFloat:
        return !isLouder<float>(samples, count, threshold, 0, 1);
    case OrvSampleDouble:
        return !isLouder<double>(samples, count, threshold, 0, 1);
    default:
        return 1;
    }
}

OrvFrame *OrvFrameCreate(void)
{
    return guarded(static_cast<OrvFrame *>(nullptr), [] { return new OrvFrame; });
}

void OrvFrameRelease(OrvFrame *frame)
{
    delete frame;
}

void OrvFrameSetSize(OrvFrame *frame, int width, int height)
{
    if (!frame)
        return;
    frame->width = width;
    frame->height = height;
}

void OrvFrameSetPixelFormat(OrvFrame *frame, int format)
{
    if (frame)
        frame->pixelFormat = format;
}

void OrvFrameSetColorMatrix(OrvFrame *frame, int matrix)
{
    if (frame)
        frame->colorMatrix = matrix;
}

void OrvFrameSetPlane(OrvFrame *frame, int plane, const void *data, int lineSize)
{
    if (!frame || plane < 0 || plane > 3)
        return;
    frame->planes[plane] = static_cast<uint8_t *>(const_cast<void *>(data));
    frame->lineSizes[plane] = lineSize;
}

void OrvFrameSetTime(OrvFrame *frame, int64_t time)
{
    if (frame)
        frame->time = time;
}

void OrvFrameSetSampleRate(OrvFrame *frame, int rate)
{
    if (frame)
        frame->sampleRate = rate;
}

void OrvFrameSetChannels(OrvFrame *frame, int channels)
{
    if (frame)
        frame->channels = channels;
}

void OrvFrameSetSampleFormat(OrvFrame *frame, int format)
{
    if (frame)
        frame->sampleFormat = format;
}

void OrvFrameSetSamples(OrvFrame *frame, const void *data, int count)
{
    if (!frame)
        return;
    frame->samples = data;
    frame->sampleCount = data ? count : 0;
}
