#include "QBasePlayWidget.h"

#include "PlayerHandle.h"
#include "QBaseAudioDataWidget.h"
#include "QBasePlayControl.h"
#include "QBaseVideoWindow.h"
#include "QTheadTimer.h"
#include "orv_media.h"
#include "orv_stream.h"

#include <QTimerEvent>
#include <QtEndian>

#include <algorithm>

namespace {

constexpr uint32_t kAllParts = 0xFFFFFFFF;

QRect inside(const QWidget &widget, const QMargins &margins)
{
    return {margins.left(), margins.top(), widget.width() - margins.left() - margins.right(),
            widget.height() - margins.top() - margins.bottom()};
}

int VideoFrameLoopCall(void *context, OrvFrame *frame)
{
    return static_cast<QBasePlayWidget *>(context)->drawVideoFrame(frame) ? 1 : 0;
}

}  // namespace

QBasePlayWidget::QBasePlayWidget(QWidget *parent, bool notifyFinished)
    : QVXWidget(parent)
    , m_notifyFinished(notifyFinished)
{
    setFocusPolicy(Qt::ClickFocus);
    InitWgt();
}

QBasePlayWidget::~QBasePlayWidget()
{
    // Before anything else goes: neither frames nor ticks arrive any more.
    releasePlayer();
    m_idleRefresh->stopTimer();
}

void QBasePlayWidget::InitWgt()
{
    m_videoWindow = new QBaseVideoWindow(this);

    m_idleRefresh = new QTheadTimer(this);
    connect(m_idleRefresh, &QTheadTimer::emitTimerUpdata, this,
            &QBasePlayWidget::updataScreenTimer);

    QBasePlayWidget::setAudioDataWidget(new QBaseAudioDataWidget(this));
    m_audioWidget->hide();
    m_audioWidgetIsOwn = true;
}

// ---- Parts

void QBasePlayWidget::setPlayControlWgt(QBasePlayControl *control)
{
    if (!control)
        return;
    m_control = control;
    connect(control, &QBasePlayControl::emitPlay, this, &QBasePlayWidget::OnPlay);
    connect(control, &QBasePlayControl::emitPause, this, &QBasePlayWidget::OnPause);
    connect(control, &QBasePlayControl::emitStop, this, &QBasePlayWidget::OnStop);
    connect(control, &QBasePlayControl::emitProgressChange, this,
            &QBasePlayWidget::progressValueChange);
    connect(control, &QBasePlayControl::emitVolumeChange, this,
            &QBasePlayWidget::volumeValueChange);
    connect(control, &QBasePlayControl::emitFrameStepUp, this, &QBasePlayWidget::frameStepUp);
    connect(control, &QBasePlayControl::emitFrameStepDown, this, &QBasePlayWidget::frameStepDown);
    connect(control, &QBasePlayControl::emitBeginSeekAsync, this, &QBasePlayWidget::BeginAsyncSeek);
    connect(control, &QBasePlayControl::emitEndSeekAsync, this, &QBasePlayWidget::EndAsyncSeek);
    connect(control, &QBasePlayControl::emitRendererVolumeChange, this,
            &QBasePlayWidget::rendererVolumeValueChange);
    connect(control, &QBasePlayControl::emitScreenShot, this, &QBasePlayWidget::OnSnapshot);
}

void QBasePlayWidget::setVideoPreviewWgt(QBaseVideoWindow *window)
{
    if (!window || window == m_videoWindow)
        return;
    // No frame may arrive while the windows change places.
    OrvPlayerSetFrameCallback(asPlayer(m_player), nullptr, nullptr);
    if (m_videoWindowIsOwn)
        delete m_videoWindow;
    m_videoWindow = window;
    m_videoWindowIsOwn = false;
    window->setWindowFlag(Qt::FramelessWindowHint);
    resetPlayerView();
}

void QBasePlayWidget::setAudioDataWidget(QBaseAudioDataWidget *widget)
{
    if (widget == m_audioWidget)
        return;
    if (m_audioWidgetIsOwn)
        delete m_audioWidget;
    else
        disconnect(this, nullptr, m_audioWidget, nullptr);
    m_audioWidget = widget;
    m_audioWidgetIsOwn = false;
    if (!widget)
        return;
    widget->setAttribute(Qt::WA_TransparentForMouseEvents);
    connect(this, &QBasePlayWidget::emitAudioData, widget, &QBaseAudioDataWidget::setAudioData);
}

void QBasePlayWidget::setAudioDataWidgetMargin(const QMargins &margins)
{
    m_audioMargins = margins;
    resetControlLocation();
}

