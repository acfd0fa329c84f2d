#pragma once

#include "QEffectBlockChunk.h"

class QTransitionBridgeChunk;

/// A transition at the head or the tail of a block. Its times and places are relative to the block.
class QTransitionBlockChunk : public QEffectBlockChunk
{
public:
    static constexpr qint64 kShortest = 1000;  // microseconds

    QTransitionBlockChunk();
    ~QTransitionBlockChunk() override;

    qint64 getBlockStartTime() const override;
    int getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const override;
    int getVisibleLength(const QTimelinePrivate *scale, bool pressed) const override;
    virtual qint64 getTransitionDuration() const;
    /// Not copied: bridge, parent block and fixed block.
    virtual void copyTranstionData(QTransitionBlockChunk &source);

    void setIsHeadTransition(bool head);
    bool getIsHeadTransition() const;
    void setTransitionDuration(qint64 duration);
    /// Duration of the partner across the bridge.
    void setBridgeDuration(qint64 duration);
    qint64 getBridgeDuration() const;

    /// Links both ways: the bridge takes the transition on its side. Null only forgets the bridge.
    void setBridgeObject(QTransitionBridgeChunk *bridge);
    QTransitionBridgeChunk *getBridgeObject() const;
    void releaseBridge();
    void setBridgeId(qint64 id);
    qint64 getBridgeId() const;

    /// The block that stayed in place when the bridge came apart.
    void setFixedMediaParent(QTLMediaChunk *chunk);
    QTLMediaChunk *getFixdMediaParent() const;

private:
    bool m_isHead = true;
    qint64 m_bridgeDuration = 0;
    QTransitionBridgeChunk *m_bridge = nullptr;
    qint64 m_bridgeId = -1;
    QTLMediaChunk *m_fixedMediaParent = nullptr;
};
