#pragma once

#include <QPoint>

namespace VX_MEDIA_COM {

enum SubMediaType { kImageWatermark = 1, kTextWatermark = 2, kAudioBackground = 3 };

/// Something that is laid over the output of a conversion.
class QSubMediaSetting
{
public:
    explicit QSubMediaSetting(int mediaType)
        : type(mediaType)
    {
    }
    QSubMediaSetting(const QSubMediaSetting &) = default;
// Each record is only assigned from its own kind, and hides this one.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Woverloaded-virtual"
    virtual QSubMediaSetting &operator=(const QSubMediaSetting &) = default;
#pragma GCC diagnostic pop
    virtual ~QSubMediaSetting() = default;

    int type;  ///< a `SubMediaType`
};

/// Size and place of a watermark, in fractions of the output picture unless said otherwise.
struct WatermarkPlace
{
    QPointF scale = {100.0, 100.0};  ///< percent; only whole ones count
    bool isAligned = false;          ///< by `alignment` and `margin`, else by `position`
    QPointF position;                ///< of its top left corner
    int alignment = 17;              ///< as for `OrvTextSetAlignment`: top left
    QPointF margin;
};

}  // namespace VX_MEDIA_COM