void QBasePlayWidget::setPlayWgtMargin(const QMargins &margins)
{
    m_playMargins = margins;
    resetControlLocation();
}

void QBasePlayWidget::resetControlLocation()
{
    m_videoWindow->setGeometry(inside(*this, m_playMargins));
    if (m_audioWidget)
        m_audioWidget->setGeometry(inside(*this, m_audioMargins));
    ResizeVideoWindow();
}

void QBasePlayWidget::showAudioDataDlg(bool show)
{
    if (m_audioWidget)
        m_audioWidget->setVisible(show);
    m_videoWindow->setVisible(!show);
}

// ---- The medium

void QBasePlayWidget::releasePlayer()
{
    OrvPlayerStop(asPlayer(m_player));
    OrvPlayerDestroy(asPlayer(m_player));
    m_player = nullptr;
}

void QBasePlayWidget::setPlayObject(void *player, qint64 seekTime)
{
    if (!player)
        return;
    OnStop();
    OrvPlayerDestroy(asPlayer(m_player));
    m_player = OrvPlayerCreateView(asPlayer(player));
    if (!isHaveVideoAudio(true)) {
        // The picture of the medium before would stay.
        m_videoWindow->resetOpenGl();
        m_videoWindow->resetPlayView();
    }
    resetPlayerView();
    OrvPlayerStop(asPlayer(m_player));
    seekPlayerTime(seekTime);
    showOpenedPlayer();
    playPosChange(seekTime, playDuration());
    showTime(quint64(seekTime));
}

bool QBasePlayWidget::setPlayFile(const QString &path, unsigned int width, unsigned int height)
{
    return setPlayFileForKey(path, 0, width, height);
}

bool QBasePlayWidget::setPlayFileForKey(const QString &path, unsigned int key, unsigned int width,
                                        unsigned int height)
{
    OnStop();
    OrvPlayerDestroy(asPlayer(m_player));
    m_player = nullptr;

    bool isOpen = false;
    if (OrvStream *stream = OrvStreamOpenFile(path.toUtf8().constData(), 0)) {
        OrvStreamSetKey(stream, key);
        m_player = OrvPlayerCreate(kAllParts);
        isOpen = OrvPlayerOpenStream(asPlayer(m_player), stream, width, height, 0, 0) == 1;
        OrvStreamRelease(stream);
    }
    if (!isOpen) {
        m_videoWindow->resetPlayView();
        return false;
    }
    resetPlayerView();
    showOpenedPlayer();
    showTime(0);
    return true;
}

/// What every new player needs once it delivers to this widget.
void QBasePlayWidget::showOpenedPlayer()
{
    OrvPlayerRefreshFrame(asPlayer(m_player));
    OrvPlayerSetInterval(asPlayer(m_player), kUpdateInterval * 1000);
    setCtrlVolume(m_volume);
    volumeValueChange(m_volume);
    setCtrlRendererVolume(m_rendererVolume);
    rendererVolumeValueChange(m_rendererVolume);
    ResizeVideoWindow();
    startUpdata(kUpdateInterval);
    IsNoVideoSet();
}

bool QBasePlayWidget::isHaveVideoAudio(bool video)
{
    return video ? OrvPlayerHasVideo(asPlayer(m_player)) : OrvPlayerHasAudio(asPlayer(m_player));
}

bool QBasePlayWidget::isPlaying()
{
    return OrvPlayerIsPlaying(asPlayer(m_player));
}

qint64 QBasePlayWidget::playDuration()
{
    if (!m_player)
        return 1;
    return m_sectionDuration > 0 ? m_sectionDuration : OrvPlayerGetDuration(asPlayer(m_player));
}

void QBasePlayWidget::setPlaySection(qint64 start, qint64 duration)
{
    m_sectionStart = start;
    m_sectionDuration = duration;
}

bool QBasePlayWidget::seekPlayerTime(qint64 time)
{
    return OrvPlayerSeek(asPlayer(m_player), time + m_sectionStart);
}

qint64 QBasePlayWidget::getPlayerCurrentTime()
{
    const qint64 time = OrvPlayerGetCurrentTime(asPlayer(m_player));
    return time == 0 ? 0 : time - m_sectionStart;
}

void QBasePlayWidget::IsNoVideoSet()
{
    const bool hasVideo = isHaveVideoAudio(true);
    if (hasVideo || isHaveVideoAudio(false))
        showAudioDataDlg(!hasVideo);
    setFrameBtnEnable(!hasVideo);
}

// ---- The picture

void QBasePlayWidget::InitPayerView()
{
    OrvPlayerSetFrameCallback(asPlayer(m_player), VideoFrameLoopCall, this);
}

