#include "QTLPlayManager.h"

#include "OverlayUpdate.h"
#include "QBaseSubtitleInfo.h"
#include "QRectangleEffect.h"
#include "orv_stream.h"

#include <QFile>

#include <cmath>

namespace {

constexpr double kNothing = 1e-5;  // of the picture
constexpr int kBaseSize = 72;
constexpr int kScaleUnit = 57600;  // percent of the 576 units in a picture's height

constexpr int kLeft = 0x01;
constexpr int kRight = 0x02;
constexpr int kTop = 0x10;
constexpr int kMiddle = 0x20;

/// `alignment` as on the numeric keypad.
int alignmentCode(int alignment)
{
    static constexpr int kColumn[] = {kLeft, 0, kRight};
    static constexpr int kRow[] = {0, kMiddle, kTop};
    return kColumn[(alignment - 1) % 3] | kRow[(alignment - 1) / 3 % 3];
}

/// Empty: the system finds the font by its family.
QString fontFileOf(const QBaseSubtitleInfo &info)
{
    if (!info.fontFile.isEmpty())
        return info.fontFile;
    const bool needsDefault =
        !QBaseSubtitleInfo::s_bHaveDefFont && QFile::exists(QBaseSubtitleInfo::s_defaultFontFile);
    return needsDefault ? QBaseSubtitleInfo::s_defaultFontFile : QString();
}

void setPlacement(OrvPlayer *player, const QBaseSubtitleInfo &info)
{
    if (info.hasFreePlace()) {
        OrvTextSetAnchor(player, info.posAnchor, info.alignment, info.marginH);
        OrvTextSetPosition(player, info.posX, info.posY);
    } else {
        OrvTextSetAlignment(player,
                            info.useAlignment ? alignmentCode(info.alignment) : kLeft | kTop);
        OrvTextSetMarginX(player, info.marginH);
        OrvTextSetMarginY(player, info.marginV);
    }
    OrvTextApplyPlacement(player);
}

void setFont(OrvPlayer *player, const QBaseSubtitleInfo &info)
{
    OrvTextSetFontFamily(player, info.fontFamily.toUtf8().constData());
    const QString file = fontFileOf(info);
    if (!file.isEmpty())
        OrvTextSetFontFile(player, file.toUtf8().constData());
    OrvTextSetBold(player, info.bold);
    OrvTextSetItalic(player, info.italic);
    OrvTextSetUnderline(player, info.underline);
    OrvTextSetBaseSize(player, kBaseSize);
    const double base = OrvTextGetScaleBase(player);
    OrvTextSetScale(player, qint64(info.scaleX * base), qint64(info.scaleY * base), kScaleUnit);
}

}  // namespace

bool QTLPlayManager::refreshTextWatermarkSet(QBaseSubtitleInfo *info)
{
    if (!info || !m_player)
        return false;
    if (info->bLayoutChanged || info->measuredWidth == 0)
        measureText(info);
    SetWatermarkTextSettings(info);

    const bool hasText = !QString(info->text).remove(QLatin1Char('\n')).trimmed().isEmpty();
    if (hasText && info->measuredWidth > kNothing && info->measuredHeight > kNothing)
        SetWatermarkBgSettings(info);
    else
        OrvOverlaySetBackImage(asPlayer(m_player), nullptr);
    return true;
}

/// Gives the record the place and size of its text.
void QTLPlayManager::measureText(QBaseSubtitleInfo *info)
{
    const QBaseSubtitleInfo before = *info;
    info->anchorToUpperEdge(double(m_format.width) / m_format.height);
    MEDIA::DSize size;
    MEDIA::DPoint corner;
    getTextWatermarkRect(m_player, info, size, corner);
    info->bLayoutChanged = false;
    info->measuredWidth = size.width;
    info->measuredHeight = size.height;
    const bool isNothing = size.width <= kNothing && size.height <= kNothing &&
                           std::abs(corner.x) <= kNothing && std::abs(corner.y) <= kNothing;
    if (isNothing) {
        info->measuredHeight = before.measuredHeight;  // for the place of the next text
    } else {
        info->setPosition(corner.x, corner.y);
        info->keepPlace(before);
    }
    // Nobody has moved it.
    if (!before.isRestyled())
        info->keepFirstLook();
}

bool QTLPlayManager::getTextWatermarkRect(void *view, QBaseSubtitleInfo *info, MEDIA::DSize &size,
                                          MEDIA::DPoint &corner)
{
    if (!SetWatermarkTextSettings(info))
        return false;
    double x[4];
    double y[4];
    if (!OrvTextGetCorners(asPlayer(view), x, y))
        return true;
    // In pixels, so that a turned box has its own width and height.
    const double width = m_format.width;
    const double height = m_format.height;
    size.width = std::hypot((x[1] - x[0]) * width, (y[1] - y[0]) * height) / width;
    size.height = std::hypot((x[2] - x[0]) * width, (y[2] - y[0]) * height) / height;
    corner = {x[0], y[0]};
    return true;
}

bool QTLPlayManager::SetWatermarkTextSettings(QBaseSubtitleInfo *info)
{
    if (!info || !m_player)
        return false;
    if (info->useAlignment && (info->alignment < 1 || info->alignment > 9))
        info->alignment = 2;

    OrvPlayer *player = asPlayer(m_player);
    const OverlayUpdate update(player);
    OrvOverlaySetLayer(player, info->layer);
    setPlacement(player, *info);
    setFont(player, *info);
    OrvTextSetColor(player, info->fontColor);
    OrvTextSetBackColor(player, info->backColor);
    OrvTextSetOutlineColor(player, info->outlineColor);
    OrvTextSetOutlineWidth(player, info->outlineWidth);
    OrvTextSetBeginsAtLeft(player, info->beginsAtLeft);
    OrvTextSetString(player, info->text.toUtf8().constData());
    // The record counts clockwise, the library counter-clockwise.
    OrvTextSetRotation(player, 360 - info->angle % 360);
    OrvTextSetFactor(player, info->textFactor);
    OrvTextSetRatio(player, info->textRatio);
    OrvTextSetFlag(player, info->textFlag);
    return true;
}

bool QTLPlayManager::SetWatermarkBgSettings(QBaseSubtitleInfo *info)
{
    if (!info)
        return false;
    if (info->bBgChanged) {
        QRectangleEffect effect;
        effect.setImageBgColor(int(info->boxColor), info->bBgChanged);
        const unsigned char *image = effect.ProcessImage();
        info->boxImage.adopt(OrvStreamCreateFromMemory(image, effect.ImageDataLength(), 1));
        info->bBgChanged = false;
    }
    OrvPlayer *player = asPlayer(m_player);
    if (void *image = info->boxImage.handle())
        OrvOverlaySetBackImage(player, static_cast<OrvStream *>(image));
    OrvOverlaySetBackPosition(player, info->posX, info->posY);
    OrvOverlaySetBackSize(player, info->measuredWidth, info->measuredHeight);
    return true;
}
