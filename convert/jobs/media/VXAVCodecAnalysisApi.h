#pragma once

#include <QtGlobal>

#include <string>

/// From the names of codecs and kinds of files to the numbers (`OrvCodec`) and format names of the
/// media library. All comparisons are exact, in case too.
class VXAVCodecAnalysisApi
{
public:
    /// 0 for an unknown code.
    static uint codecIDOfFourcc(const std::string &code);

    /// Of the code of an MP4 track, its first character in the highest byte. An unknown one comes
    /// back as it is.
    static uint M4vCodecIDOfFourcc(uint code);

    /// The container for a kind of file ("mkv"). An unknown kind comes back as it is.
    static std::string formatOfFourCC(const std::string &kind, const std::string &videoCode);

    /// The container, and its extension, for sound of this codec alone.
    static std::string formatOfCodecID(uint codecId, std::string &extension);

    /// The container to write for what `OrvReaderGetFormatName` says of a file with this brand.
    static std::string formatForFormatName(const std::string &formatName, const std::string &brand);

    /// A rate of television with its denominator 1001, else a whole number.
    static void GetVideoFrameRate(double rate, uint &numerator, uint &denominator);
};
