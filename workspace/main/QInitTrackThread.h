#pragma once

#include "QBaseSubtitleInfo.h"

#include <QThread>

#include <atomic>
#include <vector>

/// Hands subtitle lines to the GUI thread one by one, so that it stays alive while it makes the
/// blocks. Connect `emitAddSubtileInfoItem` blocking: the line is the receiver's until it returns.
class QInitTrackThread : public QThread
{
    Q_OBJECT

public:
    explicit QInitTrackThread(QObject *parent = nullptr);
    ~QInitTrackThread() override;

    /// Starts with a copy of the lines; without lines nothing happens.
    void InitTrackChunk(std::vector<QBaseSubtitleInfo> &lines);
    /// Hands over the lines in the calling thread, which must not be that of a blocking receiver.
    void startInitTrack();
    /// The rest of the lines is dropped. To be called from the receivers' thread.
    void stopInitTrack();

signals:
    void emitAddSubtileInfoItem(void *line);  // a QBaseSubtitleInfo
    void emitAddSubtileFinish();

protected:
    void run() override { startInitTrack(); }

private:
    std::atomic_bool m_stop{false};
    std::vector<QBaseSubtitleInfo> m_lines;  // written while the thread does not run
};
