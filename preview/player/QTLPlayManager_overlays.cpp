#include "QTLPlayManager.h"

#include "OverlayUpdate.h"
#include "PlayerHandle.h"
#include "QCombinerTrackManger.h"
#include "QMediaBlockChunk.h"
#include "QTLCombinerController.h"
#include "QTrackItemChunk.h"
#include "SubtitleBlock.h"
#include "TreeRange.h"
#include "orv_overlay.h"

namespace {

constexpr char kBehindOthersKey[] = "PRESET_BACK_WATERMARK_KEY";
constexpr int kReservedOverlays = 2;  // at the start of each list; they stay empty

OrvOverlay *overlayOf(const QMediaBlockChunk &block)
{
    return static_cast<OrvOverlay *>(block.getWatermarkObject());
}

OrvAudioOverlay *audioOverlayOf(const QMediaBlockChunk &block)
{
    return static_cast<OrvAudioOverlay *>(block.getAudioBgObject());
}

void deleteSettings(QMediaBlockChunk *block)
{
    delete mediaSettings(block);
    block->setMediaSettingData(nullptr);
}

/// Blocks inside a combined one count their time from its start.
qint64 startInPlayer(const QMediaBlockChunk &block)
{
    const QMediaBlockChunk *combined = block.getCombinerParent();
    return block.getBlockStartTime() + (combined ? combined->getBlockStartTime() : 0);
}

}  // namespace

void QTLPlayManager::addedBlockChunk(QMediaBlockChunk *bkChunk)
{
    refreshBlockData(bkChunk);
}

void QTLPlayManager::refreshBlockData(QMediaBlockChunk *block)
{
    if (!block || !block->getIsValidChunk())
        return;
    if (!mediaSettings(block)) {
        const QVariant line = block->getVariant();
        if (!line.canConvert<QBaseSubtitleInfo>())
            return;
        auto info = line.value<QBaseSubtitleInfo>();
        auto *settings = new QBaseMediaSettings;  // until `deleteSettings`
        settings->setSubtitleBaseInfo(info, false);
        settings->setSubtitleBaseInfo(info, true);
        block->setMediaSettingData(settings);
    }
    if (!block->getWatermarkEnable())
        return;
    showLine(block);
    emit emitOverlayChange();
}

void QTLPlayManager::showLine(QMediaBlockChunk *block)
{
    const OverlayUpdate update(m_player);
    if (!block->getWatermarkObject())
        addOverlay(block);
    OrvPlayer *player = asPlayer(m_player);
    OrvOverlaySelect(player, overlayOf(*block));
    OrvOverlaySetTimeRange(player, startInPlayer(*block), block->getPlayDuration());
    OrvOverlaySetSourceRange(player, startInPlayer(*block), block->getPlayDuration());
    if (const auto *track = static_cast<QTrackItemChunk *>(block->getParent()))
        OrvOverlaySetHidden(player, !track->trackIsVisible());

    QBaseSubtitleInfo *info = mediaSettings(block)->baseSubtitleInfo(false);
    refreshTextWatermarkSet(info);
    block->setVariant(QVariant::fromValue(*info));
}

void QTLPlayManager::addOverlay(QMediaBlockChunk *block)
{
    OrvPlayer *player = asPlayer(m_player);
    OrvOverlaySetCount(player, ++m_overlayCount);
    OrvOverlay *object = OrvOverlayGetAt(player, m_overlayCount - 1);
    if (block->getBoolValue(kBehindOthersKey))
        OrvOverlayMoveToBack(player, object, nullptr);
    else
        OrvOverlayMoveToFront(player, object, nullptr);
    block->setWatermarkObject(object);
    OrvOverlaySelect(player, object);
    OrvOverlaySetUserData(player, block);
    OrvOverlaySetMode(player, 0);
}

/// The player drops objects from the end of its list.
void QTLPlayManager::dropOverlay(void *object)
{
    auto *overlay = static_cast<OrvOverlay *>(object);
    OrvOverlayMoveToBack(asPlayer(m_player), overlay, nullptr);
    // An object of an earlier player or list is gone already.
    if (OrvOverlayGetAt(asPlayer(m_player), m_overlayCount - 1) == overlay)
        OrvOverlaySetCount(asPlayer(m_player), --m_overlayCount);
}

void QTLPlayManager::reopenBlockData(QMediaBlockChunk *block)
{
    if (block)
        const OverlayUpdate update(m_player);
}

