#include "AudioFrameHeader.h"

#include <iterator>

namespace {

enum MpegVersion { kMpeg25 = 0, kMpegReserved = 1, kMpeg2 = 2, kMpeg1 = 3 };

constexpr int kMpegSampleRates[4][3] = {
    {11025, 12000, 8000}, {}, {22050, 24000, 16000}, {44100, 48000, 32000}};

// kbit/s by layer, for the indices 1 to 14.
constexpr int kMpeg1BitRates[3][14] = {
    {32, 64, 96, 128, 160, 192, 224, 256, 288, 320, 352, 384, 416, 448},
    {32, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 384},
    {32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};
constexpr int kMpeg2BitRates[3][14] = {
    {32, 48, 56, 64, 80, 96, 112, 128, 144, 160, 176, 192, 224, 256},
    {8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
    {8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160}};

constexpr int kAdtsSampleRates[] = {96000, 88200, 64000, 48000, 44100, 32000,
                                    24000, 22050, 16000, 12000, 11025, 8000};

/// 1 to 3; 4 is the reserved code.
int layerOf(const uint8_t *bytes)
{
    return 4 - (bytes[1] >> 1 & 3);
}

bool isBitRateAllowed(int version, int layer, bool isMono, int index)
{
    if (index == 0 || index == 15)
        return false;
    if (version == kMpeg1 && layer == 2)
        return isMono ? index < 11 : index == 4 || index > 5;
    return version != kMpeg25 || layer != 3 || index <= 8;
}

}  // namespace

int ParseMpegAudioHeader(const uint8_t *bytes, AudioFrameHeader &header)
{
    const bool hasSync = bytes[0] == 0xFF && (bytes[1] & 0xE0) == 0xE0;
    const int version = bytes[1] >> 3 & 3;
    const int layer = layerOf(bytes);
    const int bitRateIndex = bytes[2] >> 4;
    const int sampleRateIndex = bytes[2] >> 2 & 3;
    const int padding = bytes[2] >> 1 & 1;
    const bool isMono = bytes[3] >> 6 == 3;
    const int emphasis = bytes[3] & 3;
    if (!hasSync || version == kMpegReserved || layer == 4 || sampleRateIndex == 3 ||
        emphasis == 2 || !isBitRateAllowed(version, layer, isMono, bitRateIndex))
        return -1;

    const auto &bitRates = version == kMpeg1 ? kMpeg1BitRates : kMpeg2BitRates;
    header.versionCode = version;
    header.sampleRate = kMpegSampleRates[version][sampleRateIndex];
    header.channels = isMono ? 1 : 2;
    header.bitRate = bitRates[layer - 1][bitRateIndex - 1] * 1000;
    if (layer == 1) {
        header.samplesPerFrame = 384;
        header.frameLength = (12 * header.bitRate / header.sampleRate + padding) * 4;
    } else {
        header.samplesPerFrame = layer == 2 || version == kMpeg1 ? 1152 : 576;
        header.frameLength =
            header.samplesPerFrame / 8 * header.bitRate / header.sampleRate + padding;
    }
    return 0;
}

int ParseMpegLayer3Header(const uint8_t *bytes, AudioFrameHeader &header)
{
    return layerOf(bytes) == 3 ? ParseMpegAudioHeader(bytes, header) : -1;
}

int ParseAdtsHeader(const uint8_t *bytes, AudioFrameHeader &header)
{
    const bool hasSyncAndNoLayer = bytes[0] == 0xFF && (bytes[1] & 0xF6) == 0xF0;
    const bool hasChecksum = (bytes[1] & 1) == 0;
    const size_t sampleRateIndex = bytes[2] >> 2 & 15;
    const int channels = (bytes[2] & 1) << 2 | bytes[3] >> 6;
    const int length = (bytes[3] & 3) << 11 | bytes[4] << 3 | bytes[5] >> 5;
    if (!hasSyncAndNoLayer || sampleRateIndex >= std::size(kAdtsSampleRates) || channels == 0 ||
        length <= kAdtsHeaderSize + (hasChecksum ? 2 : 0))
        return -1;

    header.versionCode = bytes[1] >> 3 & 1;
    header.sampleRate = kAdtsSampleRates[sampleRateIndex];
    header.channels = channels;
    header.samplesPerFrame = 1024;
    header.bitRate = static_cast<int>(int64_t{header.sampleRate} * length * 8 / 1024);
    header.frameLength = length;
    return 0;
}
