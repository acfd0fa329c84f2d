#pragma once

#include <QObject>

class QMediaBlockChunk;

/// Loads the audio levels of one block in the background, for its waveform. The application derives
/// from it; the block's audio controller owns the object.
class QBaseAudioRefreshObject : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// Asks for `count` levels of the media from `start` on; all times in microseconds.
    virtual void prepareAudioData(qint64 start, qint64 duration, int count,
                                  qint64 timePerPixel) = 0;
    virtual void reloadAudioData() = 0;
    /// The levels prepared so far and their number; owned by the object.
    virtual const float *audioData(int &count) = 0;

signals:
    void emitAudioDataFinish(QMediaBlockChunk *chunk);
};
