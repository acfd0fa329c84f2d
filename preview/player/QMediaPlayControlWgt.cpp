#include "QMediaPlayControlWgt.h"

#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXProjectPath.h"
#include "QVXSDComboBox.h"

#include <QLabel>
#include <QMouseEvent>

namespace {

constexpr int kSideMargin = 20;
constexpr int kSliderHeight = 20;
constexpr int kNormalSpeed = 2;  // index in the list

QString playerImage(const char *name)
{
    return QVXProjectPath::getResourcePath(QStringLiteral("/image/PlayerImage/") +
                                           QLatin1String(name));
}

/// "01:02:03.004"
QString timeText(int milliseconds)
{
    const QLatin1Char zero('0');
    return QStringLiteral("%1:%2:%3.%4")
        .arg(milliseconds / 3600000, 2, 10, zero)
        .arg(milliseconds / 60000 % 60, 2, 10, zero)
        .arg(milliseconds / 1000 % 60, 2, 10, zero)
        .arg(milliseconds % 1000, 3, 10, zero);
}

/// Shows one of two buttons that take each other's place. The focus stays there; it would go on to
/// the next widget, which may be a text field.
void swapButtons(QWidget *shown, QWidget *hidden)
{
    shown->show();
    if (hidden->hasFocus())
        shown->setFocus();
    hidden->hide();
}

}  // namespace

QMediaPlayControlWgt::QMediaPlayControlWgt(QWidget *parent)
    : QBasePlayControl(parent)
    , m_slider(new QVXBaseSlider(this))
    , m_speed(new QVXSDComboBox(this))
    , m_play(makeButton("btn_play.png"))
    , m_pause(makeButton("btn_pause.png"))
    , m_stop(makeButton("btn_stop.png"))
    , m_fullScreen(makeButton("btn_Full_Screen.png"))
    , m_restore(makeButton("btn_back_Screen.png"))
    , m_time(new QLabel(this))
{
    InitControls();
    retranslateUi();

    connect(m_slider, &QVXBaseSlider::sendProgressValue, this,
            &QBasePlayControl::emitProgressChange);
    connect(m_slider, &QVXBaseSlider::sendPressEvent, this,
            &QMediaPlayControlWgt::sliderSendPressEvent);
    connect(m_slider, &QVXBaseSlider::sendReleseEvent, this,
            &QMediaPlayControlWgt::sliderSendReleseEvent);
    connect(m_play, &QPushButton::clicked, this, &QBasePlayControl::emitPlay);
    connect(m_pause, &QPushButton::clicked, this, &QBasePlayControl::emitPause);
    connect(m_stop, &QPushButton::clicked, this, &QBasePlayControl::emitStop);
    connect(m_fullScreen, &QPushButton::clicked, this, &QMediaPlayControlWgt::emitFullOrRestore);
    connect(m_restore, &QPushButton::clicked, this, &QMediaPlayControlWgt::emitFullOrRestore);
    connect(m_speed, &QComboBox::currentTextChanged, this,
            &QMediaPlayControlWgt::setPlaySpeedCombox);
}

QVXBaseButton *QMediaPlayControlWgt::makeButton(const char *image)
{
    auto *button = new QVXBaseButton(this);
    button->setButtonImage(playerImage(image), true);
    return button;
}

void QMediaPlayControlWgt::InitControls()
{
    m_slider->setProgressPolicy(1);
    m_slider->setBottomImage(playerImage("slider_play_bottom.png"));
    m_slider->setTopImage(playerImage("slider_play_top.png"));
    m_slider->setBtnImage(playerImage("slider_play_btn.png"));
    m_slider->setOffset(5, 10);
    m_slider->setFormat(QString());
    m_slider->setValue(0);

    QInitCtrlStyle::InitLabel1(m_time, 13);
    setPlayLabelTime(0, 0);

    QInitCtrlStyle::InitSDVXCombox(m_speed, 60, 22);
    m_speed->setBackgroundImage(playerImage("cmb_speed.png"));
    // These are read again as numbers, so they are not translated.
    m_speed->insertItems(0, {QStringLiteral("0.5x"), QStringLiteral("0.75x"), QStringLiteral("1x"),
                             QStringLiteral("1.5x "), QStringLiteral("2x")});
    m_speed->setCurrentIndex(kNormalSpeed);

    m_pause->hide();
    m_stop->hide();
    m_restore->hide();
}

void QMediaPlayControlWgt::retranslateUi()
{
    m_play->setToolTip(tr("Play"));
    m_pause->setToolTip(tr("Pause"));
    m_stop->setToolTip(tr("Stop"));
    m_restore->setToolTip(tr("Restore"));
    m_fullScreen->setToolTip(tr("Full screen"));
}

void QMediaPlayControlWgt::resetUi()
{
    m_speed->setCurrentIndex(kNormalSpeed);
}

void QMediaPlayControlWgt::sliderSendPressEvent(QMouseEvent *)
{
    emit emitBeginSeekAsync();
}

void QMediaPlayControlWgt::sliderSendReleseEvent(QMouseEvent *)
{
    emit emitEndSeekAsync();
}

void QMediaPlayControlWgt::setPlaySpeedCombox(const QString &text)
{
    const float speed = text.trimmed().remove(QLatin1Char('x')).toFloat();
    emit emitPlaySpeed(int(speed * 100));
}

void QMediaPlayControlWgt::showPlayOrPause(bool bPlay)
{
    swapButtons(bPlay ? m_pause : m_play, bPlay ? m_play : m_pause);
    emit emitPlayState(bPlay);
}

void QMediaPlayControlWgt::showFullScreen(bool bFull)
{
    swapButtons(bFull ? m_restore : m_fullScreen, bFull ? m_fullScreen : m_restore);
}

void QMediaPlayControlWgt::setPlayProSlider(double percent)
{
    m_slider->setValue(percent);
}

void QMediaPlayControlWgt::setPlayLabelTime(quint64 playTime, quint64 duration)
{
    const int time = duration == 0 ? 0 : int(playTime / 1000);
    m_time->setText(timeText(time) + QStringLiteral(" / ") + timeText(int(duration / 1000)));
    // Long videos have more digits, and not in all fonts digits are equally wide.
    if (m_time->sizeHint().width() > m_time->width()) {
        m_time->adjustSize();
        resetLocation();
    }
}

void QMediaPlayControlWgt::resetLocation()
{
    const auto placeLeftOf = [this](QWidget *widget, int right) {
        widget->move(right - widget->width(), height() / 2 - widget->height() / 2);
    };
    m_play->move(kSideMargin, height() / 2 - m_play->height() / 2);
    m_pause->move(m_play->pos());
    placeLeftOf(m_fullScreen, width() - kSideMargin);
    m_restore->move(m_fullScreen->pos());
    placeLeftOf(m_speed, m_restore->x() - kSideMargin);
    placeLeftOf(m_time, m_speed->x() - kSideMargin);

    const int left = m_play->geometry().right() + 8;
    const int right = m_time->x() - 9;
    m_slider->setGeometry(left, height() / 2 - kSliderHeight / 2, right - left + 1, kSliderHeight);
}

void QMediaPlayControlWgt::resizeEvent(QResizeEvent *event)
{
    QBasePlayControl::resizeEvent(event);
    resetLocation();
}

void QMediaPlayControlWgt::showEvent(QShowEvent *event)
{
    QBasePlayControl::showEvent(event);
    resetLocation();
}
