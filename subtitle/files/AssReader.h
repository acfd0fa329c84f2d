#pragma once

#include "AssOutlineUnit.h"
#include "AssOverrideTags.h"
#include "AssStyle.h"
#include "SubtitleFileReader.h"

#include <QHash>
#include <QStringView>

#include <functional>
#include <vector>

/// What an event says about its line, without the times.
struct AssEvent
{
    int layer = 0;
    QStringView style;
    int marginL = 0;  // script units; 0: as the style says
    int marginR = 0;
    int marginV = 0;
    QStringView text;
};

/// Reads ASS and SSA: whole files, or header and events apart as a video holds them.
class AssReader
{
public:
    /// A reader without a header takes every event for a line in the default style. Some scripts
    /// count outlines in pixels of the video; without its height their own stands in.
    explicit AssReader(int videoHeightPx = 0);

    SubtitleFileReader::Result read(const QString &text, SubtitleFileData &data,
                                    const std::function<bool()> &stopped);

    /// Script information and styles.
    SubtitleFileReader::Result readHeader(QStringView text, const std::function<bool()> &stopped);
    const AssFileScriptInfo &scriptInfo() const { return m_script.info; }

    /// For the plain text streams of a video, which the media library hands over as events with
    /// "\N" and tags put in, but with the braces and backslashes of the text as they are.
    void setPlainText(bool isPlain) { m_isPlainText = isPlain; }

    /// Style and text of an event as videos hold it: "ReadOrder,Layer,Style,Name,MarginL,MarginR,
    /// MarginV,Effect,Text". False when it shows no text but a drawing.
    bool readEmbedded(const QString &fields, QBaseSubtitleInfo &line) const;

    /// By start; at equal starts the lower layer comes first and so gets the lower track.
    static void sortLines(std::vector<QBaseSubtitleInfo> &lines);

private:
    static constexpr int kMaxResolution = 32768;

    bool toLine(const AssEvent &event, QBaseSubtitleInfo &line) const;
    void readScriptInfo(QStringView line);
    void finishResolution();
    static QString styleKey(QStringView name);
    const AssStyle *findStyle(QStringView name) const;
    void readStyledText(QStringView source, const AssStyle &style, QBaseSubtitleInfo &line,
                        bool &hasDrawing) const;

    AssScript m_script;
    AssOutlineUnit m_outlineUnit;
    int m_playResX = 0;  // 0: the file gives none
    int m_playResY = 0;
    AssStyle m_defaultStyle;
    QHash<QString, AssStyle> m_styles;
    bool m_isPlainText = false;
};
