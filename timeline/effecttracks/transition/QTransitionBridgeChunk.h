#pragma once

#include "QTLMediaChunk.h"

class QTransitionBlockChunk;

/// Joins two blocks that touch on one track: the tail transition of the left block and the head
/// transition of the right one; either may be missing. Owns neither. Selected in check state 2.
class QTransitionBridgeChunk : public QTLMediaChunk
{
public:
    enum TransitionMode {
        TM_None = 0,
        TM_Overlap = 1,  // both sides
        TM_Prefix = 2,   // only the left block's tail
        TM_Postfix = 3,  // only the right block's head
    };

    QTransitionBridgeChunk();
    ~QTransitionBridgeChunk() override;

    qint64 getBlockStartTime() const override;
    qint64 getBlockDuration() const override;
    void savePressValue() override;
    int getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const override;
    int getVisibleLength(const QTimelinePrivate *scale, bool pressed) const override;

    virtual void setTransitionNote(QTransitionBlockChunk *transition, bool left);
    /// Pixels of one side, and of the whole; with `moving` those of the pair that a gesture
    /// previews.
    virtual int getTransitionVisibleLength(const QTimelinePrivate *scale, bool left,
                                           bool moving) const;
    virtual int getTransVisibleLenght(const QTimelinePrivate *scale, bool moving) const;
    virtual void copyTranstionData(QTransitionBlockChunk &source);
    virtual void copyTranstionBridgeData(QTransitionBridgeChunk &source, bool withTransitions);

    QTransitionBlockChunk *getTransitionNote(bool left, bool moving) const;
    TransitionMode transitionMode(bool moving) const;

    void setDrawHide(bool hide);
    bool getDrawHide() const;
    void setIsMoving(bool moving);
    bool getIsMoving() const;
    void setMoveTransitionChunk(QTransitionBlockChunk *left, QTransitionBlockChunk *right);
    void setBridgeId(qint64 id);
    qint64 getBridgeId() const;

    /// The two blocks no longer touch. A bridge with one side never comes apart.
    static bool checkBridgeDisconnect(QTransitionBridgeChunk *bridge);
    /// Notes on both transitions which block stayed in place: the one that is not selected.
    static void takeBridgeDisconnect(QTransitionBridgeChunk *bridge);
    /// To the debug output.
    static void printBridgeInfo(QTransitionBridgeChunk *bridge);

private:
    QTransitionBlockChunk *m_left = nullptr;
    QTransitionBlockChunk *m_right = nullptr;
    bool m_drawHide = false;
    bool m_isMoving = false;
    QTransitionBlockChunk *m_movingLeft = nullptr;
    QTransitionBlockChunk *m_movingRight = nullptr;
    qint64 m_bridgeId = -1;
};
