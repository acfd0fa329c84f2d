#include "QMediaDataRefresh.h"

#include "QBaseAudioRefreshObject.h"
#include "QMediaBlockChunk.h"
#include "QMediaRefreshObjectCreator.h"
#include "QTLAudioController.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

QMediaDataRefresh::QMediaDataRefresh(QObject *parent)
    : QObject(parent)
{
}

QMediaDataRefresh::~QMediaDataRefresh()
{
    if (m_ownsCreator)
        delete m_creator;
}

void QMediaDataRefresh::setRefreshObjectCreator(QMediaRefreshObjectCreator *creator, bool owns)
{
    if (m_ownsCreator && m_creator != creator)
        delete m_creator;
    m_creator = creator;
    m_ownsCreator = owns;
}

QMediaRefreshObjectCreator *QMediaDataRefresh::refreshObjectCreator() const
{
    return m_creator;
}

void QMediaDataRefresh::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    m_timeline = timeline;
}

void QMediaDataRefresh::creatRefreshObject(QMediaBlockChunk *chunk)
{
    const QTLAudioController *audio = chunk ? chunk->audioControllerIfAny() : nullptr;
    if (!chunk || !m_creator || (audio && audio->getMediaRefreshObject()))
        return;
    QBaseAudioRefreshObject *object = m_creator->createMediaRefreshObject(chunk);
    if (!object)
        return;
    connect(object, &QBaseAudioRefreshObject::emitAudioDataFinish, this,
            &QMediaDataRefresh::AudioDataFinishRefresh);
    chunk->getAudioController()->setMediaRefreshObject(object);
}

void QMediaDataRefresh::removeRefreshObject(QMediaBlockChunk *chunk)
{
    // Without a controller there is nothing to disconnect, and asking for one would make it.
    QTLAudioController *controller = chunk ? chunk->audioControllerIfAny() : nullptr;
    if (QBaseAudioRefreshObject *object =
            controller ? controller->getMediaRefreshObject() : nullptr)
        disconnect(object, nullptr, this, nullptr);
}

void QMediaDataRefresh::AudioDataFinishRefresh(QMediaBlockChunk *)
{
    if (m_timeline)
        m_timeline->trackViewView()->viewport()->update();
}
