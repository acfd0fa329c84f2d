#pragma once

#include "QTLMediaChunk.h"

class QEffectController;
class QTLAudioController;
class QTLCombinerController;
class QTLMotionController;
class QTLTransitionController;

/// One block of a track: a subtitle line, video, audio or picture.
class QMediaBlockChunk : public QTLMediaChunk
{
public:
    QMediaBlockChunk();
    ~QMediaBlockChunk() override;

    /// Tells blocks with equal times apart. Every new block has its own number. An undo command
    /// keeps that of the block it deletes and gives it to the block it puts back; copies never
    /// share it.
    quint64 identity() const { return m_identity; }
    void setIdentity(quint64 identity) { m_identity = identity; }

    /// Leaves room for head and tail effects and for transitions.
    qint64 getMinimumDuration() const override;
    virtual qint64 getMinimumDurationNoTrans() const;
    virtual qint64 getMinimumDurationNoEffect(bool withHeadTail) const;

    /// The combined block on whose tracks this one lies.
    virtual void setCombinerParent(QMediaBlockChunk *parent) { m_combinerParent = parent; }
    virtual QMediaBlockChunk *getCombinerParent() const { return m_combinerParent; }
    /// True for video and audio inside a combined block.
    bool getIsRatioSpeed() const override;

    // Made on the first call.
    virtual QEffectController *getEffectController();
    virtual QTLAudioController *getAudioController();
    virtual QTLTransitionController *getTransitionController();
    virtual QTLMotionController *getMotionController();
    virtual QTLCombinerController *getCombinerController();
    // Null until someone needed them.
    QEffectController *effectControllerIfAny() const { return m_effect.get(); }
    QTLAudioController *audioControllerIfAny() const { return m_audio.get(); }
    QTLTransitionController *transitionControllerIfAny() const { return m_transition.get(); }
    QTLMotionController *motionControllerIfAny() const { return m_motion.get(); }
    QTLCombinerController *combinerControllerIfAny() const { return m_combiner.get(); }

    /// Makes this block show what `source` shows. Place in the tree, selection, identity, limits of
    /// the length and what the preview attached stay; transitions and motions are not copied.
    virtual void copyBlockData(QMediaBlockChunk &source);

    // Switches and objects of the preview. It owns the objects.
    void setWatermarkEnable(bool enable) { m_watermarkEnable = enable; }
    bool getWatermarkEnable() const { return m_watermarkEnable; }
    void setAudioBgEnable(bool enable) { m_audioBgEnable = enable; }
    bool getAudioBgEnable() const { return m_audioBgEnable; }
    void setWatermarkObject(void *object) { m_watermarkObject = object; }
    void *getWatermarkObject() const { return m_watermarkObject; }
    void setAudioBgObject(void *object) { m_audioBgObject = object; }
    void *getAudioBgObject() const { return m_audioBgObject; }
    void setPlayObject(void *object) { m_playObject = object; }
    void *getPlayObject() const { return m_playObject; }

    /// Plays its media backwards.
    void setReversed(bool reversed);
    bool isReversed() const;
    void setFixedMedia(bool fixed) { m_fixedMedia = fixed; }
    bool getFixedMedia() const { return m_fixedMedia; }
    void setCalcEffectMin(bool calculate) { m_calcEffectMin = calculate; }

private:
    void copyControllers(QMediaBlockChunk &source);

    quint64 m_identity;
    void *m_watermarkObject = nullptr;
    void *m_audioBgObject = nullptr;
    void *m_playObject = nullptr;
    bool m_watermarkEnable = false;
    bool m_audioBgEnable = false;
    bool m_fixedMedia = false;
    bool m_calcEffectMin = true;
    QMediaBlockChunk *m_combinerParent = nullptr;  // not owned
    std::unique_ptr<QEffectController> m_effect;
    std::unique_ptr<QTLAudioController> m_audio;
    std::unique_ptr<QTLTransitionController> m_transition;
    std::unique_ptr<QTLMotionController> m_motion;
    std::unique_ptr<QTLCombinerController> m_combiner;
};
