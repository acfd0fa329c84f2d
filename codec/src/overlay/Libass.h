#pragma once

#include "TextBox.h"

extern "C" {
#include <ass/ass.h>
}

constexpr const char *kDefaultFamily = "sans-serif";

/// One that prints nothing; null without memory.
ASS_Library *newAssLibrary();

/// Replaces a string in a record of libass, which frees it.
void setAssString(char *&place, const std::string &value);

/// Around a list of coverage maps, in pixels; inside out for none, so that it adds nothing to
/// another.
Rectangle boundsOf(const ASS_Image *maps);
