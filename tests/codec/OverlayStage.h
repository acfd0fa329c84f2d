#pragma once

#include "TestMedia.h"
#include "TestPlayer.h"

#include <QRect>
#include <QTime>

/// A subtitle line and the calls that the editor makes for it.
struct StageLine
{
    QByteArray text;
    int64_t start = 0;
    int64_t duration = 5000000;
    int alignment = 2;        // as on a numeric keypad
    double marginX = 0.0625;  // 64 and 36 in a script of 1024 x 576
    double marginY = 0.0625;
    QByteArray family = "DejaVu Sans";
    QByteArray fontFile = {};
    bool bold = false;
    bool italic = false;
    bool underline = false;
    double size = 45;  // in 1/576 of the picture height
    double stretch = 1.0;
    uint32_t color = 0xFFFFFFFF;
    uint32_t outlineColor = 0xFF000000;
    double outline = 2.0;
    int degrees = 0;  // clockwise
    int layer = 0;

    void applyPlacement(OrvPlayer *player) const
    {
        static const int kCodes[] = {1, 0, 2, 33, 32, 34, 17, 16, 18};
        OrvTextSetAlignment(player, kCodes[alignment - 1]);
        OrvTextSetMarginX(player, marginX);
        OrvTextSetMarginY(player, marginY);
        OrvTextApplyPlacement(player);
    }

    void apply(OrvPlayer *player) const
    {
        const double scale = size * 100 / 72;
        OrvOverlaySetTimeRange(player, start, duration);
        OrvOverlaySetLayer(player, layer);
        applyPlacement(player);
        OrvTextSetFontFamily(player, family);
        if (!fontFile.isEmpty())
            OrvTextSetFontFile(player, fontFile);
        OrvTextSetBold(player, bold);
        OrvTextSetItalic(player, italic);
        OrvTextSetUnderline(player, underline);
        OrvTextSetBaseSize(player, 72);
        OrvTextSetColor(player, color);
        OrvTextSetOutlineColor(player, outlineColor);
        OrvTextSetOutlineWidth(player, outline);
        OrvTextSetString(player, text);
        OrvTextSetRotation(player, 360 - degrees);
        const int64_t base = OrvTextGetScaleBase(player);
        OrvTextSetScale(player, int64_t(scale * stretch * double(base)),
                        int64_t(scale * double(base)), 57600);
    }

    /// The same line in a script of 1024 x 576.
    QByteArray style(const QByteArray &name) const
    {
        const auto color = [](uint32_t argb) {
            const uint32_t abgr = (255 - (argb >> 24)) << 24 | (argb & 0xFF) << 16 |
                                  (argb & 0xFF00) | (argb >> 16 & 0xFF);
            return "&H" + QByteArray::number(abgr, 16).rightJustified(8, '0').toUpper();
        };
        const auto number = [](double value) {
            return QByteArray::number(value, 'g', 10);
        };
        const QByteArrayList fields = {name,
                                       family,
                                       number(size),
                                       color(this->color),
                                       color(this->color),
                                       color(outlineColor),
                                       color(0xFF000000),
                                       number(bold ? -1 : 0),
                                       number(italic ? -1 : 0),
                                       number(underline ? -1 : 0),
                                       "0",
                                       number(100 * stretch),
                                       "100",
                                       "0",
                                       number(-degrees),
                                       "1",
                                       number(outline),
                                       "0",
                                       number(alignment),
                                       number(marginX * 1024),
                                       number(marginX * 1024),
                                       number(marginY * 576),
                                       "1"};
        return "Style: " + fields.join(',') + '\n';
    }

    QByteArray event(const QByteArray &styleName) const
    {
        const auto time = [](int64_t value) {
            return QTime(0, 0).addMSecs(int(value / 1000)).toString("H:mm:ss.zzz").chopped(1);
        };
        return "Dialogue: " + QByteArray::number(layer) + ',' + time(start).toUtf8() + ',' +
               time(start + duration).toUtf8() + ',' + styleName + ",,0,0,0,," +
               QByteArray(text).replace('\n', "\\N") + '\n';
    }
};

Q_DECLARE_METATYPE(StageLine)

/// Raw planar pictures, the planes one after the other.
struct StagePicture
{
    int width = 0;
    int height = 0;
    QByteArray bytes;

    int luma(int x, int y) const { return uint8_t(bytes[y * width + x]); }
    int chroma(int plane, int x, int y) const
    {
        const int columns = (width + 1) / 2;
        const int start = width * height + (plane - 1) * columns * ((height + 1) / 2);
        return uint8_t(bytes[start + y / 2 * columns + x / 2]);
    }

    /// Where it differs from a plain picture, in luma.
    QRect drawnArea(int background) const
    {
        QRect area;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                if (luma(x, y) != background)
                    area |= QRect(x, y, 1, 1);
            }
        }
        return area;
    }
};

/// A paused player on a medium, whose pictures are taken with the overlays of any time.
class OverlayStage
{
    TestPlayer m_player;

public:
    explicit OverlayStage(const QByteArray &file)
    {
        if (!m_player.open(file))
            qCritical() << "cannot open" << file;
    }

    /// A new object in front of the others, selected.
    OrvOverlay *add(const StageLine &line)
    {
        OrvOverlayBeginUpdate(player);
        OrvOverlaySetCount(player, ++m_count);
        OrvOverlay *object = OrvOverlayGetAt(player, m_count - 1);
        OrvOverlayMoveToFront(player, object, nullptr);
        OrvOverlaySelect(player, object);
        line.apply(player);
        OrvOverlayEndUpdate(player);
        return object;
    }

    void removeAll()
    {
        OrvOverlayRemoveAll(player, 1);
        m_count = 0;
    }

    StagePicture picture(int64_t time = 0)
    {
        if (time != m_time)
            m_player.seek(time);
        m_time = time;
        m_player.clear();
        OrvPlayerRefreshFrame(player);
        if (!m_player.waitFor(1))
            qCritical() << "no picture arrives";
        const ShownPicture shown = m_player.last();
        return {shown.size.width(), shown.size.height(), shown.bytes};
    }

    OrvPlayer *const player = m_player.handle;

private:
    int m_count = 0;
    int64_t m_time = 0;
};
