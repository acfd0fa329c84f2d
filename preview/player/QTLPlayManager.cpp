#include "QTLPlayManager.h"

#include "PlainMedia.h"
#include "PlayerHandle.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTimeLineWgt.h"
#include "SubtitleBlock.h"
#include "orv_types.h"

#include <QMouseEvent>

namespace {

constexpr uint32_t kPlayerFlags = 0xFFFFD7FF;  // bits 0 and 1: video and sound; others: ignored

QTrackManager *trackManagerOf(QVXTimeLineWgt *timeline)
{
    return timeline ? timeline->trackManager(false) : nullptr;
}

QTLPlayControl *playHeadOf(QVXTimeLineWgt *timeline)
{
    return timeline ? timeline->playControl() : nullptr;
}

QMediaBlockChunk *combinedBlockOf(QVXTimeLineWgt *timeline)
{
    QTrackManager *manager = trackManagerOf(timeline);
    return manager ? manager->getCombinedMediaChunk() : nullptr;
}

/// The preview has an opaque background and no pictures with alpha.
void makeOpaque(QMediaFormatInfo &format)
{
    format.bgColor.setAlpha(255);
    if (format.videoFormat == OrvPixelYuva420)
        format.videoFormat = OrvPixelYuv420;
}

}  // namespace

QTLPlayManager::QTLPlayManager(QVXTimeLineWgt *timeline, QObject *parent)
    : QObject(parent)
{
    makeOpaque(m_format);
    transPlayMediaFormatInfo();
    setTimelineWgt(timeline);
}

QTLPlayManager::~QTLPlayManager()
{
    // The tracks inside a combined block belong to the timeline that has the block.
    if (m_tracks && !m_tracks->getCombinedMediaChunk())
        releaseMediaSettings(m_tracks->trackChunks());
    releasePlayer();
}

// ---- Timeline

void QTLPlayManager::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    connectTimeline(m_timeline, false);
    m_timeline = timeline;
    m_tracks = trackManagerOf(timeline);
    connectTimeline(timeline, true);
}

QVXTimeLineWgt *QTLPlayManager::timelineWgt() const
{
    return m_timeline;
}

void QTLPlayManager::connectTimeline(QVXTimeLineWgt *timeline, bool bConnect)
{
    QTrackManager *tracks = trackManagerOf(timeline);
    QTLPlayControl *playHead = playHeadOf(timeline);
    if (!bConnect) {
        if (tracks)
            disconnect(tracks, nullptr, this, nullptr);
        if (playHead)
            disconnect(playHead, nullptr, this, nullptr);
        return;
    }
    if (tracks) {
        connect(tracks, &QTrackManager::emitAddedBlock, this, &QTLPlayManager::addedBlockChunk);
        connect(tracks, &QTrackManager::emitDeletedBlock, this, &QTLPlayManager::deletedBlockChunk);
        connect(tracks, &QTrackManager::emitDeleteAllTrack, this,
                [this, tracks] { releaseMediaSettings(tracks->trackChunks()); });
        connect(tracks, &QTrackManager::emitRefreshBlock, this, &QTLPlayManager::refreshBlockData);
        connect(tracks, &QTrackManager::emitBlockOperatedChange, this,
                &QTLPlayManager::blockOperatedChange);
        connect(tracks, &QTrackManager::emitPlayDurationChange, this,
                &QTLPlayManager::playDurationChange);
        connect(tracks, &QTrackManager::emitTrackOpeateChange, this,
                &QTLPlayManager::trackOpeateChangeToPuase);
        connect(tracks, &QTrackManager::emitBlockChunkCopyData, this,
                &QTLPlayManager::blockChunkCopyData);
        connect(tracks, &QTrackManager::emitTrackVisible, this,
                &QTLPlayManager::trackVisibleChange);
    }
    if (playHead) {
        connect(playHead, &QTLPlayControl::emitPlayTimeEdit, this,
                &QTLPlayManager::TLControlTimeChanged);
        connect(playHead, &QTLPlayControl::sendPressEvent, this,
                &QTLPlayManager::TLControlPressEvent);
        connect(playHead, &QTLPlayControl::sendReleseEvent, this,
                &QTLPlayManager::TLControlReleseEvent);
    }
}

void QTLPlayManager::TLControlTimeChanged(qint64 time)
{
    emit emitTLControlTimeChange(time);
}

void QTLPlayManager::TLControlPressEvent(QMouseEvent *)
{
    emit emitStartSeekPlay();
}

void QTLPlayManager::TLControlReleseEvent(QMouseEvent *)
{
    emit emitEndSeekPlay();
}

void QTLPlayManager::trackOpeateChangeToPuase()
{
    emit emitOperatePause();
}

void QTLPlayManager::playDurationChange(qint64 duration)
{
    m_playDuration = duration;
    updatePlainMedia();
    if (m_player) {
        // The player stays where it is, or comes to the play head when it does not know its time.
        const qint64 time = OrvPlayerGetCurrentTime(asPlayer(m_player));
        OrvPlayerSeek(asPlayer(m_player),
                      time != 0 ? time : getOffsetStartTime() + currtPlayTime());
    }
    emit emitPlayDurationChange(duration);
}

