#include "FontFile.h"

#include "OrvStream.h"

#include <algorithm>
#include <cstdint>
#include <fontconfig/fontconfig.h>

extern "C" {
#include <libavutil/intreadwrite.h>
#include <libavutil/macros.h>
}

namespace {

constexpr int64_t kLargestFile = 256 << 20;  // bytes

struct FirstFace
{
    std::string family;        // empty when there is none
    bool isPlainFont = false;  // neither bold nor slanted, and the only one in its file
};

FirstFace firstFaceOf(const std::string &path)
{
    int faces = 0;
    const auto file = reinterpret_cast<const FcChar8 *>(path.c_str());
    FcPattern *pattern = FcFreeTypeQuery(file, 0, nullptr, &faces);
    if (!pattern)
        return {};
    const auto has = [pattern](const char *property, int wanted) {
        int value = 0;
        return FcPatternGetInteger(pattern, property, 0, &value) == FcResultMatch &&
               value == wanted;
    };
    FirstFace face;
    FcChar8 *family = nullptr;
    if (FcPatternGetString(pattern, FC_FAMILY, 0, &family) == FcResultMatch)
        face.family = reinterpret_cast<const char *>(family);
    face.isPlainFont = faces == 1 && has(FC_WEIGHT, FC_WEIGHT_REGULAR) &&
                       has(FC_SLANT, FC_SLANT_ROMAN) && has(FC_WIDTH, FC_WIDTH_NORMAL);
    FcPatternDestroy(pattern);
    return face;
}

/// A table of names that holds only the family, in English for Windows.
std::vector<char> nameTable(const std::string &family)
{
    const auto length = uint16_t(family.size() * 2);
    const uint16_t numbers[] = {0, 1, 18, 3, 1, 0x409, 1, length, 0};  // the text begins at byte 18
    std::vector<char> table;
    const auto add = [&table](uint16_t number) {
        table.push_back(char(number >> 8));
        table.push_back(char(number & 0xFF));
    };
    std::for_each(std::begin(numbers), std::end(numbers), add);
    std::for_each(family.begin(), family.end(), add);
    return table;
}

/// Hides all faces but the first and gives that one this name only. False, with nothing changed,
/// when the font does not consist of the tables of TrueType and OpenType.
bool keepFirstFace(std::vector<char> &font, const std::string &family)
{
    constexpr size_t kCollectionHead = 16;  // with the place of the first face
    constexpr size_t kFaceHead = 12;
    constexpr size_t kTableEntry = 16;
    const bool isCollection =
        font.size() >= kCollectionHead && AV_RB32(font.data()) == MKBETAG('t', 't', 'c', 'f');
    const size_t face = isCollection ? AV_RB32(&font[12]) : 0;
    if (face + kFaceHead > font.size())
        return false;
    const uint32_t kind = AV_RB32(&font[face]);
    if (kind != 0x00010000 && kind != MKBETAG('O', 'T', 'T', 'O') &&
        kind != MKBETAG('t', 'r', 'u', 'e'))
        return false;

    size_t entry = face + kFaceHead;
    const size_t end = entry + AV_RB16(&font[face + 4]) * kTableEntry;
    if (end > font.size())
        return false;
    while (entry < end && AV_RB32(&font[entry]) != MKBETAG('n', 'a', 'm', 'e'))
        entry += kTableEntry;
    if (entry == end)
        return false;

    const std::vector<char> names = nameTable(family);
    font.resize((font.size() + 3) / 4 * 4);  // tables begin at multiples of 4
    AV_WB32(&font[entry + 8], uint32_t(font.size()));
    AV_WB32(&font[entry + 12], uint32_t(names.size()));
    font.insert(font.end(), names.begin(), names.end());
    if (isCollection)
        AV_WB32(&font[8], 1);  // the number of faces
    return true;
}

}  // namespace

FontFile FontFile::read(const std::string &path, const std::string &ownName)
{
    FontFile font;
    const FirstFace face = firstFaceOf(path);
    OrvStream *stream = face.family.empty() ? nullptr : OrvStreamOpenFile(path.c_str(), 0);
    if (!stream)
        return font;
    const StreamReference file(stream);
    OrvStreamRelease(stream);
    font.bytes.resize(size_t(std::clamp<int64_t>(file->size(), 0, kLargestFile)));
    if (font.bytes.empty() ||
        file->readAt(0, font.bytes.data(), int64_t(font.bytes.size())) != file->size())
        return {};
    font.family = !face.isPlainFont && keepFirstFace(font.bytes, ownName) ? ownName : face.family;
    return font;
}
