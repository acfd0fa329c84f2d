#pragma once

#include "QBasePlayControl.h"

class QLabel;
class QMouseEvent;
class QVXBaseButton;
class QVXBaseSlider;
class QVXSDComboBox;

/// The bar below the preview: play and pause, progress, time, speed and full screen.
class QMediaPlayControlWgt : public QBasePlayControl
{
    Q_OBJECT

public:
    explicit QMediaPlayControlWgt(QWidget *parent = nullptr);

    /// Back to the normal speed.
    void resetUi();
    void retranslateUi();

public slots:
    void showPlayOrPause(bool bPlay) override;
    void setPlayProSlider(double percent) override;
    void setPlayLabelTime(quint64 playTime, quint64 duration) override;
    void setPlayVolumeSlider(quint32) override {}
    void showFullScreen(bool bFull) override;

    void sliderSendPressEvent(QMouseEvent *event);
    void sliderSendReleseEvent(QMouseEvent *event);
    /// Takes an entry of the speed list, such as "1.5x".
    void setPlaySpeedCombox(const QString &text);

signals:
    void emitPlayState(bool playing);
    void emitPlaySpeed(int speed);  // percent
    void emitFullOrRestore();

protected:
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    void InitControls();
    void resetLocation();
    QVXBaseButton *makeButton(const char *image);

    // Children
    QVXBaseSlider *m_slider;
    QVXSDComboBox *m_speed;
    QVXBaseButton *m_play;
    QVXBaseButton *m_pause;
    QVXBaseButton *m_stop;
    QVXBaseButton *m_fullScreen;
    QVXBaseButton *m_restore;
    QLabel *m_time;
};
