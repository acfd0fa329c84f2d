#pragma once

#include <memory>

class QKeyframeChunk;
class QMediaBlockChunk;
class QTrackView;

/// A copy of a key frame, with which the commands for adding and removing make it again or find it.
/// The caller switches recording off.
class KeyframeRecord
{
public:
    /// Of null it does nothing.
    explicit KeyframeRecord(const QKeyframeChunk *keyframe);
    ~KeyframeRecord();

    /// Also selects the block.
    void putBack(QTrackView &view, QMediaBlockChunk *block) const;
    void takeAway(QTrackView &view, QMediaBlockChunk *block) const;

private:
    std::unique_ptr<QKeyframeChunk> m_copy;
};
