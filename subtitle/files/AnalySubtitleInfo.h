#pragma once

#include "ReaderThread.h"
#include "SubtitleFileReader.h"

/// Reads one subtitle file in a thread of its own.
class AnalySubtitleInfo : public ReaderThread
{
    Q_OBJECT

public:
    explicit AnalySubtitleInfo(QObject *parent);
    ~AnalySubtitleInfo() override;

    /// For the outlines of ASS files; call it before a pass.
    void setVideoHeight(int heightPx) { m_videoHeightPx = heightPx; }

    void getSubtitleInfo(std::vector<QBaseSubtitleInfo> &out) const;
    /// Null for files that are not ASS. Belongs to this object.
    AssFileScriptInfo *getAssScriptInfo();

    /// Orders the lines by start and gives each the first of ten rows that is free by then. A line
    /// for which none is free keeps its row.
    static void sortSrtItemList(std::vector<QBaseSubtitleInfo> &lines);

public slots:
    /// `kind` is a SubtitleFileType. Ends a pass that is still running.
    void OnAnalySubtitleInfo(QString path, int kind);

private:
    bool read() override;

    // Written before the thread starts and by the thread, read after it.
    QString m_path;
    SubtitleFileType m_type = SUBTITLE_SRT;
    int m_videoHeightPx = 0;
    SubtitleFileData m_data;
};
