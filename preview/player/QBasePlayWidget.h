#pragma once

#include "QVXWidget.h"
#include "ShownPicture.h"

#include <QBasicTimer>
#include <QMargins>
#include <QPointer>

class QBaseAudioDataWidget;
class QBasePlayControl;
class QBaseVideoWindow;
class QTheadTimer;

/// Shows one player of the media library and carries out the commands of a control bar. Times are
/// microseconds, counted from the start of the section when only a section of the medium is shown.
///
/// GUI thread only, except for `drawVideoFrame`.
class QBasePlayWidget : public QVXWidget
{
    Q_OBJECT

public:
    /// With `notifyFinished` the control bar is told of the end, else the next play begins at the
    /// start.
    explicit QBasePlayWidget(QWidget *parent = nullptr, bool notifyFinished = false);
    ~QBasePlayWidget() override;

    // Parts. Widgets given here stay the caller's and take the place of the widget's own.
    virtual void setPlayControlWgt(QBasePlayControl *control);
    virtual void setVideoPreviewWgt(QBaseVideoWindow *window);
    virtual QBaseVideoWindow *VideoPreviewWgt() { return m_videoWindow; }
    virtual void setAudioDataWidget(QBaseAudioDataWidget *widget);
    virtual QBaseAudioDataWidget *AudioDataWidget() { return m_audioWidget; }
    virtual void setAudioDataWidgetMargin(const QMargins &margins);
    virtual void setPlayWgtMargin(const QMargins &margins);
    QMargins playWgtMargins() const { return m_playMargins; }
    void showAudioDataDlg(bool show);

    // The medium. A handle is an `OrvPlayer *`; the widget holds one of its own.

    /// Shows a player that someone else owns, paused at `seekTime`.
    virtual void setPlayObject(void *player, qint64 seekTime);
    /// Opens a file in a player of its own. Waits for the medium.
    virtual bool setPlayFile(const QString &path, unsigned int width, unsigned int height);
    virtual bool setPlayFileForKey(const QString &path, unsigned int key, unsigned int width,
                                   unsigned int height);
    virtual void *getPlayObject() { return m_player; }
    /// Whether there is video, or sound.
    virtual bool isHaveVideoAudio(bool video);
    virtual bool isPlaying();
    /// 1 without a player.
    virtual qint64 playDuration();
    virtual qint64 getPlaySectionStart() { return m_sectionStart; }
    virtual qint64 getPlaySectionDuration() { return m_sectionDuration; }
    virtual bool getIsSectionPlayer() { return m_sectionStart != 0 || m_sectionDuration != 0; }
    virtual bool seekPlayerTime(qint64 time);
    /// 0 at the start and where it is not known.
    virtual qint64 getPlayerCurrentTime();
    virtual unsigned int getPlayerRendererVolume() { return m_rendererVolume; }
    virtual unsigned int getPlayerVolume() { return m_volume; }

    // The picture

    /// On the player's thread. Answers whether the frame could be shown.
    virtual bool drawVideoFrame(void *frame);
    virtual void resetPlayerView();
    virtual void ResizeVideoWindow();
    /// Saves the current picture; false when the file exists already.
    virtual bool screenShots(const QString &path);
    /// Where and under which name `OnSnapshot` saves; nothing is saved without a folder.
    virtual void setScreenShotsInfo(const QString &folder, const QString &name,
                                    const QString &suffix);

    virtual void showTime(quint64 time);

    // While nothing plays, the current picture is delivered anew at this pace, so that it follows
    // every change of the subtitles.
    void startUpdata(int intervalMs);
    void stopUpdata();
    bool isActiveUpdata() const;

    void resetControlLocation() override;

public slots:
    virtual void showPlayOrPause(bool bPlay);
    virtual void playFinished();
    virtual void playObjChange(void *play, qint64 seekTime);
    virtual void playUpdataTimer();
    virtual void updataScreenTimer();
    virtual void updataAudioDataTime();
    virtual void playPosChange(qint64 time, qint64 duration);
    virtual void setPlaySection(qint64 start, qint64 duration);
    virtual void OnPlay();
    virtual void OnPause();
    virtual void OnStop();
    virtual void OnClose();
    virtual void OnSnapshot();
    virtual void progressValueChange(double value);  // 0 to 1
    virtual void volumeValueChange(quint32 volume);  // percent
    virtual void frameStepUp();
    virtual void frameStepDown();
    virtual void BeginAsyncSeek();
    virtual void EndAsyncSeek();
    virtual void rendererVolumeValueChange(quint32 volume);
    virtual void setCtrlProgress(double percent);
    virtual void setCtrlVolume(quint32 volume);
    virtual void setCtrlRendererVolume(quint32 volume);
    virtual void setFrameBtnEnable(bool bEnable);

signals:
    /// A WAV file in memory and the number of samples to show in a second; null: silence.
    void emitAudioData(unsigned char *data, int);
    void emitScreenShotsPath(const QString &savePath);

protected:
    /// Of everything that follows the player; milliseconds.
    static constexpr int kUpdateInterval = 50;

    void timerEvent(QTimerEvent *event) override;

    /// Makes the handle deliver its frames here.
    virtual void InitPayerView();
    /// Shows the view or the level of the sound, whichever the medium has.
    virtual void IsNoVideoSet();

private:
    void InitWgt();
    void releasePlayer();
    void showOpenedPlayer();
    void stopPlayTimers();
    void showPosition();
    bool hasBrokenOff() const;

    QBasicTimer m_positionTimer;
    QBasicTimer m_audioTimer;
    QTheadTimer *m_idleRefresh = nullptr;  // child
    void *m_player = nullptr;              // owned
    QBaseVideoWindow *m_videoWindow = nullptr;
    bool m_videoWindowIsOwn = true;
    QPointer<QBasePlayControl> m_control;
    unsigned int m_volume = 100;
    unsigned int m_rendererVolume = 100;
    QMargins m_playMargins{10, 10, 10, 10};
    QBaseAudioDataWidget *m_audioWidget = nullptr;
    bool m_audioWidgetIsOwn = true;
    QMargins m_audioMargins{20, 30, 20, 30};
    QString m_snapshotFolder;
    QString m_snapshotName = QStringLiteral("snapshot");
    QString m_snapshotSuffix = QStringLiteral("png");
    bool m_notifyFinished;
    bool m_ended = false;  // the next play begins at the start
    qint64 m_sectionStart = 0;
    qint64 m_sectionDuration = 0;

    // Player's thread
    ShownPicture m_shownPicture;
};