void QTLPlayManager::deletedBlockChunk(QMediaBlockChunk *bkChunk, bool bDelWater)
{
    // Without the flag the block only changes its track.
    if (!bkChunk || !bkChunk->getParent() || !bDelWater)
        return;
    const OverlayUpdate update(m_player);
    deleteSettings(bkChunk);
    deletedCombinerChunk(bkChunk);
    if (bkChunk->getWatermarkObject())
        dropOverlay(bkChunk->getWatermarkObject());
    bkChunk->setWatermarkObject(nullptr);
}

void QTLPlayManager::deletedCombinerChunk(QMediaBlockChunk *block)
{
    if (!block || block->getMediaType() != MediaCombined)
        return;
    QCombinerTrackManger combiner;
    combiner.setCombinerMediaChunk(block);
    if (const QTrackItemChunk *root = combiner.currtTrackItems()) {
        for (QTrackItemChunk *track : tracksOf(*root))
            deletedTrack(track);
    }
}

void QTLPlayManager::deletedTrack(QTrackItemChunk *track)
{
    if (!track)
        return;
    const OverlayUpdate update(m_player);
    for (QMediaBlockChunk *block : blocksOf(*track))
        deletedBlockChunk(block, true);
    if (track->getWatermarkObject())
        dropOverlay(track->getWatermarkObject());
    track->setWatermarkObject(nullptr);
    track->setAudioBgObject(nullptr);
}

void QTLPlayManager::blockOperatedChange(QMediaBlockChunk *block, int)
{
    if (!block)
        return;
    const qint64 start = startInPlayer(*block);
    const qint64 duration = block->getPlayDuration();
    const OverlayUpdate update(m_player);
    if (block->getWatermarkObject()) {
        OrvOverlaySelect(asPlayer(m_player), overlayOf(*block));
        OrvOverlaySetTimeRange(asPlayer(m_player), start, duration);
        OrvOverlaySetSourceRange(asPlayer(m_player), start, duration);
    }
    if (block->getAudioBgObject()) {
        OrvAudioOverlaySelect(asPlayer(m_player), audioOverlayOf(*block));
        OrvAudioOverlaySetTimeRange(asPlayer(m_player), start, duration);
    }
}

void QTLPlayManager::trackVisibleChange(QTrackItemChunk *track, bool bVisible)
{
    if (!track || !m_player)
        return;
    const OverlayUpdate update(m_player);
    for (QMediaBlockChunk *block : blocksOf(*track))
        blockChunkVisibleChange(block, bVisible);
}

void QTLPlayManager::blockChunkVisibleChange(QMediaBlockChunk *block, bool bVisible)
{
    if (!block)
        return;
    if (block->getWatermarkObject()) {
        OrvOverlaySelect(asPlayer(m_player), overlayOf(*block));
        OrvOverlaySetHidden(asPlayer(m_player), !bVisible);
        OrvOverlaySetMuted(asPlayer(m_player), !bVisible);
    }
    if (block->getAudioBgObject()) {
        OrvAudioOverlaySelect(asPlayer(m_player), audioOverlayOf(*block));
        OrvAudioOverlaySetMuted(asPlayer(m_player), !bVisible);
    }
}

void QTLPlayManager::refreshPlayObject(bool bEmit)
{
    if (bEmit)
        emit emitPlayChange(m_player, 0);
    const OverlayUpdate update(m_player);
    OrvOverlayRemoveAll(asPlayer(m_player), 1);
    OrvAudioOverlayRemoveAll(asPlayer(m_player), 1);
    resetWatermarkTag();
}

void QTLPlayManager::resetWatermarkTag()
{
    OrvPlayer *player = asPlayer(m_player);
    m_overlayCount = kReservedOverlays;
    OrvOverlaySetCount(player, m_overlayCount);
    OrvAudioOverlaySetCount(player, kReservedOverlays);
}

void QTLPlayManager::resetMediaData(QTrackItemChunk *trackChunks)
{
    if (!trackChunks)
        return;
    for (QTrackItemChunk *track : tracksOf(*trackChunks)) {
        track->setWatermarkObject(nullptr);
        track->setAudioBgObject(nullptr);
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            block->setWatermarkObject(nullptr);
            block->setAudioBgObject(nullptr);
            if (block->getMediaType() != MediaCombined)
                continue;
            QCombinerTrackManger combiner;
            combiner.setCombinerMediaChunk(block);
            resetMediaData(combiner.currtTrackItems());
        }
    }
}

void QTLPlayManager::releaseMediaSettings(QTrackItemChunk *trackChunks)
{
    if (!trackChunks)
        return;
    for (QTrackItemChunk *track : tracksOf(*trackChunks)) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            deleteSettings(block);
            if (const QTLCombinerController *inside = block->combinerControllerIfAny())
                releaseMediaSettings(inside->trackItemChunksIfAny());
        }
    }
}
