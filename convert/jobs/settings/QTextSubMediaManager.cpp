#include "QTextSubMediaManager.h"

#include "FontFamily.h"
#include "Truncated.h"

#include "orv_convert.h"

using namespace VX_MEDIA_COM;

namespace {

void writePlace(OrvConvParams *params, const WatermarkPlace &place)
{
    OrvConvSetTextWmPairA(params, truncated<qint64>(place.scale.x()),
                          truncated<qint64>(place.scale.y()));
    if (place.isAligned) {
        OrvConvSetTextWmModeValue(params, place.alignment);
        OrvConvSetTextWmModeRealA(params, place.margin.x());
        OrvConvSetTextWmModeRealB(params, place.margin.y());
    } else {
        OrvConvSetTextWmFixedRealPair(params, place.position.x(), place.position.y());
    }
}

void writeUnusedValues(OrvConvParams *params, const QTextWatermarkSettings &text)
{
    OrvConvSetTextWmColorB(params, text.shadowColor);
    OrvConvSetTextWmColorC(params, text.outlineColor);
    if (!text.extraText.isEmpty())
        OrvConvSetTextWmExtraText(params, text.extraText.toUtf8().constData());
    OrvConvSetTextWmValueA(params, text.valueA);
    OrvConvSetTextWmSwitchA(params, text.switchA);
    OrvConvSetTextWmSwitchB(params, text.switchB);
    OrvConvSetTextWmSwitchC(params, text.switchC);
    OrvConvSetTextWmSwitchD(params, text.switchD);
    OrvConvSetTextWmSwitchE(params, text.switchE);
    OrvConvSetTextWmSwitchF(params, text.switchF);
    OrvConvSetTextWmRealA(params, text.realA);
    OrvConvSetTextWmRealB(params, text.realB);
    OrvConvSetTextWmRealC(params, text.realC);
    OrvConvSetTextWmRealD(params, text.realD);
}

}  // namespace

void QTextSubMediaManager::refreshMediaConfig(void *params, QSubMediaSetting *record)
{
    auto *const output = static_cast<OrvConvParams *>(params);
    const auto *const text = dynamic_cast<Record *>(record);
    if (!output || !text)
        return;
    OrvConvSetTextWmText(output, text->text.toUtf8().constData());
    OrvConvSetTextWmFont(output, plainFontFamily(text->fontFamily.toStdString()).c_str());
    OrvConvSetTextWmFontSize(output, text->fontSize);
    OrvConvSetTextWmOpacity(output, text->opacity);
    OrvConvSetTextWmColorA(output, text->color);
    writePlace(output, text->place);
    writeUnusedValues(output, *text);
}
