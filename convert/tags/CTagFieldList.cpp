#include "CTagFieldList.h"

#include "TagGenres.h"
#include "TagPicture.h"

#include <algorithm>
#include <cstring>
#include <cwchar>
#include <limits>
#include <set>

namespace {

constexpr size_t kLongestValue = std::numeric_limits<int32_t>::max();

int addWideText(CTagFieldList &list, int32_t source, int32_t id, std::wstring_view text)
{
    const size_t length = text.size() * sizeof(wchar_t);
    return length > kLongestValue
               ? -1
               : list.AddField(source, id, kTagText, static_cast<int32_t>(length), text.data());
}

}  // namespace

std::optional<CTagFieldList::Entry> CTagFieldList::copyOf(AudioTagField field)
{
    if (field.length <= 0 || !field.data)
        return std::nullopt;
    size_t length = field.length;
    // Room to complete a last character, and for a whole one that is zero.
    std::vector<wchar_t> storage((length + 7) / sizeof(wchar_t));
    std::memcpy(storage.data(), field.data, length);
    if (field.id == kTagGenre) {
        const std::wstring genre = NormalizeGenreText(storage.data());
        storage.assign(genre.c_str(), genre.c_str() + genre.size() + 1);
        field.encoding = kTagText;
    }
    if (field.encoding == kTagText) {
        const size_t characters = std::wcslen(storage.data());
        if (characters > kLongestTagText)
            return std::nullopt;
        length = characters * sizeof(wchar_t);
    }
    if (length == 0 || length > kLongestValue)
        return std::nullopt;
    field.length = static_cast<int32_t>(length);
    field.data = storage.data();
    return Entry{field, std::move(storage)};
}

AudioTagField CTagFieldList::GetField(int32_t index) const
{
    return holds(index) ? m_entries[index].field : AudioTagField();
}

int CTagFieldList::SetField(int32_t index, AudioTagField field)
{
    std::optional<Entry> entry = copyOf(field);
    if (!entry || !holds(index))
        return -1;
    m_entries[index] = std::move(*entry);
    return 0;
}

int CTagFieldList::AddField(AudioTagField field)
{
    std::optional<Entry> entry = copyOf(field);
    if (!entry)
        return -1;
    m_entries.push_back(std::move(*entry));
    return 0;
}

int CTagFieldList::AddField(int32_t source, int32_t id, int32_t encoding, int32_t length,
                            const void *data)
{
    return AddField({source, id, encoding, length, data});
}

int CTagFieldList::RemoveField(int32_t index)
{
    if (!holds(index))
        return -1;
    m_entries.erase(m_entries.begin() + index);
    return 0;
}

int CTagFieldList::RemoveFieldsById(int32_t id)
{
    const auto kept = std::remove_if(m_entries.begin(), m_entries.end(),
                                     [id](const Entry &entry) { return entry.field.id == id; });
    const bool hasFound = kept != m_entries.end();
    m_entries.erase(kept, m_entries.end());
    return hasFound ? 0 : -1;
}

int CTagFieldList::Clear()
{
    m_entries.clear();
    return 0;
}

int CTagFieldList::AddText(int32_t source, int32_t id, TagTextEncoding encoding, ByteView text)
{
    const std::optional<std::wstring> wide = decodeTagText(text, encoding);
    return wide ? addWideText(*this, source, id, *wide) : -1;
}

int CTagFieldList::AddBinary(int32_t source, int32_t id, ByteView data)
{
    if (data.size() > kLongestValue)
        return -1;
    return AddField(source, id, kTagBinary, static_cast<int32_t>(data.size()), data.data());
}

int CTagFieldList::AddGenreIndex(int32_t source, int64_t number)
{
    return addWideText(*this, source, kTagGenre, genreName(number));
}

int CTagFieldList::AddTrackNumber(int32_t source, int64_t number)
{
    return addWideText(*this, source, kTagTrack, std::to_wstring(number));
}

int CTagFieldList::AddTrackPair(int32_t source, int64_t number, int64_t total)
{
    return addWideText(*this, source, kTagTrack,
                       std::to_wstring(number) + L'/' + std::to_wstring(total));
}

void CTagFieldList::keepWritten(const std::function<bool(const AudioTagField &)> &write)
{
    // Nothing moves before all are written: `write` may run out of memory.
    std::set<int32_t> writtenIds;
    std::vector<Entry *> written;
    for (Entry &entry : m_entries) {
        const AudioTagField &field = entry.field;
        const bool isUnknownPicture = field.id == kTagPicture && !pictureFormatOf(bytesOf(field));
        if (!isUnknownPicture && writtenIds.count(field.id) == 0 && write(field)) {
            writtenIds.insert(field.id);
            written.push_back(&entry);
        }
    }
    std::vector<Entry> entries;
    entries.reserve(written.size());
    for (Entry *entry : written)
        entries.push_back(std::move(*entry));
    m_entries = std::move(entries);
}
