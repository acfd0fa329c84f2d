#pragma once

#include "QMediaFormatInfo.h"

#include <QString>
#include <QThread>

#include <atomic>
#include <mutex>

class QSubtitleListManager;

/// Opens a video in a thread of its own: probes it, opens the player on it and fills the registry
/// with the subtitle files beside it and the subtitle streams in it. Ask for the results after
/// `emitExited`; the object may be destroyed right then, or at any other time.
class QImportFileThread : public QThread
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

    explicit QImportFileThread(QObject *parent);
    ~QImportFileThread() override;

    /// Ends a pass that is still running. `player` is an `OrvPlayer *` that lives on.
    void startImportFile(QString path, void *player);

    /// Ends the pass within moments, also in the middle of a large file. A player whose opening was
    /// broken off opens nothing any more. Lists that were added stay in the registry.
    void OnStopImportFile();

    int OperatState() const { return m_state; }
    void getMediaFormatInfo(QMediaFormatInfo &out) const { out = m_format; }

signals:
    /// The last thing that a pass does.
    void emitExited();

protected:
    void run() override;

private:
    State importFile(void *reader);
    bool probe(void *reader);
    bool openPlayer();
    void addSiblingFiles() const;
    void addEmbeddedStreams(void *reader) const;

    std::atomic_int m_state{StateIdle};
    std::atomic_bool m_stop{false};

    // What a stop has to interrupt; null while nobody is inside a long call.
    std::mutex m_mutex;
    void *m_busyReader = nullptr;
    void *m_busyPlayer = nullptr;

    // Written before the thread starts and by the thread, read after it.
    QString m_path;
    void *m_player = nullptr;
    QSubtitleListManager *m_lists = nullptr;
    QMediaFormatInfo m_format;
};
