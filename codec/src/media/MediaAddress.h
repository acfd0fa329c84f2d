#pragma once

#include "MediaInput.h"

#include <string>

/// Where a medium lies, so that it can be opened again: in a stream, or else at a path. With
/// neither it is one that cannot be opened.
struct MediaAddress
{
    std::string path;
    StreamReference stream;

    static MediaAddress of(const char *path) { return {path ? path : "", {}}; }
    static MediaAddress of(OrvStream *stream) { return {{}, StreamReference(stream)}; }

    [[nodiscard]] bool open(MediaInput &input) const;

    /// Its bytes; null when they cannot be read.
    StreamReference bytes() const;

    /// Both lead to one file, by whatever links and streams.
    bool isSameFile(const MediaAddress &other) const;
};
