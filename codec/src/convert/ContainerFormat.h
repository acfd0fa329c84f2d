#pragma once

#include "ConvertSettings.h"

/// A kind of file that can be written, and what it holds.
class ContainerFormat
{
public:
    /// By its name or an extension; without either, by the extension of the path. Nothing for an
    /// unknown format, and for one that would open files or addresses by itself.
    static std::optional<ContainerFormat> find(const char *name, const std::string &path);

    const AVOutputFormat &muxer() const { return *m_muxer; }

    /// A cover picture does not count.
    bool takesPictures() const;
    bool takesSound() const { return m_muxer->audio_codec != AV_CODEC_ID_NONE; }
    bool holds(AVCodecID codec) const;

    /// Some codecs are held with a few sample rates only.
    bool holds(const AVCodecParameters &stream) const;

    /// Pictures can be marked as turned or mirrored.
    bool keepsOrientation() const;

    /// It has a place for the headers of a codec; otherwise they come with the pictures.
    bool keepsHeadersApart() const { return m_muxer->flags & AVFMT_GLOBALHEADER; }

    /// Its players find the parts of an H.264 picture by start codes, as in a bare stream.
    bool wantsStartCodes() const { return isOneOf("asf,asf_stream"); }

    /// These four letters are one of its names for the codec.
    bool knowsTag(uint32_t tag, AVCodecID codec) const;

    /// Its header says how many samples each packet of the codec holds.
    bool wantsPacketLength(AVCodecID codec) const;

    /// It says when a picture is shown, not only when it is decoded.
    bool tellsWhenShown() const;

    /// It has no times at all: a picture is decoded when those before it have had theirs.
    bool countsPictures() const;

    /// Its pictures may come at any times, not only at a constant rate.
    bool keepsTimes() const;

    /// Whether these settings ask for such a stream.
    bool wants(const PictureEncoding &encoding) const;
    bool wants(const SoundEncoding &encoding) const;

    /// Null when there is none for the codec, or the container cannot hold that.
    const AVCodec *encoderFor(const PictureEncoding &encoding) const;
    const AVCodec *encoderFor(const SoundEncoding &encoding) const;

private:
    explicit ContainerFormat(const AVOutputFormat *muxer)
        : m_muxer(muxer)
    {
    }

    bool isOneOf(const char *names) const;
    const AVCodec *checked(const AVCodec *encoder, AVMediaType type) const;

    const AVOutputFormat *m_muxer;
};
