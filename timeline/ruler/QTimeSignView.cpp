#include "QTimeSignView.h"

QTimeSignView::QTimeSignView(QWidget *parent)
    : QWidget(parent)
{
}
QTimeSignView::~QTimeSignView() = default;
void QTimeSignView::setSignBtnImage(const QString &) {}
QTimeSignInfo *QTimeSignView::at(int) const
{
    return nullptr;
}
int QTimeSignView::indexOf(qint64) const
{
    return -1;
}
QTimeSignInfo *QTimeSignView::addSign(qint64)
{
    return nullptr;
}
QTimeSignInfo *QTimeSignView::addSign(const QTimeSignInfo &)
{
    return nullptr;
}
int QTimeSignView::addSignOnPlayTime(QTimeSignInfo **)
{
    return -1;
}
void QTimeSignView::removeSign(qint64) {}
bool QTimeSignView::removeSign(QTimeSignInfo *)
{
    return false;
}
void QTimeSignView::changeSingInfo(QTimeSignInfo *, const QTimeSignInfo &) {}
void QTimeSignView::clear() {}
void QTimeSignView::getAllNearSignPos(std::vector<qint64> &) const {}
void QTimeSignView::updateNearLine(QAuxiliaryLineDelegate *) const {}
void QTimeSignView::actEditMarker() {}
void QTimeSignView::actDelete() {}
void QTimeSignView::actDeleteAll() {}
void QTimeSignView::paintEvent(QPaintEvent *event)
{
    QWidget::paintEvent(event);
}
void QTimeSignView::timerEvent(QTimerEvent *event)
{
    QWidget::timerEvent(event);
}
void QTimeSignView::mousePressEvent(QMouseEvent *event)
{
    QWidget::mousePressEvent(event);
}
void QTimeSignView::mouseMoveEvent(QMouseEvent *event)
{
    QWidget::mouseMoveEvent(event);
}
void QTimeSignView::mouseReleaseEvent(QMouseEvent *event)
{
    QWidget::mouseReleaseEvent(event);
}
void QTimeSignView::mouseDoubleClickEvent(QMouseEvent *event)
{
    QWidget::mouseDoubleClickEvent(event);
}
void QTimeSignView::keyPressEvent(QKeyEvent *event)
{
    QWidget::keyPressEvent(event);
}
void QTimeSignView::keyReleaseEvent(QKeyEvent *event)
{
    QWidget::keyReleaseEvent(event);
}
void QTimeSignView::focusOutEvent(QFocusEvent *event)
{
    QWidget::focusOutEvent(event);
}
void QTimeSignView::leaveEvent(QEvent *event)
{
    QWidget::leaveEvent(event);
}