void QBasePlayWidget::resetPlayerView()
{
    if (m_player)
        InitPayerView();
}

bool QBasePlayWidget::drawVideoFrame(void *frame)
{
    const auto *picture = static_cast<const OrvFrame *>(frame);
    if (!m_videoWindow->isBlank() && m_shownPicture.isSame(picture))
        return true;
    const int width = OrvFrameGetWidth(picture);
    const int height = OrvFrameGetHeight(picture);
    switch (OrvFrameGetPixelFormat(picture)) {
    case OrvPixelYuv420: {
        unsigned char *planes[3];
        int lineSizes[3];
        for (int plane = 0; plane < 3; ++plane) {
            planes[plane] = OrvFrameGetPlane(picture, plane);
            lineSizes[plane] = OrvFrameGetLineSize(picture, plane);
        }
        m_videoWindow->showYUVImage(planes, width, height, lineSizes);
        return true;
    }
    case OrvPixelBgra:
        m_videoWindow->showImage(OrvFrameGetPlane(picture, 0), unsigned(width), unsigned(height),
                                 unsigned(OrvFrameGetLineSize(picture, 0)));
        return true;
    default:
        return false;
    }
}

void QBasePlayWidget::ResizeVideoWindow()
{
    int width = OrvPlayerGetDisplayWidth(asPlayer(m_player));
    int height = OrvPlayerGetDisplayHeight(asPlayer(m_player));
    if (width == 0 || height == 0) {
        width = OrvPlayerGetVideoWidth(asPlayer(m_player));
        height = OrvPlayerGetVideoHeight(asPlayer(m_player));
    }
    m_videoWindow->setVideoSize(width, height);
}

void QBasePlayWidget::startUpdata(int intervalMs)
{
    m_idleRefresh->startTimer(intervalMs);
}

void QBasePlayWidget::stopUpdata()
{
    m_idleRefresh->stopTimer();
}

bool QBasePlayWidget::isActiveUpdata() const
{
    return m_idleRefresh->isActive();
}

void QBasePlayWidget::updataScreenTimer()
{
    if (isActiveUpdata() && m_videoWindow->isVisible())
        OrvPlayerRefreshFrame(asPlayer(m_player));
}

// ---- Commands

void QBasePlayWidget::playObjChange(void *play, qint64 seekTime)
{
    setPlayObject(play, seekTime);
}

void QBasePlayWidget::OnPlay()
{
    if (m_ended)
        OrvPlayerStop(asPlayer(m_player));
    m_ended = false;
    const bool plays = OrvPlayerPlay(asPlayer(m_player));
    showPlayOrPause(plays);
    if (!plays)
        return;
    stopUpdata();
    if (m_audioWidget && !m_audioWidget->isHidden() && !m_audioTimer.isActive())
        m_audioTimer.start(kUpdateInterval, this);
    if (!m_positionTimer.isActive())
        m_positionTimer.start(kUpdateInterval, this);
}

void QBasePlayWidget::OnPause()
{
    const bool wasPlaying = m_positionTimer.isActive();
    showPlayOrPause(false);
    m_ended = false;
    if (!OrvPlayerPause(asPlayer(m_player)))
        return;
    stopPlayTimers();
    if (wasPlaying)
        showPosition();  // some pictures have been shown since the last tick
}

void QBasePlayWidget::OnStop()
{
    showPlayOrPause(false);
    m_ended = false;
    if (!m_player)
        return;
    if (getIsSectionPlayer()) {
        OrvPlayerPause(asPlayer(m_player));
        seekPlayerTime(0);
    } else {
        OrvPlayerStop(asPlayer(m_player));
    }
    stopPlayTimers();
    showTime(0);
    setCtrlProgress(0);
}

/// From playing to a picture that stands.
void QBasePlayWidget::stopPlayTimers()
{
    if (!isActiveUpdata())
        startUpdata(kUpdateInterval);
    m_positionTimer.stop();
    m_audioTimer.stop();
    emit emitAudioData(nullptr, 0);
}

void QBasePlayWidget::OnClose()
{
    releasePlayer();
}

void QBasePlayWidget::progressValueChange(double value)
{
    if (!m_player)
        return;
    if (OrvPlayerIsAtEnd(asPlayer(m_player)))
        OrvPlayerStop(asPlayer(m_player));
    const auto time = qint64(double(playDuration()) * value);
    seekPlayerTime(time);
    m_ended = false;
    showTime(quint64(time));
}

