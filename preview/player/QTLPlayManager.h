#pragma once

#include "MediaGeometry.h"
#include "QMediaFormatInfo.h"

#include <QObject>
#include <QPointer>
#include <QVariant>

#include <memory>

class PlainMedia;
class QBaseSubtitleInfo;
class QMediaBlockChunk;
class QMouseEvent;
class QTrackItemChunk;
class QTrackManager;
class QVXTimeLineWgt;

/// Binds the timeline to the player of the media library. Owns the player, tells the player widget
/// what happens on the timeline, and keeps one text overlay for each subtitle block.
///
/// A block carries its overlay object and its media settings (`QBaseMediaSettings`); the first
/// record of the settings is the line as shown. Whoever changes it calls `refreshBlockData`. The
/// manager makes the settings and deletes them, with their block or at its own end.
/// Player handles are passed as `void *` and are `OrvPlayer *`. Times in microseconds, GUI thread
/// only.
class QTLPlayManager : public QObject
{
    Q_OBJECT

public:
    enum playType {
        PlayNone = 0,
        PlayMedia = 1,   // a player on which a file is opened
        PlayTracks = 2,  // plays a plain picture of the project's size and length
    };

    explicit QTLPlayManager(QVXTimeLineWgt *timeline, QObject *parent = nullptr);
    ~QTLPlayManager() override;

    void setTimelineWgt(QVXTimeLineWgt *timeline);
    QVXTimeLineWgt *timelineWgt() const;
    void connectTimeline(QVXTimeLineWgt *timeline, bool bConnect);

    // Player

    /// Makes a new player. Once it has a medium, `refreshPlayObject` must follow.
    void setPlayType(QTLPlayManager::playType type, bool bEmit);
    void recreateRefresh();
    void releasePlayer();
    void *playObject() const { return m_player; }
    /// A new player at the old position. All blocks lose their overlays.
    void reloadRefrsh();
    void reloadWaterMarkOject();

    // Of type `PlayTracks`. The last two fill a track from `time` to the end of the timeline.
    void InitPlay();
    void reopenPlay();
    void initVideoTrack(qint64 time);
    void initAudioTrack(qint64 time);

    // Format of the opened video

    void setMediaFormatInfo(QMediaFormatInfo &info);
    QMediaFormatInfo getMediaFormatInfo() const { return m_format; }
    /// Divides the size of the picture that a player of type `PlayTracks` shows.
    void setPlayQuality(int quality);
    int getPlayQuality() const { return m_playQuality; }
    QMediaFormatInfo getMediaFormatQualityInfo() const { return m_playFormat; }
    void transPlayMediaFormatInfo();

    // Times

    void setCurrtTLControlTime(qint64 time);  // moves the play head, not the player
    void setCurrtPlayTime(qint64 time);       // moves the player, not the play head
    qint64 currtPlayTime() const;             // of the play head
    // The play head while the film plays. What the user scrolls to meanwhile stays in view.
    void beginFollowing();
    void followPlayer(qint64 time);
    /// The length of the timeline, not of the video.
    qint64 playDuration() const { return m_playDuration; }
    /// Where in the player the timeline begins and how much it shows; 0 but inside a combined
    /// block.
    qint64 getOffsetStartTime() const;
    qint64 getOffsetDuration() const;

    // Overlays

    /// Removes all overlays from the player. Blocks that stay keep dead handles until they are
    /// cleared with `resetMediaData`.
    void refreshPlayObject(bool bEmit);
    void resetWatermarkTag();
    // These four work on the selected overlay. The record gets place and size of its text box.
    bool refreshTextWatermarkSet(QBaseSubtitleInfo *info);
    bool SetWatermarkTextSettings(QBaseSubtitleInfo *info);
    bool getTextWatermarkRect(void *view, QBaseSubtitleInfo *info, MEDIA::DSize &size,
                              MEDIA::DPoint &corner);
    bool SetWatermarkBgSettings(QBaseSubtitleInfo *info);

public slots:
    // From the play head
    void TLControlTimeChanged(qint64 time);
    void TLControlPressEvent(QMouseEvent *event);
    void TLControlReleseEvent(QMouseEvent *event);

    // From the track manager
    void trackOpeateChangeToPuase();
    void playDurationChange(qint64 duration);
    /// Puts a copy of the block's line into `data`; false, and nothing changed, without a line.
    bool blockChunkCopyData(QMediaBlockChunk *block, QVariant &data);
    bool blockChunkCopyAudioData(QMediaBlockChunk *block, QVariant &data);

    void addedBlockChunk(QMediaBlockChunk *bkChunk);
    /// Shows the block's line as it is now; makes the overlay when there is none.
    void refreshBlockData(QMediaBlockChunk *block);
    void reopenBlockData(QMediaBlockChunk *block);
    void deletedBlockChunk(QMediaBlockChunk *bkChunk, bool bDelWater);
    void deletedCombinerChunk(QMediaBlockChunk *block);
    void deletedTrack(QTrackItemChunk *track);
    void blockOperatedChange(QMediaBlockChunk *block, int operate);
    void trackVisibleChange(QTrackItemChunk *track, bool bVisible);
    void blockChunkVisibleChange(QMediaBlockChunk *block, bool bVisible);
    /// Clears the overlay handles of all blocks below `trackChunks`, without asking the player.
    void resetMediaData(QTrackItemChunk *trackChunks);
    /// Deletes the media settings of these blocks. Not needed before the timeline drops them.
    void releaseMediaSettings(QTrackItemChunk *trackChunks);

signals:
    void emitPlayChange(void *play, qint64 seekTime);
    void emitTLControlTimeChange(qint64 time);
    void emitPlayDurationChange(qint64 duration);
    void emitOperatePause();
    void emitLoadPauseRefresh(bool bPause);
    void emitMediaFormatInfoChange();
    void emitStartSeekPlay();
    void emitEndSeekPlay();
    void emitPlaySectionChange(qint64 start, qint64 duration);
    /// A line looks different from now on.
    void emitOverlayChange();

private:
    void updatePlainMedia();
    void showLine(QMediaBlockChunk *block);
    void addOverlay(QMediaBlockChunk *block);
    void dropOverlay(void *object);
    void measureText(QBaseSubtitleInfo *info);

    QMediaFormatInfo m_format;
    QMediaFormatInfo m_playFormat;
    int m_playQuality = 1;
    playType m_playType = PlayNone;
    std::unique_ptr<PlainMedia> m_plainMedia;  // made with the first player that needs it
    void *m_player = nullptr;                  // owned
    qint64 m_playDuration = 0;
    QPointer<QVXTimeLineWgt> m_timeline;
    QPointer<QTrackManager> m_tracks;  // of the timeline, which may be half gone at the end
    int m_overlayCount = 0;            // length of the player's list
};
