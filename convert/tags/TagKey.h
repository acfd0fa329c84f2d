#pragma once

#include "AudioTagField.h"
#include "ByteString.h"

/// A row in a format's table of names. Of several rows with one id the first is written.
struct TagKey
{
    ByteView name;
    AudioTagFieldId id;
};

enum class KeyCase { Exact, Ignored };

/// `kTagNoField` for a name that the table lacks.
template <size_t Count>
AudioTagFieldId fieldIdOf(const TagKey (&keys)[Count], ByteView name, KeyCase keyCase)
{
    for (const TagKey &key : keys) {
        if (keyCase == KeyCase::Exact ? key.name == name : equalsIgnoringCase(key.name, name))
            return key.id;
    }
    return kTagNoField;
}

/// Empty for a field that the format has no place for.
template <size_t Count>
ByteString keyNameOf(const TagKey (&keys)[Count], int id)
{
    for (const TagKey &key : keys) {
        if (key.id == id)
            return ByteString(key.name);
    }
    return {};
}
