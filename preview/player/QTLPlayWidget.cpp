#include "QTLPlayWidget.h"

#include "PlayerHandle.h"
#include "QBaseVideoWindow.h"
#include "QTLPlayManager.h"

#include <algorithm>

namespace {

constexpr int kNormalSpeed = 100;
constexpr int kBetweenEdits = 25;  // milliseconds; while thousands of lines are loaded

}  // namespace

QTLPlayWidget::QTLPlayWidget(QWidget *parent)
    : QBasePlayWidget(parent, true)
{
    VideoPreviewWgt()->setBgColor(Qt::black);
}

QTLPlayWidget::~QTLPlayWidget()
{
    // While this is still a whole object: frames arrive until then.
    OnClose();
}

void QTLPlayWidget::setTLPlayManager(QTLPlayManager *manager)
{
    if (!manager)
        return;
    m_manager = manager;
    setPlaySection(manager->getOffsetStartTime(), manager->getOffsetDuration());
    setPlayObject(manager->playObject(), 0);

    connect(manager, &QTLPlayManager::emitPlayChange, this, &QBasePlayWidget::playObjChange);
    connect(manager, &QTLPlayManager::emitOperatePause, this, &QBasePlayWidget::OnPause);
    connect(manager, &QTLPlayManager::emitTLControlTimeChange, this,
            &QTLPlayWidget::TLControlTimeChange);
    connect(manager, &QTLPlayManager::emitPlayDurationChange, this,
            &QTLPlayWidget::TLPlayDurationChange);
    connect(manager, &QTLPlayManager::emitLoadPauseRefresh, this,
            &QTLPlayWidget::OnPausePlayUpdate);
    connect(manager, &QTLPlayManager::emitStartSeekPlay, this, &QBasePlayWidget::BeginAsyncSeek);
    connect(manager, &QTLPlayManager::emitEndSeekPlay, this, &QBasePlayWidget::EndAsyncSeek);
    connect(manager, &QTLPlayManager::emitPlaySectionChange, this,
            &QBasePlayWidget::setPlaySection);
    connect(manager, &QTLPlayManager::emitOverlayChange, this, &QTLPlayWidget::OnOverlayChange);
}

void QTLPlayWidget::setPlayObject(void *player, qint64 seekTime)
{
    QBasePlayWidget::setPlayObject(player, seekTime);
    // A new player begins at the normal speed, while the control bar still shows the chosen one.
    if (m_speed != kNormalSpeed)
        OnSpeedChange(m_speed);
}

qint64 QTLPlayWidget::playDuration()
{
    return m_manager ? m_manager->playDuration() : QBasePlayWidget::playDuration();
}

/// The next report of the player brings it into view, wherever the user has scrolled to.
void QTLPlayWidget::showPlayHead()
{
    if (m_manager)
        m_manager->beginFollowing();
}

void QTLPlayWidget::OnPlay()
{
    showPlayHead();
    QBasePlayWidget::OnPlay();
}

void QTLPlayWidget::frameStepUp()
{
    showPlayHead();
    QBasePlayWidget::frameStepUp();
}

void QTLPlayWidget::frameStepDown()
{
    showPlayHead();
    QBasePlayWidget::frameStepDown();
}

void QTLPlayWidget::playPosChange(qint64 time, qint64 duration)
{
    QBasePlayWidget::playPosChange(time, duration);
    m_lastTimelineTime = -1;
    if (m_manager)
        m_manager->followPlayer(time);
}

void QTLPlayWidget::progressValueChange(double value)
{
    QBasePlayWidget::progressValueChange(value);
    m_lastTimelineTime = -1;
    if (m_manager)
        m_manager->setCurrtTLControlTime(qint64(double(playDuration()) * value));
}

void QTLPlayWidget::TLControlTimeChange(qint64 time)
{
    if (!getPlayObject())
        return;
    const qint64 duration = std::max<qint64>(playDuration(), 1);
    const qint64 shown = std::min(time, duration);
    // A play head that is dragged on beyond the end finds the player there already.
    if (time > duration && m_lastTimelineTime == duration)
        return;
    m_lastTimelineTime = shown;
    setCtrlProgress(double(shown) * 100 / double(duration));
    seekPlayerTime(shown);
    showTime(quint64(shown));
}

void QTLPlayWidget::TLPlayDurationChange(qint64 duration)
{
    if (!getPlayObject())
        return;
    qint64 time = getPlayerCurrentTime();
    if (time == 0 && m_manager)
        time = m_manager->currtPlayTime();
    if (duration == 0 && m_manager)
        m_manager->setCurrtTLControlTime(0);
    setCtrlProgress(duration == 0 ? 0 : double(time) * 100 / double(duration));
    showTime(quint64(time));
}

void QTLPlayWidget::OnSpeedChange(int speed)
{
    if (speed == 0)
        return;
    m_speed = speed;
    OrvPlayerSetSpeed(asPlayer(getPlayObject()), speed);
    OrvPlayerSetTimeScale(asPlayer(getPlayObject()), 10000 / speed);
}

void QTLPlayWidget::changeUpdatePlayer(bool on)
{
    if (!on)
        stopUpdata();
    else if (!isPlaying())
        startUpdata(kUpdateInterval);
}

void QTLPlayWidget::OnPausePlayUpdate(bool bPause)
{
    changeUpdatePlayer(!bPause);
}

void QTLPlayWidget::OnOverlayChange()
{
    if (m_sinceOverlayRefresh.isValid() && !m_sinceOverlayRefresh.hasExpired(kBetweenEdits))
        return;
    m_sinceOverlayRefresh.start();
    updataScreenTimer();
}

void QTLPlayWidget::resetControlLocation()
{
    QBasePlayWidget::resetControlLocation();
    updateGestureOperatingPos();
}

void QTLPlayWidget::setGestureWidget(QWidget *widget)
{
    m_gestureWidget = widget;
    updateGestureOperatingPos();
}

void QTLPlayWidget::updateGestureOperatingPos()
{
    if (m_gestureWidget)
        m_gestureWidget->setGeometry(rect());
}
