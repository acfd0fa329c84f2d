#include "PixelFormats.h"

#include "orv_types.h"

AVPixelFormat ffmpegPixelFormat(int format)
{
    switch (format) {
    case OrvPixelYuv420:
        return AV_PIX_FMT_YUV420P;
    case OrvPixelRgb24:
        return AV_PIX_FMT_RGB24;
    case OrvPixelBgr24:
        return AV_PIX_FMT_BGR24;
    case OrvPixelRgba:
        return AV_PIX_FMT_RGBA;
    case OrvPixelBgra:
        return AV_PIX_FMT_BGRA;
    case OrvPixelYuva420:
        return AV_PIX_FMT_YUVA420P;
    case OrvPixelRgb0:
        return AV_PIX_FMT_RGB0;
    case OrvPixelBgr0:
        return AV_PIX_FMT_BGR0;
    default:
        return AV_PIX_FMT_NONE;
    }
}

int deliveredPixelFormat(const AVFrame &picture)
{
    return picture.format == AV_PIX_FMT_BGRA ? OrvPixelBgra : OrvPixelYuv420;
}
