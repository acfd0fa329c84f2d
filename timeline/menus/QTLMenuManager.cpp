#include "QTLMenuManager.h"

#include "QVXTimeLineWgt.h"

QTLMenuManager::QTLMenuManager(QVXTimeLineWgt *timeline, QObject *parent)
    : QObject(parent)
    , m_timeline(timeline)
{
}
QTLMenuManager::~QTLMenuManager() = default;
QList<QVXMenu *> QTLMenuManager::trackMenus() const
{
    return {};
}
QVXTLUndoManager *QTLMenuManager::undoManager() const
{
    return m_timeline->undoManager();
}
void QTLMenuManager::setMenuDelegate(QTLMenuManagerDelegate *) {}
void QTLMenuManager::retranslateUi() {}
QMenu *QTLMenuManager::showMenuState(const QPoint &, QTrackItemChunk *, QMediaBlockChunk *)
{
    return nullptr;
}
QMenu *QTLMenuManager::showHeaderMenuState(const QPoint &, QTrackItemChunk *)
{
    return nullptr;
}
QMenu *QTLMenuManager::showTransitionMenuState(const QPoint &, QTransitionBridgeChunk *)
{
    return nullptr;
}
QMenu *QTLMenuManager::showSpeedMenuState(const QPoint &, QMediaBlockChunk *, qint64, qint64,
                                          qint64)
{
    return nullptr;
}
QMenu *QTLMenuManager::showMediaSignMenuState(const QPoint &, QMediaBlockChunk *, QTimeSignInfo *)
{
    return nullptr;
}
void QTLMenuManager::showCustomContextMenu(const QPoint &) {}
void QTLMenuManager::showCustomHeaderMenu(const QPoint &) {}
void QTLMenuManager::showCustomSpeedMenu(const QPoint &) {}
void QTLMenuManager::showCustomMediaSignMenu(const QPoint &) {}
void QTLMenuManager::changeTrackLevels(QTrackItemChunk *, TrackLevelsOperate) {}
void QTLMenuManager::actTrackPasteBkChunk() {}
void QTLMenuManager::actAddTrack() {}
void QTLMenuManager::actInsetTrackTop() {}
void QTLMenuManager::actInsetTrackBottom() {}
void QTLMenuManager::actDelectEmptyTrack() {}
void QTLMenuManager::actDelectThisTrack() {}
void QTLMenuManager::actTrackRename() {}
void QTLMenuManager::actTrackSelectAll() {}
void QTLMenuManager::actChangeTrackDisable() {}
void QTLMenuManager::actChangeTrackLocked() {}
void QTLMenuManager::actChangeTrackLevels() {}
void QTLMenuManager::actSeekNextMedia() {}
void QTLMenuManager::actSeekPreMedia() {}
void QTLMenuManager::copySelectBkChunk() {}
void QTLMenuManager::pasteBkChunk() {}
void QTLMenuManager::shearBkChunk() {}
void QTLMenuManager::deleteSelectBkChunk() {}
void QTLMenuManager::deleteSelectTransChunk() {}
void QTLMenuManager::changeSpeedCustom() {}
void QTLMenuManager::changeMediaSpeed() {}
void QTLMenuManager::changeSpeedNarmal() {}
void QTLMenuManager::changeFrameDuration() {}
void QTLMenuManager::deleteFrameFreezeFrame() {}
void QTLMenuManager::actEditMediaSign() {}
void QTLMenuManager::actDeleteMediaSign() {}
void QTLMenuManager::actClearAllSign() {}
