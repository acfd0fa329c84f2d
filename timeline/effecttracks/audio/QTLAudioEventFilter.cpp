#include "QTLAudioEventFilter.h"

#include "BlockEdit.h"
#include "BlockTimes.h"
#include "QBaseAudioRefreshObject.h"
#include "QEffectController.h"
#include "QTLAudioController.h"
#include "QTLAudioDelegate.h"
#include "QTLKeyframeController.h"
#include "QTLMotionController.h"
#include "QTLTransitionController.h"
#include "QTimelinePrivate.h"
#include "QTrackBlockDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLChangeAudioMuteCommand.h"
#include "VXTLChangeFadeOutCommand.h"
#include "VXTLChangeHaveAudioEanbleCommand.h"
#include "VXTLSetMediaTimeCommand.h"

#include <algorithm>

QTLAudioEventFilter::QTLAudioEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

QTLAudioDelegate *QTLAudioEventFilter::audioDelegate() const
{
    return trackView() && blockDelegate() ? blockDelegate()->audioDelegate() : nullptr;
}

bool QTLAudioEventFilter::isSoundDrawn() const
{
    const QTLAudioDelegate *painter = audioDelegate();
    return painter && painter->getAudioDrawEnable();
}

QRect QTLAudioEventFilter::drawRect(const QModelIndex &index) const
{
    return trackView()->visualRect(index).adjusted(0, 0, 0, -1);
}

QRect QTLAudioEventFilter::getAudioRect(const QRect &rowRect, QMediaBlockChunk *block) const
{
    const QTLAudioDelegate *painter = audioDelegate();
    if (!painter || !block || !(block->getHaveAudioEnable() || block->audioControllerIfAny()))
        return {};
    const QRect row =
        rowRect.adjusted(0, 0, 0, -1).translated(0, trackView()->getIsReverse() ? 1 : 0);
    return painter->audioDrawRect(drawMediaRect(row, block), block);
}

void QTLAudioEventFilter::reRefreshAudioData(QMediaBlockChunk *block)
{
    const QTLAudioController *audio = block ? block->audioControllerIfAny() : nullptr;
    if (!audio || !audio->getMediaRefreshObject())
        return;
    audio->getMediaRefreshObject()->reloadAudioData();
    repaint();
}

void QTLAudioEventFilter::setVolumeActive(QMediaBlockChunk *block, bool active)
{
    if (block && (block->getHaveAudioEnable() || block->audioControllerIfAny()))
        block->getAudioController()->setActiveVolume(active);
}

/// Null for a block whose sound cannot be edited. For another it ends the gesture in progress,
/// before anything is read.
QTLAudioController *QTLAudioEventFilter::beginEdit(QMediaBlockChunk *block) const
{
    if (!block || !block->getHaveAudioEnable() || !block->getAudioBgEnable())
        return nullptr;
    finishOtherGesture();
    return block->getAudioController();
}

void QTLAudioEventFilter::changeAudioVolume(QMediaBlockChunk *block, double volume, bool)
{
    changeMediaVolume(block, volume, false);
    if (block)
        repaint();
}

bool QTLAudioEventFilter::changeMediaVolume(QMediaBlockChunk *block, double volume, bool announce)
{
    QTLAudioController *audio = beginEdit(block);
    if (audio && !QTimelinePrivate::equalDouble(volume, audio->getAudioVolume(false))) {
        audio->setAudioVolume(volume);
        if (announce)
            emit emitVolumeEdited(block);
    }
    return audio != nullptr;
}

void QTLAudioEventFilter::setMediaVolume(QMediaBlockChunk *block, double volume, bool repaint)
{
    if (changeMediaVolume(block, volume, true) && repaint)
        this->repaint();
}

bool QTLAudioEventFilter::changeFadeInTime(QMediaBlockChunk *block, qint64 duration, bool announce)
{
    QTLAudioController *audio = beginEdit(block);
    if (!audio || audio->getFadeInTime(false) == duration)
        return false;
    nestCommand<VXTLChangeFadeInCommand>(undoManager(), timelineWgt(), block,
                                         audio->getFadeInTime(false), duration);
    audio->setFadeInTime(duration);
    if (announce)
        emit emitFadeInEdited(block);
    return true;
}

