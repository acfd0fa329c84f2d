#include "QTLCutBtnDrawWgt.h"

#include "QBaseImageDraw.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QVXTimeLineWgt.h"

#include <QPainter>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int kDensity = 2;
constexpr int kStates = 4;
constexpr QColor kShade(0, 255, 0, 100);

}  // namespace

QTLCutBtnDrawWgt::QTLCutBtnDrawWgt(QWidget *parent)
    : QVXWidget(parent)
{
    hide();
}

void QTLCutBtnDrawWgt::setButtonImage(const QString &path)
{
    m_image = QImage(path);
    update(m_buttonRect);
    if (!m_image.isNull())
        placeButton({m_buttonRect.topLeft(),
                     QSize(m_image.width() / (kStates * kDensity), m_image.height() / kDensity)});
}

void QTLCutBtnDrawWgt::setPlayControl(QTLPlayControl *playControl)
{
    if (m_playControl)
        disconnect(m_playControl, nullptr, this, nullptr);
    m_playControl = playControl;
    if (playControl)
        connect(playControl, &QTLPlayControl::emitUpdatePlayTime, this,
                &QTLCutBtnDrawWgt::playTimeRefresh);
}

void QTLCutBtnDrawWgt::setBtnState(QBtnState state)
{
    if (m_state == state)
        return;
    m_state = state;
    update(m_buttonRect);
}

void QTLCutBtnDrawWgt::setCutEnable(bool enable)
{
    if (m_cutEnable == enable)
        return;
    m_cutEnable = enable;
    update(m_buttonRect);
}

void QTLCutBtnDrawWgt::setBtnPos(int x, int y)
{
    placeButton({QPoint(x, y), m_buttonRect.size()});
}

int QTLCutBtnDrawWgt::playHeadX() const
{
    const QVXTimeLineWgt *timeline = m_playControl ? m_playControl->getTimeLineView() : nullptr;
    if (!timeline)
        return 0;
    const QTimelinePrivate *scale = timeline->TimelineInfo();
    return scale->timeConvertVisiblePos(m_playControl->playTime()) -
           scale->getViewHScorllBar()->value();
}

void QTLCutBtnDrawWgt::calcBtnPostion()
{
    setBtnPos(playHeadX() - m_buttonRect.width() / 2,
              std::min(std::max(m_buttonRect.top(), 0), height() - m_buttonRect.height()));
}

void QTLCutBtnDrawWgt::playTimeRefresh()
{
    if (isVisible())
        calcBtnPostion();
}

void QTLCutBtnDrawWgt::placeButton(const QRect &rect)
{
    if (rect == m_buttonRect)
        return;
    update(m_buttonRect);
    m_buttonRect = rect;
    update(m_buttonRect);
}

void QTLCutBtnDrawWgt::paintEvent(QPaintEvent *event)
{
    QVXWidget::paintEvent(event);
    // Scrolling and zooming move the play head without a word. If this event covers only a part of
    // the button, the rest follows.
    calcBtnPostion();
    QPainter painter(this);
    const int cell = m_cutEnable ? m_state : BtnDisabled;
    if (m_image.isNull())
        painter.fillRect(m_buttonRect, kShade);
    else if (cell >= 0 && cell < kStates)
        QBaseImageDraw::drawBtnImageBg(painter, m_buttonRect,
                                       QBaseImageDraw::cellImage(m_image, cell, kStates), false);
}
