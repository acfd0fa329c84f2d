#pragma once

#include <QWidget>

/// What a player widget expects of its control bar: it shows the player's state and asks for
/// changes by signals.
class QBasePlayControl : public QWidget
{
    Q_OBJECT

public:
    explicit QBasePlayControl(QWidget *parent = nullptr);

public slots:
    virtual void showPlayOrPause(bool bPlay) = 0;
    /// 0 to 100.
    virtual void setPlayProSlider(double percent) = 0;
    /// Microseconds.
    virtual void setPlayLabelTime(quint64 playTime, quint64 duration) = 0;
    virtual void setPlayVolumeSlider(quint32 volume) = 0;
    virtual void showFullScreen(bool bFull) = 0;
    virtual void setPlayRendererVolumeSlider(quint32) {}
    /// The end of the medium was reached; asks for a stop.
    virtual void playFinished();
    virtual void setFrameBtnEnable(bool) {}

signals:
    void emitPlay();
    void emitPause();
    void emitStop();
    void emitScreenShot();
    void emitProgressChange(double value);  // 0 to 1
    void emitVolumeChange(quint32 volume);  // percent
    void emitFullScreen();
    void emitExitFullScreen();
    void emitFrameStepUp();
    void emitFrameStepDown();
    void emitRendererVolumeChange(quint32 volume);
    // Around a series of progress changes
    void emitBeginSeekAsync();
    void emitEndSeekAsync();
};
