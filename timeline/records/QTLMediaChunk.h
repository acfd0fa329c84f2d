#pragma once

#include "QBaseTrackChunk.h"

#include <QVariant>

#include <memory>

class QBaseMediaDataController;
class QTLKeyframeController;
class QTLMediaSignController;
class QTLSpeedRateController;

/// What blocks and the effects on them have in common: the application's data, the length of the
/// source, and controllers for speed, markers and key frames.
///
/// Asking for a controller makes it. Who only wants to know what is there (painters, copies,
/// deselection) asks the functions that end in `IfAny`: a missing controller equals an empty one.
class QTLMediaChunk : public QBaseTrackChunk
{
public:
    QTLMediaChunk();
    ~QTLMediaChunk() override;

    virtual qint64 getPlayStartTime() const { return getBlockStartTime(); }
    virtual qint64 getPlayDuration() const { return getBlockDuration(); }
    // In time of the source, with speed sections taken into account.
    virtual qint64 getTrimDuration() const;
    virtual qint64 getTrimStartTime() const;
    virtual qint64 getTrimRightTime() const;
    virtual unsigned int getMediaSpeed() const { return getBlockSpeed(); }
    virtual qint64 getPlayTrimDuration() const { return getBlockDuration(); }
    virtual qint64 getPlayTrimStartTime() const { return getTrimLeftTimeLeng(); }
    virtual qint64 getPlayTrimRightTime() const { return getTrimRightTimeLeng(); }
    /// Length and start in percent of a parent, for items that follow one.
    virtual void setDurationRatio(double percent) { m_durationRatio = percent; }
    virtual double getDurationRatio() const { return m_durationRatio; }
    virtual void setStartTimeRatio(double percent) { m_startTimeRatio = percent; }
    virtual double getStartTimeRatio() const { return m_startTimeRatio; }
    virtual bool getIsRatioSpeed() const { return false; }
    /// The application's own data, with which the block and each copy of it begin. A subtitle line
    /// goes over into the setting data; what stays here only follows that.
    virtual void setVariant(const QVariant &variant) { m_variant = variant; }
    virtual QVariant getVariant() const { return m_variant; }

    /// Null unless speed editing is switched on or the block has one already.
    QTLSpeedRateController *getSpeedRateController();
    QTLMediaSignController *getSignController();
    QTLKeyframeController *getKeyframeController();
    QTLSpeedRateController *speedRateControllerIfAny() const { return m_speedRate.get(); }
    QTLMediaSignController *signControllerIfAny() const { return m_sign.get(); }
    QTLKeyframeController *keyframeControllerIfAny() const { return m_keyframe.get(); }

    /// What the application keeps for the block and deletes itself. Of a subtitle block this is the
    /// line as it is now (`QBaseMediaSettings`); the play manager makes and deletes it.
    void setMediaSettingData(void *data) { m_mediaSettingData = data; }
    void *getMediaSettingData() const { return m_mediaSettingData; }

    /// The block takes a reference of its own.
    void setMediaDataController(QBaseMediaDataController *controller);
    QBaseMediaDataController *getMediaDataController() const { return m_mediaData; }
    void *getMediaData() const;
    void setMediaData(void *) {}  // the data comes with its controller

    /// The track manager asks for the media data when the block first joins a track.
    void setIsNeedRefreshMediaData(bool need) { m_needRefreshMediaData = need; }
    bool getIsNeedRefreshMediaData() const { return m_needRefreshMediaData; }

    void setSourceDoration(qint64 duration) { m_sourceDuration = duration; }
    qint64 getSourceDuration() const { return m_sourceDuration; }
    /// One pass of a source that repeats.
    void setLoopFileDuration(qint64 duration) { m_loopFileDuration = duration; }
    qint64 getLoopFileDuration() const { return m_loopFileDuration; }

private:
    QVariant m_variant;
    QBaseMediaDataController *m_mediaData = nullptr;  // holds one reference
    void *m_mediaSettingData = nullptr;               // not owned
    qint64 m_sourceDuration = 0;
    qint64 m_loopFileDuration = 0;
    double m_durationRatio = 100.0;
    double m_startTimeRatio = 0.0;
    bool m_needRefreshMediaData = true;
    std::unique_ptr<QTLSpeedRateController> m_speedRate;
    std::unique_ptr<QTLMediaSignController> m_sign;
    std::unique_ptr<QTLKeyframeController> m_keyframe;
};