void QBasePlayWidget::volumeValueChange(quint32 volume)
{
    m_volume = volume;
    OrvPlayerHoldAudio(asPlayer(m_player), 1);
    OrvPlayerSetVolume(asPlayer(m_player), volume);
    OrvPlayerHoldAudio(asPlayer(m_player), 0);
}

void QBasePlayWidget::rendererVolumeValueChange(quint32 volume)
{
    m_rendererVolume = volume;
    OrvPlayerHoldAudio(asPlayer(m_player), 1);
    OrvPlayerSetVolume(asPlayer(m_player), volume);
    OrvPlayerHoldAudio(asPlayer(m_player), 0);
}

void QBasePlayWidget::frameStepUp()
{
    OnPause();
    OrvPlayerStepFrame(asPlayer(m_player), 1);
    playUpdataTimer();
}

void QBasePlayWidget::frameStepDown()
{
    OnPause();
    OrvPlayerStepFrame(asPlayer(m_player), -1);
    playUpdataTimer();
}

void QBasePlayWidget::BeginAsyncSeek()
{
    OrvPlayerBeginAsyncSeek(asPlayer(m_player), kAsyncSeekTolerance);
}

void QBasePlayWidget::EndAsyncSeek()
{
    OrvPlayerEndAsyncSeek(asPlayer(m_player));
}

// ---- Progress

void QBasePlayWidget::timerEvent(QTimerEvent *event)
{
    if (event->timerId() == m_positionTimer.timerId())
        playUpdataTimer();
    else if (event->timerId() == m_audioTimer.timerId())
        updataAudioDataTime();
    else
        QVXWidget::timerEvent(event);
}

/// The rest of the film could not be read. It may be there when the user goes on.
bool QBasePlayWidget::hasBrokenOff() const
{
    OrvPlayer *player = asPlayer(m_player);
    return OrvPlayerIsAtEnd(player) &&
           OrvPlayerGetCurrentTime(player) < OrvPlayerGetDuration(player);
}

void QBasePlayWidget::playUpdataTimer()
{
    if (!m_player)
        return;
    const qint64 length = std::max<qint64>(playDuration(), 1);
    bool ended = OrvPlayerIsAtEnd(asPlayer(m_player));
    if (getIsSectionPlayer() && getPlayerCurrentTime() >= length) {
        ended = ended || isPlaying();
        seekPlayerTime(length);
    }
    if (!ended) {
        showPosition();
        return;
    }
    if (hasBrokenOff()) {
        OnPause();
        return;
    }
    m_positionTimer.stop();
    const qint64 end = length == 1 ? 0 : length;  // 1 stands for an unknown length
    playPosChange(end, length);
    showTime(quint64(end));
    OnPause();
    if (m_notifyFinished)
        playFinished();
    else
        m_ended = true;
}

void QBasePlayWidget::showPosition()
{
    const qint64 length = std::max<qint64>(playDuration(), 1);
    const qint64 time = std::min(getPlayerCurrentTime(), length);
    if (time == 0)
        return;
    playPosChange(time, length);
    showTime(quint64(time));
}

void QBasePlayWidget::updataAudioDataTime()
{
    constexpr int kSampleRateOffset = 24;  // in the header of a WAV file
    uint8_t *data = OrvPlayerGetAudioData(asPlayer(m_player), 1);
    if (data)
        emit emitAudioData(data, int(qFromLittleEndian<quint32>(data + kSampleRateOffset) / 2));
    OrvPlayerFreeAudioData(data);
}

void QBasePlayWidget::playPosChange(qint64 time, qint64 duration)
{
    setCtrlProgress(double(time) * 100 / double(duration == 0 ? 1 : duration));
}

void QBasePlayWidget::showPlayOrPause(bool bPlay)
{
    if (m_control)
        m_control->showPlayOrPause(bPlay);
}

void QBasePlayWidget::playFinished()
{
    if (m_control)
        m_control->playFinished();
}

void QBasePlayWidget::showTime(quint64 time)
{
    if (m_control)
        m_control->setPlayLabelTime(time, quint64(playDuration()));
}

void QBasePlayWidget::setCtrlProgress(double percent)
{
    if (m_control)
        m_control->setPlayProSlider(percent);
}

void QBasePlayWidget::setCtrlVolume(quint32 volume)
{
    if (m_control)
        m_control->setPlayVolumeSlider(volume);
}

void QBasePlayWidget::setCtrlRendererVolume(quint32 volume)
{
    if (m_control)
        m_control->setPlayRendererVolumeSlider(volume);
}

void QBasePlayWidget::setFrameBtnEnable(bool bEnable)
{
    if (m_control)
        m_control->setFrameBtnEnable(bEnable);
}
