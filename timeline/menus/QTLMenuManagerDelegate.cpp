#include "QTLMenuManagerDelegate.h"

QMenu *QTLMenuManagerDelegate::showMenu(const QPoint &, QTrackItemChunk *, QMediaBlockChunk *,
                                        void *)
{
    return nullptr;
}

QMenu *QTLMenuManagerDelegate::showHeaderMenu(const QPoint &, QTrackItemChunk *, void *)
{
    return nullptr;
}

QMenu *QTLMenuManagerDelegate::showTransitionMenu(const QPoint &, QTransitionBridgeChunk *, void *)
{
    return nullptr;
}

QMenu *QTLMenuManagerDelegate::showSpeedMenuState(const QPoint &, QMediaBlockChunk *, qint64,
                                                  qint64, qint64, void *)
{
    return nullptr;
}

QMenu *QTLMenuManagerDelegate::showMediaSignMenuState(const QPoint &, QMediaBlockChunk *,
                                                      QTimeSignInfo *, void *)
{
    return nullptr;
}
