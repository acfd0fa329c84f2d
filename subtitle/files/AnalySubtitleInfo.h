#pragma once

#include "SubtitleFileReader.h"

#include <QThread>

#include <atomic>

/// Reads one subtitle file in a thread of its own. Ask for the results after `emitExited`; the
/// object may be destroyed right then, or at any other time.
class AnalySubtitleInfo : public QThread
{
    Q_OBJECT

public:
    enum State {
        StateIdle = 0,
        StateRunning = 1,
        StateStopped = 2,
        StateDone = 3,
        StateFailed = 5
    };

    explicit AnalySubtitleInfo(QObject *parent);
    ~AnalySubtitleInfo() override;

    int OperatState() const { return m_state; }

    void getSubtitleInfo(std::vector<QBaseSubtitleInfo> &out) const;
    /// Null for files that are not ASS. Belongs to this object.
    AssFileScriptInfo *getAssScriptInfo();

    /// Orders the lines by start and gives each the first of ten rows that is free by then. A line
    /// for which none is free keeps its row.
    static void sortSrtItemList(std::vector<QBaseSubtitleInfo> &lines);

public slots:
    /// `kind` is a SubtitleFileType. Ends a pass that is still running.
    void OnAnalySubtitleInfo(QString path, int kind);
    void OnStopImportFile();

signals:
    /// The last thing that a pass does.
    void emitExited();

protected:
    void run() override;

private:
    std::atomic_int m_state{StateIdle};
    std::atomic_bool m_stop{false};
    // Written before the thread starts and by the thread, read after it.
    QString m_path;
    SubtitleFileType m_type = SUBTITLE_SRT;
    SubtitleFileData m_data;
};
