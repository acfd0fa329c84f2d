#include "SiblingSubtitles.h"

#include <QDirIterator>
#include <QFileInfo>

#include <algorithm>
#include <tuple>

namespace {

/// In the order in which files of one name are taken.
const struct
{
    const char *suffix;
    SubtitleFileType type;
} kKinds[] = {
    {"srt", SUBTITLE_SRT},
    {"ass", SUBTITLE_ASS},
    {"ssa", SUBTITLE_ASS},
    {"lrc", SUBTITLE_LRC},
};

}  // namespace

std::vector<SiblingSubtitles::File> SiblingSubtitles::find(const QString &videoPath)
{
    struct Found
    {
        File file;
        QString name;  // in lower case
        int kind;
    };
    const QFileInfo video(videoPath);
    const QString wanted = video.completeBaseName().toLower();
    std::vector<Found> found;
    QDirIterator files(video.absolutePath(), QDir::Files | QDir::Hidden);
    while (files.hasNext()) {
        files.next();
        const QFileInfo info = files.fileInfo();
        const QString name = info.completeBaseName().toLower();
        if (name != wanted && !name.startsWith(wanted + QLatin1Char('.')))
            continue;
        for (int kind = 0; kind < int(std::size(kKinds)); ++kind) {
            if (info.suffix().compare(QLatin1String(kKinds[kind].suffix), Qt::CaseInsensitive) == 0)
                found.push_back(
                    {{info.filePath(), info.completeBaseName(), kKinds[kind].type}, name, kind});
        }
    }
    // The equal name is the shortest, so it comes first by itself.
    std::sort(found.begin(), found.end(), [](const Found &a, const Found &b) {
        return std::tie(a.name, a.kind, a.file.path) < std::tie(b.name, b.kind, b.file.path);
    });
    std::vector<File> result;
    for (Found &entry : found)
        result.push_back(std::move(entry.file));
    return result;
}
