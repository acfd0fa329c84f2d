#include "AudioProbes.h"

#include "AudioFrameHeader.h"
#include "CBufferedStream.h"
#include "Id3v2Header.h"

namespace {

struct FrameKind
{
    int (*parse)(const uint8_t *bytes, AudioFrameHeader &header);
    int headerSize;
    int offsetsTried;
};

constexpr FrameKind kMpegFrames = {ParseMpegAudioHeader, kMpegHeaderSize, 1450};
constexpr FrameKind kLayer3Frames = {ParseMpegLayer3Header, kMpegHeaderSize, 1450};
constexpr FrameKind kAdtsFrames = {ParseAdtsHeader, kAdtsHeaderSize, 1552};
constexpr int kApeOffsetsTried = 4096;

int64_t probeTagEnd(IByteStream *stream, ByteView signature)
{
    if (!stream)
        return -1;
    RangeReader file(*stream);
    const std::optional<Id3v2Header> header = Id3v2Header::read(file, signature);
    return header && file.skip(header->bodySize + header->footerSize()) ? file.position() : -1;
}

/// The first of some offsets behind a leading tag where `isFound` is true of the rest of the file.
template <class Predicate>
int64_t search(IByteStream *stream, int offsetsTried, Predicate isFound)
{
    CBufferedStream buffered(stream);
    RangeReader rest(buffered, offsetBehindId3v2(buffered));
    for (int tried = 0; tried < offsetsTried && rest.left() > 0; ++tried, rest.skip(1)) {
        if (isFound(rest))
            return rest.position();
    }
    return -1;
}

std::optional<AudioFrameHeader> headerAt(RangeReader at, const FrameKind &kind)
{
    const ByteString bytes = at.bytes(kind.headerSize);
    AudioFrameHeader header;
    if (!at.isOk() || kind.parse(reinterpret_cast<const uint8_t *>(bytes.data()), header) != 0)
        return std::nullopt;
    return header;
}

bool agree(const AudioFrameHeader &first, const std::optional<AudioFrameHeader> &other)
{
    return other && first.versionCode == other->versionCode &&
           first.sampleRate == other->sampleRate && first.channels == other->channels &&
           first.samplesPerFrame == other->samplesPerFrame;
}

bool beginsWithFrames(RangeReader at, const FrameKind &kind)
{
    const auto first = headerAt(at, kind);
    if (!first || !at.skip(first->frameLength))
        return false;
    const auto second = headerAt(at, kind);
    if (!agree(*first, second))
        return false;
    at.skip(second->frameLength);
    return at.left() < kind.headerSize || at.startsWith("TAG") ||
           at.startsWith(ByteView("APETAGEX").substr(0, kind.headerSize)) ||
           agree(*first, headerAt(at, kind));
}

int64_t probeFrames(IByteStream *stream, const FrameKind &kind)
{
    return search(stream, kind.offsetsTried,
                  [&kind](const RangeReader &at) { return beginsWithFrames(at, kind); });
}

bool beginsWithApeHeader(RangeReader at)
{
    constexpr uint32_t kFirstVersionWithDescriptor = 3980;
    if (at.bytes(4) != "MAC ")
        return false;
    if (at.little(2) < kFirstVersionWithDescriptor) {
        at.skip(4);
    } else {
        at.skip(2);
        const int64_t descriptorLength = at.little(4);
        at.skip(descriptorLength - 12);
        at.skip(16);
        const uint32_t bits = at.little(2);
        if (bits != 8 && bits != 16 && bits != 24 && bits != 32)
            return false;
    }
    const uint32_t channels = at.little(2);
    const uint32_t sampleRate = at.little(4);
    return channels >= 1 && channels <= 8 && sampleRate >= 1 && sampleRate <= 655350;
}

}  // namespace

int64_t ProbeId3v2End(IByteStream *stream)
{
    return probeTagEnd(stream, "ID3");
}

int64_t ProbeEa3End(IByteStream *stream)
{
    return probeTagEnd(stream, "ea3");
}

int64_t ProbeEa3Stream(IByteStream *stream)
{
    if (!stream)
        return -1;
    const int64_t start = std::max<int64_t>(ProbeEa3End(stream), 0);
    RangeReader header(*stream, start);
    return header.bytes(3) == "EA3" && header.skip(1) && header.big(2) == 0x60 ? start : -1;
}

int64_t ProbeMpegAudioStream(IByteStream *stream)
{
    return probeFrames(stream, kMpegFrames);
}

int64_t ProbeMpegLayer3Stream(IByteStream *stream)
{
    return probeFrames(stream, kLayer3Frames);
}

int64_t ProbeAdtsStream(IByteStream *stream)
{
    return probeFrames(stream, kAdtsFrames);
}

int64_t ProbeApeAudioStream(IByteStream *stream)
{
    return search(stream, kApeOffsetsTried, beginsWithApeHeader);
}

int64_t offsetBehindId3v2(IByteStream &stream)
{
    return std::max<int64_t>(ProbeId3v2End(&stream), 0);
}
