#pragma once

#include "AudioTagField.h"
#include "TagTextEncoding.h"

#include <functional>
#include <vector>

/// What a list takes, so that no text is written that would not be read again.
constexpr size_t kLongestTagText = 0x800000;  // in characters

/// The fields of one tag. The list owns copies of their data; texts are UTF-32 and terminated.
/// Results are 0, or -1 with the list unchanged: for an index outside it, an empty value, a text
/// that is too long, or one that does not convert.
class CTagFieldList
{
public:
    CTagFieldList() = default;
    CTagFieldList(const CTagFieldList &) = delete;
    CTagFieldList &operator=(const CTagFieldList &) = delete;

    int32_t GetCount() const { return static_cast<int32_t>(m_entries.size()); }
    /// The empty record outside the list. The data stays the list's.
    AudioTagField GetField(int32_t index) const;
    int SetField(int32_t index, AudioTagField field);
    int AddField(AudioTagField field);
    int AddField(int32_t source, int32_t id, int32_t encoding, int32_t length, const void *data);
    int RemoveField(int32_t index);
    /// -1 when there is none.
    int RemoveFieldsById(int32_t id);
    int Clear();

    /// The text ends at its first zero character, or with the bytes.
    int AddText(int32_t source, int32_t id, TagTextEncoding encoding, ByteView text);
    int AddBinary(int32_t source, int32_t id, ByteView data);
    int AddGenreIndex(int32_t source, int64_t number);
    int AddTrackNumber(int32_t source, int64_t number);
    int AddTrackPair(int32_t source, int64_t number, int64_t total);

    /// How a writer makes its tag: `write` is handed the fields in their order, except pictures of
    /// no known kind and ids that it has written before. Whatever it refuses is removed.
    void keepWritten(const std::function<bool(const AudioTagField &)> &write);

private:
    struct Entry
    {
        AudioTagField field;           // its data points into the storage, also after a move
        std::vector<wchar_t> storage;  // ends in a zero character, whatever the value is
    };

    static std::optional<Entry> copyOf(AudioTagField field);
    bool holds(int32_t index) const { return index >= 0 && index < GetCount(); }

    std::vector<Entry> m_entries;
};

inline ByteView bytesOf(const AudioTagField &field)
{
    return {static_cast<const char *>(field.data), static_cast<size_t>(field.length)};
}

/// Only for the fields of a list, which are terminated.
inline const wchar_t *textOf(const AudioTagField &field)
{
    return static_cast<const wchar_t *>(field.data);
}
