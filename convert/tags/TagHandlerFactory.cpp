#include "TagHandlerFactory.h"

#include "AudioProbes.h"
#include "CApeTagHandler.h"
#include "CAsfTagHandler.h"
#include "CFlacTagHandler.h"
#include "CMp4TagHandler.h"
#include "COggTagHandler.h"
#include "CWavTagHandler.h"

namespace {

template <class Handler>
std::unique_ptr<CTagHandler> create(IByteStream *stream)
{
    int error = 0;
    auto handler = std::make_unique<Handler>(stream, error);
    return error == 0 ? std::move(handler) : nullptr;
}

/// It has no signature but a mark in each packet, `markAt` bytes into it.
bool isTransportStream(RangeReader file, int64_t markAt)
{
    constexpr uint32_t kMark = 0x47;
    constexpr int64_t kPacketSize = 188;  // from the mark on
    for (int packets = 0; packets < 3; ++packets) {
        RangeReader packet = file.take(markAt + kPacketSize);
        if (!packet.skip(markAt) || packet.big(1) != kMark)
            return false;
    }
    return true;
}

/// These containers keep MPEG frames back to back, so the probes find them; but a tag before the
/// container's header would ruin the file.
bool isContainer(IByteStream &stream)
{
    using namespace std::string_view_literals;
    RangeReader file(stream);
    for (ByteView signature : {"\0\0\1\xBA"sv, "caff"sv, "RIFF"sv, "RF64"sv, "riff"sv, "FORM"sv}) {
        if (file.startsWith(signature))
            return true;
    }
    return isTransportStream(file, 0) || isTransportStream(file, 4) ||
           (file.skip(4) && file.startsWith("ftyp"));
}

}  // namespace

std::unique_ptr<CTagHandler> CreateTagHandler(AudioFileType type, IByteStream *stream)
{
    if (!stream)
        return nullptr;
    bool isBareSound = false;
    switch (type) {
    case kAudioFileWav:
        return create<CWavTagHandler>(stream);
    case kAudioFileWma:
        return create<CAsfTagHandler>(stream);
    case kAudioFileM4a:
        return create<CMp4TagHandler>(stream);
    case kAudioFileOgg:
        return create<COggTagHandler>(stream);
    case kAudioFileFlac:
        return create<CFlacTagHandler>(stream);
    case kAudioFileMp3:
        isBareSound = !isContainer(*stream) && ProbeMpegAudioStream(stream) >= 0;
        break;
    case kAudioFileAac:
        isBareSound = !isContainer(*stream) && ProbeAdtsStream(stream) >= 0;
        break;
    case kAudioFileApe:
        isBareSound = ProbeApeAudioStream(stream) >= 0;
        break;
    case kAudioFileNone:
        break;
    }
    return isBareSound ? create<CApeTagHandler>(stream) : nullptr;
}
