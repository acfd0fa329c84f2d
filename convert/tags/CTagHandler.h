#pragma once

#include "CTagFieldList.h"
#include "RangeReader.h"

/// Whether a reader takes a value of this size. No list holds the text of a larger one, whatever
/// its encoding. Pictures are as large as their format allows.
constexpr bool isReadableSize(AudioTagFieldId id, int64_t size)
{
    constexpr int64_t kMostWithText = 64;  // marks, terminators and the headers of the formats
    return id == kTagPicture || size <= int64_t{4 * kLongestTagText} + kMostWithText;
}

/// One kind of tag in one stream, which is not the handler's.
///
/// A handler remembers no positions: it looks at the file again when it writes, since other
/// handlers move its bytes. The constructor of each reads at once and reports as `Reload` does.
class CTagHandler
{
public:
    enum Result : int { kFailed = -1, kDone = 0, kNothingToWrite = 1 };

    virtual ~CTagHandler() = default;

    /// Forgets the fields and reads them again. `kFailed` when the file is not of this format.
    virtual int Reload();
    /// False when `Write` would refuse the file as it is now. Prunes the list, too.
    [[nodiscard]] bool canWrite();
    /// Prunes the list to what the format can hold and rebuilds the tag from it. A damaged
    /// structure and a full disk give `kFailed` before any byte has changed.
    [[nodiscard]] virtual int Write();
    virtual CTagFieldList *GetFieldList() { return &m_fields; }

    /// Lets go of the fields and of the stream.
    void Reset();

protected:
    explicit CTagHandler(IByteStream *stream)
        : m_stream(stream)
    {
    }

    /// False refuses the file.
    virtual bool readTag(IByteStream &stream, CTagFieldList &fields) const = 0;
    virtual Result writeTag(IByteStream &stream, CTagFieldList &fields) const = 0;

    /// Puts `tag` in the place of an old one; either may be empty.
    static Result replaceTag(IByteStream &stream, int64_t offset, int64_t oldLength, ByteView tag);

private:
    IByteStream *m_stream;
    CTagFieldList m_fields;
};
