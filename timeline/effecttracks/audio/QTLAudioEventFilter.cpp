#include "QTLAudioEventFilter.h"

#include "QBaseAudioRefreshObject.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLAudioDelegate.h"
#include "QTrackBlockDelegate.h"
#include "QTrackDelegate.h"
#include "QTrackView.h"

QTLAudioEventFilter::QTLAudioEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

QTLAudioDelegate *QTLAudioEventFilter::audioDelegate() const
{
    const QTrackDelegate *rows = trackView() ? trackView()->trackDelegate() : nullptr;
    return rows ? rows->trackBlockDelegate()->audioDelegate() : nullptr;
}

QRect QTLAudioEventFilter::getAudioRect(const QRect &rowRect, QMediaBlockChunk *block) const
{
    const QTLAudioDelegate *painter = audioDelegate();
    if (!painter || !block || !block->audioControllerIfAny())
        return {};
    return painter->audioDrawRect(drawMediaRect(rowRect, block), block);
}

void QTLAudioEventFilter::reRefreshAudioData(QMediaBlockChunk *block)
{
    const QTLAudioController *audio = block ? block->audioControllerIfAny() : nullptr;
    if (!audio || !audio->getMediaRefreshObject())
        return;
    audio->getMediaRefreshObject()->reloadAudioData();
    trackView()->viewport()->update();
}

void QTLAudioEventFilter::setVolumeActive(QMediaBlockChunk *, bool) {}

void QTLAudioEventFilter::changeAudioVolume(QMediaBlockChunk *, double, bool) {}

bool QTLAudioEventFilter::changeMediaVolume(QMediaBlockChunk *, double, bool)
{
    return false;
}

void QTLAudioEventFilter::setMediaVolume(QMediaBlockChunk *, double, bool) {}

bool QTLAudioEventFilter::changeFadeInTime(QMediaBlockChunk *, qint64, bool)
{
    return false;
}

bool QTLAudioEventFilter::changeFadeOutTime(QMediaBlockChunk *, qint64, bool)
{
    return false;
}

void QTLAudioEventFilter::changeAudioFadeInTime(QMediaBlockChunk *, qint64, bool) {}

void QTLAudioEventFilter::changeAudioFadeOutTime(QMediaBlockChunk *, qint64, bool) {}

void QTLAudioEventFilter::setMediaFadeInTime(QMediaBlockChunk *, qint64, bool) {}

void QTLAudioEventFilter::setMediaFadeOutTime(QMediaBlockChunk *, qint64, bool) {}

bool QTLAudioEventFilter::changeMediaMute(QMediaBlockChunk *, bool, bool)
{
    return false;
}

void QTLAudioEventFilter::changeAudioMute(QMediaBlockChunk *, bool, bool, bool) {}

void QTLAudioEventFilter::changeMediaAudioEnable(QMediaBlockChunk *, bool, bool) {}

void QTLAudioEventFilter::correctMediaFadeTime(QMediaBlockChunk *, bool) {}

void QTLAudioEventFilter::correctSelectMediaFade(bool) {}

bool QTLAudioEventFilter::detachVideoMediaAudio(QMediaBlockChunk *)
{
    return false;
}

void QTLAudioEventFilter::setFadeTime(QMediaBlockChunk *, bool, qint64) {}
