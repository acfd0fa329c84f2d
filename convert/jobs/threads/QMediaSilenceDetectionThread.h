#pragma once

#include "MediaTaskThread.h"

#include "orv_types.h"

#include <QList>
#include <QString>

#include <mutex>

/// Finds the sections of a media file that hold sound, to about 20 ms. Times are in microseconds.
class QMediaSilenceDetectionThread : public MediaTaskThread
{
    Q_OBJECT

public:
    using MediaTaskThread::MediaTaskThread;
    ~QMediaSilenceDetectionThread() override { stopTask(); }

    /// Start and end of each section, one after the other. Empty while the scan runs, after a stop,
    /// and for a file without sound.
    void getValidSection(QList<qint64> &sections) const;

public slots:
    /// Stops the running scan first. Sound that is shorter than `validLen` does not count, nor does
    /// a silence that is shorter than `silenceLen`.
    bool startDetect(QString filePath, qlonglong silenceLen, qlonglong validLen);

    /// Waits for the thread; false when it was not running.
    bool stopDetect() { return stopTask(); }

private:
    void work() override;
    void warmUp(OrvPlayer *player) const;
    QList<qint64> scan(OrvPlayer *player);
    void setSections(const QList<qint64> &sections);

    // Written before the thread starts.
    QString m_path;
    qint64 m_silenceLength = 0;
    qint64 m_validLength = 0;

    mutable std::mutex m_mutex;
    QList<qint64> m_sections;
};