bool QTLAudioEventFilter::changeFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool announce)
{
    QTLAudioController *audio = beginEdit(block);
    if (!audio || audio->getFadeOutTime(false) == duration)
        return false;
    nestCommand<VXTLChangeFadeOutCommand>(undoManager(), timelineWgt(), block,
                                          audio->getFadeOutTime(false), duration);
    audio->setFadeOutTime(duration);
    if (announce)
        emit emitFadeOutEdited(block);
    return true;
}

void QTLAudioEventFilter::changeAudioFadeInTime(QMediaBlockChunk *block, qint64 duration, bool)
{
    if (changeFadeInTime(block, duration, false))
        repaint();
}

void QTLAudioEventFilter::changeAudioFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool)
{
    if (changeFadeOutTime(block, duration, false))
        repaint();
}

void QTLAudioEventFilter::setMediaFadeInTime(QMediaBlockChunk *block, qint64 duration, bool repaint)
{
    if (changeFadeInTime(block, duration, true) && repaint)
        this->repaint();
}

void QTLAudioEventFilter::setMediaFadeOutTime(QMediaBlockChunk *block, qint64 duration,
                                              bool repaint)
{
    if (changeFadeOutTime(block, duration, true) && repaint)
        this->repaint();
}

bool QTLAudioEventFilter::changeMediaMute(QMediaBlockChunk *block, bool mute, bool announce)
{
    QTLAudioController *audio = beginEdit(block);
    if (audio && audio->getAudioMute() != mute) {
        audio->setAudioMute(mute);
        if (announce)
            emit emitAudioMuteEdited(block);
    }
    return audio != nullptr;
}

void QTLAudioEventFilter::changeAudioMute(QMediaBlockChunk *block, bool mute, bool announce,
                                          bool record)
{
    const QTLAudioController *audio = block ? block->audioControllerIfAny() : nullptr;
    if (!block || mute == (audio && audio->getAudioMute()))
        return;
    const UndoBracket bracket(record ? undoManager() : nullptr,
                              QStringLiteral("change Audio Mute set"));
    changeMediaMute(block, mute, announce);
    pushCommand<VXTLChangeAudioMuteCommand>(undoManager(), timelineWgt(), block, !mute, mute);
    repaint();
}

void QTLAudioEventFilter::changeMediaAudioEnable(QMediaBlockChunk *block, bool enable, bool record)
{
    if (!block || block->getHaveAudioEnable() == enable)
        return;
    finishOtherGesture();
    const UndoBracket bracket(record ? undoManager() : nullptr,
                              QStringLiteral("change Media AudioEnable code set"));
    block->setHaveAudioEnable(enable);
    pushCommand<VXTLChangeHaveAudioEanbleCommand>(undoManager(), timelineWgt(), block, !enable,
                                                  enable);
    emit emitAudioEnableChange(block);
    repaint();
}

void QTLAudioEventFilter::correctMediaFadeTime(QMediaBlockChunk *block, bool fadeOutWins)
{
    const QTLAudioController *audio = isSoundDrawn() ? beginEdit(block) : nullptr;
    if (!audio)
        return;
    const qint64 duration = block->getBlockDuration();
    qint64 fadeIn = audio->getFadeInTime(false);
    qint64 fadeOut = audio->getFadeOutTime(false);
    qint64 &winner = fadeOutWins ? fadeOut : fadeIn;
    qint64 &loser = fadeOutWins ? fadeIn : fadeOut;
    winner = std::min(winner, duration);
    loser = std::max<qint64>(std::min(loser, duration - winner), 0);
    setMediaFadeInTime(block, fadeIn, true);
    setMediaFadeOutTime(block, fadeOut, true);
}

