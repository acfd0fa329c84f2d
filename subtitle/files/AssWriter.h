#pragma once

#include "AssFileScriptInfo.h"
#include "QBaseSubtitleInfo.h"

#include <QHash>
#include <QSize>
#include <QString>

#include <vector>

/// Writes subtitle lines as the text of an ASS file that renderers draw as the editor does.
class AssWriter
{
public:
    /// `pictureSize` is that of the video as it is displayed, or empty.
    AssWriter(const AssFileScriptInfo &script, const QSize &pictureSize);

    QString text(const std::vector<QBaseSubtitleInfo> &lines);

private:
    QString header() const;
    /// The name of the style that draws the line, made when there is none yet.
    QString styleName(const QBaseSubtitleInfo &line);
    QString styleFields(const QBaseSubtitleInfo &line) const;
    void appendEvent(const QBaseSubtitleInfo &line, const QString &style);
    void appendPosition(QBaseSubtitleInfo line);

    AssFileScriptInfo m_script;
    QSize m_pictureSize;
    QHash<QString, QString> m_names;  // by the fields of the style
    QString m_styles;
    QString m_events;
};
