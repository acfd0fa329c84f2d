#include "QTLCutBtnDrawWgt.h"

QTLCutBtnDrawWgt::QTLCutBtnDrawWgt(QWidget *parent)
    : QVXWidget(parent)
{
    hide();
}

void QTLCutBtnDrawWgt::setButtonImage(const QString &) {}

void QTLCutBtnDrawWgt::setPlayControl(QObject *playControl)
{
    // By name: any object that tells where the play head is will do.
    connect(playControl, SIGNAL(emitUpdatePlayTime()), this, SLOT(playTimeRefresh()));
}

void QTLCutBtnDrawWgt::setBtnState(QBtnState state)
{
    if (m_state == state)
        return;
    m_state = state;
    update();
}

void QTLCutBtnDrawWgt::setCutEnable(bool enable)
{
    if (m_cutEnable == enable)
        return;
    m_cutEnable = enable;
    update();
}

void QTLCutBtnDrawWgt::setBtnPos(int x, int y)
{
    m_buttonRect.moveTo(x, y);
    update();
}

QRect QTLCutBtnDrawWgt::getDrawRect() const
{
    return m_buttonRect;
}

void QTLCutBtnDrawWgt::playTimeRefresh()
{
    update();
}
