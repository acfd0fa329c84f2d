#pragma once

#include "TextEffectCaller.h"

#include <QImage>

#include <ass/ass.h>

/// Plays the text of a subtitle effect with libass, white with a black outline on grey.
class AssScreen
{
public:
    static constexpr int kWidth = 384;  // of the script and of the picture
    static constexpr int kHeight = 288;
    static constexpr int kFontSize = 32;
    static constexpr QRgb kGround = 0xFF506070;

    AssScreen()
    {
        ass_set_message_cb(
            m_library.get(), [](int, const char *, va_list, void *) {}, nullptr);
        m_renderer.reset(ass_renderer_init(m_library.get()));
        ass_set_frame_size(m_renderer.get(), kWidth, kHeight);
        ass_set_storage_size(m_renderer.get(), kWidth, kHeight);
        ass_set_fonts(m_renderer.get(), nullptr, "DejaVu Sans", ASS_FONTPROVIDER_AUTODETECT,
                      nullptr, 1);
    }

    void load(const QByteArray &text, qint64 duration)
    {
        QByteArray header =
            QString(
                "[Script Info]\nScriptType: v4.00+\nPlayResX: %1\nPlayResY: %2\n"
                "[V4+ Styles]\nFormat: Name, Fontname, Fontsize, PrimaryColour, OutlineColour, "
                "ScaleX, ScaleY, BorderStyle, Outline, Alignment\n"
                "Style: Line,DejaVu Sans,%3,&HFFFFFF,&H0,100,100,1,1,5\n[Events]\n"
                "Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text\n")
                .arg(kWidth)
                .arg(kHeight)
                .arg(kFontSize)
                .toUtf8();
        m_track.reset(ass_new_track(m_library.get()));
        ass_process_codec_private(m_track.get(), header.data(), header.size());
        int order = 0;
        for (const TextEffectCaller::Event &event : TextEffectCaller::events(text, duration)) {
            QByteArray chunk = QByteArray::number(order++) + ",0,Line,,0,0,0,," + event.text;
            ass_process_chunk(m_track.get(), chunk.data(), chunk.size(), event.start, event.length);
        }
    }

    QImage at(qint64 time) const
    {
        QImage picture(kWidth, kHeight, QImage::Format_RGB32);
        picture.fill(kGround);
        const ASS_Image *layer = ass_render_frame(m_renderer.get(), m_track.get(), time, nullptr);
        for (; layer; layer = layer->next)
            blend(picture, *layer);
        return picture;
    }

    /// The bounds of all that is drawn.
    static QRect ink(const QImage &picture)
    {
        QRect bounds;
        for (int y = 0; y < picture.height(); ++y) {
            const auto *row = reinterpret_cast<const QRgb *>(picture.constScanLine(y));
            for (int x = 0; x < picture.width(); ++x) {
                if (row[x] != kGround)
                    bounds |= QRect(x, y, 1, 1);
            }
        }
        return bounds;
    }

private:
    static void blend(QImage &picture, const ASS_Image &layer)
    {
        const int opacity = 255 - int(layer.color & 0xFF);
        const QRgb colour = layer.color >> 8;
        for (int y = 0; y < layer.h; ++y) {
            QRgb *row = reinterpret_cast<QRgb *>(picture.scanLine(layer.dst_y + y)) + layer.dst_x;
            for (int x = 0; x < layer.w; ++x) {
                const int cover = layer.bitmap[y * layer.stride + x] * opacity / 255;
                const auto mix = [&](int (*channel)(QRgb)) {
                    return (channel(colour) * cover + channel(row[x]) * (255 - cover)) / 255;
                };
                row[x] = qRgb(mix(qRed), mix(qGreen), mix(qBlue));
            }
        }
    }

    template <class Handle>
    using Owner = std::unique_ptr<Handle, void (*)(Handle *)>;

    Owner<ASS_Library> m_library{ass_library_init(), ass_library_done};
    Owner<ASS_Renderer> m_renderer{nullptr, ass_renderer_done};
    Owner<ASS_Track> m_track{nullptr, ass_free_track};
};
