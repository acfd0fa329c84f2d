#pragma once

#include "MediaTaskThread.h"

#include <QSize>
#include <QString>

class LibraryJob;

/// Makes the copy of a clip, plain or enciphered, whose pictures and sound run backwards. A job
/// that fails or is stopped leaves no file of its own.
class QVXMediaInvertedConverter : public MediaTaskThread
{
    Q_OBJECT

public:
    using MediaTaskThread::MediaTaskThread;
    ~QVXMediaInvertedConverter() override { stopTask(); }

    /// The outcome, once `emitFinish` has come.
    bool getIsSuccessed() const { return m_hasSucceeded; }

    /// Where the reverse copy of a clip is kept; the folder is made.
    static QString getTempFileFullPath(const QString &name);
    static QString getTempFileName(const QString &name);

public slots:
    /// Stops the running job first. The size is reduced to 1280 on its longer side; without one the
    /// pictures keep theirs.
    bool startInvertConverter(QString inPath, QString outPut, int videoW, int videoH);

    /// Waits for the thread; false when it was not running.
    bool stopInvertConverter() { return stopTask(); }

private:
    void work() override;
    bool open(LibraryJob &job) const;
    void watch(const LibraryJob &job);

    // Written before the thread starts.
    QString m_inputPath;
    QString m_outputPath;
    QSize m_size;

    std::atomic<bool> m_hasSucceeded{false};
};
