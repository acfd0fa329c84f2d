// Operations whose bodies follow.
#include "QTrackView.h"

#include "QTimelinePrivate.h"

void QTrackView::setTrackModel(QTrackModel *model)
{
    m_trackModel = model;
}
void QTrackView::setTrackSortModel(QTrackSortModel *model)
{
    m_sortModel = model;
}
void QTrackView::setTrackHeaderView(QTrackHeaderView *header)
{
    m_headerView = header;
}
void QTrackView::setTrackDelegate(QTrackDelegate *delegate)
{
    m_trackDelegate = delegate;
}
void QTrackView::setNearLineDelegate(QAuxiliaryLineDelegate *overlay)
{
    m_nearLines = overlay;
}
void QTrackView::setPlayControl(QTLPlayControl *playControl)
{
    m_playControl = playControl;
}
void QTrackView::setTimeSignView(QTimeSignView *signs)
{
    m_timeSigns = signs;
}
void QTrackView::setViewHScrollBar(QScrollBar *) {}
qint64 QTrackView::fixedTimeLenght() const
{
    return TimelineInfo()->fixedTimeLength();
}
bool QTrackView::moveAutoResizeEnabled() const
{
    return m_moveAutoResize && !fixedTimeLenght();
}
void QTrackView::setBackgroundColor(const QColor &color)
{
    m_backgroundColor = color;
}
void QTrackView::setFrameSelectColor(const QColor &, const QColor &) {}
QTrackItemChunk *QTrackView::trackAtRow(int) const
{
    return nullptr;
}
int QTrackView::getTrackRow(const QPoint &) const
{
    return -1;
}
int QTrackView::getTrackSourceRow(const QPoint &) const
{
    return -1;
}
void QTrackView::getInfoForPoint(const QPoint &, QTrackItemChunk **, QMediaBlockChunk **) const {}
QPoint QTrackView::viewGlobalPos(const QPoint &position) const
{
    return position;
}
bool QTrackView::mouseInView(const QWidget *, const QMargins &) const
{
    return false;
}
void QTrackView::resizeMaxWidth() {}
void QTrackView::horizontalResizeSection(int) {}
int QTrackView::clacMaxBlackWidth() const
{
    return 0;
}
int QTrackView::horizontalSection() const
{
    return 0;
}
qint64 QTrackView::playValidDuration() const
{
    return 0;
}
void QTrackView::showIndexValidLocation(int) {}
void QTrackView::refreshEmptyTrack() {}
void QTrackView::refreshMaxPlayTime() {}
void QTrackView::reRefresh() {}
void QTrackView::showCustomTransitionMenu(const QPoint &) {}
void QTrackView::showCustomSpeedMenu(const QPoint &) {}
void QTrackView::selectBlock(QMediaBlockChunk *, bool) {}
void QTrackView::selectAllBlock() {}
void QTrackView::setlectTrackAllBlockChunk(int) {}
void QTrackView::getCheckList(QList<QMediaBlockChunk *> &) const {}
bool QTrackView::changedCheckState(const QList<QMediaBlockChunk *> &) const
{
    return false;
}
void QTrackView::updataSplitBkState() {}
void QTrackView::copyBlockChunk() {}
void QTrackView::shearBlockChunk() {}
void QTrackView::deleteAllSelectBlock() {}
void QTrackView::rippleDeleteAllSelectBlock() {}
bool QTrackView::clipboardIsEmpty() const
{
    return true;
}
void QTrackView::clearClipboard() {}
void QTrackView::pasteBlockChunk() {}
void QTrackView::pasteBlockChunkForPoint(const QPoint &) {}
void QTrackView::pasteBlockChunkForTime(qint64, int) {}
int QTrackView::findCanPasteStartRow(qint64, int) const
{
    return -1;
}
bool QTrackView::addBlockChunkToPlayTime(QList<QMediaBlockChunk *> &, bool, int)
{
    return false;
}
bool QTrackView::addBlockChunkForTime(qint64, QList<QMediaBlockChunk *> *, bool, int)
{
    return false;
}
int QTrackView::findCanAddStartRow(qint64, qint64, int, bool) const
{
    return -1;
}
bool QTrackView::correctBlockChunk(QMediaBlockChunk *) const
{
    return false;
}
void QTrackView::cutApartSelectChunk() {}
void QTrackView::cutApartSelectChunkForTime(qint64) {}
bool QTrackView::cutApartTrackForTime(QTrackItemChunk *, qint64, bool, QMediaBlockChunk *)
{
    return false;
}
void QTrackView::trimBlockChunkToPlayhead(bool) {}
void QTrackView::trimBlockChunkToTime(bool, qint64) {}
qint64 QTrackView::trimBkChunk(QMediaBlockChunk *, qint64, bool)
{
    return -1;
}
void QTrackView::changeBkChunkDuration(QMediaBlockChunk *, qint64) {}
bool QTrackView::changeBkChunkSpeed(QMediaBlockChunk *, unsigned int &)
{
    return false;
}
void QTrackView::setMediaReverse(QMediaBlockChunk *, bool) {}
bool QTrackView::canSeekToMedia(bool) const
{
    return false;
}
void QTrackView::seekToMedia(bool) {}
QMediaBlockChunk *QTrackView::addDragFileBlockChunk(qint64, blockMediaType)
{
    return nullptr;
}
void QTrackView::dropFinishRefresh(bool) {}
QTrackItemChunk *QTrackView::findAcceptDropTrack(const QPoint &, qint64, int &, bool) const
{
    return nullptr;
}
void QTrackView::setBlockDragState(bool) {}
void QTrackView::allMainTrackSort() {}
void QTrackView::dragEnterHeadViewEvent(QDragEnterEvent *) {}
void QTrackView::dragLeaveHeadViewEvent(QDragLeaveEvent *) {}
void QTrackView::dragMoveHeadViewEvent(QDragMoveEvent *) {}
void QTrackView::dropHeadViewEvent(QDropEvent *) {}
void QTrackView::setToolTipChunk(QTLMediaChunk *) {}
void QTrackView::updateToolTipChunk(const QPoint &) {}
void QTrackView::showBlockTip(bool, const QPoint &, const QString &) {}
void QTrackView::setResizeTipEnable(bool) {}
bool QTrackView::getResizeTipEnable() const
{
    return true;
}
QBlockTipsWgt *QTrackView::blockResizeTipsWgt() const
{
    return nullptr;
}
void QTrackView::saveBlockPressPos(bool) {}
void QTrackView::getAllMediaTimeList(std::vector<qint64> &) const {}
qint64 QTrackView::fineBlockNearOffest(std::vector<qint64> &, std::vector<qint64> &) const
{
    return 0;
}
void QTrackView::checkSplitEnable(qint64) {}
void QTrackView::timeScaleChange() {}
void QTrackView::horizontalValueChange(int) {}
void QTrackView::sectionResizedItem(int, int, int) {}
void QTrackView::headTailChunkDeleted(QEffectHeadTailChunk *) {}
bool QTrackView::event(QEvent *event)
{
    return QTableView::event(event);
}
void QTrackView::timerEvent(QTimerEvent *event)
{
    QTableView::timerEvent(event);
}
void QTrackView::mousePressEvent(QMouseEvent *event)
{
    QTableView::mousePressEvent(event);
}
void QTrackView::mouseReleaseEvent(QMouseEvent *event)
{
    QTableView::mouseReleaseEvent(event);
}
void QTrackView::mouseDoubleClickEvent(QMouseEvent *e)
{
    QTableView::mouseDoubleClickEvent(e);
}
void QTrackView::mouseMoveEvent(QMouseEvent *event)
{
    QTableView::mouseMoveEvent(event);
}
void QTrackView::keyPressEvent(QKeyEvent *event)
{
    QTableView::keyPressEvent(event);
}
void QTrackView::keyReleaseEvent(QKeyEvent *event)
{
    QTableView::keyReleaseEvent(event);
}
void QTrackView::focusOutEvent(QFocusEvent *event)
{
    QTableView::focusOutEvent(event);
}
void QTrackView::leaveEvent(QEvent *event)
{
    QTableView::leaveEvent(event);
}
void QTrackView::paintEvent(QPaintEvent *event)
{
    QTableView::paintEvent(event);
}
void QTrackView::dragEnterEvent(QDragEnterEvent *event)
{
    QTableView::dragEnterEvent(event);
}
void QTrackView::dragMoveEvent(QDragMoveEvent *event)
{
    QTableView::dragMoveEvent(event);
}
void QTrackView::dragLeaveEvent(QDragLeaveEvent *event)
{
    QTableView::dragLeaveEvent(event);
}
void QTrackView::dropEvent(QDropEvent *event)
{
    QTableView::dropEvent(event);
}
void QTrackView::showEvent(QShowEvent *event)
{
    QTableView::showEvent(event);
}
void QTrackView::changeEvent(QEvent *event)
{
    QTableView::changeEvent(event);
}
bool QTrackView::viewportEvent(QEvent *event)
{
    return QTableView::viewportEvent(event);
}
void QTrackView::updateGeometries()
{
    QTableView::updateGeometries();
}
