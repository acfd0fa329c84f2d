#include "QTLCutEventFilter.h"

#include "QAuxiliaryLineDelegate.h"
#include "QTLCutBtnDrawWgt.h"
#include "QTLPlayControl.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

#include <QMouseEvent>
#include <QToolTip>

#include <algorithm>
#include <utility>

namespace {

constexpr int kToolTipTimeMs = 4000;

}  // namespace

QTLCutEventFilter::QTLCutEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
    connect(this->trackView(), &QTrackView::emitIsCanSplit, this, &QTLCutEventFilter::isCanSplit);
}

QTLCutEventFilter::~QTLCutEventFilter() = default;

QTLCutBtnDrawWgt *QTLCutEventFilter::cutBtnWgt() const
{
    QAuxiliaryLineDelegate *overlay = timelineWgt()->auxiliaryLineDelegate();
    return overlay ? overlay->cutBtn() : nullptr;
}

void QTLCutEventFilter::setButtonImage(const QString &path)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setButtonImage(path);
}

void QTLCutEventFilter::setToolTip(const QString &text)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setToolTip(text);
}

void QTLCutEventFilter::setCutOperateEnable(bool enable)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setVisible(enable);
}

bool QTLCutEventFilter::cutEnable() const
{
    const QTLCutBtnDrawWgt *button = cutBtnWgt();
    return button && !button->isHidden();
}

void QTLCutEventFilter::isCanSplit(bool bCan)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setCutEnable(bCan);
}

void QTLCutEventFilter::mediaBlockSelectChange()
{
    isCanSplit(trackView()->checkIsSelectInPlayhead());
}

void QTLCutEventFilter::setBtnLRMargins(int left, int right)
{
    m_leftMargin = left;
    m_rightMargin = right;
}

QRect QTLCutEventFilter::btnRectRelativeCentre() const
{
    const QTLCutBtnDrawWgt *button = cutBtnWgt();
    if (!button)
        return {};
    const QRect drawn = button->getDrawRect();
    const int width = std::max(drawn.width() - m_leftMargin - m_rightMargin, 0);
    return {button->playHeadX() - width / 2, drawn.top(), width, drawn.height()};
}

void QTLCutEventFilter::moveBtnTo(const QPoint &position)
{
    QTLCutBtnDrawWgt *button = cutBtnWgt();
    if (!button)
        return;
    const QSize size = button->getDrawRect().size();
    button->setBtnPos(position.x() - size.width() / 2,
                      std::min(std::max(position.y(), 0), trackView()->height() - size.height()));
}

int QTLCutEventFilter::btnTopOffset() const
{
    const QTLPlayControl *playControl = timelineWgt()->playControl();
    return playControl ? playControl->height() : 0;
}

bool QTLCutEventFilter::isOnButton(const QPoint &position) const
{
    return cutEnable() && btnRectRelativeCentre().contains(position);
}

bool QTLCutEventFilter::eventFilter(QObject *watched, QEvent *event)
{
    // Qt would ask the row for a tip, find none and hide that of the button.
    if (m_hovered && event->type() == QEvent::ToolTip)
        return true;
    return QTLBaseTrackViewEventFilter::eventFilter(watched, event);
}

bool QTLCutEventFilter::mousePress(QMouseEvent *event)
{
    if (!isOnButton(event->pos())) {
        setHovered(false);
        return false;
    }
    beginGesture();
    m_pressPoint = event->pos();
    m_heldButton = event->button();
    cutBtnWgt()->setBtnState(QTLCutBtnDrawWgt::BtnPressed);
    emit timelineWgt()->playControl()->sendPressEvent(event);
    return true;
}

bool QTLCutEventFilter::mouseMove(QMouseEvent *event)
{
    if (isInGesture()) {
        drag(event->pos());
        return true;
    }
    if (event->buttons() != Qt::NoButton)
        return false;
    const bool onButton = isOnButton(event->pos());
    if (onButton && !m_hovered) {
        trackView()->setToolTipChunk(nullptr);  // that of the block below may be about to come
        QToolTip::showText(event->globalPos(), cutBtnWgt()->toolTip(), nullptr, QRect(),
                           kToolTipTimeMs);
    }
    setHovered(onButton);
    return onButton;
}

bool QTLCutEventFilter::mouseRelease(QMouseEvent *event)
{
    if (!isInGesture())
        return false;
    const bool clicked = !m_dragOffset;
    m_heldButton = Qt::NoButton;
    endGesture();
    if (clicked) {
        emit emitCutOperate();
        trackView()->cutApartSelectChunk();
    }
    setHovered(isOnButton(event->pos()));
    emit timelineWgt()->playControl()->sendReleseEvent(event);
    return true;
}

bool QTLCutEventFilter::mouseDoubleClick(QMouseEvent *event)
{
    return isOnButton(event->pos());
}

void QTLCutEventFilter::drag(const QPoint &position)
{
    if (!m_dragOffset) {
        // Only now, as the play head may have gone on since the press.
        m_dragOffset =
            m_pressPoint - QPoint(cutBtnWgt()->playHeadX(), cutBtnWgt()->getDrawRect().top());
    }
    const QPoint target = position - *m_dragOffset;
    moveBtnTo(target);
    timelineWgt()->playControl()->PointToValue(target);
}

void QTLCutEventFilter::setHovered(bool hovered)
{
    if (!hovered && !m_hovered)
        return;
    m_hovered = hovered;
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setBtnState(hovered ? QTLCutBtnDrawWgt::BtnHover : QTLCutBtnDrawWgt::BtnNormal);
    // In place of the cursor for the edge or the volume line that the button covers.
    if (hovered)
        setCursor(Qt::ArrowCursor);
    else
        unsetCursor();
}

void QTLCutEventFilter::mouseLeave()
{
    setHovered(false);
}

void QTLCutEventFilter::forgetGesture()
{
    m_dragOffset.reset();
    m_hovered = false;
    cutBtnWgt()->setBtnState(QTLCutBtnDrawWgt::BtnNormal);
    // Who has stopped playing at the press must hear of the end, also when the release is lost.
    if (const Qt::MouseButton button = std::exchange(m_heldButton, Qt::NoButton)) {
        QMouseEvent release(QEvent::MouseButtonRelease, m_pressPoint, button, Qt::NoButton,
                            Qt::NoModifier);
        emit timelineWgt()->playControl()->sendReleseEvent(&release);
    }
}
