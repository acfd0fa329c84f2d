#pragma once

#include "QMediaFormatInfo.h"
#include "ReaderThread.h"

#include <QString>

#include <mutex>

class QSubtitleListManager;

/// Opens a video in a thread of its own: probes it, opens the player on it and fills the registry
/// with the subtitle files beside it and the subtitle streams in it. A stop leaves the lists that
/// were added, and a player whose opening it broke off opens nothing any more.
class QImportFileThread : public ReaderThread
{
    Q_OBJECT

public:
    explicit QImportFileThread(QObject *parent);
    ~QImportFileThread() override;

    /// Ends a pass that is still running. `player` is an `OrvPlayer *` that lives on.
    void startImportFile(QString path, void *player);

    void getMediaFormatInfo(QMediaFormatInfo &out) const { out = m_format; }
    /// Lines of the subtitle streams may be missing, since not all of the video could be read.
    bool lacksSubtitles() const { return m_lacksSubtitles; }

private:
    bool read() override;
    void interrupt() override;
    bool probe(void *reader);
    bool openPlayer();
    void addSiblingFiles() const;
    void addEmbeddedStreams(void *reader);

    // What a stop has to interrupt; null while nobody is inside a long call.
    std::mutex m_mutex;
    void *m_busyReader = nullptr;
    void *m_busyPlayer = nullptr;

    // Written before the thread starts and by the thread, read after it.
    QString m_path;
    void *m_player = nullptr;
    QSubtitleListManager *m_lists = nullptr;
    QMediaFormatInfo m_format;
    bool m_lacksSubtitles = false;
};
