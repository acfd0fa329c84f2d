#pragma once

#include "QBasePlayWidget.h"

#include <QElapsedTimer>

class QTLPlayManager;

/// The player widget of the timeline: shows the play manager's player, follows the play head and
/// moves it while playing. Times in microseconds.
class QTLPlayWidget : public QBasePlayWidget
{
    Q_OBJECT

public:
    explicit QTLPlayWidget(QWidget *parent = nullptr);
    ~QTLPlayWidget() override;

    void setTLPlayManager(QTLPlayManager *manager);
    /// A child that always covers the whole widget; not owned.
    void setGestureWidget(QWidget *widget);
    /// Switches the refresh of the paused picture, for long operations elsewhere.
    void changeUpdatePlayer(bool on);

    /// The length of the timeline. For that of the video call `QBasePlayWidget::playDuration`.
    qint64 playDuration() override;
    void setPlayObject(void *player, qint64 seekTime) override;
    void resetControlLocation() override;

public slots:
    void OnPlay() override;
    void frameStepUp() override;
    void frameStepDown() override;
    void playPosChange(qint64 time, qint64 duration) override;
    void progressValueChange(double value) override;

    /// The play head was moved, by the user or by the workspace.
    void TLControlTimeChange(qint64 time);
    void TLPlayDurationChange(qint64 duration);
    void OnSpeedChange(int speed);  // percent; 0 is ignored
    void OnPausePlayUpdate(bool bPause);
    void updateGestureOperatingPos();
    /// The paused picture shows an edit at once, not with the next tick.
    void OnOverlayChange();

private:
    void showPlayHead();

    QPointer<QTLPlayManager> m_manager;
    qint64 m_lastTimelineTime = -1;  // sought for the play head; -1: the player has moved since
    QPointer<QWidget> m_gestureWidget;
    int m_speed = 100;  // percent
    QElapsedTimer m_sinceOverlayRefresh;
};
