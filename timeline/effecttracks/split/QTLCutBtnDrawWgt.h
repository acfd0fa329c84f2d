#pragma once

#include "QVXWidget.h"

/// The split button, drawn on the play head over all tracks. The widget covers the tracks; only the
/// button in it shows. Hidden until `QTLCutEventFilter::setCutOperateEnable`.
class QTLCutBtnDrawWgt : public QVXWidget
{
    Q_OBJECT

public:
    enum QBtnState {
        BtnNormal = 0,
        BtnHover = 1,
        BtnPressed = 2,
        BtnDisabled = 3,
    };

    explicit QTLCutBtnDrawWgt(QWidget *parent);

    /// Four states side by side, at double pixel density.
    void setButtonImage(const QString &path);
    /// Follows the play head, a `QTLPlayControl`.
    void setPlayControl(QObject *playControl);
    void setBtnState(QBtnState state);
    /// Whether there is something to split.
    void setCutEnable(bool enable);
    /// The play head gives the x, so only the y lasts.
    void setBtnPos(int x, int y);
    QRect getDrawRect() const;

public slots:
    void playTimeRefresh();

private:
    QRect m_buttonRect{0, 0, 20, 40};
    QBtnState m_state = BtnNormal;
    bool m_cutEnable = false;
};
