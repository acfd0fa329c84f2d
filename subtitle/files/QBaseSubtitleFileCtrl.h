#pragma once

#include "AssFileScriptInfo.h"
#include "QBaseSubtitleInfo.h"
#include "SubtitleFileType.h"

#include <QSize>

#include <optional>
#include <vector>

/// Writes subtitle files.
class QBaseSubtitleFileCtrl
{
public:
    /// For the ASS files written from now on. Without it they are new scripts in the shape of the
    /// picture.
    void setAssFileScriptInfo(AssFileScriptInfo &script);
    /// Of the video that they belong to, as it is displayed. Empty, as at first: not known.
    void setPictureSize(const QSize &size) { m_pictureSize = size; }

    /// Writes the lines in order of time to the path plus the extension of the type; when such a
    /// file exists, the new one gets a number. UTF-8 with a byte-order mark, lines end in CRLF.
    /// False, and no file, when anything fails.
    [[nodiscard]] bool subtitleFileSave(std::vector<QBaseSubtitleInfo> lines,
                                        QString pathWithoutExtension, SubtitleFileType type);

    /// The name of a list as that of a file or folder that stays where it is put.
    static QString fileNameFromListName(QString name);

private:
    bool save(std::vector<QBaseSubtitleInfo> &lines, const QString &pathWithoutExtension,
              SubtitleFileType type) const;
    static QString srtText(const std::vector<QBaseSubtitleInfo> &lines);
    static QString lrcText(const std::vector<QBaseSubtitleInfo> &lines);

    std::optional<AssFileScriptInfo> m_script;
    QSize m_pictureSize;
};
