#pragma once

#include "SubtitleFileType.h"

#include <QSize>
#include <QString>
#include <QThread>

#include <atomic>
#include <condition_variable>
#include <mutex>

/// Writes the current subtitle list, or all of them, into a new folder below the output folder.
/// The lists must not change meanwhile.
class QExportSubtitleFileThread : public QThread
{
    Q_OBJECT

public:
    enum State { Idle = 0, Running = 1, Stopped = 2, Done = 3, Failed = 5 };

    explicit QExportSubtitleFileThread(QObject *parent = nullptr);
    /// Stops the export and waits.
    ~QExportSubtitleFileThread() override;

    /// Of the video as it is displayed; empty when it has no picture. Before the start.
    void setPictureSize(const QSize &size) { m_pictureSize = size; }

    int exportState() const { return m_state; }
    /// The folder with the files. Read it after the end.
    QString getDirPath() const;

public slots:
    /// `dirName` names the folder. The files are named after their lists, not after the video.
    void startExportSubtitleFile(QString dirName, QString videoName, SubtitleFileType type);
    /// Waits for the end. What has been written stays.
    bool stopExport();

signals:
    void emitProgress(int percent);
    void emitFinished(int state);
    void emitExited();

protected:
    void run() override;

private:
    bool SaveFile();
    bool writeLists();
    static bool pathToDir(QString &path);
    /// Waits a second, or until the export is stopped.
    bool isStoppedInPause();

    std::atomic_int m_state{Idle};

    std::mutex m_mutex;
    std::condition_variable m_stopped;
    bool m_stop = false;  // under m_mutex

    // Written before the start and by the worker, read after its end.
    QString m_dirName;
    SubtitleFileType m_type = SUBTITLE_SRT;
    QSize m_pictureSize;
};
