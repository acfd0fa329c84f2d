#pragma once

#include "ConversionRecords.h"
#include "MediaHandles.h"
#include "QSubMediaSetting.h"

namespace VX_MEDIA_COM {

/// An image or a video on top of the output. A copy has its own holds on the streams and the
/// player.
class QImageWatermarkSettings : public QSubMediaSetting
{
public:
    explicit QImageWatermarkSettings(int mediaType = kImageWatermark)
        : QSubMediaSetting(mediaType)
    {
    }

    /// The type stays.
    void reset() { *this = QImageWatermarkSettings(type); }

    // The first of these that is set is the source.
    PlayerHandle imagePlayer;
    StreamHandle imageStream;
    QString imagePath;

    // Likewise for a second image, whose alpha masks the first.
    StreamHandle maskStream;
    QString maskPath;

    FractionRect rect;  ///< the part of the image that is used
    int opacity = 255;
    int angle = 0;  ///< clockwise degrees
    bool isHalfTurned = false;
    WatermarkPlace place;

    // Handed to the library, which gives them no meaning.
    int valueA = 0;
    int valueB = 100;
    int valueC = 100;
    int valueD = 100;
    int valueE = 0;
    int valueF = 0;
    QPoint pairB;
    QPoint pairC;
    QPoint pairD;
    QPoint pairE;
    double realA = 0.0;
    double realB = 0.0;
    QPointF realPair;
    bool switchA = false;
    bool switchB = true;
    bool switchC = false;
    bool switchD = false;
};

}  // namespace VX_MEDIA_COM
