#pragma once

#include "QEffectBlockChunk.h"

/// A motion effect of one block.
class QMotionBlockChunk : public QEffectBlockChunk
{
public:
    QMotionBlockChunk();
    ~QMotionBlockChunk() override;

    /// Not copied: parent block and the mark of a prepared drag.
    virtual void copyMotionData(const QMotionBlockChunk &source);

    void setMotionStartTime(qint64 time) { setBlockStartTime(time); }
    qint64 getMotionStartTime() const { return getBlockStartTime(); }
    void setMotionDurtion(qint64 duration) { setBlockDuration(duration); }
    qint64 getMotionDurtion() const { return getBlockDuration(); }

    /// A dragged motion is ready to be dropped.
    void setStartDrag(bool start) { m_startDrag = start; }
    bool getStartDrag() const { return m_startDrag; }
    /// Built-in motions show no button on their block.
    void setIsBuiltIn(bool builtIn) { m_isBuiltIn = builtIn; }
    bool getIsBuiltIn() const { return m_isBuiltIn; }

private:
    bool m_startDrag = false;
    bool m_isBuiltIn = false;
};
