#pragma once

#include "QVXWidget.h"

#include <QImage>
#include <QPointer>

class QTLPlayControl;

/// The split button, drawn on the play head over all tracks. The widget covers the tracks; only the
/// button in it shows. Hidden until `QTLCutEventFilter::setCutOperateEnable`.
///
/// Whatever it repaints is repainted below it, too, so it only asks for where the button was and
/// is.
class QTLCutBtnDrawWgt : public QVXWidget
{
    Q_OBJECT

public:
    /// The cells of the image.
    enum QBtnState {
        BtnNormal = 0,
        BtnHover = 1,
        BtnPressed = 2,
        BtnDisabled = 3,
    };

    explicit QTLCutBtnDrawWgt(QWidget *parent);

    /// Four states side by side, at double pixel density. Without one the button is a green shade.
    void setButtonImage(const QString &path);
    void setPlayControl(QTLPlayControl *playControl);
    void setBtnState(QBtnState state);
    /// Whether there is something to split.
    void setCutEnable(bool enable);
    /// The play head gives the x, so only the y lasts.
    void setBtnPos(int x, int y);
    QRect getDrawRect() const { return m_buttonRect; }
    /// Centres the button on the play head and keeps it between top and bottom.
    void calcBtnPostion();
    /// In the viewport, with which the widget shares its origin; 0 without a play control.
    int playHeadX() const;

public slots:
    void playTimeRefresh();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void placeButton(const QRect &rect);

    QImage m_image;
    QRect m_buttonRect{0, 0, 20, 40};
    QBtnState m_state = BtnNormal;
    QPointer<QTLPlayControl> m_playControl;
    bool m_cutEnable = false;
};
