#include "Library.h"

#include "Ffmpeg.h"

#include <cstdio>
#include <cstdlib>

namespace {

/// The media libraries' own messages; shown only while looking for a fault.
void showMessage(void *source, int level, const char *format, va_list arguments)
{
    static const bool kShown = std::getenv("ORVANE_LOG") != nullptr;
    if (!kShown || level > AV_LOG_WARNING)
        return;
    char line[1024];
    int prefix = 1;
    av_log_format_line2(source, level, format, arguments, line, sizeof line, &prefix);
    std::fputs(line, stderr);
}

}  // namespace

Library &Library::instance()
{
    static Library library;
    return library;
}

Library::Library()
{
    av_log_set_callback(showMessage);
}
