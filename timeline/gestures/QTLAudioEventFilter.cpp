#include "QTLAudioEventFilter.h"

#include "QBaseAudioRefreshObject.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTrackView.h"

QTLAudioEventFilter::QTLAudioEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

void QTLAudioEventFilter::reRefreshAudioData(QMediaBlockChunk *block)
{
    const QTLAudioController *audio = block ? block->audioControllerIfAny() : nullptr;
    if (!audio || !audio->getMediaRefreshObject())
        return;
    audio->getMediaRefreshObject()->reloadAudioData();
    trackView()->viewport()->update();
}

void QTLAudioEventFilter::correctMediaFadeTime(QMediaBlockChunk *, bool) {}

void QTLAudioEventFilter::correctSelectMediaFade(bool) {}
