#include "SiblingSubtitles.h"

#include "SubtitleSuffix.h"

#include <QDirIterator>
#include <QFileInfo>

#include <algorithm>
#include <tuple>

namespace {

/// Some systems write an accent as a sign of its own.
QString comparableName(const QFileInfo &file)
{
    return file.completeBaseName().toLower().normalized(QString::NormalizationForm_C);
}

}  // namespace

std::vector<SiblingSubtitles::File> SiblingSubtitles::find(const QString &videoPath)
{
    struct Found
    {
        File file;
        QString name;  // as it is compared
        const SubtitleSuffix *kind;
    };
    const QFileInfo video(videoPath);
    const QString wanted = comparableName(video);
    std::vector<Found> found;
    QDirIterator files(video.absolutePath(), QDir::Files | QDir::Hidden);
    while (files.hasNext()) {
        files.next();
        const QFileInfo info = files.fileInfo();
        const QString name = comparableName(info);
        if (name != wanted && !name.startsWith(wanted + QLatin1Char('.')))
            continue;
        if (const SubtitleSuffix *kind = SubtitleSuffix::of(info))
            found.push_back({{info.filePath(), info.completeBaseName(), kind->type}, name, kind});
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
