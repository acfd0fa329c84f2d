// Playing, full screen and the zoom of the timeline.
#include "QBaseVideoWindow.h"
#include "QMainWidget.h"
#include "QMediaPlayControlWgt.h"
#include "QPlayAreaWgt.h"
#include "QTLPlayControl.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QTLToolBarWgt.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXBaseSlider.h"
#include "QVXTimeLineWgt.h"

#include <algorithm>
#include <cmath>

void QMainWidget::OnActPlayOrPause()
{
    const bool play = !m_playWidget->isPlaying();
    if (play)
        m_playWidget->OnPlay();
    else
        m_playWidget->OnPause();
    m_playControl->showPlayOrPause(play);
}

void QMainWidget::OnPalyPause()
{
    if (m_playWidget->isPlaying())
        OnActPlayOrPause();
}

/// A line is being edited on the picture.
void QMainWidget::OnGestureOpearete()
{
    OnPalyPause();
}

/// Moves play head, player and progress.
void QMainWidget::changedPlayTime(qint64 time)
{
    time = std::min(time, std::max<qint64>(m_playManager->playDuration(), 1));
    m_playWidget->TLControlTimeChange(time);
    m_playManager->setCurrtTLControlTime(time);
}

// Full screen

void QMainWidget::OnActFullOrRestore()
{
    if (m_fullScreen)
        playExitFullScreen();
    else
        playFullScreen();
}

void QMainWidget::playFullScreen()
{
    if (m_fullScreen)
        return;
    m_playArea->saveLocation();
    // What has the keyboard there goes over into another window, and this one would lack it later.
    if (m_playArea->isAncestorOf(window()->focusWidget()))
        trackView()->setFocus();
    m_playArea->playFullScreen();
    showFullScreenState(true);
}

void QMainWidget::playExitFullScreen()
{
    if (!m_fullScreen)
        return;
    m_playArea->playExitFullScreen();
    showFullScreenState(false);
}

void QMainWidget::showFullScreenState(bool fullScreen)
{
    m_fullScreen = fullScreen;
    m_playControl->showFullScreen(fullScreen);
    // The view has come into another window.
    if (QBaseVideoWindow *view = m_playWidget->VideoPreviewWgt())
        view->resetOpenGl();
}

void QMainWidget::updateGestureOperatingPos()
{
    m_playWidget->updateGestureOperatingPos();
}

// Zoom. The slider leads: whatever it is set to reaches the ruler through `OnSliderChange`.

void QMainWidget::OnSliderChange(double value)
{
    ruler()->silderValueChange(0, int(m_timelineToolbar->SliderScale()->maximum()), 0, int(value));
    m_zoomValue = value;
}

void QMainWidget::OnBtnAddScale()
{
    zoomBySteps(1);
}

void QMainWidget::OnBtnSubScale()
{
    zoomBySteps(-1);
}

void QMainWidget::zoomBySteps(int steps)
{
    QVXBaseSlider *slider = m_timelineToolbar->SliderScale();
    slider->setValue(m_zoomValue + steps * (slider->maximum() - slider->minimum()) / 10);
}

void QMainWidget::setZoomRatio(double ratio)
{
    QVXBaseSlider *slider = m_timelineToolbar->SliderScale();
    slider->setValue(ruler()->getScaleSilderValue(0, int(slider->maximum()), 0, ratio));
}

void QMainWidget::OnFitTimeline()
{
    m_zoomRatio = ruler()->getScaleRatio();
    const double length = m_timeline->TimelineInfo()->timeConvertPos(m_playManager->playDuration());
    tickMoveChange(int(length), ruler()->width(), 0);
}

/// What was `from` pixels long when the drag began is to take `to` pixels now.
void QMainWidget::tickMoveChange(int from, int to, int)
{
    if (from > 0)
        setZoomRatio(to * m_zoomRatio / from);
    else if (from < 0)
        setZoomRatio(std::exp(2.0 * (to - from) / m_timeline->playControl()->width()) *
                     m_zoomRatio);
}
