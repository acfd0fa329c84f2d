#include "QTLAudioController.h"

#include "QBaseAudioRefreshObject.h"

QTLAudioController::QTLAudioController(QMediaBlockChunk *) {}

QTLAudioController::~QTLAudioController() = default;

void QTLAudioController::setMediaRefreshObject(QBaseAudioRefreshObject *object)
{
    if (object != m_refreshObject.get())
        m_refreshObject.reset(object);
}
