#pragma once

#include <cstdint>

struct AudioFrameHeader
{
    int versionCode = 0;
    int sampleRate = 0;  ///< Hz
    int channels = 0;
    int bitRate = 0;  ///< bits per second
    int samplesPerFrame = 0;
    int frameLength = 0;  ///< bytes, with the header
};

constexpr int kMpegHeaderSize = 4;
constexpr int kAdtsHeaderSize = 7;

// Each reads a header of the size above and returns 0, or -1 for bytes that are none.

int ParseMpegAudioHeader(const uint8_t *bytes, AudioFrameHeader &header);
int ParseMpegLayer3Header(const uint8_t *bytes, AudioFrameHeader &header);
int ParseAdtsHeader(const uint8_t *bytes, AudioFrameHeader &header);
