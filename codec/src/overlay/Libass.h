#pragma once

#include "TextBox.h"

#include <memory>

extern "C" {
#include <ass/ass.h>
}

struct FreeAssObject
{
    void operator()(ASS_Library *library) const { ass_library_done(library); }
    void operator()(ASS_Renderer *renderer) const { ass_renderer_done(renderer); }
    void operator()(ASS_Track *track) const { ass_free_track(track); }
};

/// Renderers and tracks are freed before their library.
using AssLibraryPointer = std::unique_ptr<ASS_Library, FreeAssObject>;
using AssRendererPointer = std::unique_ptr<ASS_Renderer, FreeAssObject>;
using AssTrackPointer = std::unique_ptr<ASS_Track, FreeAssObject>;

constexpr const char *kDefaultFamily = "sans-serif";

/// One that prints nothing, for the caller to free; null without memory.
ASS_Library *newAssLibrary();

/// Replaces a string in a record of libass, which frees it.
void setAssString(char *&place, const std::string &value);

/// Around a list of coverage maps, in pixels; inside out for none, so that it adds nothing to
/// another.
Rectangle boundsOf(const ASS_Image *maps);