bool QTLPlayManager::blockChunkCopyData(QMediaBlockChunk *block, QVariant &data)
{
    const QBaseSubtitleInfo *line = subtitleLine(block);
    if (line)
        data = QVariant::fromValue(*line);
    return line != nullptr;
}

bool QTLPlayManager::blockChunkCopyAudioData(QMediaBlockChunk *block, QVariant &data)
{
    const QVariant own = block ? block->getVariant() : QVariant();
    if (!own.canConvert<QBaseSubtitleInfo>())
        return false;
    data = own;
    return true;
}

// ---- Player

void QTLPlayManager::setPlayType(QTLPlayManager::playType type, bool bEmit)
{
    releasePlayer();
    m_playType = type;
    if (type == PlayMedia)
        m_player = OrvPlayerCreate(kPlayerFlags);
    else if (type == PlayTracks)
        reopenPlay();
    if (bEmit)
        emit emitPlayChange(m_player, 0);
}

void QTLPlayManager::recreateRefresh()
{
    setPlayType(m_playType, true);
}

void QTLPlayManager::releasePlayer()
{
    OrvPlayerStop(asPlayer(m_player));
    OrvPlayerCloseInput(asPlayer(m_player));
    OrvPlayerDestroy(asPlayer(m_player));
    m_player = nullptr;
}

void QTLPlayManager::reloadRefrsh()
{
    emit emitOperatePause();
    emit emitLoadPauseRefresh(true);
    const qint64 time = currtPlayTime();
    setPlayType(m_playType, false);
    reloadWaterMarkOject();
    OrvPlayerBeginAsyncSeek(asPlayer(m_player), kAsyncSeekTolerance);
    emit emitPlayChange(m_player, time);
    setCurrtTLControlTime(time);
    emit emitTLControlTimeChange(time);
    OrvPlayerEndAsyncSeek(asPlayer(m_player));
    emit emitLoadPauseRefresh(false);
}

void QTLPlayManager::reloadWaterMarkOject()
{
    if (QTrackManager *tracks = trackManagerOf(m_timeline))
        resetMediaData(tracks->trackChunks());
}

// ---- A plain picture in place of a video

void QTLPlayManager::InitPlay()
{
    if (!m_plainMedia)
        m_plainMedia = std::make_unique<PlainMedia>();
    updatePlainMedia();
    m_player = OrvPlayerCreate(kPlayerFlags);
    m_plainMedia->openIn(asPlayer(m_player));
}

void QTLPlayManager::reopenPlay()
{
    releasePlayer();
    InitPlay();  // the player asks for the first frames itself
    resetWatermarkTag();
}

void QTLPlayManager::initVideoTrack(qint64 time)
{
    if (m_plainMedia)
        m_plainMedia->fillVideo(time);
}

void QTLPlayManager::initAudioTrack(qint64 time)
{
    if (m_plainMedia)
        m_plainMedia->fillAudio(time);
}

void QTLPlayManager::updatePlainMedia()
{
    if (m_plainMedia)
        m_plainMedia->setMedia(m_playFormat, m_playDuration);
}

// ---- Format of the opened video

void QTLPlayManager::setMediaFormatInfo(QMediaFormatInfo &info)
{
    m_format = info;
    makeOpaque(m_format);
    transPlayMediaFormatInfo();
    emit emitMediaFormatInfoChange();
}

void QTLPlayManager::setPlayQuality(int quality)
{
    m_playQuality = quality == 0 ? 1 : quality;
    transPlayMediaFormatInfo();
}

void QTLPlayManager::transPlayMediaFormatInfo()
{
    m_playFormat = m_format;
    m_playFormat.width /= m_playQuality;
    m_playFormat.height /= m_playQuality;
    updatePlainMedia();
}

// ---- Times

void QTLPlayManager::setCurrtTLControlTime(qint64 time)
{
    if (QTLPlayControl *playHead = playHeadOf(m_timeline))
        playHead->setCurrentTime(time, true);
}

void QTLPlayManager::beginFollowing()
{
    if (QTLPlayControl *playHead = playHeadOf(m_timeline))
        playHead->setUserScrolled(false);
}

void QTLPlayManager::followPlayer(qint64 time)
{
    if (QTLPlayControl *playHead = playHeadOf(m_timeline))
        playHead->followPlayer(time);
}

void QTLPlayManager::setCurrtPlayTime(qint64 time)
{
    OrvPlayerSeek(asPlayer(m_player), getOffsetStartTime() + time);
    emit emitTLControlTimeChange(time);  // progress and time text follow
}

qint64 QTLPlayManager::currtPlayTime() const
{
    const QTLPlayControl *playHead = playHeadOf(m_timeline);
    return playHead ? playHead->playTime() : 0;
}

qint64 QTLPlayManager::getOffsetStartTime() const
{
    const QMediaBlockChunk *combined = combinedBlockOf(m_timeline);
    return combined ? combined->getPlayStartTime() : 0;
}

qint64 QTLPlayManager::getOffsetDuration() const
{
    const QMediaBlockChunk *combined = combinedBlockOf(m_timeline);
    return combined ? combined->getPlayDuration() : 0;
}
