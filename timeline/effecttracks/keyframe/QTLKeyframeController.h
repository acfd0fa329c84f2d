#pragma once

#include "PolicySupport.h"

#include <QtGlobal>

#include <memory>
#include <vector>

class IBaseChunk;
class QKeyframeChunk;
class QTLMediaChunk;
class QTreeNode;

/// The key frames of one block, in the order they were added. Owns them; one taken out again
/// belongs to the caller.
class QTLKeyframeController
{
public:
    /// What key frames keep between them, in microseconds.
    static constexpr qint64 kDistance = 1000;

    explicit QTLKeyframeController(QTLMediaChunk *parent);
    ~QTLKeyframeController();

    void releaseAll();

    void setSupportKeyframe(TL::PolicySupport policy);
    TL::PolicySupport getSupportKeyframe() const;
    bool isSupportKeyframe() const;

    void addKeyframe(QKeyframeChunk *keyframe);
    /// Appends when `index` lies outside the list. Tests neither support nor distance.
    void insertKeyframe(QKeyframeChunk *keyframe, int index);
    bool removeKeyframe(QKeyframeChunk *keyframe);
    QKeyframeChunk *indexAt(int index) const;
    int indexOf(QKeyframeChunk *keyframe) const;
    int count() const;
    /// Takes all out without deleting them.
    void clear();
    /// Null until the first key frame is added.
    QTreeNode *keyframeNotes() const;

    /// By time; equal times keep their order.
    std::vector<QKeyframeChunk *> sortedKeyframes(bool ascending) const;
    void getLocationSortList(std::vector<IBaseChunk *> &list, bool ascending) const;
    /// The timeline times between which a key frame may move: inside the block and a millisecond
    /// away from its neighbours.
    bool getKeyFrameSection(QKeyframeChunk *keyframe, qint64 &minTime, qint64 &maxTime) const;

    /// Takes over the policy and, if the block then takes key frames, copies of them.
    void copyKeyframeData(QTLKeyframeController *source);
    /// Appends copies.
    void setKeyframeList(const std::vector<IBaseChunk *> *list);

    /// The preview shown while a key frame is dragged over the block; not owned.
    void setDragKeyframe(QKeyframeChunk *keyframe);
    QKeyframeChunk *getDragKeyframe() const;

private:
    Q_DISABLE_COPY(QTLKeyframeController)

    QTLMediaChunk *m_parent;
    std::unique_ptr<QTreeNode> m_keyframes;
    QKeyframeChunk *m_dragKeyframe = nullptr;
    TL::PolicySupport m_support = TL::SupportByMediaType;
};
