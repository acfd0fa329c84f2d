// Operations whose bodies follow.
#include "QTLMediaBlockEvent.h"

#include "QTrackManager.h"
#include "QTrackView.h"

QTLMediaBlockEvent::QTLMediaBlockEvent(QTrackView *view)
    : QObject(view)
    , m_view(view)
{
}
QTLMediaBlockEvent::~QTLMediaBlockEvent() = default;
void QTLMediaBlockEvent::setTrackManager(QTrackManager *manager)
{
    m_trackManager = manager;
}
void QTLMediaBlockEvent::reRefresh() {}
bool QTLMediaBlockEvent::mousePressEvent(QMouseEvent *)
{
    return false;
}
bool QTLMediaBlockEvent::mouseMoveEvent(QMouseEvent *)
{
    return false;
}
bool QTLMediaBlockEvent::mouseReleaseEvent(QMouseEvent *)
{
    return false;
}
bool QTLMediaBlockEvent::keyPressEvent(QKeyEvent *)
{
    return false;
}
bool QTLMediaBlockEvent::keyReleaseEvent(QKeyEvent *)
{
    return false;
}
bool QTLMediaBlockEvent::focusOutEvent(QFocusEvent *)
{
    return false;
}
bool QTLMediaBlockEvent::changeEvent(QEvent *)
{
    return false;
}
void QTLMediaBlockEvent::viewportLeaveEvent(QEvent *) {}
bool QTLMediaBlockEvent::dragLeaveEvent(QDragLeaveEvent *)
{
    return false;
}
void QTLMediaBlockEvent::initBlockPressOperate(const QPoint &) {}
bool QTLMediaBlockEvent::dragMoveBlockEvent(QMouseEvent *)
{
    return true;
}
bool QTLMediaBlockEvent::dropBlockEvent(QDropEvent *)
{
    return true;
}
int QTLMediaBlockEvent::mouseBlockDown(const QPoint &, QTrackItemChunk **, QMediaBlockChunk **,
                                       QEffectHeadTailChunk **) const
{
    return ZoneNone;
}
QMediaBlockChunk *QTLMediaBlockEvent::findMediaBlock(const QPoint &) const
{
    return nullptr;
}
void QTLMediaBlockEvent::showBlockTip(bool, const QPoint &, const QString &) {}
QString QTLMediaBlockEvent::getTypeString(blockMediaType)
{
    return {};
}
void QTLMediaBlockEvent::getBlockTimeList(std::vector<qint64> &, bool, MouseBlockOperate) const {}
qint64 QTLMediaBlockEvent::fineBlockNearOffest(const std::vector<qint64> &,
                                               const std::vector<qint64> &)
{
    return 0;
}
void QTLMediaBlockEvent::allMainTrackSort() {}
void QTLMediaBlockEvent::releaseMoveChunk() {}
void QTLMediaBlockEvent::endMoveChunkSet(bool) {}
void QTLMediaBlockEvent::resetEffectCheckState() {}
void QTLMediaBlockEvent::mediaDeleted(QMediaBlockChunk *) {}
void QTLMediaBlockEvent::headTailMediaDeleted(QEffectHeadTailChunk *) {}
void QTLMediaBlockEvent::timerEvent(QTimerEvent *event)
{
    QObject::timerEvent(event);
}
