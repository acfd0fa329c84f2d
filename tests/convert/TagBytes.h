#pragma once

#include "TagTools.h"

#include <QUuid>

/// Tags and files put together by hand, for what no program at hand writes.
namespace TagBytes {

using namespace TagTools;

inline QByteArray syncsafe(int value)
{
    return be((value & 0x7F) | (value << 1 & 0x7F00) | (value << 2 & 0x7F0000));
}

inline QByteArray id3v2(int version, int flags, const QByteArray &body)
{
    return "ID3" + le(version, 2) + le(flags, 1) + syncsafe(body.size()) + body;
}

/// Of less than 128 bytes it serves ID3v2.3 and 2.4 alike; a name of three letters is ID3v2.2.
inline QByteArray frame(const QByteArray &name, const QByteArray &content, int flags = 0)
{
    return name + be(content.size(), name.size()) + (name.size() == 4 ? be(flags, 2) : "") +
           content;
}

inline QByteArray apeItem(const QByteArray &key, const QByteArray &value)
{
    return le(value.size()) + le(0) + key + '\0' + value;
}

inline QByteArray apeFrame(int version, int itemsSize, int count, quint32 flags)
{
    return "APETAGEX" + le(version) + le(itemsSize + 32) + le(count) + le(flags) + zeros(8);
}

/// Without a pad byte.
inline QByteArray chunk(const QByteArray &id, const QByteArray &data)
{
    return id + le(data.size()) + data;
}

inline QByteArray wave(const QByteArray &chunks)
{
    return chunk("RIFF", "WAVE" + chunk("fmt ", zeros(16)) + chunks);
}

inline QByteArray asfObject(const char *guid, const QByteArray &data)
{
    const QUuid id(guid);
    return le(id.data1) + le(id.data2, 2) + le(id.data3, 2) + id.toRfc4122().right(8) +
           le(24 + data.size(), 8) + data;
}

inline QByteArray asf(const QByteArrayList &objects)
{
    return asfObject("75B22630-668E-11CF-A6D9-00AA0062CE6C",
                     le(objects.size()) + "\1\2" + objects.join()) +
           "sound";
}

inline QByteArray asfExtension(const QByteArray &nested)
{
    return asfObject("5FBF03B5-A92E-11CF-8EE3-00C00C205365",
                     zeros(18) + le(nested.size()) + nested);
}

inline QByteArray asfAttribute(const QString &name, int type, const QByteArray &value)
{
    return asfObject("D2D0A440-E307-11D2-97F0-00A0C95EA850",
                     le(1, 2) + le(name.size() * 2 + 2, 2) + utf16(name) + zeros(2) + le(type, 2) +
                         le(value.size(), 2) + value);
}

inline QByteArray atom(const QByteArray &type, const QByteArray &data)
{
    return be(8 + data.size()) + type + data;
}

inline QByteArray mp4Item(const QByteArray &key, const QByteArray &payload)
{
    return atom("meta", zeros(4) + atom("ilst", atom(key, atom("data", zeros(8) + payload))));
}

inline QByteArray mp4Track(const QByteArray &table, int count, const QByteArray &entries)
{
    const QByteArray stbl = atom("stbl", atom(table, zeros(4) + be(count) + entries));
    return atom("trak", atom("mdia", atom("minf", stbl)));
}

inline QByteArray mp4(const QByteArray &moovChildren)
{
    return atom("ftyp", "M4A ") + atom("moov", moovChildren) + atom("mdat", noise(50));
}

inline QByteArray vorbisComments(const QByteArrayList &comments, const QByteArray &vendor = "v")
{
    QByteArray block = le(vendor.size()) + vendor + le(comments.size());
    for (const QByteArray &comment : comments)
        block += le(comment.size()) + comment;
    return block;
}

inline QByteArray flacBlock(int typeAndFlag, const QByteArray &data)
{
    return be(typeAndFlag, 1) + be(data.size(), 3) + data;
}

inline QByteArray flac(const QByteArray &blocks, quint32 sampleRate = 44100)
{
    return "fLaC" + flacBlock(0, zeros(10) + be(sampleRate << 12 | 0x2F0) + zeros(20)) + blocks +
           "\xFF\xF8" + noise(50);
}

}  // namespace TagBytes
