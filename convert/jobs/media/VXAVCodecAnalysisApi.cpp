#include "VXAVCodecAnalysisApi.h"

#include "Truncated.h"

#include "orv_convert.h"

#include <string_view>
#include <utility>

namespace {

// The library makes no output of these two.
constexpr uint kTimedText = 0x17005;
constexpr uint kAsfSound = 0x1502a;

constexpr std::pair<std::string_view, uint> kCodes[] = {
    {"mpg1", OrvCodecMpeg1},
    {"mp1v", OrvCodecMpeg1},
    {"HMP2", OrvCodecMpeg2},
    {"mp2v", OrvCodecMpeg2},
    {"H263", OrvCodecH263},
    {"H264", OrvCodecH264},
    {"H265", OrvCodecH265},
    {"MJPG", OrvCodecMjpeg},
    {"MP4V", OrvCodecMpeg4},
    {"Xvid", OrvCodecXvid},
    {"DIVX", OrvCodecDx50},
    {"mp43", OrvCodecMsMpeg4v3},
    {"WMV1", OrvCodecWmv1},
    {"WMV2", OrvCodecWmv2},
    {"WMV3", OrvCodecWmv3},
    {"vc-1", OrvCodecVc1},
    {"flv1", OrvCodecFlv1},
    {"DV50", OrvCodecDv},
    {"DV60", OrvCodecDv},
    {"OGV", OrvCodecTheora},
    {"VP8", OrvCodecVp8},
    {"VP9", OrvCodecVp9},

    {"PCM", OrvCodecPcm16},
    {"APE", OrvCodecPcm16},
    {"pcmb", OrvCodecPcm16BigEndian},
    {"in24", OrvCodecPcm24BigEndian},
    {"caf", OrvCodecAdpcmImaQt},
    {"fmp3", OrvCodecAdpcmSwf},
    {"AMRN", OrvCodecAmrNb},
    {"MP2A", OrvCodecMp2},
    {"MP3", OrvCodecMp3},
    {"AAC", OrvCodecAac},
    {"AC3", OrvCodecAc3},
    {"OGG", OrvCodecVorbis},
    {"VBIS", OrvCodecVorbis},
    {"wma1", OrvCodecWma1},
    {"wma2", OrvCodecWma2},
    {"wma3", OrvCodecWmaPro},
    {"flac", OrvCodecFlac},
    {"alac", OrvCodecAlac},
};

constexpr uint packed(std::string_view code)
{
    return uint(code[0]) << 24 | uint(code[1]) << 16 | uint(code[2]) << 8 | uint(code[3]);
}

constexpr std::pair<uint, uint> kTrackCodes[] = {
    {packed("mp4v"), OrvCodecMpeg4}, {packed("avc1"), OrvCodecH264},
    {packed("drmi"), OrvCodecH264},  {packed("aac "), OrvCodecAac},
    {packed("ac-3"), OrvCodecAc3},   {packed("ec-3"), OrvCodecEac3},
    {packed("alaw"), OrvCodecALaw},  {packed("ulaw"), OrvCodecMuLaw},
    {packed("tx3g"), kTimedText},
};

constexpr std::pair<std::string_view, std::string_view> kKinds[] = {
    {"m4v", "mp4"},  {"m4a", "mp4"},      {"m4b", "mp4"},      {"m4r", "mp4"},   {"wmv", "asf"},
    {"wma", "asf"},  {"mkv", "matroska"}, {"mka", "matroska"}, {"ts", "mpegts"}, {"trp", "mpegts"},
    {"DivX", "avi"}, {"ogv", "ogg"},      {"WebM", "webm"},    {"aac", "adts"},  {"alac", "mov"},
};

template <class Key, class Value, size_t Count>
Value lookUp(const std::pair<Key, Value> (&table)[Count], Key wanted, Value otherwise)
{
    for (const auto &[key, value] : table) {
        if (key == wanted)
            return value;
    }
    return otherwise;
}

std::string formatOfMp4Brand(const std::string &brand)
{
    if (brand == "qt  ")
        return "mov";
    if (brand == "f4v ")
        return "f4v";
    const std::string family = brand.substr(0, 3);
    return family == "3gp" || family == "3g2" ? family : "mp4";
}

}  // namespace

uint VXAVCodecAnalysisApi::codecIDOfFourcc(const std::string &code)
{
    return lookUp(kCodes, std::string_view(code), 0u);
}

uint VXAVCodecAnalysisApi::M4vCodecIDOfFourcc(uint code)
{
    return lookUp(kTrackCodes, code, code);
}

std::string VXAVCodecAnalysisApi::formatOfFourCC(const std::string &kind,
                                                 const std::string &videoCode)
{
    if (kind == "mpg")
        return videoCode == "mp1v" ? "mpeg" : "vob";
    return std::string(lookUp(kKinds, std::string_view(kind), std::string_view(kind)));
}

std::string VXAVCodecAnalysisApi::formatOfCodecID(uint codecId, std::string &extension)
{
    if (codecId == OrvCodecAac) {
        extension = "m4a";
        return "mp4";
    }
    extension = codecId == kAsfSound ? "asf" : "mp3";
    return extension;
}

std::string VXAVCodecAnalysisApi::formatForFormatName(const std::string &formatName,
                                                      const std::string &brand)
{
    if (formatName == "mov,mp4,m4a,3gp,3g2,mj2")
        return formatOfMp4Brand(brand);
    if (formatName == "matroska,webm")
        return brand == "matroska" || brand == "webm" ? brand : "mp4";
    return formatName;
}

void VXAVCodecAnalysisApi::GetVideoFrameRate(double rate, uint &numerator, uint &denominator)
{
    struct TelevisionRate
    {
        double above;
        double below;
        uint numerator;
    };
    static constexpr TelevisionRate kRates[] = {
        {23.5, 23.99, 24000}, {29.5, 29.99, 30000}, {59.5, 59.99, 60000}};
    for (const TelevisionRate &known : kRates) {
        if (known.above < rate && rate < known.below) {
            numerator = known.numerator;
            denominator = 1001;
            return;
        }
    }
    numerator = truncated<uint>(rate + 0.01);
    denominator = 1;
}
