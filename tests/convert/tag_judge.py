"""Reads and writes audio tags with mutagen, by the field ids of the tag editor.

    tag_judge.py read KIND FILE         prints "ID VALUE" for each field, the value in hexadecimal
    tag_judge.py write KIND FILE ID...  takes each value from the file named ID

Texts are UTF-8. KIND is id3v1, id3v23, id3v24, ape, asf, mp4, ogg or flac.
"""
import base64
import struct
import sys

from mutagen import apev2, asf, flac, id3, mp4, oggvorbis

PICTURE = 9
VORBIS = ("TITLE ARTIST ALBUM GENRE DATE TRACKNUMBER COMMENT COPYRIGHT LYRICIST "
          "METADATA_BLOCK_PICTURE").split()
KEYS = {
    "id3": "TIT2 TPE1 TALB TCON TDRC TRCK COMM TCOP USLT APIC TPE2 TCOM - TPOS".split(),
    "ape": "Title,Artist,Album,Genre,Year,Track,Comment,Copyright,Lyrics,Cover Art (front)".split(","),
    "asf": ("Title Author WM/AlbumTitle WM/Genre WM/Year WM/TrackNumber Description Copyright "
            "WM/Lyrics WM/Picture").split(),
    "mp4": "©nam ©ART ©alb ©gen ©day trkn ©cmt ©cpy ©lyr covr aART ©wrt ©grp disk".split(),
    "ogg": VORBIS,
    "fla": VORBIS,
}
FILES = {"asf": asf.ASF, "mp4": mp4.MP4, "ogg": oggvorbis.OggVorbis, "flac": flac.FLAC}
MIME = "image/png"
ASF_MIME = (MIME + "\0\0").encode("utf-16-le")


def picture_of(kind, value):
    if kind == "ape":
        name, data = value.value.split(b"\0", 1)
        assert name.endswith(b".png")
        return data
    if kind == "asf":
        start = 5 + len(ASF_MIME)
        assert value.value[:start] == struct.pack("<BI", 3, len(value.value) - start) + ASF_MIME
        return value.value[start:]
    if kind == "mp4":
        assert value.imageformat == mp4.MP4Cover.FORMAT_PNG
        return bytes(value)
    if kind == "ogg":
        value = flac.Picture(base64.b64decode(value, validate=True))
    assert (value.type, value.mime) == (3, MIME)
    return value.data


def read(kind, path):
    if kind.startswith("id3"):
        find = id3.ID3(path, load_v1=kind == "id3v1").getall
    elif kind == "ape":
        tags = apev2.APEv2(path)
        find = lambda key: [tags[key]] if key in tags else []
    else:
        tags = FILES[kind](path)
        find = lambda key: tags.get(key, [])
    for number, key in enumerate(KEYS[kind[:3]]):
        for value in tags.pictures if (kind, number) == ("flac", PICTURE) else find(key):
            if number == PICTURE:
                value = picture_of(kind, value)
            else:
                value = ("%d/%d" % value if isinstance(value, tuple) else str(value)).encode()
            print(number, value.hex())


def id3_frame(key, value):
    if key == "APIC":
        return id3.APIC(encoding=3, mime=MIME, type=3, desc="front", data=value)
    extra = {"lang": "eng", "desc": "note"} if key in ("COMM", "USLT") else {}
    return id3.Frames[key](encoding=3, text=value, **extra)


def flac_picture(data):
    picture = flac.Picture()
    picture.type, picture.mime, picture.desc, picture.data = 3, MIME, "front", data
    return picture


def stored_picture(kind, data):
    if kind == "ape":
        return apev2.APEValue(b"front.png\0" + data, apev2.BINARY)
    if kind == "asf":
        return [asf.ASFByteArrayAttribute(struct.pack("<BI", 3, len(data)) + ASF_MIME + data)]
    if kind == "mp4":
        return [mp4.MP4Cover(data, mp4.MP4Cover.FORMAT_PNG)]
    return base64.b64encode(flac_picture(data).write()).decode()


def write(kind, path, numbers):
    is_id3 = kind.startswith("id3")
    tags = id3.ID3() if is_id3 else apev2.APEv2() if kind == "ape" else FILES[kind](path)
    for number in numbers:
        key = KEYS[kind[:3]][number]
        with open(str(number), "rb") as file:
            value = file.read() if number == PICTURE else file.read().decode()
        if is_id3:
            tags.add(id3_frame(key, value))
        elif (kind, number) == ("flac", PICTURE):
            tags.add_picture(flac_picture(value))
        elif number == PICTURE:
            tags[key] = stored_picture(kind, value)
        elif key in ("trkn", "disk"):
            tags[key] = [tuple(map(int, value.split("/")))]
        else:
            tags[key] = value
    if kind == "id3v1":
        with open(path, "ab") as file:
            file.write(id3.MakeID3v1({frame.FrameID: frame for frame in tags.values()}))
    elif kind == "id3v23":
        tags.update_to_v23()
        tags.save(path, v2_version=3)
    else:
        tags.save(path)


if sys.argv[1] == "read":
    read(*sys.argv[2:4])
else:
    write(*sys.argv[2:4], map(int, sys.argv[4:]))
