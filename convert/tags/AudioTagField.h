#pragma once

#include <cstdint>

/// The kinds of tag; each has one handler slot in an editor.
enum AudioTagSource : int32_t {
    kTagSourceAny = -1,  ///< the editor chooses
    kTagSourceId3v1 = 0,
    kTagSourceId3v2 = 1,
    kTagSourceWav = 2,
    kTagSourceAsf = 3,
    kTagSourceMp4 = 4,
    kTagSourceOgg = 5,
    kTagSourceApe = 6,
    kTagSourceFlac = 7,
};

enum AudioTagFieldId : int32_t {
    kTagNoField = -1,
    kTagTitle = 0,
    kTagArtist = 1,
    kTagAlbum = 2,
    kTagGenre = 3,  ///< a name; references such as "(17)" are spelled out when stored
    kTagYear = 4,
    kTagTrack = 5,  ///< "3" or "3/12"
    kTagComment = 6,
    kTagCopyright = 7,
    kTagLyrics = 8,
    kTagPicture = 9,  ///< the bytes of a PNG, JPEG, GIF or BMP file
    kTagAlbumArtist = 10,
    kTagComposer = 11,
    kTagGrouping = 12,
    kTagDisc = 13,  ///< as the track
};

enum AudioTagEncoding : int32_t {
    kTagNoEncoding = -1,
    kTagText = 0,  ///< `wchar_t`, UTF-32
    kTagBinary = 1,
};

/// One value of a tag. As constructed it is the empty record, the answer to an invalid request.
struct AudioTagField
{
    int32_t source = kTagSourceAny;
    int32_t id = kTagNoField;
    int32_t encoding = kTagNoEncoding;
    int32_t length = 0;          ///< in bytes, without a text's terminator
    const void *data = nullptr;  ///< never owned by the record
};
