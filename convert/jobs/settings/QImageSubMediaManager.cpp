#include "QImageSubMediaManager.h"

#include "Truncated.h"

using namespace VX_MEDIA_COM;

namespace {

void writeSources(OrvConvParams *params, const QImageWatermarkSettings &image)
{
    if (image.imagePlayer)
        OrvConvSetImageWmMedia(params, image.imagePlayer.get());
    else if (image.imageStream)
        OrvConvSetImageWmStream(params, image.imageStream.get());
    else if (!image.imagePath.isEmpty())
        OrvConvSetImageWmStream(params, streamOfFile(image.imagePath).get());

    if (image.maskStream)
        OrvConvSetImageWmStream2(params, image.maskStream.get());
    else if (!image.maskPath.isEmpty())
        OrvConvSetImageWmFile2(params, image.maskPath.toUtf8().constData());
}

void writePlace(OrvConvParams *params, const WatermarkPlace &place)
{
    OrvConvSetImageWmPairA(params, truncated<qint64>(place.scale.x()),
                           truncated<qint64>(place.scale.y()));
    if (place.isAligned) {
        OrvConvSetImageWmModeValue(params, place.alignment);
        OrvConvSetImageWmModeRealA(params, place.margin.x());
        OrvConvSetImageWmModeRealB(params, place.margin.y());
    } else {
        OrvConvSetImageWmFixedRealPair(params, place.position.x(), place.position.y());
    }
}

void writeUnusedValues(OrvConvParams *params, const QImageWatermarkSettings &image)
{
    OrvConvSetImageWmValueA(params, image.valueA);
    OrvConvSetImageWmValueB(params, image.valueB);
    OrvConvSetImageWmValueC(params, image.valueC);
    OrvConvSetImageWmValueD(params, image.valueD);
    OrvConvSetImageWmValueE(params, image.valueE);
    OrvConvSetImageWmValueF(params, image.valueF);
    OrvConvSetImageWmPairB(params, image.pairB.x(), image.pairB.y());
    OrvConvSetImageWmPairC(params, image.pairC.x(), image.pairC.y());
    OrvConvSetImageWmPairD(params, image.pairD.x(), image.pairD.y());
    OrvConvSetImageWmPairE(params, image.pairE.x(), image.pairE.y());
    OrvConvSetImageWmRealA(params, image.realA);
    OrvConvSetImageWmRealB(params, image.realB);
    OrvConvSetImageWmRealPair(params, image.realPair.x(), image.realPair.y());
    OrvConvSetImageWmSwitchA(params, image.switchA);
    OrvConvSetImageWmSwitchB(params, image.switchB);
    OrvConvSetImageWmSwitchC(params, image.switchC);
    OrvConvSetImageWmSwitchD(params, image.switchD);
}

}  // namespace

void QImageSubMediaManager::refreshMediaConfig(void *params, QSubMediaSetting *record)
{
    auto *const output = static_cast<OrvConvParams *>(params);
    const auto *const image = dynamic_cast<Record *>(record);
    if (!output || !image)
        return;
    writeSources(output, *image);
    const FractionRect &rect = image->rect;
    OrvConvSetImageWmRect(output, rect.x, rect.y, rect.width, rect.height);
    OrvConvSetImageWmOpacity(output, image->opacity);
    OrvConvSetImageWmAngle(output, image->isHalfTurned ? int((qint64(image->angle) + 180) % 360)
                                                       : image->angle);
    writePlace(output, image->place);
    writeUnusedValues(output, *image);
}
