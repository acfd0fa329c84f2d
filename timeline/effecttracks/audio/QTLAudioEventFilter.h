#pragma once

#include "QTLBaseTrackViewEventFilter.h"

class QTLAudioDelegate;

/// Edits volume and fades of blocks with sound. While the program does not draw the sound of
/// blocks, it passes every event on and corrects no fades.
class QTLAudioEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLAudioEventFilter(QWidget *trackView);

    /// Null without a track view.
    QTLAudioDelegate *audioDelegate() const;
    /// The area that the sound of a block takes in a row; null when it has none.
    QRect getAudioRect(const QRect &rowRect, QMediaBlockChunk *block) const;
    void reRefreshAudioData(QMediaBlockChunk *block);
    void setVolumeActive(QMediaBlockChunk *block, bool active);

    // The operations named "change" only change the value, those named "set" can repaint. They act
    // on blocks whose background sound is on and return whether they did.
    void changeAudioVolume(QMediaBlockChunk *block, double volume, bool repaint);
    bool changeMediaVolume(QMediaBlockChunk *block, double volume, bool announce);
    void setMediaVolume(QMediaBlockChunk *block, double volume, bool repaint);
    bool changeFadeInTime(QMediaBlockChunk *block, qint64 duration, bool announce);
    bool changeFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool announce);
    void changeAudioFadeInTime(QMediaBlockChunk *block, qint64 duration, bool announce);
    void changeAudioFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool announce);
    void setMediaFadeInTime(QMediaBlockChunk *block, qint64 duration, bool repaint);
    void setMediaFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool repaint);
    bool changeMediaMute(QMediaBlockChunk *block, bool mute, bool announce);
    void changeAudioMute(QMediaBlockChunk *block, bool mute, bool announce, bool record);
    void changeMediaAudioEnable(QMediaBlockChunk *block, bool enable, bool record);

    /// Keeps the fades within the length of a block that was trimmed. With `fadeOutWins` it is the
    /// fade-in that gives way.
    void correctMediaFadeTime(QMediaBlockChunk *block, bool fadeOutWins);
    void correctSelectMediaFade(bool fadeOutWins);
    /// Moves the sound of a block to a block of its own, on another track.
    bool detachVideoMediaAudio(QMediaBlockChunk *block);

public slots:
    void setFadeTime(QMediaBlockChunk *bkChunk, bool bFadeIn, qint64 duration);

signals:
    void emitFadeTimeChanged(QMediaBlockChunk *bkChunk, bool bFade);
    void emitVolumeEdited(QMediaBlockChunk *bkChunk);
    void emitFadeInEdited(QMediaBlockChunk *bkChunk);
    void emitFadeOutEdited(QMediaBlockChunk *bkChunk);
    void emitAudioMuteEdited(QMediaBlockChunk *bkChunk);
    void emitAudioEnableChange(QMediaBlockChunk *bkChunk);
};
