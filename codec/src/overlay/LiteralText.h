#ifndef LITERALTEXT_H
#define LITERALTEXT_H

#include <string>

/// The text as libass has to be given it to draw every character as it stands, braces and
/// backslashes included. Newlines break lines; bytes that are no UTF-8 become U+FFFD.
std::string literalText(const std::string &text);

#endif
