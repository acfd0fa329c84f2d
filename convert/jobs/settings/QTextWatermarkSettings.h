#pragma once

#include "QSubMediaSetting.h"

#include <QString>

namespace VX_MEDIA_COM {

/// A plain text on top of the output.
class QTextWatermarkSettings : public QSubMediaSetting
{
public:
    explicit QTextWatermarkSettings(int mediaType = kTextWatermark)
        : QSubMediaSetting(mediaType)
    {
    }
    QTextWatermarkSettings(const QTextWatermarkSettings &) = default;
    virtual QTextWatermarkSettings &operator=(const QTextWatermarkSettings &) = default;

    /// The type stays.
    void reset() { *this = QTextWatermarkSettings(type); }

    QString text;
    QString fontFamily;
    int fontSize = 18;  ///< in 1/256 of the picture's height
    int opacity = 255;
    quint32 color = 0xFFFFFFFF;
    WatermarkPlace place;

    // Handed to the library, which draws neither shadow nor outline and gives the rest no meaning.
    quint32 shadowColor = 0x80000000;
    quint32 outlineColor = 0xFF000000;
    QString extraText;
    int valueA = 0;
    bool switchA = true;
    bool switchB = false;
    bool switchC = false;
    bool switchD = false;
    bool switchE = false;
    bool switchF = false;
    double realA = 0.0;
    double realB = 0.0;
    double realC = 0.0;
    double realD = 0.0;
};

}  // namespace VX_MEDIA_COM
