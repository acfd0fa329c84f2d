#include "SubtitleSuffix.h"

#include <QFileInfo>

namespace {

constexpr SubtitleSuffix kKnown[] = {
    {"srt", SUBTITLE_SRT},
    {"ass", SUBTITLE_ASS},
    {"ssa", SUBTITLE_ASS},
    {"lrc", SUBTITLE_LRC},
};

}  // namespace

const SubtitleSuffix *SubtitleSuffix::of(const QFileInfo &file)
{
    for (const SubtitleSuffix &known : kKnown) {
        if (file.suffix().compare(QLatin1String(known.text), Qt::CaseInsensitive) == 0)
            return &known;
    }
    return nullptr;
}