void QTLAudioEventFilter::correctSelectMediaFade(bool fadeOutWins)
{
    if (!isSoundDrawn())
        return;
    finishOtherGesture();
    std::vector<QMediaBlockChunk *> selected;
    for (const QTrackItemChunk *track : trackView()->tracksByRow()) {
        if (track->getCheckCount() == 0 || !trackView()->trackIsEditEnable(track))
            continue;
        for (const TrackTimeIndex::Entry &entry : track->timeIndex().entries()) {
            if (isSelected(*entry.block))
                selected.push_back(entry.block);
        }
    }
    for (QMediaBlockChunk *block : selected)
        correctMediaFadeTime(block, fadeOutWins);
}

bool QTLAudioEventFilter::detachVideoMediaAudio(QMediaBlockChunk *block)
{
    if (!block || !block->getParent() || block->isDraggedIn() || !block->getHaveVideoEnable() ||
        !block->getHaveAudioEnable() || !(block->getAudioBgEnable() || block->getWatermarkEnable()))
        return false;
    finishOtherGesture();
    // It moves what is selected, and may take its track along.
    trackView()->takeBackDragBlocks();
    std::unique_ptr<QMediaBlockChunk> copy = copySound(block);
    if (!copy)
        return false;
    block->SetCheck(kCheckSelected);
    copy->SetCheck(kCheckSelected);

    const BlockEdit edit(*trackView(), QStringLiteral("detach MediaAudio code set"));
    QTrackItemChunk *track = trackForSound(*block);
    changeMediaAudioEnable(block, false, false);
    QMediaBlockChunk *sound = copy.release();
    timelineWgt()->addBlockChunkRefresh(track, sound, true);
    pushCommand<VXTLAddMediaCommand>(undoManager(), timelineWgt(), sound);
    // Tells the application of its trims, now and at each redo.
    const VXTLMediaTimeInfo times = sound->getCurrtTimeInfo();
    pushCommand<VXTLSetMediaTimeCommand>(undoManager(), timelineWgt(), sound, times,
                                         int(BlockLeftChanged));
    trackView()->refreshMediaTimeInfo(&times, sound, BlockLeftChanged);
    return true;
}

/// A block of pure audio, without the effects of the picture. It lies on no track.
std::unique_ptr<QMediaBlockChunk> QTLAudioEventFilter::copySound(QMediaBlockChunk *block) const
{
    QVariant payload = block->getVariant();
    emit trackManager()->emitBlockChunkCopyAudioData(block, payload);
    std::unique_ptr<QMediaBlockChunk> copy(timelineWgt()->copyCreateBlockChunk(block));
    if (!copy)
        return nullptr;
    copy->setMediaType(MediaAudio);
    copy->setWatermarkEnable(false);
    copy->setAudioBgEnable(true);
    copy->setVariant(payload);
    copy->setBlockIcon(QImage(), false);
    if (QEffectController *effects = copy->effectControllerIfAny())
        effects->releaseDatas();
    if (QTLKeyframeController *keyframes = copy->keyframeControllerIfAny()) {
        keyframes->releaseAll();
        keyframes->setSupportKeyframe(TL::SupportByMediaType);
    }
    if (QTLMotionController *motions = copy->motionControllerIfAny())
        motions->setSupportMotion(TL::SupportByMediaType);
    if (QTLTransitionController *transitions = copy->transitionControllerIfAny())
        transitions->setSupportTransition(TL::SupportByMediaType);
    return copy;
}

/// The next track if it has room, else a new one in its place.
QTrackItemChunk *QTLAudioEventFilter::trackForSound(const QMediaBlockChunk &block) const
{
    const int row = TimelineAccess::rowOfBlock(timelineWgt(), &block) + 1;
    QTrackItemChunk *track =
        trackManager()->IsValid(row) ? TimelineAccess::trackAt(timelineWgt(), row) : nullptr;
    if (track && !track->getIsEmptyTrack() && !track->getIsReverseTrack() &&
        !track->timeIndex().isOccupied(block.getBlockStartTime(), endOf(block)))
        return track;
    return timelineWgt()->insertTrackItemChunk(TrackItemAny, row);
}
