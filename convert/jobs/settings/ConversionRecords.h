#pragma once

#include <QtGlobal>

#include <string>

/// The records that describe one conversion. Nothing is checked when it is set: what the media
/// library cannot do fails the job. Byte strings hold UTF-8, colours are 0xAARRGGBB.
namespace VX_MEDIA_COM {

struct QVideoEncParam
{
    int codecId = 0;  ///< an `OrvCodec`; -1: no video, 0: the container's usual one
    int width = 0;    ///< without both sides: the size of the cut and turned picture
    int height = 0;
    int frameRateX100 = 0;  ///< holds over the fraction; without either the input's times stay
    int frameRateNum = 0;
    int frameRateDen = 0;
    int bitRate = 0;  ///< bits a second
    int quality = 0;  ///< 1 to 100, holds over the bit rate; 0 and -1: none
};

struct QAudioEncParam
{
    int codecId = 0;     ///< as for the video
    int sampleRate = 0;  ///< 0: 44100
    int channels = 0;    ///< 0: two
    int bitRate = 0;
    int quality = 0;        ///< as for the video
    int bitsPerSample = 0;  ///< 16, 24 or 32; any other leaves it to the encoder
};

/// In fractions of what it is a part of; the whole of it by default.
struct FractionRect
{
    double x = 0.0;
    double y = 0.0;
    double width = 1.0;
    double height = 1.0;
};

/// The picture is fitted into the crop frame; the rectangle is cut out of that, turned, and brought
/// to the output size.
struct QCropSettings
{
    /// The frame's size is given as it is after the rotation, and the picture is stretched.
    static constexpr int kModeTurnedFrame = 2;

    int cropMode = 0;
    /// 1, with a fill mode and another crop mode than the turned frame: the output size is the
    /// frame, and `fittedRect` is cut out of it.
    int fitFlag = 0;
    int frameWidth = 0;  ///< 0: the input's size
    int frameHeight = 0;
    int rotation = 0;  ///< clockwise degrees, quarter turns
    int cropOption = 0;
    int fillMode = 1;  ///< 0 stretches, any other keeps the aspect and fills the rest
    quint32 fillColor = 0xFF000000;
    FractionRect rect;
    FractionRect fittedRect;
};

struct QAudioTagSetting
{
    virtual ~QAudioTagSetting() = default;

    std::string title;
    std::string artist;
    std::string albumArtist;
    std::string composer;
    std::string album;
    std::string genre;
    std::string track;
    std::string year;
    std::string date;  ///< is not written
    std::string grouping;
    std::string comment;
    std::string disc;
    std::string copyright;
    std::string coverImage;                      ///< the bytes of an image file
    const std::string *pictureSource = nullptr;  ///< holds over `coverImage`; outlives the job
    int pictureLength = 0;                       ///< how many of those bytes; 0: no picture
};

struct QSubtitleValueInfo
{
    int programIndex = 0;  ///< of an alternative input
    int audioStream = 0;   ///< among the input's sound streams, from 0
    /// What is burnt in. 0 and `embeddedCount` + 1: nothing; between them: that stream of the
    /// input, counted from 1; above them: the file.
    int subtitleChoice = 0;
    int embeddedCount = 0;
    std::string subtitleFile;
};

struct QSubtitleSettings
{
    int scaleX = 100;  ///< percent
    int scaleY = 100;
    int timeOffsetMs = 0;    ///< positive: it shows later
    std::string fontFamily;  ///< empty: the subtitle's own

    // Handed to the library, which gives them no meaning.
    int styleA = 0;
    int styleB = 0;
    int styleC = 0;
    int styleD = 0;
    int styleE = 0;
    int styleF = 0;
    int styleG = 0;
    int styleH = 0;
    int styleI = 0;
    int realAX1000 = 0;
    int realBX1000 = 0;
};

/// In microseconds of the input.
struct QTrimTimeSet
{
    qint64 start = 0;
    qint64 duration = 0;  ///< 0: to the end
};

/// In percent.
struct QAudioEffectSetting
{
    int volume = 100;
    int speed = 100;  ///< of the pictures, too; 0 and below count as 100
    int pitch = 100;
};

struct QVideoEffectSettings
{
    int contrast = 100;    ///< percent
    int brightness = 0;    ///< -100 to 100
    int saturation = 100;  ///< percent
    int gamma = 100;       ///< percent
    int hue = 0;           ///< degrees
};

}  // namespace VX_MEDIA_COM
